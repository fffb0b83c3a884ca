import { smooth } from '../../art/kit/color.ts';
import { clouds } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { ground, type Sheet } from '../techniques/ground.ts';
import { isFull, withMargin } from '../techniques/panel.ts';
import { unitOf } from '../techniques/study.ts';
import { watercolor as paint } from '../techniques/watercolor.ts';
import { byHand, type Work } from './by-hand.ts';

type Random = () => number;
const pick = <T>(random: Random, among: readonly T[]) => among[Math.floor(random() * among.length)] as T;

/** A drop of colour that has spread: uneven, and thinner in the middle. */
function blot(random: Random, x: number, y: number, r: number, fill: string, opacity: number): string {
  const corners = Array.from({ length: 14 }, (_, at) => {
    const [turn, far] = [(at / 14) * 2 * Math.PI, r * (0.78 + 0.4 * random())];
    return [x + far * Math.cos(turn), y + far * Math.sin(turn)] as const;
  });
  const path = corners.map(([px, py], at) => {
    const [nx, ny] = corners[(at + 1) % corners.length] as readonly [number, number];
    return `${at ? '' : `M${(px + nx) / 2} ${(py + ny) / 2}`}Q${nx} ${ny} ${(nx + (corners[(at + 2) % 14] as readonly [number, number])[0]) / 2} ${(ny + (corners[(at + 2) % 14] as readonly [number, number])[1]) / 2}`;
  });
  return `<path d="${path.join('')}Z" fill="${fill}" fill-opacity="${opacity}"/>`;
}

const leaf = (random: Random, x: number, y: number, turn: number, size: number, fill: string) =>
  `<path d="M0 0C22 -30 22 -74 0 -108C-22 -74 -22 -30 0 0Z" transform="translate(${x} ${y}) rotate(${turn}) scale(${size * (0.7 + 0.5 * random())} ${size})" fill="${fill}" fill-opacity="${0.45 + 0.35 * random()}"/>`;

function flower(random: Random, x: number, y: number, size: number, fill: string): string {
  const start = random() * 72;
  const petals = Array.from(
    { length: 5 },
    (_, at) =>
      `<path d="M0 0C-34 -18 -36 -62 -6 -66C2 -60 8 -70 16 -62C40 -48 28 -14 0 0Z" transform="rotate(${start + at * 72 + 10 * random()})" fill="${fill}" fill-opacity="${0.42 + 0.3 * random()}"/>`,
  );
  return `<g transform="translate(${x} ${y}) scale(${size})">${petals.join('')}<circle r="9" fill="#d9982f" fill-opacity=".8"/></g>`;
}

