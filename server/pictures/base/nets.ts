import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { InferenceSession, Tensor } from 'onnxruntime-node';
import type { Photo } from './photo.ts';

/** How many pixels a net makes of one, each way, how many around a tile it needs to see, and how large a tile may be. */
interface NetForm {
  scale: number;
  margin: number;
  tile?: number;
}
const nets = {
  'smooth-x4': { scale: 4, margin: 12 },
  'cartoon-x2': { scale: 2, margin: 20 },
} satisfies Record<string, NetForm>;
export type Net = keyof typeof nets;

/** Neighbouring tiles run into each other over so many pixels: some nets judge the light of each tile by itself. */
const blend = 16;
const threads = Math.max(1, Math.ceil(availableParallelism() / 2));
const sessions = new Map<string, Promise<InferenceSession>>();

/** A net of `models/`, loaded once. */
export function sessionOf(net: string): Promise<InferenceSession> {
  const known = sessions.get(net);
  if (known) return known;
  const path = join(import.meta.dirname, '../models', `${net}.onnx`);
  const session = InferenceSession.create(path, {
    intraOpNumThreads: threads,
    logSeverityLevel: 3,
    // What was taken for a picture of 1024 pixels would stay taken: over a gigabyte for each process.
    enableCpuMemArena: net !== 'foreground',
    // Threads that spin while they wait take the processors from the pictures beside this one: twice the time.
    extra: { session: { intra_op: { allow_spinning: '0' } } },
  });
  sessions.set(net, session);
  return session;
}

/** A part of the photo with a margin around it, colour after colour; beyond the photo its edge goes on. */
function cut({ data, width, height }: Photo, left: number, top: number, w: number, h: number): Float32Array {
  const inside = (value: number, size: number) => Math.min(size - 1, Math.max(0, value));
  const out = new Float32Array(3 * w * h);
  for (let y = 0; y < h; y++) {
    const row = inside(top + y, height) * width;
    for (let x = 0; x < w; x++) {
      const from = (row + inside(left + x, width)) * 3;
      for (let part = 0; part < 3; part++) out[(part * h + y) * w + x] = (data[from + part] as number) / 255;
    }
  }
  return out;
}

/**
 * A photo through a net, several times as large. Shrink it first: that decides how strongly the net mends or draws.
 * It runs tile by tile, so that memory stays small.
 */
export async function runNet(net: Net, photo: Photo): Promise<Photo> {
  const { scale, margin, tile = 256 }: NetForm = nets[net];
  const { width, height } = photo;
  const session = await sessionOf(net);
  const out = new Uint8ClampedArray(width * height * scale * scale * 3);
  const ramp = (at: number, start: number) => (start ? Math.min(1, (at + 0.5) / (blend * scale)) : 1);
  for (let row = 0; row < height; row += tile) {
    for (let column = 0; column < width; column += tile) {
      const [left, top] = [Math.max(0, column - blend), Math.max(0, row - blend)];
      const [tw, th] = [Math.min(column + tile, width) - left, Math.min(row + tile, height) - top];
      // Some of the nets halve the picture twice on their way: both sides must be multiples of 4.
      const [w, h] = [(tw + 2 * margin + 3) & ~3, (th + 2 * margin + 3) & ~3];
      const input = new Tensor('float32', cut(photo, left - margin, top - margin, w, h), [1, 3, h, w]);
      const result = (await session.run({ in: input })).out;
      if (!(result?.data instanceof Float32Array)) throw new Error(`The net ${net} has given no picture.`);
      const [, , rh = 0, rw = 0] = result.dims;
      // A net may give back less than it was given: its edges are cut off.
      const skip = margin * scale - (w * scale - rw) / 2;
      for (let y = 0; y < th * scale; y++) {
        for (let x = 0; x < tw * scale; x++) {
          const to = ((top * scale + y) * width * scale + left * scale + x) * 3;
          const share = ramp(x, left) * ramp(y, top);
          for (let part = 0; part < 3; part++) {
            const value = (result.data[(part * rh + y + skip) * rw + x + skip] as number) * 255;
            out[to + part] = (out[to + part] as number) * (1 - share) + value * share;
          }
        }
      }
    }
  }
  return { data: out, width: width * scale, height: height * scale };
}
