import { clamp } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { levels } from '../base/tone.ts';

interface Line {
  /** Its pixels, one in each row or column. */
  places: number[];
  /** The step across it. */
  across: number;
}

/** The most lines that are followed in each direction. */
const most = 8;

/** Light lines that run on for at least a third of the photo, from row to row. `along` and `across` are steps in the photo. */
function linesIn(
  light: Float32Array,
  [wide, high]: [number, number],
  along: number,
  across: number,
  far: number,
): Line[] {
  const score = new Float32Array(wide * high).fill(-20);
  for (let y = 0; y < high; y++)
    for (let x = far; x < wide - far; x++) {
      const at = y * along + x * across;
      const beside = Math.max(light[at - far * across] as number, light[at + far * across] as number);
      score[y * wide + x] = clamp((light[at] as number) - beside, -12, 22) - 6;
    }
  const lines: Line[] = [];
  const [sum, from] = [new Float32Array(wide * high), new Int8Array(wide * high)];
  while (lines.length < most) {
    let best = 0;
    for (let at = 0; at < sum.length; at++) {
      let [before, step] = [0, 2];
      if (at >= wide)
        for (let dx = -1; dx <= 1; dx++) {
          const value = (sum[at - wide + dx] as number) - (dx ? 1 : 0);
          if (value > before) [before, step] = [value, dx];
        }
      sum[at] = before + (score[at] as number);
      from[at] = step;
      if ((sum[at] as number) > (sum[best] as number)) best = at;
    }
    const path = [best];
    for (let at = best; from[at] !== 2; path.push(at)) at += (from[at] as number) - wide;
    if (path.length < high * 0.33) break;
    for (const at of path) score.fill(-20, at - far, at + far + 1);
    lines.push({ places: path.map((at) => Math.floor(at / wide) * along + (at % wide) * across), across });
  }
  return lines;
}

const middleOf = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1] as number;
const shareOf = (values: number[], isSo: (value: number, at: number) => boolean) =>
  values.filter(isSo).length / values.length;

/**
 * Scratches that go through much of a photo, and the colour of the paper that shows in them. They cross one thing after the
 * other and keep their colour; stripes, blinds, wires and masts lie on one thing, or change with the light.
 */
export function longScratches(photo: Photo): { places: number[]; paper: number[]; count: number } | undefined {
  const { data, width: w, height: h } = photo;
  const [brightest] = levels(photo, [0.997]) as [number];
  const far = Math.max(3, Math.round(Math.max(w, h) / 170));
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(data, at * 3);
  const lines = [...linesIn(light, [w, h], w, 1, far), ...linesIn(light, [h, w], 1, w, far)].map((line) => {
    // A line that is not quite straight is lightest one pixel beside its path now and then.
    const places = line.places.map((at) =>
      [at - line.across, at + line.across].reduce(
        (best, next) => ((light[next] as number) > (light[best] as number) ? next : best),
        at,
      ),
    );
    const own = places.map((at) => light[at] as number);
    const [left, right] = [-far, far].map((step) =>
      line.places.map((at) => light[at + step * line.across] as number),
    ) as [number[], number[]];
    const middle = middleOf(own);
    const beside = left.map((value, at) => (value + (right[at] as number)) / 2).sort((a, b) => a - b);
    const colour = [0, 1, 2].map((part) => middleOf(places.map((at) => data[at * 3 + part] as number)));
    return {
      ...line,
      colour,
      isPaper: middle > brightest - 14 && shareOf(own, (value) => Math.abs(value - middle) < 14) > 0.7,
      isBetween: shareOf(left, (value, at) => Math.abs(value - (right[at] as number)) < 24) > 0.65,
      crossed:
        (beside[Math.floor(beside.length * 0.9)] as number) - (beside[Math.floor(beside.length * 0.1)] as number),
    };
  });
  const sure = lines.filter(({ isPaper, isBetween, crossed }) => isPaper && isBetween && crossed > 30);
  if (!sure.length) return undefined;
  const paper = [0, 1, 2].map((part) => middleOf(sure.map(({ colour }) => colour[part] as number)));
  const alike = lines.filter(
    ({ colour, isPaper }) => isPaper && colour.every((value, part) => Math.abs(value - (paper[part] as number)) < 16),
  );
  const places = alike.flatMap(({ places: line, across }) =>
    line.flatMap((at) => {
      const edge = Math.max(light[at - far * across] as number, light[at + far * across] as number);
      const least = edge + 0.25 * ((light[at] as number) - edge);
      const near = Array.from({ length: 2 * far - 1 }, (_, step) => at + (step - far + 1) * across);
      return near.filter((pixel) => (light[pixel] as number) > least);
    }),
  );
  return { places, paper, count: alike.length };
}
