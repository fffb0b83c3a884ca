import { smooth } from '../../../art/kit/color.ts';
import { clouds, noise } from '../../../art/kit/random.ts';
import type { Vector } from './head.ts';
import type { Sheet } from './surface.ts';

/** How a hat sits: where its lower edge lies on the forehead, how far it is tilted back, and how wide it is there. */
export interface Fit {
  /** In centimetres. */
  up: number;
  middle: number;
  /** In radians; more lies lower at the back. */
  tilt: number;
  /** How far it leans to the side, in radians. */
  lean?: number;
  half: readonly [across: number, deep: number];
}

const round = (u: number): readonly [sin: number, cos: number] => [
  Math.sin(2 * Math.PI * u),
  Math.cos(2 * Math.PI * u),
];

/** From the hat's own place onto the head. */
export const onHead =
  ({ up, middle, tilt, lean = 0 }: Fit) =>
  (x: number, y: number, z: number): Vector => {
    const [sin, cos] = [Math.sin(tilt), Math.cos(tilt)];
    // It turns around its front edge, and around the middle of the head.
    const [high, deep] = [up + y * cos + (z - 8) * sin, middle + 8 + (z - 8) * cos - y * sin];
    return [x * Math.cos(lean) + high * Math.sin(lean), high * Math.cos(lean) - x * Math.sin(lean), deep];
  };

/** A wall that bends into a top: how far out and how high, from the brim to the middle of the top. */
function rounded(v: number, corners: number): readonly [out: number, high: number] {
  const [cos, sin] = [Math.cos((v * Math.PI) / 2), Math.sin((v * Math.PI) / 2)];
  const far = 1 / (cos ** corners + sin ** corners) ** (1 / corners);
  return [far * cos, far * sin];
}

export interface Felt {
  high: number;
  brim: number;
  /** How far the brim rises at the sides, and sinks at the front. */
  sides: number;
  front: number;
  back: number;
  /** How much narrower the top is, and how deep its dent and the pinch at the front are. */
  taper: number;
  dent: number;
  pinch: number;
  corners: number;
  band: number;
  /** How far the tip leans to a side and back. */
  lean?: number;
}

/** A hat with a brim. Its parts are of stuff 0, the band is 1. */
export function brimmed(fit: Fit, felt: Felt): Sheet[] {
  const put = onHead(fit);
  const [wide, deep] = fit.half;
  const { high, brim, sides, front, back, taper, dent, pinch, corners, band, lean = 0 } = felt;
  const crown = (u: number, v: number, more: number): Vector => {
    const [sin, cos] = round(u);
    const [out, up] = rounded(v, corners);
    const narrow = out * (1 - taper * up);
    let [x, z] = [(wide + more) * narrow * sin, (deep + more) * narrow * cos];
    const top = smooth(0.55, 0.98, up);
    const held = pinch * smooth(0.3, 0.95, up) * smooth(-1, deep * 0.85, z);
    x *= 1 - held;
    // Hands have shaped it.
    const uneven = 0.5 * up * (clouds(sin * 1.6 + 5, cos * 1.6 + up * 2, 1, 2) - 0.5);
    x += uneven * sin * 2;
    z += uneven * cos * 2;
    const hollow = dent * top * Math.exp(-((x / (wide * 0.36)) ** 2) - ((z + deep * 0.05) / (deep * 0.62)) ** 4);
    const aside = lean * up ** 2.5;
    return put(x + aside, up * high * (1 + 0.05 * cos * out) - hollow, z - aside);
  };
  const edge = (u: number, v: number): Vector => {
    const [sin, cos] = round(u);
    const bend = Math.max(0, v) ** 1.7;
    const y = sides * bend * sin ** 2 - front * bend * Math.max(0, cos) ** 2 + back * bend * Math.max(0, -cos) ** 2;
    return put((wide + brim * v) * sin, y, (deep + brim * v * (cos > 0 ? 0.95 : 0.9)) * cos);
  };
  const rim = (u: number, v: number): Vector => {
    const [sin, cos] = round(u);
    const [x, y, z] = edge(u, 1);
    const angle = 2 * Math.PI * v;
    return [x - 0.13 * Math.cos(angle) * sin, y + 0.13 * Math.sin(angle), z - 0.13 * Math.cos(angle) * cos];
  };
  return [
    { parts: [120, 56], at: (u, v) => crown(u, v, 0), stuff: 0 },
    // It begins within the crown, or light would come in beside the forehead.
    { parts: [120, 16], at: (u, v) => edge(u, v * 1.18 - 0.18), stuff: 0, isBrim: true },
    { parts: [160, 6], at: rim, stuff: 0, isBrim: true },
    {
      parts: [120, 6],
      at: (u, v) => {
        const [x, y, z] = crown(u, v * band, 0.14 + 0.1 * Math.sin(Math.PI * v));
        return [x, y, z];
      },
      stuff: 1,
    },
  ];
}

