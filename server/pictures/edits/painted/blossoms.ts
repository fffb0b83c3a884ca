import { clamp, smooth } from '../../../art/kit/color.ts';
import { noise, seeded } from '../../../art/kit/random.ts';
import { soften } from '../../base/planes.ts';
import { type Seen, shown } from '../../base/seen.ts';

export type Plant = 'rose' | 'daisy' | 'anemone' | 'bud' | 'leaf';

/** A flower as somebody would hold it: how far it looks to the right and down, and how far it is turned. */
export interface Pose {
  right: number;
  down: number;
  spin: number;
}

/** Pixels with their cover, in a square. */
export interface Grown {
  side: number;
  data: Uint8ClampedArray;
  cover: Float32Array;
}

/** A thin sheet that grows from the middle: it leaves it at one angle to the stem, and ends at another. */
interface Sheet {
  turn: number;
  from: number;
  to: number;
  long: number;
  wide: number;
  /** Where it is widest, in its length. */
  at: number;
  /** How round its end is. */
  blunt: number;
  base: number;
  lift: number;
  /** Bent around the stem, and not flat. */
  isRound: boolean;
  cup: number;
  ruffle: number;
  notch: number;
  colour: Seen;
  /** What it has at its base. */
  deep: Seen;
}

const sheet = { blunt: 2.2, at: 0.62, base: 0.04, lift: 0, isRound: false, cup: 0.1, ruffle: 0.02, notch: 0 };
const golden = Math.PI * (3 - Math.sqrt(5));

const darker = ([light, red, yellow]: Seen, by: number, richer = 1.25): Seen => [
  light - by,
  red * richer,
  yellow * richer,
];
const paler = ([light, red, yellow]: Seen, by: number): Seen => [Math.min(0.985, light + by), red * 0.8, yellow * 0.8];

const stamens: Seen = [0.8, 0.03, 0.145];
const pollen: Seen = [0.6, 0.06, 0.12];
const greens: readonly Seen[] = [
  [0.5, -0.06, 0.065],
  [0.58, -0.055, 0.05],
  [0.44, -0.05, 0.05],
];

type Random = () => number;

const plants: Record<Plant, (colour: Seen, random: Random) => Sheet[]> = {
  rose(colour, random) {
    const count = 30;
    return Array.from({ length: count }, (_, index) => {
      // The first lie outside and open, the last are the bud.
      const inner = index / (count - 1);
      const open = 1 - inner;
      return {
        ...sheet,
        turn: index * golden + (random() - 0.5) * 0.3,
        from: 0.15 + 1.15 * open ** 1.3,
        to: -0.25 + 1.8 * open ** 0.9,
        long: 0.42 + 0.46 * open + 0.05 * random(),
        wide: 0.2 + 0.3 * open ** 0.7,
        at: 0.62,
        blunt: 3.6,
        base: 0.02 + 0.03 * open,
        lift: 0.16 * inner,
        isRound: true,
        ruffle: 0.035 * open + 0.01,
        colour: paler(colour, 0.05 * open + 0.03 * random()),
        deep: darker(colour, 0.06 + 0.08 * inner),
      };
    });
  },
  daisy: (colour, random) =>
    [0, 1].flatMap((row) =>
      Array.from({ length: 17 }, (_, index) => ({
        ...sheet,
        turn: ((index + row / 2 + (random() - 0.5) * 0.35) * Math.PI * 2) / 17,
        from: 1.25 - row * 0.18,
        to: 1.65 + (random() - 0.5) * 0.3 - row * 0.1,
        long: 0.76 + 0.1 * random() - row * 0.06,
        wide: 0.105,
        at: 0.6,
        base: 0.14,
        lift: row * 0.03,
        cup: 0.5,
        notch: 0.05,
        colour: paler(colour, 0.02 * random()),
        deep: darker(colour, 0.08, 1.1),
      })),
    ),
  anemone: (colour, random) =>
    [0, 1].flatMap((row) =>
      Array.from({ length: 5 }, (_, index) => ({
        ...sheet,
        turn: ((index + row / 2 + (random() - 0.5) * 0.2) * Math.PI * 2) / 5,
        from: 1.05 - row * 0.25,
        to: 1.5 - row * 0.2 + (random() - 0.5) * 0.3,
        long: 0.84 - row * 0.14,
        wide: 0.42 - row * 0.05,
        at: 0.66,
        base: 0.05,
        lift: row * 0.04,
        cup: 0.22,
        ruffle: 0.04,
        notch: 0.06,
        colour: paler(colour, 0.04 * row),
        deep: darker(colour, 0.12),
      })),
    ),
  bud: (colour, random) =>
    Array.from({ length: 5 }, (_, index) => ({
      ...sheet,
      turn: (index * Math.PI * 2) / 5 + random() * 0.2,
      from: 0.9,
      to: 1.5,
      long: 0.85,
      wide: 0.36,
      cup: 0.3,
      notch: 0.1,
      colour: paler(colour, 0.03 * random()),
      deep: darker(colour, 0.1),
    })),
  leaf: (_, random) => [
    {
      ...sheet,
      turn: -Math.PI / 2,
      from: 1.2,
      to: 1.75 + 0.2 * random(),
      long: 1.75,
      wide: 0.36,
      at: 0.42,
      base: -0.9,
      cup: 0.5,
      ruffle: 0.03,
      colour: greens[Math.floor(random() * greens.length)] as Seen,
      deep: greens[2] as Seen,
    },
  ],
};

