import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { clamp } from '../../server/art/kit/color.ts';
import { Picture } from '../../server/art/kit/picture.ts';
import { chromium as executable } from '../../tests/chromium.ts';

const here = import.meta.dirname;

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
  await page.addScriptTag({ path: join(here, 'browser.mjs') });
  return {
    async shoot(place: string, numbers: Record<string, number>, size: number, rounds: number): Promise<Shot> {
      const read = (name: string): string =>
        readFileSync(join(here, `${name}.glsl`), 'utf8').replace(/^#include (\w+)$/gm, (_, other: string) =>
          read(other),
        );
      // Numbers in capitals are known before the shader is translated: what they rule out costs nothing.
      const known = Object.entries(numbers).filter(([name]) => name === name.toUpperCase());
      const fixed = known.map(([name, value]) => `#define ${name} ${value}\n`).join('');
      const head = `#version 300 es\nprecision highp float;\nprecision highp int;\n${fixed}`;
      const source = `${head}${read('kit')}${read(place)}${frame}`;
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

/** The same without the grain of light that was followed by chance: a mean of near pixels that are alike. */
export function calmed({ width, height, data }: Shot): Shot {
  const calm = new Picture(width, height);
  for (let y = 0, to = 0; y < height; y++) {
    for (let x = 0; x < width; x++, to += 4) {
      let [red, green, blue, all] = [0, 0, 0, 0];
      const own = (data[to] as number) + 2 * (data[to + 1] as number) + 0.02;
      const far = data[to + 3] as number;
      for (let dy = -3; dy <= 3; dy++) {
        for (let dx = -3; dx <= 3; dx++) {
          const from = (clamp(y + dy, 0, height - 1) * width + clamp(x + dx, 0, width - 1)) * 4;
          const off = ((data[from] as number) + 2 * (data[from + 1] as number) + 0.02) / own;
          const step = Math.abs((data[from + 3] as number) / far - 1);
          const share = Math.exp(-((Math.log(off) / 1.1) ** 2) - (step / 0.06) ** 2 - (dx * dx + dy * dy) / 8);
          red += (data[from] as number) * share;
          green += (data[from + 1] as number) * share;
          blue += (data[from + 2] as number) * share;
          all += share;
        }
      }
      calm.data.set([red / all, green / all, blue / all, far], to);
    }
  }
  return calm;
}

/** The same with more pixels, for what the lens blurs anyway. */
export function enlarged({ width, height, data }: Shot, size: number): Shot {
  const large = new Picture(size, size);
  for (let y = 0, to = 0; y < size; y++) {
    const down = clamp(((y + 0.5) * height) / size - 0.5, 0, height - 1.001);
    for (let x = 0; x < size; x++) {
      const across = clamp(((x + 0.5) * width) / size - 0.5, 0, width - 1.001);
      const [u, v] = [across % 1, down % 1];
      const from = (Math.floor(down) * width + Math.floor(across)) * 4;
      for (let part = 0; part < 4; part++, to++) {
        const above = (data[from + part] as number) * (1 - u) + (data[from + 4 + part] as number) * u;
        const below = from + width * 4 + part;
        large.data[to] = above * (1 - v) + ((data[below] as number) * (1 - u) + (data[below + 4] as number) * u) * v;
      }
    }
  }
  return large;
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
  // Plain numbers in flat arrays: these loops take most of the time.
  const count = clamp(largest * largest * 3, 8, 900);
  const [across, down, off] = [new Int32Array(count + 1), new Int32Array(count + 1), new Float32Array(count + 1)];
  for (let step = 1; step <= count; step++) {
    const [far, turn] = [largest * Math.sqrt(step / count), step * 2.39996];
    across[step] = Math.round(far * Math.cos(turn));
    down[step] = Math.round(far * Math.sin(turn));
    off[step] = far;
  }
  const out = new Picture(width, height);
  for (let y = 0, to = 0; y < height; y++) {
    for (let x = 0; x < width; x++, to += 4) {
      let red = 0;
      let green = 0;
      let blue = 0;
      let all = 0;
      const own = discs[to / 4] as number;
      const distance = data[to + 3] as number;
      for (let step = 0; step <= count; step++) {
        const column = x + (across[step] as number);
        const row = y + (down[step] as number);
        const inside = column < 0 ? 0 : column >= width ? width - 1 : column;
        const from = (row < 0 ? 0 : row >= height ? height - 1 : row) * width + inside;
        // What is farther away never spreads over what is near and sharp.
        let disc = discs[from] as number;
        if (disc > own && (data[from * 4 + 3] as number) > distance) disc = own;
        const reach = disc - (off[step] as number) + 1;
        if (reach <= 0) continue;
        const share = Math.min(reach, 1) / (disc * disc);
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
