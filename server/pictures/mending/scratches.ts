import { fork } from 'node:child_process';
import { join } from 'node:path';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, mean } from '../base/planes.ts';
import { levels } from '../base/tone.ts';

/** Into so many directions scratches are looked for. */
const directions = 90;

/**
 * Fine scratches: thin lines, lighter or darker than both of their sides, that run on straight for longer than hair or a
 * seam does. Each pixel alone may be as faint as the film's grain.
 */
function scratchesIn(photo: Photo): Mask {
  const { width: w, height: h, data } = photo;
  const longest = Math.max(w, h);
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(data, at * 3);
  const [dark, bright] = levels(photo, [0.01, 0.99]) as [number, number];
  const least = (bright - dark) * 0.025;
  const half = Math.round(longest / 22);
  const mayMiss = Math.round(half * 0.36);
  const aside = Math.max(2, longest / 340);
  const [found, stripes] = [new Float32Array(w * h), new Float32Array(w * h)];
  const [isThin, isMiddle] = [new Uint8Array(w * h), new Uint8Array(w * h)];
  for (let turn = 0; turn < directions * 2; turn++) {
    const angle = (Math.floor(turn / 2) * Math.PI) / directions;
    const sign = turn % 2 ? 1 : -1;
    const [dx, dy] = [Math.cos(angle), Math.sin(angle)];
    const side = Math.round(dx * aside) * w - Math.round(dy * aside);
    const reach = Math.abs(side);
    for (let at = reach; at < light.length - reach; at++) {
      const own = (light[at] as number) * sign - least;
      isThin[at] = own > (light[at + side] as number) * sign && own > (light[at - side] as number) * sign ? 1 : 0;
    }
    const steps = Int32Array.from({ length: 2 * half + 1 }, (_, step) => {
      const far = step - half;
      return Math.round(dy * far) * w + Math.round(dx * far);
    });
    const middles: number[] = [];
    isMiddle.fill(0);
    for (let at = 0; at < light.length; at++) {
      if (!isThin[at]) continue;
      let missed = 0;
      for (let step = 0; step < steps.length && missed <= mayMiss; step++)
        if (!isThin[at + (steps[step] as number)]) missed++;
      if (missed > mayMiss) continue;
      middles.push(at);
      isMiddle[at] = 1;
    }
    // Several side by side are stripes of cloth, strings or a fence.
    const across = Int32Array.from({ length: Math.round(longest / 10) }, (_, far) => {
      const out = far + 2 * aside;
      return Math.round(dx * out) * w - Math.round(dy * out);
    });
    for (const at of middles) {
      let [others, last] = [0, -9];
      for (let far = 0; far < across.length && others < 2; far++) {
        const beside = across[far] as number;
        if (!isMiddle[at + beside] && !isMiddle[at - beside]) continue;
        if (far - last > aside) others++;
        last = far;
      }
      const mask = others < 2 ? found : stripes;
      for (const step of steps) if (isThin[at + step]) mask[at + step] = 1;
    }
  }
  // In a direction a little beside their own, not all stripes are seen.
  const near = mean(stripes, w, h, 1);
  for (let at = 0; at < found.length; at++) if ((near[at] as number) > 0.3) found[at] = 0;
  return found;
}

/** Lets what lies around narrow holes run together in them. On faces that shows less than the best patch from elsewhere. */
export function runTogether(photo: Photo, holes: Mask): Photo {
  const { width: w, height: h } = photo;
  const data = photo.data.slice();
  const rays = [-1, 1, -w, w, -w - 1, w + 1, -w + 1, w - 1];
  for (let at = 0; at < w * h; at++) {
    if (!holes[at]) continue;
    let [red, green, blue, total] = [0, 0, 0, 0];
    for (const [turn, ray] of rays.entries()) {
      const step = turn < 4 ? 1 : 1.4;
      let [from, far] = [at + ray, step];
      for (; holes[from]; from += ray) far += step;
      if (from < 0 || from >= w * h) continue;
      const weight = 1 / far ** 3;
      total += weight;
      red += (photo.data[from * 3] as number) * weight;
      green += (photo.data[from * 3 + 1] as number) * weight;
      blue += (photo.data[from * 3 + 2] as number) * weight;
    }
    if (total) data.set([red / total, green / total, blue / total], at * 3);
  }
  smoothen(data, holes, w, h);
  return { ...photo, data };
}

/** What comes from each side would be seen as a star: each place becomes the mean of those around it. */
function smoothen(data: Uint8ClampedArray, holes: Mask, w: number, h: number): void {
  const open: number[] = [];
  for (let y = 1; y < h - 1; y++) for (let x = 1; x < w - 1; x++) if (holes[y * w + x]) open.push((y * w + x) * 3);
  const values = new Float32Array(data);
  for (let round = 0; round < 24; round++)
    for (let turn = 0; turn < open.length; turn++) {
      const first = open[turn] as number;
      for (let at = first; at < first + 3; at++) {
        const beside = (values[at - 3] as number) + (values[at + 3] as number);
        const over = (values[at - 3 * w] as number) + (values[at + 3 * w] as number);
        values[at] = (beside + over) / 4;
      }
    }
  for (const first of open) for (let at = first; at < first + 3; at++) data[at] = values[at] as number;
}

export function withoutScratches(photo: Photo): Photo {
  const { width: w } = photo;
  const scratches = scratchesIn(photo);
  const holes = scratches.map((on, at) =>
    on || scratches[at - 1] || scratches[at + 1] || scratches[at - w] || scratches[at + w] ? 1 : 0,
  );
  return runTogether(photo, holes);
}

/** The same on another processor, while this one finds out whether anybody needs it. */
export function withoutScratchesAside(photo: Photo): { result(): Promise<Photo>; stop(): void } {
  const aside = fork(join(import.meta.dirname, 'scratches-aside.ts'), {
    execArgv: ['--import', 'tsx'],
    serialization: 'advanced',
  });
  const answer = new Promise<Photo>((resolve, reject) => {
    aside.once('message', (made: Photo) => resolve(made));
    aside.once('error', reject);
    aside.once('exit', () => reject(new Error('The process that takes scratches away has ended.')));
  });
  const made = answer.catch(() => undefined);
  aside.send(photo, () => undefined);
  return { result: async () => (await made) ?? withoutScratches(photo), stop: () => void aside.kill() };
}
