import sharp from 'sharp';
import { frame, type Size } from './frame.ts';
import { mixed } from './pixels.ts';

/** A picture that the camera moves into as if it had depth; RGBA, opaque. */
export interface Still extends Size {
  pixels: Int32Array;
}

/** Stills are a little larger than the frame, so that they stay sharp when the camera comes closer. */
const stillSize: Size = { width: Math.round(frame.width * 1.12), height: Math.round(frame.height * 1.12) };

export async function readStill(file: string): Promise<Still> {
  const picture = sharp(file)
    .rotate()
    .resize({ ...stillSize, fit: 'cover', position: 'attention' })
    .flatten({ background: '#000' });
  const bytes = await picture.toColorspace('srgb').ensureAlpha().raw().toBuffer();
  return { ...stillSize, pixels: new Int32Array(Uint8Array.from(bytes).buffer) };
}

/** The height that the camera heads for. */
const horizon = 0.42;
/** From 0 for what is far away to 1 for what is right before the camera: the lower part is taken to be nearer. */
const nearness = (down: number) => 0.25 + 0.8 * Math.max(0, down);

/** Where the depth is worked out; in between it is drawn straight. */
const step = 16;
const columns = frame.width / step + 1;

/** Fills the frame with what the camera sees at a time between 0 and 1: it goes forward and a little to the side. */
export function takeFrame(still: Still, time: number, into: Int32Array): void {
  const { width, height } = still;
  const corners = (y: number) => {
    const down = y / frame.height - horizon;
    return Array.from({ length: columns }, (_, column) => {
      const across = (column * step - frame.width / 2) / frame.height;
      const near = nearness(down);
      const closer = (0.98 - 0.06 * time) * (1 - 0.28 * near * time);
      const aside = 0.02 * (time - 0.5) * (0.3 + near);
      return [width / 2 + (across * closer + aside) * height, (horizon + down * closer) * height] as const;
    });
  };
  let upper = corners(0);
  for (let top = 0; top < frame.height; top += step) {
    const lower = corners(top + step);
    for (let row = 0; row < step; row++) {
      const share = row / step;
      for (let column = 0; column + 1 < columns; column++) {
        const [a, b, c, d] = [upper[column], upper[column + 1], lower[column], lower[column + 1]] as Quad;
        // Places in the still, in parts of 1/65536 pixel.
        const [x, y] = [a[0] + (c[0] - a[0]) * share, a[1] + (c[1] - a[1]) * share];
        const [endX, endY] = [b[0] + (d[0] - b[0]) * share, b[1] + (d[1] - b[1]) * share];
        drawRun(still, x * 65536, y * 65536, ((endX - x) / step) * 65536, ((endY - y) / step) * 65536, {
          into,
          at: (top + row) * frame.width + column * step,
        });
      }
    }
    upper = lower;
  }
}

type Point = readonly [x: number, y: number];
type Quad = [Point, Point, Point, Point];

function drawRun(
  { pixels, width, height }: Still,
  startX: number,
  startY: number,
  stepX: number,
  stepY: number,
  { into, at }: { into: Int32Array; at: number },
): void {
  let [x, y] = [startX | 0, startY | 0];
  const [dx, dy] = [stepX | 0, stepY | 0];
  for (let to = at; to < at + step; to++, x = (x + dx) | 0, y = (y + dy) | 0) {
    const column = x < 0 ? 0 : Math.min(x >> 16, width - 2);
    const row = y < 0 ? 0 : Math.min(y >> 16, height - 2);
    const from = row * width + column;
    const across = (x >> 8) & 255;
    const above = mixed(pixels[from] as number, pixels[from + 1] as number, across);
    const below = mixed(pixels[from + width] as number, pixels[from + width + 1] as number, across);
    into[to] = mixed(above, below, (y >> 8) & 255);
  }
}