/** Small balls in the middle: how far out, and how large. */
const middles: Partial<Record<Plant, { reach: number; count: number; size: number; high: number }>> = {
  daisy: { reach: 0.23, count: 90, size: 0.032, high: 0.16 },
  anemone: { reach: 0.22, count: 46, size: 0.03, high: 0.2 },
  bud: { reach: 0.16, count: 9, size: 0.05, high: 0.2 },
};

const light = [-0.42, -0.62, 0.66] as const;
/** Pixels of a flower for each one that is shown. */
const finer = 2;

/** Lets a flower grow: petals in their own light and shade, as seen in a photo taken from close by. */
export function grown(plant: Plant, tint: Seen, across: number, pose: Pose, seed: number): Grown {
  const random = seeded(seed * 31 + 7);
  const side = Math.max(6, Math.ceil(across * 1.3));
  const large = side * finer;
  const scale = (across * finer) / 2;
  const [high, shine] = [new Float32Array(large * large).fill(-9), new Float32Array(large * large)];
  const colours = new Float32Array(large * large * 3);
  const [cosX, sinX] = [Math.cos(pose.right), Math.sin(pose.right)];
  const [cosY, sinY] = [Math.cos(pose.down), Math.sin(pose.down)];

  for (const one of plants[plant](tint, random)) {
    const { colour, deep } = one;
    const rows = Math.max(8, Math.ceil(one.long * scale * 1.5));
    const columns = Math.max(8, Math.ceil(one.wide * 2 * scale * 1.3));
    const [dx, dy] = [Math.cos(one.turn + pose.spin), Math.sin(one.turn + pose.spin)];
    const phase = random() * 6;
    const places = new Float32Array((columns + 1) * (rows + 1) * 3);
    for (let column = 0; column <= columns; column++) {
      const a = (column / columns) * 2 - 1;
      const length = one.long * (1 - one.notch * Math.exp(-((a / 0.3) ** 2)));
      let r = one.base;
      let z = one.lift;
      let before = 0;
      for (let row = 0; row <= rows; row++) {
        // Ends are round, so their rows lie closer.
        const s = Math.sin(((row / rows) * Math.PI) / 2);
        const step = (s - before) * length;
        before = s;
        const angle = one.from + (one.to - one.from) * s ** 1.3;
        r += Math.sin(angle) * step;
        z += Math.cos(angle) * step;
        const form =
          s < one.at
            ? Math.sin(((s / one.at) * Math.PI) / 2) ** 0.8
            : Math.sqrt(Math.max(0, 1 - ((s - one.at) / (1 - one.at)) ** one.blunt));
        const wide = one.wide * (0.08 + 0.92 * form) * a;
        const curl = one.ruffle * Math.sin(a * 4.2 + phase) * s ** 2;
        const up = z + one.cup * one.wide * a * a * form + curl;
        let x = r * dx - wide * dy;
        let y = r * dy + wide * dx;
        if (one.isRound) {
          const around = wide / Math.max(0.16, Math.abs(r));
          const cos = Math.cos(around);
          const sin = Math.sin(around);
          x = (r + curl) * (dx * cos - dy * sin);
          y = (r + curl) * (dy * cos + dx * sin);
        }
        const at = (column * (rows + 1) + row) * 3;
        places[at] = x * cosX + up * sinX;
        const far = up * cosX - x * sinX;
        places[at + 1] = y * cosY + far * sinY;
        places[at + 2] = far * cosY - y * sinY;
      }
    }
    for (let column = 0; column < columns; column++) {
      const a = (column / columns) * 2 - 1;
      const rib = plant === 'leaf' ? 0.05 * smooth(0.1, 0, Math.abs(a)) : 0;
      for (let row = 0; row < rows; row++) {
        const at = (column * (rows + 1) + row) * 3;
        const x = places[at] as number;
        const y = places[at + 1] as number;
        const z = places[at + 2] as number;
        const to = Math.round(large / 2 + y * scale) * large + Math.round(large / 2 + x * scale);
        // Two pixels wide, so that no gaps are left where petals bend.
        const isFirst = z > (high[to] as number);
        const isNext = z > (high[to + 1] as number);
        if (!isFirst && !isNext) continue;
        const beside = at + (rows + 1) * 3;
        const ux = (places[at + 3] as number) - x;
        const uy = (places[at + 4] as number) - y;
        const uz = (places[at + 5] as number) - z;
        const vx = (places[beside] as number) - x;
        const vy = (places[beside + 1] as number) - y;
        const vz = (places[beside + 2] as number) - z;
        const nx = uy * vz - uz * vy;
        const ny = uz * vx - ux * vz;
        const nz = ux * vy - uy * vx;
        const long = Math.sqrt(nx * nx + ny * ny + nz * nz) * (nz < 0 ? -1 : 1) || 1;
        const facing = (nx * light[0] + ny * light[1] + nz * light[2]) / long;
        const s = Math.sin(((row / rows) * Math.PI) / 2);
        const vein = rib || 0.03 * (noise(a * 11 + phase * 9, s * 1.6, 2) - 0.5);
        const share = smooth(0.05, 0.75, s);
        // Light shines through petals: none of their sides is dark.
        const lit = 0.42 + 0.58 * smooth(-0.55, 1, facing);
        const own = deep[0] + (colour[0] - deep[0]) * share + vein;
        const red = deep[1] + (colour[1] - deep[1]) * share;
        const yellow = deep[2] + (colour[2] - deep[2]) * share;
        for (let pixel = isFirst ? to : to + 1; pixel <= (isNext ? to + 1 : to); pixel++) {
          high[pixel] = z;
          shine[pixel] = lit;
          colours[pixel * 3] = own;
          colours[pixel * 3 + 1] = red;
          colours[pixel * 3 + 2] = yellow;
        }
      }
    }
  }

  const middle = middles[plant];
  for (let index = 0; index < (middle?.count ?? 0); index++) {
    const { reach, count, size, high: top } = middle as NonNullable<typeof middle>;
    const far = reach * Math.sqrt((index + 0.5) / count);
    const [x, y, up] = [
      far * Math.cos(index * golden),
      far * Math.sin(index * golden),
      top * (1 - 0.5 * (far / reach) ** 2),
    ];
    const deep = up * cosX - x * sinX;
    const [cx, cy, cz] = [x * cosX + up * sinX, y * cosY + deep * sinY, deep * cosY - y * sinY];
    const r = Math.max(1.2, size * scale);
    const own = random() < 0.75 ? stamens : pollen;
    for (let v = -Math.ceil(r); v <= r; v++)
      for (let u = -Math.ceil(r); u <= r; u++) {
        const out = Math.hypot(u, v) / r;
        const [px, py] = [Math.round(large / 2 + cx * scale + u), Math.round(large / 2 + cy * scale + v)];
        if (out > 1 || px < 0 || py < 0 || px >= large || py >= large) continue;
        const to = py * large + px;
        const z = cz + size * Math.sqrt(1 - out * out);
        if (z <= (high[to] as number)) continue;
        high[to] = z;
        shine[to] = 0.6 + 0.4 * smooth(-1, 1, (u * light[0] + v * light[1]) / r + 0.66 * Math.sqrt(1 - out * out));
        for (let part = 0; part < 3; part++) colours[to * 3 + part] = own[part] as number;
      }
  }

  return developed({ high, shine, colours, large, side, scale });
}