/** A knitted cap; its turned-up edge is 1. */
export function knitted(fit: Fit, high: number, cuff: number, slouch: number): Sheet[] {
  const put = onHead(fit);
  const [wide, deep] = fit.half;
  return [
    {
      parts: [120, 40],
      at: (u, v) => {
        const [sin, cos] = round(u);
        const [out, up] = rounded(v, 2.25);
        const back = slouch * up ** 2;
        const fold = 1 + 0.1 * smooth(0.25, 0.7, up) * (clouds(sin * 2.2 + 3, cos * 2.2 + up * 1.5, 4, 2) - 0.5);
        return put(wide * out * sin * fold, up * high * (0.6 + 0.4 * fold), deep * out * cos * fold - back);
      },
      stuff: 0,
    },
    {
      parts: [120, 24],
      at: (u, v) => {
        const [sin, cos] = round(u);
        const out = Math.min(1, 2.4 * Math.sin(Math.PI * v)) ** 0.6;
        const y = v;
        const lean = 1 - (0.1 * y * cuff) / high;
        return put((wide * lean + 0.75 * out) * sin, y * cuff, (deep * lean + 0.75 * out) * cos);
      },
      stuff: 1,
    },
  ];
}

/** Fur is never even: a round roll of it around the head, or a ball. */
const shaggy = (a: number, b: number, c: number) =>
  0.9 * (noise(a, b, c) - 0.5) + 0.6 * (noise(a * 2.7, b * 2.7, c + 3) - 0.5);

/** A ball of fur or wool. */
export const pompom = (middle: Vector, radius: number, stuff: number): Sheet => ({
  parts: [90, 60],
  at: (u, v) => {
    const [sin, cos] = round(u);
    const [out, up] = [Math.sin(Math.PI * v), -Math.cos(Math.PI * v)];
    const far = radius * (1 + 0.16 * shaggy(sin * out * 7 + 20, cos * out * 7 + 20 + up * 5, 2));
    return [middle[0] + far * out * sin, middle[1] + far * up, middle[2] + far * out * cos];
  },
  stuff,
});

/** A pointed cap of plush that falls to one side: plush is 0, the fur at its edge and at its tip 1. */
export function pointed(fit: Fit, high: number, side: number): Sheet[] {
  const put = onHead(fit);
  const [wide, deep] = fit.half;
  const steps = 60;
  const long = 33 * high;
  const path: [x: number, y: number, turn: number][] = [[0, 1, 0]];
  for (let step = 1; step <= steps; step++) {
    const [x, y] = path[step - 1] as [number, number, number];
    const turn = 2.75 * smooth(0.2, 0.72, step / steps);
    path.push([x + (Math.sin(turn) * long) / steps, y + (Math.cos(turn) * long) / steps, turn]);
  }
  const along = (v: number) => {
    const at = Math.min(steps - 1e-6, v * steps);
    const [a, b] = [path[Math.floor(at)], path[Math.floor(at) + 1]] as [number[], number[]];
    return [0, 1, 2].map((part) => (a[part] as number) + ((b[part] as number) - (a[part] as number)) * (at % 1)) as [
      number,
      number,
      number,
    ];
  };
  const cone = (u: number, v: number): Vector => {
    const [sin, cos] = round(u);
    const [x, y, turn] = along(v);
    const thin = (1 - v ** 1.25) * 0.97 + 0.03;
    const fold = 1 + 0.3 * smooth(0.05, 0.35, v) * (clouds(sin * 2.4 + 4, cos * 2.4 + v * 8, 5, 2) - 0.5);
    const [aside, ahead] = [wide * thin * sin * fold, deep * thin * cos * fold];
    return put(side * (x + aside * Math.cos(turn)), y - aside * Math.sin(turn), ahead);
  };
  const [tx, ty] = along(1);
  return [
    { parts: [100, 90], at: cone, stuff: 0 },
    {
      parts: [240, 40],
      at: (u, v) => {
        const [sin, cos] = round(u);
        const angle = 2 * Math.PI * v;
        const thick =
          1.15 * (1 + 0.22 * shaggy(sin * 16 + 40 + 2 * Math.cos(angle), cos * 16 + 40 + 2 * Math.sin(angle), 1));
        const [out, up] = [thick * Math.cos(angle), 2.5 * Math.sin(angle) * (0.92 + 0.08 * thick)];
        return put((wide + 0.5 + out) * sin, 2.1 + up, (deep + 0.5 + out) * cos);
      },
      stuff: 1,
    },
    pompom(put(side * tx, ty - 2, 0), 3.1, 1),
  ];
}

