import { files } from './files';
import { tileGap, tileOf, tileSide } from './tile-places';
import type { TileCalls } from './tiles';
import { answerCalls } from './worker-answers';

const step = tileSide + tileGap;
const corner = 12;

const calls: TileCalls = {
  async drawTiles(pictures, columns) {
    const rows = Math.ceil(pictures.length / columns);
    const canvas = new OffscreenCanvas(columns * step - tileGap, rows * step - tileGap);
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    const draw = async (picture: string | undefined, place: number) => {
      if (picture === undefined) return;
      const tile = await createImageBitmap(await files.open(tileOf(picture)));
      const [left, top] = [(place % columns) * step, Math.floor(place / columns) * step];
      context.save();
      context.beginPath();
      context.roundRect(left, top, tileSide, tileSide, corner);
      context.clip();
      context.drawImage(tile, left, top);
      context.restore();
      tile.close();
    };
    // One that can't be read leaves its place empty.
    await Promise.allSettled(pictures.map(draw));
    return canvas.transferToImageBitmap();
  },
};

answerCalls(calls);
