/** Writes animations in the Lottie format (version 5): layers of vector shapes, nothing else. */

type Json = Record<string, unknown>;
type Value = number | number[];
/** A fixed value, or what it is at which frame; in between it eases. */
export type Motion = Value | [frame: number, value: Value][];

const list = (value: Value) => (typeof value === 'number' ? [value] : value);
const isMoving = (motion: Motion): motion is [number, Value][] => Array.isArray(motion) && Array.isArray(motion[0]);

/** Slow at both ends of each step, or steady. */
function property(motion: Motion, isSteady = false): Json {
  if (!isMoving(motion)) return { a: 0, k: motion };
  const [near, far] = isSteady ? [0.5, 0.5] : [0, 1];
  const ease = { o: { x: [isSteady ? 0.5 : 0.45], y: [near] }, i: { x: [isSteady ? 0.5 : 0.55], y: [far] } };
  return { a: 1, k: motion.map(([t, value], at) => ({ t, s: list(value), ...(at < motion.length - 1 && ease) })) };
}

export interface Placing {
  /** Where the shape's own origin lies. */
  at?: Motion;
  scale?: Motion;
  turn?: Motion;
  opacity?: Motion;
  /** Motion without easing, for what turns without end. */
  isSteady?: boolean;
}

function placing({ at = [0, 0], scale = 100, turn = 0, opacity = 100, isSteady }: Placing): Json {
  const both = (value: Value) => (typeof value === 'number' ? [value, value] : value);
  const scales = isMoving(scale) ? scale.map(([t, value]): [number, Value] => [t, both(value)]) : both(scale);
  return {
    a: property([0, 0]),
    p: property(at, isSteady),
    s: property(scales, isSteady),
    r: property(turn, isSteady),
    o: property(opacity, isSteady),
  };
}

/** `#RRGGBB` as parts of one. */
const channels = (colour: string) =>
  [1, 3, 5].map((at) => Math.round((Number.parseInt(colour.slice(at, at + 2), 16) / 255) * 1000) / 1000);

export const fill = (colour: string, opacity: Motion = 100): Json => ({
  ty: 'fl',
  c: property([...channels(colour), 1]),
  o: property(opacity),
  r: 1,
});

export const gradient = (colours: [string, string], from: [number, number], to: [number, number]): Json => ({
  ty: 'gf',
  g: { p: 2, k: property([0, ...channels(colours[0]), 1, ...channels(colours[1])]) },
  s: property(from),
  e: property(to),
  t: 1,
  o: property(100),
  r: 1,
});

export const stroke = (colour: string, width: number, opacity: Motion = 100): Json => ({
  ty: 'st',
  c: property([...channels(colour), 1]),
  w: property(width),
  o: property(opacity),
  lc: 2,
  lj: 2,
});

/** Shows only a part of the lines before it, in percent of their length. */
export const trim = (start: Motion, end: Motion, turn: Motion = 0, isSteady = false): Json => ({
  ty: 'tm',
  s: property(start),
  e: property(end),
  o: property(turn, isSteady),
  m: 1,
});

export const circle = (width: number, height = width, at = [0, 0]): Json => ({
  ty: 'el',
  d: 1,
  p: property(at),
  s: property([width, height]),
});

export const box = (size: Motion, radius: number, at: Motion = [0, 0]): Json => ({
  ty: 'rc',
  d: 1,
  p: property(at),
  s: property(size),
  r: property(radius),
});

/** An SVG path of the commands M, L, C and Z. */
export function path(d: string): Json[] {
  return d
    .split(/(?=M)/)
    .filter(Boolean)
    .map((part) => ({ ty: 'sh', d: 1, ks: property(outline(part) as unknown as Value) }));
}

function outline(d: string): Json {
  const v: number[][] = [];
  const i: number[][] = [];
  const o: number[][] = [];
  for (const [, command, numbers = ''] of d.matchAll(/([MLC])([^MLCZ]*)/g)) {
    const n = (numbers.match(/-?[\d.]+/g) ?? []).map(Number);
    for (let at = 0; at < n.length; at += command === 'C' ? 6 : 2) {
      const [x1 = 0, y1 = 0, x2 = 0, y2 = 0, x = 0, y = 0] = command === 'C' ? n.slice(at, at + 6) : [];
      const [endX = 0, endY = 0] = command === 'C' ? [x, y] : n.slice(at, at + 2);
      const last = v.at(-1);
      if (command === 'C' && last) o[o.length - 1] = [x1 - (last[0] ?? 0), y1 - (last[1] ?? 0)];
      v.push([endX, endY]);
      i.push(command === 'C' ? [x2 - endX, y2 - endY] : [0, 0]);
      o.push([0, 0]);
    }
  }
  const isClosed = d.includes('Z');
  const [first, last] = [v[0], v.at(-1)];
  if (isClosed && v.length > 1 && first?.[0] === last?.[0] && first?.[1] === last?.[1]) {
    v.pop();
    o.pop();
    i[0] = i.pop() ?? [0, 0];
  }
  return { v, i, o, c: isClosed };
}

/** Shapes that are painted and moved together. */
export const group = (shapes: Json[], place: Placing = {}): Json => ({
  ty: 'gr',
  it: [...shapes, { ty: 'tr', ...placing(place) }],
});

interface Scene {
  size: [width: number, height: number];
  /** Its length, at 60 frames a second. */
  frames: number;
  /** The first lies on top. */
  layers: Json[];
}

export const layer = (shapes: Json[], place: Placing = {}): Json => ({ ty: 4, ks: placing(place), shapes });

export function animation({ size: [w, h], frames, layers }: Scene): string {
  const all = layers.map((each, at) => ({
    ddd: 0,
    ind: at + 1,
    sr: 1,
    ao: 0,
    ip: 0,
    op: frames,
    st: 0,
    bm: 0,
    ...each,
  }));
  const scene = { v: '5.7.0', fr: 60, ip: 0, op: frames, w, h, ddd: 0, assets: [], layers: all };
  const short = (_key: string, value: unknown) => (typeof value === 'number' ? Math.round(value * 1000) / 1000 : value);
  return `${JSON.stringify(scene, short)}\n`;
}