/** A cap with a peak: cloth is 0, the peak 1. */
export function peaked(fit: Fit, high: number): Sheet[] {
  const put = onHead(fit);
  const [wide, deep] = fit.half;
  const half = 1.2;
  return [
    {
      parts: [120, 40],
      at: (u, v) => {
        const [sin, cos] = round(u);
        const [out, up] = rounded(v, 2.5);
        // The front stands up.
        const front = Math.max(0, cos) ** 2;
        const dent = 1 + 0.02 * (clouds(sin * 2 + 9, cos * 2 + up * 2, 2, 2) - 0.5);
        return put(
          wide * out * sin * dent,
          up * high * (1 + 0.06 * front),
          deep * out ** (1 - 0.25 * front) * cos * dent,
        );
      },
      stuff: 0,
    },
    {
      parts: [120, 16],
      at: (u, v) => {
        // Over the peak from one side to the other, and back below it.
        const isBelow = u >= 0.5;
        const share = isBelow ? 2 - 2 * u : 2 * u;
        const angle = (1 - share * 2) * half;
        const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
        const far = 7.6 * v * Math.max(0, 1 - (Math.abs(angle) / half) ** 3.2) ** 0.6;
        const [x, z] = [wide * sin * (1 - 0.02 * v), deep * cos + far];
        const bend = (-0.034 * x * x * far) / 7.6;
        return put(x, 0.5 + bend - 0.66 * far - (isBelow ? 0.3 * (1 - v * 0.6) : 0), z);
      },
      stuff: 1,
    },
    {
      parts: [24, 6],
      at: (u, v) => {
        const [sin, cos] = round(u);
        return put(
          0.75 * Math.sin((v * Math.PI) / 2) * sin,
          high + 0.05 + 0.35 * Math.cos((v * Math.PI) / 2),
          0.75 * Math.sin((v * Math.PI) / 2) * cos,
        );
      },
      stuff: 0,
    },
  ];
}

/** A cone of card with a small ball on top. */
export function cone(fit: Fit, high: number): Sheet[] {
  const put = onHead(fit);
  const [wide, deep] = fit.half;
  return [
    {
      parts: [90, 30],
      at: (u, v) => {
        const [sin, cos] = round(u);
        return put(wide * (1 - v) * sin, v * high - 0.5 * cos * (1 - v), deep * (1 - v) * cos);
      },
      stuff: 0,
    },
    pompom(put(0, high + 0.3, 0), 1.7, 1),
  ];
}

/** A ring with points, all of metal; pearls are 1. */
export function crowned(fit: Fit, high: number): Sheet[] {
  const put = onHead(fit);
  const [wide, deep] = fit.half;
  const points = 9;
  const top = (u: number) => {
    const share = Math.abs(((u * points + 0.5) % 1) - 0.5) * 2;
    return high * (0.42 + 0.58 * (1 - share) ** 1.35);
  };
  const wall = (more: number) => (u: number, v: number) => {
    const [sin, cos] = round(u);
    const y = v * top(u);
    const out = 1 + 0.022 * y;
    return put((wide + more) * out * sin, y, (deep + more) * out * cos);
  };
  const ring = (y: number, thick: number): Sheet => ({
    parts: [140, 10],
    at: (u, v) => {
      const [sin, cos] = round(u);
      const angle = 2 * Math.PI * v;
      const out = 0.1 + thick * Math.cos(angle);
      return put((wide + out) * sin, y + thick * Math.sin(angle), (deep + out) * cos);
    },
    stuff: 0,
    isBrim: true,
  });
  const pearls = Array.from({ length: points }, (_, at): Sheet => {
    const u = at / points;
    const [x, y, z] = wall(0)(u, 1);
    return {
      parts: [16, 10],
      at: (a, b) => {
        const [sin, cos] = round(a);
        const [out, up] = [Math.sin(Math.PI * b), -Math.cos(Math.PI * b)];
        return [x + 0.5 * out * sin, y + 0.3 + 0.5 * up, z + 0.5 * out * cos];
      },
      stuff: 1,
      isBrim: true,
    };
  });
  return [{ parts: [270, 10], at: wall(0), stuff: 0 }, ring(0.1, 0.32), ring(1.9, 0.2), ...pearls];
}
