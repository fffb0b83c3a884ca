import { files, type Path } from './files';
import { sheetColumns, sheetSize, tileOf, tileSide, tileStep } from './tile-places';
import type { TileOrder } from './tiles';

interface Sheet {
  context: OffscreenCanvasRenderingContext2D;
  wanted: readonly (Path | undefined)[];
}

const corner = 12;
const sheets = new Map<number, Sheet>();
/** In the order in which they were asked for. */
const waiting = new Set<Sheet>();
let isAtWork = false;

async function readTile(picture: Path | undefined): Promise<ImageBitmap | undefined> {
  return picture === undefined ? undefined : createImageBitmap(await files.open(tileOf(picture)));
}

async function draw(sheet: Sheet): Promise<void> {
  const { context, wanted } = sheet;
  // One that can't be read leaves its place empty.
  const tiles = await Promise.all(wanted.map((picture) => readTile(picture).catch(() => undefined)));
  if (sheet.wanted === wanted) {
    clear(context);
    for (const [place, tile] of tiles.entries()) if (tile) drawTile(context, tile, place);
  }
  for (const tile of tiles) tile?.close();
}

const clear = (context: OffscreenCanvasRenderingContext2D): void =>
  context.clearRect(0, 0, sheetSize.width, sheetSize.height);

function drawTile(context: OffscreenCanvasRenderingContext2D, tile: ImageBitmap, place: number): void {
  const [left, top] = [(place % sheetColumns) * tileStep, Math.floor(place / sheetColumns) * tileStep];
  context.save();
  context.beginPath();
  context.roundRect(left, top, tileSide, tileSide, corner);
  context.clip();
  context.drawImage(tile, left, top);
  context.restore();
}

async function work(): Promise<void> {
  if (isAtWork) return;
  isAtWork = true;
  for (const sheet of waiting) {
    waiting.delete(sheet);
    // One that can't be drawn must not hold up the others.
    await draw(sheet).catch(() => undefined);
  }
  isAtWork = false;
}

function ask(sheet: Sheet): void {
  waiting.add(sheet);
  void work();
}

addEventListener('message', ({ data: order }: MessageEvent<TileOrder>) => {
  if ('canvas' in order) {
    const opened: Sheet = { context: order.canvas.getContext('2d') as OffscreenCanvasRenderingContext2D, wanted: [] };
    sheets.set(order.sheet, opened);
    // The system may take away what the graphics chip keeps while the app is in the background.
    order.canvas.addEventListener('contextrestored', () => ask(opened));
    return;
  }
  const sheet = sheets.get(order.sheet);
  if (!sheet) return;
  waiting.delete(sheet);
  sheet.wanted = 'pictures' in order ? order.pictures : [];
  if ('pictures' in order) ask(sheet);
  else if (order.end === 'clear') clear(sheet.context);
  else sheets.delete(order.sheet);
});
