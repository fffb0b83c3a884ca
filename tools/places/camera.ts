import { readFileSync } from 'node:fs';
import { chromium, type Page } from '@playwright/test';
import { clamp } from '../../server/art/kit/color.ts';
import { Picture } from '../../server/art/kit/picture.ts';
import { chromium as executable } from '../../tests/chromium.ts';

const here = new URL('.', import.meta.url).pathname;

/** What a shader shows: its light, and in the place of the coverage how far away each pixel is, in metres. */
export type Shot = Picture;

const frame = `
uniform vec2 _off, _tile;
uniform float _size;
out vec4 _seen;
void main() {
  vec2 at = (gl_FragCoord.xy + _tile + _off) / _size - 0.5;
  _seen = shade(normalize(vec3(at, -1.15)));
}`;

/** A browser that renders. */
export async function openCamera() {
  const options = [
    '--use-gl=angle',
    '--use-angle=swiftshader',
    '--enable-unsafe-swiftshader',
    '--ignore-gpu-blocklist',
  ];
  const browser = await chromium.launch({ executablePath: executable(), args: options });
  const page: Page = await browser.newPage();
  await page.addScriptTag({ path: `${here}browser.mjs` });
  return {
    async shoot(place: string, numbers: Record<string, number>, size: number, rounds: number): Promise<Shot> {
      const [kit, own] = ['kit', place].map((name) => readFileSync(`${here}${name}.glsl`, 'utf8'));
      const source = `#version 300 es\nprecision highp float;\nprecision highp int;\n${kit}${own}${frame}`;
      const call = `paint(${JSON.stringify(source)}, ${size}, ${JSON.stringify(numbers)}, ${rounds})`;
      const bytes = new Uint8Array(Buffer.from(await page.evaluate<string>(call), 'base64'));
      return new Picture(size, size, new Float32Array(bytes.buffer));
    },
    close: () => browser.close(),
  };
}

/** The same with a quarter of the pixels. */
export function halved({ width, height, data }: Shot): Shot {
  const small = new Picture(width >> 1, height >> 1);
  for (let to = 0; to < small.data.length; to++) {
    const [part, pixel] = [to % 4, to >> 2];
    const from = (2 * Math.floor(pixel / small.width) * width + 2 * (pixel % small.width)) * 4 + part;
    for (const at of [from, from + 4, from + width * 4, from + width * 4 + 4])
      small.data[to] = (small.data[to] as number) + (data[at] as number) / 4;
  }
  return small;
}

/** How a lens draws what it isn't set to: the distance in metres that is sharp, and the discs of what is far, in widths. */
export interface Lens {
  focus: number;
  blur: number;
}

/** The same through a lens. Whatever is brighter than white becomes a bright disc, as in a photo. */
export function through({ width, height, data }: Shot, { focus, blur }: Lens): Picture {
  const discs = new Float32Array(width * height).map((_, at) =>
    Math.max(0.5, blur * width * Math.abs(1 - focus / Math.max(0.3, data[at * 4 + 3] as number))),
  );
  const largest = Math.ceil(discs.reduce((most, disc) => Math.max(most, disc), 0));
  const offsets: [number, number, number][] = [[0, 0, 0]];
  const count = clamp(largest * largest * 3, 8, 220);
  for (let step = 1; step <= count; step++) {
    const [far, turn] = [largest * Math.sqrt(step / count), step * 2.39996];
    offsets.push([Math.round(far * Math.cos(turn)), Math.round(far * Math.sin(turn)), far]);
  }
  const out = new Picture(width, height);
  for (let y = 0, to = 0; y < height; y++) {
    for (let x = 0; x < width; x++, to += 4) {
      let [red, green, blue, all] = [0, 0, 0, 0];
      const own = discs[to / 4] as number;
      for (const [dx, dy, far] of offsets) {
        const from = clamp(y + dy, 0, height - 1) * width + clamp(x + dx, 0, width - 1);
        // What is farther away never spreads over what is near and sharp.
        const other = discs[from] as number;
        const disc = (data[from * 4 + 3] as number) > (data[to + 3] as number) ? Math.min(other, own) : other;
        const share = clamp(disc - far + 1) / (disc * disc);
        if (share === 0) continue;
        red += (data[from * 4] as number) * share;
        green += (data[from * 4 + 1] as number) * share;
        blue += (data[from * 4 + 2] as number) * share;
        all += share;
      }
      out.data[to] = red / all;
      out.data[to + 1] = green / all;
      out.data[to + 2] = blue / all;
      out.data[to + 3] = 1;
    }
  }
  return out;
}
