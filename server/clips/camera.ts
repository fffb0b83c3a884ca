import sharp from 'sharp';
import { frame } from './frame.ts';

/** A still picture that the camera moves past. Its pixels are RGBA, the colors multiplied by their coverage. */
export interface Layer {
  pixels: Int32Array;
  width: number;
  height: number;
  /** From 0 for the horizon to 1 for what stands right before the camera. */
  nearness: number;
}

/** Makes a layer of a picture, which is cut to the frame's proportions around what catches the eye. */
export async function pictureLayer(input: string | Buffer, nearness = 0.6): Promise<Layer> {
  // A little larger than the frame, so that it stays sharp when the camera comes closer.
  const [width, height] = [Math.round(frame.width * 1.12), Math.round(frame.height * 1.12)];
  const picture = sharp(input).rotate().resize({ width, height, fit: 'cover', position: 'attention' }).ensureAlpha();
  const bytes = await picture.toColorspace('srgb').raw().toBuffer();
  for (let at = 0; at < bytes.length; at += 4) {
    const cover = (bytes[at + 3] ?? 0) / 255;
    if (cover === 1) continue;
    for (let part = at; part < at + 3; part++) bytes[part] = Math.round((bytes[part] ?? 0) * cover);
  }
  return { pixels: new Int32Array(Uint8Array.from(bytes).buffer), width, height, nearness };
}

interface View {
  /** How many pixels of the layer one pixel of the frame covers. */
  scale: number;
  left: number;
  top: number;
}

/** What the camera sees of a layer at a time between 0 and 1: it goes forward and a little to the side. */
function viewOf({ width, height, nearness }: Layer, time: number): View {
  const share = 0.97 - (0.02 + 0.1 * nearness) * time;
  const scale = Math.min(width / frame.width, height / frame.height) * share;
  const aside = (width - frame.width * scale) * (0.5 + (0.1 + 0.35 * nearness) * (time - 0.5));
  return { scale, left: aside, top: (height - frame.height * scale) * 0.5 };
}

/** Two of a pixel's four bytes at a time: `a` where the share is 0, `b` where it is 256. */
const mix = (a: number, b: number, share: number): number => {
  const even = (Math.imul(a & 0xff00ff, 256 - share) + Math.imul(b & 0xff00ff, share)) | 0;
  const odd = (Math.imul((a >>> 8) & 0xff00ff, 256 - share) + Math.imul((b >>> 8) & 0xff00ff, share)) | 0;
  return ((even >>> 8) & 0xff00ff) | (odd & 0xff00ff00);
};

/** The first and the last row that have anything to show. */
function filledRows({ pixels, width, height }: Layer): [number, number] {
  let first = 0;
  while (first < height && pixels.subarray(first * width, (first + 1) * width).every((pixel) => pixel === 0)) first++;
  return [first, height - 1];
}

/** Lays what the camera sees of each layer over each other, the first one at the back. */
export class Camera {
  readonly #rows: [number, number][];

  constructor(private readonly layers: readonly Layer[]) {
    this.#rows = layers.map(filledRows);
  }

  /** Fills the frame for a time between 0 and 1. */
  take(time: number, into: Int32Array): void {
    this.layers.forEach((layer, index) => {
      lay(layer, viewOf(layer, time), this.#rows[index] ?? [0, 0], into);
    });
  }
}

function lay({ pixels, width, height }: Layer, { scale, left, top }: View, rows: [number, number], into: Int32Array) {
  const columns = new Int32Array(frame.width);
  const shares = new Int32Array(frame.width);
  for (let x = 0; x < frame.width; x++) {
    const at = left + (x + 0.5) * scale - 0.5;
    columns[x] = Math.min(width - 2, Math.max(0, Math.floor(at)));
    shares[x] = Math.min(256, Math.max(0, Math.round((at - (columns[x] as number)) * 256)));
  }
  const blended = new Int32Array(width);
  const first = Math.max(0, Math.floor((rows[0] - top) / scale) - 1);
  for (let y = first; y < frame.height; y++) {
    const at = top + (y + 0.5) * scale - 0.5;
    const upper = Math.min(height - 2, Math.max(0, Math.floor(at)));
    const share = Math.min(256, Math.max(0, Math.round((at - upper) * 256)));
    const start = upper * width;
    for (let x = 0; x < width; x++) {
      blended[x] = mix(pixels[start + x] as number, pixels[start + width + x] as number, share);
    }
    for (let x = 0, to = y * frame.width; x < frame.width; x++, to++) {
      const column = columns[x] as number;
      const color = mix(blended[column] as number, blended[column + 1] as number, shares[x] as number);
      const rest = 255 - (color >>> 24);
      if (rest === 0) into[to] = color;
      else if (rest !== 255) into[to] = (color + mix(0, into[to] as number, rest + 1)) | 0;
    }
  }
}
