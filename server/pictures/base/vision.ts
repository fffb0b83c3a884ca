import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setWasmPaths } from '@tensorflow/tfjs-backend-wasm';
import { type GraphModel, loadGraphModel } from '@tensorflow/tfjs-converter';
import { env, ready, setBackend, type Tensor, tensor4d, tidy } from '@tensorflow/tfjs-core';
import type { Photo } from './photo.ts';

const packages = join(import.meta.dirname, '../../../node_modules');
const human = join(packages, '@vladmandic/human/models');
const models = {
  selfie: { folder: join(import.meta.dirname, '../models'), type: 'float32' },
  blazeface: { folder: human, type: 'float32' },
  facemesh: { folder: human, type: 'float32' },
  iris: { folder: human, type: 'float32' },
  faceres: { folder: human, type: 'float32' },
  'movenet-lightning': { folder: human, type: 'int32' },
  centernet: { folder: human, type: 'float32' },
} as const;
export type ModelName = keyof typeof models;

async function start(): Promise<void> {
  env().set('WASM_HAS_MULTITHREAD_SUPPORT', false);
  setWasmPaths(`${join(packages, '@tensorflow/tfjs-backend-wasm/dist')}/`);
  await setBackend('wasm');
  await ready();
}

let started: Promise<void> | undefined;
const loaded = new Map<ModelName, Promise<GraphModel>>();

async function load(name: ModelName): Promise<GraphModel> {
  started ??= start();
  await started;
  const path = join(models[name].folder, name);
  const { modelTopology, weightsManifest, format, signature } = JSON.parse(readFileSync(`${path}.json`, 'utf8'));
  return loadGraphModel({
    load: async () => ({
      modelTopology,
      format,
      signature,
      weightSpecs: weightsManifest.flatMap(({ weights }: { weights: unknown[] }) => weights),
      weightData: Uint8Array.from(readFileSync(`${path}.bin`)).buffer,
    }),
  });
}

/** Shows a square of `side` pixels (values 0 to 255) to a model; gives all its answers as plain numbers. */
export async function ask(
  name: ModelName,
  side: number,
  pixels: Float32Array,
  [times, plus]: readonly [number, number] = [1 / 255, 0],
): Promise<Float32Array[]> {
  let model = loaded.get(name);
  if (!model) {
    model = load(name);
    loaded.set(name, model);
  }
  const ready = await model;
  let answers: Float32Array[] = [];
  // What is given back from here is searched for tensors, number by number.
  tidy(() => {
    const shown = pixels.map((value) => value * times + plus);
    const input = tensor4d(shown, [1, side, side, 3], models[name].type);
    answers = ([ready.execute(input)].flat() as Tensor[]).map((tensor) => tensor.dataSync<'float32'>().slice());
  });
  return answers;
}

/** The answer with so many numbers. */
export function outputOf(outputs: Float32Array[], length: number): Float32Array {
  const found = outputs.find((output) => output.length === length);
  if (!found) throw new Error(`The model has no answer of ${length} numbers.`);
  return found;
}

/** A rectangle of the photo, turned around its middle; it may reach beyond the photo, which is black there. */
export interface View {
  x: number;
  y: number;
  width: number;
  height: number;
  angle?: number;
}

/** What a view shows, as a square of `side` pixels. */
export function look({ data, width, height }: Photo, view: View, side: number): Float32Array {
  const out = new Float32Array(side * side * 3);
  const [cos, sin] = [Math.cos(view.angle ?? 0), Math.sin(view.angle ?? 0)];
  // Several samples a pixel, where the photo is finer than the square.
  const n = Math.min(6, Math.max(1, Math.round(Math.max(view.width, view.height) / side)));
  const share = 1 / (n * n);
  for (let v = 0; v < side * n; v++) {
    const down = ((v + 0.5) / (side * n) - 0.5) * view.height;
    const row = Math.floor(v / n) * side;
    for (let u = 0; u < side * n; u++) {
      const across = ((u + 0.5) / (side * n) - 0.5) * view.width;
      const x = Math.floor(view.x + across * cos - down * sin);
      const y = Math.floor(view.y + across * sin + down * cos);
      if (x < 0 || y < 0 || x >= width || y >= height) continue;
      const from = (y * width + x) * 3;
      const to = (row + Math.floor(u / n)) * 3;
      out[to] = (out[to] as number) + (data[from] as number) * share;
      out[to + 1] = (out[to + 1] as number) + (data[from + 1] as number) * share;
      out[to + 2] = (out[to + 2] as number) + (data[from + 2] as number) * share;
    }
  }
  return out;
}
