import { byteOf, linearOfByte } from '../../art/kit/color.ts';

/** Colours as the eye tells them apart (OKLab): light from 0 to 1, green to red, blue to yellow. */
export type Seen = [light: number, red: number, yellow: number];

const linear = (value: number) => linearOfByte[Math.round(value)] as number;

export const seen = (data: ArrayLike<number>, at: number): Seen =>
  seenOf(linear(data[at] as number), linear(data[at + 1] as number), linear(data[at + 2] as number));

/** The same for amounts of light. */
export const seenLight = ([r, g, b]: readonly [red: number, green: number, blue: number]): Seen => seenOf(r, g, b);

function seenOf(r: number, g: number, b: number): Seen {
  const l = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
  const m = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
  const s = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);
  return [
    0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
    1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s,
    0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s,
  ];
}

/** Several times as fast as a power, which counts for each pixel. */
const cube = (value: number) => value * value * value;

export function shown([light, red, yellow]: Seen): [number, number, number] {
  const l = cube(light + 0.3963377774 * red + 0.2158037573 * yellow);
  const m = cube(light - 0.1055613458 * red - 0.0638541728 * yellow);
  const s = cube(light - 0.0894841775 * red - 1.291485548 * yellow);
  return [
    byteOf(4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s),
    byteOf(-1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s),
    byteOf(-0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s),
  ];
}

/** How different two colours look; light counts less, since shadows change it. */
export const apart = (a: Seen, b: Seen, light = 0.75) =>
  Math.hypot((a[0] - b[0]) * light, (a[1] - b[1]) * 2.2, (a[2] - b[2]) * 2.2);

/** The few colours that stand for many. */
export function typical(colours: readonly Seen[], count: number): Seen[] {
  const some = colours.filter((_, at) => at % Math.ceil(colours.length / 1500) === 0).sort((a, b) => a[0] - b[0]);
  let middles = Array.from(
    { length: Math.min(count, some.length) },
    (_, at) => some[Math.floor(((at + 0.5) / count) * some.length)] as Seen,
  );
  for (let round = 0; round < 8; round++) {
    const sums = middles.map((): [number, number, number, number] => [0, 0, 0, 0]);
    for (const colour of some) {
      const sum = sums[nearest(colour, middles)] as [number, number, number, number];
      for (let part = 0; part < 3; part++) sum[part] = (sum[part] as number) + (colour[part] as number);
      sum[3]++;
    }
    middles = middles.map((middle, at) => {
      const [l, a, b, n] = sums[at] as [number, number, number, number];
      return n ? [l / n, a / n, b / n] : middle;
    });
  }
  return middles;
}

/** The same, with one more for a few that are like none of them: a yellow hat above a white pullover. */
export function typicalAndRare(colours: readonly Seen[], count: number): Seen[] {
  const usual = typical(colours, count);
  const rare = colours.filter((one) => apart(one, usual[nearest(one, usual)] as Seen) > 0.2);
  return rare.length > colours.length * 0.01 ? [...usual, ...typical(rare, 1)] : usual;
}

/** The place of the colour that is most alike. */
export function nearest(colour: Seen, among: readonly Seen[]): number {
  let [best, found] = [Number.POSITIVE_INFINITY, 0];
  for (const [at, other] of among.entries()) {
    const off = apart(colour, other);
    if (off < best) [best, found] = [off, at];
  }
  return found;
}

/** The same for many pixels: colours that can hardly be told apart are only looked up once. */
export function sorter(among: readonly Seen[]): (data: ArrayLike<number>, at: number) => number {
  const known = new Uint8Array(1 << 18).fill(255);
  return (data, at) => {
    const name =
      (((data[at] as number) >> 2) << 12) | (((data[at + 1] as number) >> 2) << 6) | ((data[at + 2] as number) >> 2);
    if (known[name] === 255) known[name] = nearest(seen(data, at), among);
    return known[name] as number;
  };
}

/** Tells whether some of many colours, and not only a few stray ones, can hardly be told from one. */
export function amongThem(colours: readonly Seen[]): (colour: Seen) => boolean {
  const some = colours.filter((_, at) => at % Math.ceil(colours.length / 300) === 0);
  const known = new Map<number, boolean>();
  return (colour) => {
    const name = colour.reduce((sum, part) => sum * 128 + Math.round((part + 0.4) * 60), 0);
    const found = known.get(name) ?? some.filter((one) => apart(one, colour) < 0.05).length > some.length * 0.01;
    known.set(name, found);
    return found;
  };
}
