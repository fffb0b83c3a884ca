import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { rise, solve } from '../tools/faces/rubber.ts';

/** Into how many squares the longer side of a photo is parted to tell whether its ground is plain. */
const squares = 64;
/** How much a plain ground may change from one square to the next, in bytes, and how much within one. */
const [mostStep, mostGrain] = [9, 7];
/** The share of squares that may be otherwise: a lock beside a stroke, or a spot on the wall. */
const mostOdd = 0.012;

/** Whether all that is left of a photo is a plain wall or a calm sky, but for such a share of it. */
export function isPlain({ data, width: w, height: h }: Photo, hole: Mask, most = mostOdd): boolean {
  const side = Math.ceil(Math.max(w, h) / squares);
  const [across, down] = [Math.floor(w / side), Math.floor(h / side)];
  const colours = new Float32Array(across * down * 3).fill(-1);
  let [all, odd] = [0, 0];
  for (let square = 0; square < across * down; square++) {
    const from = Math.floor(square / across) * side * w + (square % across) * side;
    const [sums, squared] = [
      [0, 0, 0],
      [0, 0, 0],
    ];
    let isOpen = false;
    for (let at = 0; at < side * side; at++) {
      const spot = from + Math.floor(at / side) * w + (at % side);
      if ((hole[spot] as number) > 0) isOpen = true;
      for (let part = 0; part < 3; part++) {
        const value = data[spot * 3 + part] as number;
        sums[part] = (sums[part] as number) + value;
        squared[part] = (squared[part] as number) + value * value;
      }
    }
    if (isOpen) continue;
    all++;
    let isOdd = false;
    for (let part = 0; part < 3; part++) {
      const own = (sums[part] as number) / side ** 2;
      colours[square * 3 + part] = own;
      if ((squared[part] as number) / side ** 2 - own * own > mostGrain ** 2) isOdd = true;
      for (const beside of [square % across ? square - 1 : -1, square - across]) {
        const other = colours[beside * 3 + part] ?? -1;
        if (other >= 0 && Math.abs(other - own) > mostStep) isOdd = true;
      }
    }
    if (isOdd) odd++;
  }
  return all > across * down * 0.12 && odd <= all * most;
}

/** The light on a wall as a sheet that is bent as little as possible, held at places all over what is seen of it. */
function sheetOver({ data, width: w, height: h }: Photo, hole: Mask): Float32Array {
  const side = Math.ceil(Math.max(w, h) / 12);
  const sums = new Map<number, number[]>();
  for (let at = 0; at < w * h; at++) {
    if ((hole[at] as number) > 0) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const square = Math.floor(y / side) * 12 + Math.floor(x / side);
    const sum = sums.get(square) ?? [0, 0, 0, 0, 0, 0];
    for (const [part, value] of [1, x / w, y / w, data[at * 3], data[at * 3 + 1], data[at * 3 + 2]].entries())
      sum[part] = (sum[part] as number) + (value as number);
    sums.set(square, sum);
  }
  const held = [...sums.values()]
    .filter(([count = 0]) => count > 4)
    .map((sum) => sum.map((value) => value / (sum[0] as number)));
  const bend = (one: readonly number[], x: number, y: number) =>
    rise(((one[1] as number) - x) ** 2 + ((one[2] as number) - y) ** 2);
  const rows = held.map((one, at) => [
    ...held.map((other, turn) => (turn === at ? 1e-3 : bend(other, one[1] as number, one[2] as number))),
    ...one,
  ]);
  const level = [0, 1, 2].map((part) => [...held.map((one) => one[part] as number), 0, 0, 0, 0, 0, 0]);
  const weights = solve([...rows, ...level]);
  const sheet = new Float32Array(w * h * 3);
  for (let at = 0; at < w * h; at++) {
    const [x, y] = [(at % w) / w, Math.floor(at / w) / w];
    const pulls = [...held.map((one) => bend(one, x, y)), 1, x, y];
    for (let part = 0; part < 3; part++) {
      let sum = 0;
      for (let turn = 0; turn < pulls.length; turn++)
        sum += (pulls[turn] as number) * ((weights[turn] as number[])[part] as number);
      sheet[at * 3 + part] = sum;
    }
  }
  return sheet;
}

/** By how much that is off beside a hole runs out into it, as warmth would in a plate. */
function runIn(photo: Photo, hole: Mask): Photo {
  const { width: w, height: h } = photo;
  const sheet = sheetOver(photo, hole);
  const inside: number[] = [];
  const off = sheet.map((value, at) => (hole[Math.floor(at / 3)] ? 0 : (photo.data[at] as number) - value));
  for (let at = 0; at < w * h; at++) if (hole[at]) inside.push(at);
  for (let round = 0; round < 300; round++)
    for (const at of inside) {
      const [x, y] = [at % w, Math.floor(at / w)];
      const left = (x ? at - 1 : at + 1) * 3;
      const right = (x < w - 1 ? at + 1 : at - 1) * 3;
      const up = (y ? at - w : at + w) * 3;
      const down = (y < h - 1 ? at + w : at - w) * 3;
      for (let part = 0; part < 3; part++) {
        const own = off[at * 3 + part] as number;
        const sides = (off[left + part] as number) + (off[right + part] as number);
        const ends = (off[up + part] as number) + (off[down + part] as number);
        off[at * 3 + part] = own + 1.85 * ((sides + ends) / 4 - own);
      }
    }
  return { width: w, height: h, data: Uint8ClampedArray.from(sheet, (value, at) => value + (off[at] as number)) };
}

/**
 * A plain wall or a calm sky that goes on where a hole is, with its own grain, however large the hole. Nothing where the
 * ground isn't plain: there, pieces of it show less.
 */
export async function plainGround(photo: Photo, taken: Mask): Promise<{ photo: Photo; hole: Mask } | undefined> {
  const { width: w, height: h } = photo;
  const by = Math.max(w, h) / 200;
  // The light around somebody would stay as their outline, and so would loose hair.
  const hole = soften(grow(taken, w, h, by * 4), w, h, by).map((value, at) => Math.max(value, taken[at] as number));
  if (!isPlain(photo, hole)) return undefined;
  const small = await resize(photo, w / by, h / by);
  const open = await resizeMask(hole, photo, small.width, small.height);
  const ground = await resize(runIn(small, open), w, h);
  const known = [...hole.keys()].filter((at) => !hole[at]);
  const data = photo.data.slice();
  for (let part = 0; part < 3; part++) {
    const [plane, wide] = [new Float32Array(w * h), new Float32Array(w * h)];
    for (let at = 0; at < w * h; at++) {
      plane[at] = photo.data[at * 3 + part] as number;
      wide[at] = ground.data[at * 3 + part] as number;
    }
    // Steps of one byte would show on a calm wall.
    const [calm, even] = [soften(plane, w, h, 2), soften(wide, w, h, by)];
    for (let at = 0; at < w * h; at++) {
      const cover = hole[at] as number;
      if (!cover) continue;
      const from = known[(Math.imul(at + 1, 0x9e3779b1) >>> 0) % known.length] as number;
      const grain = Math.max(-mostGrain, Math.min(mostGrain, (plane[from] as number) - (calm[from] as number)));
      data[at * 3 + part] = (plane[at] as number) * (1 - cover) + ((even[at] as number) + grain) * cover;
    }
  }
  return { photo: { ...photo, data }, hole };
}