/** Gives petals the shade of those above them, and makes pixels of it. */
function developed({
  high,
  shine,
  colours,
  large,
  side,
  scale,
}: {
  high: Float32Array;
  shine: Float32Array;
  colours: Float32Array;
  large: number;
  side: number;
  scale: number;
}): Grown {
  const solid = high.map((z) => (z > -9 ? 1 : 0));
  const heights = high.map((z) => (z > -9 ? z : 0));
  const spread = (radius: number) => {
    const [sum, all] = [soften(heights, large, large, radius), soften(solid, large, large, radius)];
    return sum.map((value, at) => value / Math.max(0.02, all[at] as number));
  };
  const [near, wide] = [spread(scale * 0.05), spread(scale * 0.18)];
  const data = new Uint8ClampedArray(side * side * 3);
  const cover = new Float32Array(side * side);
  const sums = new Float32Array(side * side * 3);
  // Towards the light: how far each step leads through the pixels, and how high it is there.
  const steps = 6;
  const ways = Int32Array.from({ length: steps }, (_, step) => {
    const far = (step + 1) * 0.04 * scale;
    return Math.round(light[1] * far) * large + Math.round(light[0] * far);
  });
  const climbs = Float32Array.from({ length: steps }, (_, step) => light[2] * (step + 1) * 0.04 + 0.01);
  const fading = Float32Array.from({ length: steps }, (_, step) => (1 - (step + 1) / (steps + 4)) / 0.05);
  for (let at = 0; at < large * large; at++) {
    if (!solid[at]) continue;
    const x = at % large;
    const y = Math.floor(at / large);
    const z = high[at] as number;
    let hidden = 0;
    for (let step = 0; step < steps; step++) {
      const above = (high[at + (ways[step] as number)] ?? -9) - z - (climbs[step] as number);
      if (above > 0) hidden = Math.max(hidden, Math.min(0.05, above) * (fading[step] as number));
    }
    const sunk = clamp(((near[at] as number) - z) * 2.6) + clamp(((wide[at] as number) - z) * 1.1);
    const lit = (shine[at] as number) * (1 - 0.42 * hidden) * (1 - 0.5 * Math.min(1, sunk));
    // What is in the shade of petals is lit through them, and so richer in colour.
    const rich = 1 + 0.35 * (1 - lit);
    const colour = shown([
      (colours[at * 3] as number) * lit ** 0.42,
      (colours[at * 3 + 1] as number) * rich,
      (colours[at * 3 + 2] as number) * rich,
    ]);
    const to = Math.floor(y / finer) * side + Math.floor(x / finer);
    cover[to] = (cover[to] as number) + 1 / finer ** 2;
    for (let part = 0; part < 3; part++)
      sums[to * 3 + part] = (sums[to * 3 + part] as number) + (colour[part] as number);
  }
  for (let at = 0; at < cover.length; at++)
    if (cover[at])
      for (let part = at * 3; part < at * 3 + 3; part++)
        data[part] = (sums[part] as number) / ((cover[at] as number) * finer ** 2);
  return { side, data, cover };
}