/** Each ground leaves the paper to be seen. */
const grounds: ((random: Random, sheet: Sheet) => string)[] = [
  (random, { w, h }) => {
    let out = '';
    for (let at = 0; at < 26; at++)
      out += blot(
        random,
        w * random(),
        h * 0.72 * random(),
        45 + 95 * random(),
        pick(random, ['#f29ab2', '#7fb8d8', '#f6c667', '#9fd0a8', '#c79ae0']),
        0.22 + 0.3 * random(),
      );
    for (let at = 0; at < 40; at++)
      out += leaf(
        random,
        w * random(),
        h * (0.62 + 0.4 * random()),
        random() * 160 - 80,
        0.7 + random(),
        pick(random, ['#5f9e7a', '#8cbf7f', '#3f7f7a']),
      );
    return out;
  },
  (random, { w, h }) => {
    let out = '';
    for (let at = 0; at < 30; at++)
      out += blot(
        random,
        w * (0.5 + 0.7 * (random() - 0.5)),
        h * (0.42 + 0.7 * (random() - 0.5)),
        90 + 160 * random(),
        pick(random, ['#5aa9d6', '#3f7fc0', '#8fd0d8', '#8a7fd0']),
        0.14 + 0.18 * random(),
      );
    for (let at = 0; at < 90; at++)
      out += blot(
        random,
        w * random(),
        h * random(),
        2 + 9 * random() ** 3,
        pick(random, ['#3f7fc0', '#5a5fb8', '#5aa9d6']),
        0.6,
      );
    return out;
  },
  (random, { w, h }) => {
    let out = '';
    for (let at = 0; at < 22; at++)
      out += blot(
        random,
        w * random(),
        h * (0.15 + 0.5 * random()),
        100 + 130 * random(),
        pick(random, ['#fbd08a', '#f7b08c', '#f6e0a0']),
        0.16 + 0.16 * random(),
      );
    for (let side = 0; side < 2; side++)
      for (let at = 0; at < 13; at++) {
        const [x, y] = [w * (side ? 1 - 0.17 * random() : 0.17 * random()), h * (0.04 + 0.075 * at)];
        out +=
          leaf(random, x, y, random() * 360, 0.8, pick(random, ['#7fa86a', '#557f5f'])) +
          flower(
            random,
            x + 50 * (random() - 0.5),
            y,
            0.75 + 0.5 * random(),
            pick(random, ['#e0527a', '#f08a5a', '#d86ab0', '#f2b24a']),
          );
      }
    return out;
  },
  (random, { w, h }) => {
    let out = '';
    const colours = ['#f28c8c', '#f6b56a', '#f4e07a', '#8fcf9a', '#74b8e0', '#a08fdc'];
    for (const [at, fill] of colours.entries())
      for (let step = 0; step < 9; step++)
        out += blot(
          random,
          (w * (step + 0.3 + 0.5 * random())) / 9,
          h * (0.08 + 0.115 * at) + 40 * Math.sin(step),
          75 + 40 * random(),
          fill,
          0.26,
        );
    for (let at = 0; at < 60; at++)
      out += blot(random, w * random(), h * random(), 2 + 8 * random() ** 3, pick(random, colours), 0.7);
    return out;
  },
];

/** How much of a picture is painted: a wide, ragged field whose edge wanders. */
function field(w: number, h: number, turn: number): Mask {
  const unit = Math.sqrt(w * h) / 1000;
  const mask = new Float32Array(w * h);
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const far = (Math.abs(x / w - 0.5) / 0.44) ** 4 + (Math.abs(y / h - 0.5) / 0.45) ** 4;
      const sway = clouds(x / unit / 90, y / unit / 90, 3 + turn, 4) - 0.5;
      mask[at] = smooth(1.02, 0.94, far ** 0.25 + 0.3 * sway);
    }
  return mask;
}

async function made({ people, isAway, finer, coarse, turn, random }: Work): Promise<Photo> {
  const isCut = isAway && !isFull(people.mask);
  const { photo, mask, faces } = isCut ? people : await withMargin(people, 0.96);
  const { width: w, height: h } = photo;
  const strew = grounds[turn] as (typeof grounds)[0];
  const behind = await ground(
    photo,
    (sheet) => `<rect width="${sheet.w}" height="${sheet.h}" fill="#fffdf8"/>${strew(random, sheet)}`,
  );
  // Towards the lower edge people end in loose strokes, and around them the paper stays free.
  const around = isCut ? undefined : field(w, h, turn);
  const shown = mask.map((value, at) =>
    // Flowers grow behind people, also where the painted field ends on them.
    around ? Math.max(value, around[at] as number) : value * smooth(1, 0.86, at / w / h),
  );
  const halo = soften(shown, w, h, 26 * unitOf(photo));
  for (let at = 0; at < w * h; at++) {
    const free = 0.85 * smooth(0.05, 0.5, halo[at] as number);
    for (let part = at * 3; part < at * 3 + 3; part++)
      behind.data[part] = (behind.data[part] as number) * (1 - free) + 253 * free;
  }
  return paint({ photo: layOver(behind, photo, shown), mask, faces }, { finer, coarse });
}

export const watercolor = byHand(({ people, finer, coarse }) => paint(people, { finer, coarse }), made);
