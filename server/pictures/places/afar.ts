import { type Color, clamp, color, mix, plus, scale, smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { clouds, noise, ridges } from '../../art/kit/random.ts';
import { aurora } from '../../art/scenes/sky.ts';
import { type Script, tell } from '../../clips/scene/story.ts';
import { things } from '../../clips/things/things.ts';
import type { Light } from './light.ts';
import { placeOf } from './said.ts';
import type { Scene } from './set-before.ts';
import { viewOf } from './views.ts';

/** The light of an hour, as a camera sees it. */
interface Air {
  high: Color;
  low: Color;
  /** How everything is lit, and how much of it the haze takes. */
  day: Color;
  haze: number;
  /** Lamps and windows. */
  lamps: number;
  sun: Color;
}

const airs: Readonly<Record<Script['hour'], Air>> = {
  dawn: {
    high: color('#86a5d6', 1.2),
    low: color('#ffcbb0', 1.05),
    day: [1.1, 0.92, 0.86],
    haze: 1.3,
    lamps: 0.3,
    sun: color('#ffd2a8', 1.6),
  },
  day: {
    high: color('#4f90d0', 1.25),
    low: color('#cfe4f4', 1.35),
    day: [1.45, 1.36, 1.22],
    haze: 1,
    lamps: 0,
    sun: [0, 0, 0],
  },
  dusk: {
    high: color('#7f7fb0'),
    low: color('#ff9e58', 1.5),
    day: [1.05, 0.66, 0.44],
    haze: 1.2,
    lamps: 0.8,
    sun: color('#ffa04a', 2.6),
  },
  night: {
    high: color('#0a1428'),
    low: color('#2c4265'),
    day: [0.08, 0.115, 0.19],
    haze: 0.7,
    lamps: 1.6,
    sun: [0, 0, 0],
  },
};

interface View {
  /** The picture's width, in heights. */
  wide: number;
  air: Air;
  isWhite: boolean;
  /** Sets one picture apart from the next. */
  seed: number;
  season: Script['season'];
  hasMoon: boolean;
  isStreet: boolean;
  /** Northern lights. */
  curtains?: ReturnType<typeof aurora>;
}

/** What is seen at a place: across from the middle, and up from the horizon, both in heights of the picture. */
type Sight = (u: number, v: number, view: View) => Color;

/** The sky without what shines in it, as calm water mirrors it. */
const heaven: Sight = (u, v, { air, seed, curtains }) => {
  const open = mix(air.low, air.high, smooth(-0.02, 0.62, v));
  const veil = smooth(0.48, 0.8, clouds(u * 1.3 + seed * 3, v * 3.4, seed, 4));
  return curtains ? curtains(u, v * 1.6, open) : mix(open, scale(air.low, 1.12), veil * 0.6);
};

const sky: Sight = (u, v, view) => {
  const { air, hasMoon } = view;
  const glow = Math.exp(-((u - 0.3) ** 2 + (v - 0.1) ** 2) / 0.03);
  const seen = plus(heaven(u, v, view), scale(air.sun, glow));
  if (!hasMoon) return seen;
  // Low, the moon looks larger.
  const low = (view.seed % 3) / 2;
  const off = Math.hypot(u - moonOf(view), v - 0.45 + 0.13 * low) / (0.75 + 0.75 * low);
  return plus(seen, scale(moonlight, 3 * smooth(0.036, 0.03, off) + 0.16 * Math.exp(-off / 0.09)));
};
const moonlight = color('#e8eefc');

const lit = (tint: Color, { air: { day } }: View, by = 1): Color => [
  tint[0] * day[0] * by,
  tint[1] * day[1] * by,
  tint[2] * day[2] * by,
];
const hazed = (tint: Color, far: number, { air }: View) => mix(tint, air.low, clamp(far * air.haze, 0, 0.92));

const [snow, sand, wetSand, grass, straw] = ['#eef2f7', '#dcc7a2', '#a98f6c', '#6f8a45', '#b3a05c'].map((hex) =>
  color(hex),
) as [Color, Color, Color, Color, Color];

/** Snow in the shade of its own waves. */
const drift = color('#b4c2d6');

const greens = (season: Script['season']): readonly [Color, Color] =>
  season === 'autumn'
    ? [color('#6e3d18'), color('#d98f35')]
    : season === 'spring'
      ? [color('#4b6b2c'), color('#a9c46a')]
      : [color('#24401f'), color('#7f9f4b')];

/** Grass, or snow on it, with the light changing over it. */
const field: Sight = (u, v, view) => {
  const far = 0.06 / (0.02 - v);
  const patch = clouds(u * far * 6, far * 9 + view.seed, 2, 3);
  const ground = view.isWhite
    ? mix(drift, snow, smooth(0.3, 0.62, patch))
    : mix(grass, straw, smooth(0.35, 0.75, patch));
  return hazed(lit(ground, view, 0.9), smooth(0.4, 3, far) * 0.45, view);
};

/** A line of trees at the end of a field. */
const treeline = (u: number, view: View, tall: number, at = 0) =>
  tall * (0.55 + 0.5 * clouds(u * 5 + at * 7 + view.seed * 3, at, 3, 4));

const leaves = (u: number, v: number, view: View): Color => {
  const [dark, bright] = greens(view.season);
  const mass = clouds(u * 16, v * 16, view.seed + 5, 4);
  const leaf = mix(dark, bright, smooth(0.35, 0.72, mass));
  return view.isWhite ? mix(color('#2c4038'), snow, smooth(0.48, 0.68, mass)) : leaf;
};

const open: Sight = (u, v, view) => {
  if (v < 0) return field(u, v, view);
  if (v < treeline(u, view, 0.09)) return hazed(lit(leaves(u, v, view), view, 0.8), 0.35, view);
  if (v < treeline(u, view, 0.15, 1)) return hazed(lit(leaves(u, v, view), view, 0.8), 0.62, view);
  return sky(u, v, view);
};

/** Trunks, and a roof of leaves with the sky shining through it. */
const woods: Sight = (u, v, open) => {
  // Among trees the air has their colour.
  const shade = mix(lit(open.isWhite ? color('#8fa3b3') : greens(open.season)[1], open, 0.7), open.air.low, 0.2);
  const view = { ...open, air: { ...open.air, low: shade } };
  let seen = hazed(lit(leaves(u * 0.7, v * 0.7, view), view, 0.8), 0.4 - v * 0.5, view);
  const gap = noise(u * 31 + view.seed * 9, v * 31, 4) * smooth(-0.05, 0.3, v + 0.12 * noise(u * 4, 1));
  // By night, gaps as bright as by day would be lamps.
  seen = plus(seen, scale(open.air.low, (open.air.lamps > 1 ? 1 : 4) * smooth(0.7, 0.84, gap)));
  for (const [turn, [count, wide, far]] of (
    [
      [9, 0.1, 0.55],
      [5, 0.13, 0.3],
      [2.6, 0.13, 0.08],
    ] as const
  ).entries()) {
    const place = u * count + turn * 0.37 + view.seed * 0.61 + 0.05 * noise(v * 3, turn + Math.floor(u * count));
    const [own, off] = [Math.floor(place), ((place % 1) + 1) % 1];
    const middle = 0.3 + 0.4 * noise(own * 7.3, turn * 5.1);
    const trunk = smooth(wide, wide * 0.75, Math.abs(off - middle));
    const foot = -0.03 - 0.09 * turn - 0.02 * noise(own, 3);
    if (v < foot || !trunk) continue;
    const side = 0.55 + 0.7 * smooth(-wide, wide, off - middle);
    const bark = mix(color('#4a3b2e'), color('#85715c'), noise(u * 60, v * 9));
    const isCovered = view.isWhite && off - middle < -wide * 0.35;
    seen = mix(seen, hazed(lit(isCovered ? snow : bark, view, 0.75 * side), far, view), trunk);
  }
  if (v > -0.03) return seen;
  const far = 0.06 / (0.02 - v);
  const spot = smooth(0.5, 0.7, clouds(u * far * 9, far * 8, view.seed, 3));
  const floor = view.isWhite ? scale(snow, 0.72 + 0.25 * spot) : mix(color('#4c4a26'), color('#a79a52'), spot);
  return mix(seen, hazed(lit(floor, view, 0.9), 0.2, view), smooth(-0.03, -0.07, v));
};

const water: Sight = (u, v, view) => {
  const far = 0.05 / (0.004 - v);
  const deep = mix(color('#5fa9b5'), color('#235f86'), smooth(0.15, 1.6, far));
  const wave = clouds(u * far * 3, far * 16, view.seed, 3);
  const mirrored = heaven(u, -v * 1.2, view);
  const own = mix(lit(deep, view, 0.75 + 0.5 * wave), mirrored, 0.25 + 0.3 * smooth(0.1, 2, far));
  const below = view.hasMoon ? moonOf(view) : 0.3;
  const path = Math.exp(-((u - below) ** 2) / 0.006) * smooth(0.42, 0.75, wave) * smooth(0.1, 0.4, far);
  const shine = scale(view.hasMoon ? moonlight : view.air.sun, path * 1.5);
  return plus(own, plus(shine, scale(view.air.day, 0.9 * smooth(0.74, 0.84, wave))));
};

const shore: Sight = (u, v, view) => {
  if (v > 0) return sky(u, v, view);
  const edge = -0.24 - 0.035 * u - 0.015 * noise(u * 5, view.seed);
  if (v > edge + 0.012) return water(u, v, view);
  if (v > edge - 0.008) return lit([0.95, 0.97, 0.97], view);
  const dry = smooth(edge - 0.01, edge - 0.07, v);
  return lit(mix(wetSand, view.isWhite ? snow : sand, dry), view, 0.9 + 0.2 * noise(u * 30, v * 60));
};

/** Ridges behind each other, white above. */
const peaks =
  (ground: Sight): Sight =>
  (u, v, view) => {
    if (v < 0) return ground(u, v, view);
    for (const [turn, [tall, far]] of (
      [
        [0.13, 0.25],
        [0.26, 0.45],
        [0.4, 0.62],
      ] as const
    ).entries()) {
      const rise = tall * (0.3 + 1.1 * ridges(u * (2.4 - turn * 0.6) + turn * 5 + view.seed * 2, turn * 3, 5, 7));
      if (v > rise) continue;
      const rock = ridges(u * 5 + v * 4, v * 7 - u * 3, 4, 9 + turn);
      const isHigh = smooth(0.17, 0.24, v + (rock - 0.5) * 0.16);
      const cover = turn ? mix(color('#5d6368'), snow, view.isWhite ? 0.9 : isHigh) : leaves(u, v, view);
      return hazed(lit(cover, view, 0.45 + 0.9 * rock), far, view);
    }
    return sky(u, v, view);
  };

/** Where a street ends: beside whoever stands in the middle. */
const sideOf = (seed: number) => (seed % 2 ? -1 : 1);
const endOf = ({ seed, wide }: View) => sideOf(seed) * Math.min(0.27, wide * 0.3);
/** The moon stands where a street leaves the sky open, else farther aside: at a head it would be a lamp. */
const moonOf = (view: View) => (view.isStreet ? endOf(view) : sideOf(view.seed) * Math.min(0.4, view.wide * 0.4));

interface Street {
  walls: readonly string[];
  roof: string;
  tall: number;
}
const boulevard: Street = { walls: ['#d9cbb0', '#cfc0a5', '#e0d5c0', '#c9bca6'], roof: '#6d7784', tall: 0.95 };
const downtown: Street = { walls: ['#9aa3ab', '#b9a48f', '#8c949c', '#c4bcae'], roof: '#7b828a', tall: 2.6 };
const lane: Street = { walls: ['#e2c79c', '#d79c78', '#e9dcc4', '#c98a66'], roof: '#a0553c', tall: 0.75 };

/** Looks along a street with houses on both sides, which end in the haze. */
const street =
  ({ walls, roof, tall }: Street): Sight =>
  (u, v, view) => {
    const across = u - endOf(view);
    const far = 0.62 / Math.max(0.03, Math.abs(across));
    const up = v * far;
    const house = Math.floor(far / 1.7 + (across > 0 ? 0.4 : 0));
    const high = tall * (0.86 + 0.3 * noise(house * 5.3, across > 0 ? 7 : 2));
    const ends = smooth(4, 14, far);
    if (v < 0 && -up > 0.32) {
      // Nobody stands on the wall: this is the ground before it.
      const near = 0.32 / -v;
      const side = Math.abs(across * near);
      const stone = side > 0.42 ? color('#b8b0a4') : color('#7d7c7c');
      const ground = view.isWhite ? mix(stone, snow, 0.75) : stone;
      const shine = view.air.lamps * 0.12 * smooth(0.3, 0.8, noise(across * near * 3, near * 2));
      return plus(hazed(lit(ground, view, 0.85 + 0.2 * noise(u * 40, v * 40)), smooth(3, 14, near), view), [
        shine,
        shine * 0.7,
        shine * 0.4,
      ]);
    }
    const isRoof = up > high && up < high + tall * 0.16;
    if (up > high + tall * 0.16 || far > 18) return sky(u, v, view);
    const light = across > 0 ? 1 : 0.68;
    const wall = color(walls[Math.abs(house * 3 + (across > 0 ? 1 : 0)) % walls.length] as string);
    const [pane, floor] = [(((far * 3.4) % 1) + 1) % 1, ((((up + 0.32) * 4.2) % 1) + 1) % 1];
    const isWindow = pane > 0.32 && pane < 0.68 && floor > 0.22 && floor < 0.82;
    const isShop = up < -0.06;
    const chance = noise(Math.floor(far * 3.4) * 3.7, Math.floor((up + 0.32) * 4.2) * 5.1, house);
    let seen = lit(isRoof ? (view.isWhite ? snow : color(roof)) : wall, view, light);
    if (!isRoof && (isWindow || (isShop && pane > 0.12))) {
      const isLit = isShop || chance > 0.52;
      const lamp = scale(color(chance > 0.6 ? '#ffcf8a' : '#ffb25e'), (isShop ? 1.5 : 1) * view.air.lamps);
      seen = plus(lit(color(isShop ? '#5a4636' : '#4d5963'), view, light), isLit ? lamp : [0, 0, 0]);
    }
    return hazed(seen, ends * 0.85, view);
  };

/** Trees beside a way, with flowers below them. */
const park =
  (blooms: number): Sight =>
  (u, v, view) => {
    const crown = treeline(u, view, 0.62, 2);
    if (v > 0 && v < crown) {
      const gap = smooth(0.78, 0.88, noise(u * 33, v * 33, view.seed));
      return plus(hazed(lit(leaves(u, v, view), view), 0.12, view), scale(view.air.low, 1.6 * gap));
    }
    if (v >= 0) return sky(u, v, view);
    const bloom = smooth(0.7, 0.78, noise(u * 50, v * 90, view.seed)) * blooms;
    const tint = color(
      ['#e58aa2', '#f3d06a', '#f4f0ea', '#b58ad0'][Math.floor(noise(u * 9, v * 15) * 4) % 4] as string,
    );
    return view.isWhite ? field(u, v, view) : mix(field(u, v, view), lit(tint, view, 1.2), bloom);
  };

/** Dunes behind each other, with one side in the shade, which ends where the crest runs down towards the viewer. */
const dunes: Sight = (u, v, view) => {
  for (const [turn, far] of [0, 0.1, 0.22, 0.36].entries()) {
    const high = (across: number) =>
      -0.24 + turn * 0.075 + 0.4 * ridges(across * (1 + turn * 0.35) + turn * 3.7 + view.seed * 1.3, turn, 1, 5);
    const rise = high(u);
    if (v > rise) continue;
    const below = u + 0.7 * (rise - v);
    const slope = (high(below + 0.01) - high(below - 0.01)) / 0.02;
    const side = smooth(0.16, -0.16, slope) * (0.9 + 0.1 * noise(u * 9, v * 70, turn));
    const moonlit = view.hasMoon ? 2.2 : 1;
    return hazed(lit(mix(color('#a56a42'), color('#ecb677'), side), view, moonlit), far, view);
  }
  return sky(u, v, view);
};

/** Banks of clouds behind each other, seen from above, lit at their upper edges. */
const cloudTops: Sight = (u, v, view) => {
  for (const [turn, top] of [-0.24, -0.12, -0.03, 0.02, 0.04].entries()) {
    const near = 1 - turn * 0.17;
    const heaps = clouds((u * 3.2) / near + turn * 5 + view.seed * 3, turn * 7 + v * 2, 6, 4);
    const rise = top + 0.42 * near * (heaps - 0.42);
    if (v > rise) continue;
    const fold = clouds((u * 7) / near, (v * 13) / near + turn, view.seed, 4);
    const tint = mix([1, 0.96, 0.92], [0.24, 0.28, 0.42], smooth(0, 0.16 * near, rise - v) * (0.5 + 0.8 * fold));
    return hazed(lit(tint, view), turn * 0.13, view);
  }
  // So high up, the sky is a deeper blue.
  return sky(u, view.air === airs.day ? 2.2 * v : v, view);
};

const sights: Partial<Record<Script['place'], Sight>> = {
  meadow: open,
  road: open,
  sea: shore,
  beach: shore,
  lake: peaks(water),
  lakeside: peaks(water),
  river: peaks(water),
  riverside: peaks(water),
  mountains: peaks(field),
  forest: woods,
  jungle: woods,
  garden: park(0.9),
  flowers: park(1),
  city: street(downtown),
  village: street(lane),
  desert: dunes,
  clouds: cloudTops,
};

/** By night people are as dark and cool as the land, or stand in the light of windows. */
const byNight = (light: Light, isStreet: boolean, side: number): Light =>
  isStreet
    ? { ...light, level: 0.95 }
    : {
        key: [0.56, 0.72, 1],
        from: [side * 0.5, -0.7, 0.5],
        around: [0.26, 0.32, 0.48],
        rim: [0.5, 0.68, 1.05],
        level: 0.7,
      };

/** Where the horizon is, from above. */
const horizon = 0.56;

/** The tower of Paris above the roofs, in the haze. */
function tower(u: number, v: number, view: View, seen: Color): Color {
  const up = (v + 0.02) / 0.52;
  if (up < 0 || up > 1) return seen;
  const half = 0.005 + 0.1 * (1 - up) ** 2.6;
  const off = Math.abs(u - endOf(view));
  const isArch = up < 0.16 && off < 0.05 * Math.sqrt(1 - (up / 0.16) ** 2);
  const cover = isArch ? 0 : smooth(half * 1.1, half * 0.9, off);
  const iron = plus(hazed(lit(color('#4d3d32'), view, 0.8), 0.16, view), scale(color('#ffb25e'), view.air.lamps * 0.5));
  return mix(seen, iron, cover * 0.85);
}

/**
 * A place as a camera sees it behind people: out of focus and in natural light. Places that it doesn't know stay those of the
 * clips.
 */
export function afar(said: Partial<Script>, seed: number): Scene {
  const script = { ...tell(''), ...said };
  const { place, hour, season, weather, hasAurora, cast } = script;
  const isParis = cast.some(({ thing }) => thing === things.tower);
  const sight = isParis ? street(boulevard) : sights[place];
  const scene = placeOf({ ...script, cast: cast.filter(({ thing }) => thing !== things.tower) }, seed, true);
  if (!sight) return { ...scene, soft: 0.022 };
  const plain = airs[hour];
  const cloud = color('#8d98a4', hour === 'night' ? 0.08 : weather === 'storm' ? 0.5 : 1.2);
  const isGrey = weather === 'rain' || weather === 'storm' || weather === 'fog' || weather === 'snow';
  const open: Air = hasAurora ? { ...plain, day: [0.05, 0.125, 0.155] } : plain;
  const air = isGrey ? { ...open, high: cloud, low: scale(cloud, 1.5), haze: open.haze * 1.3 } : open;
  const curtains = hasAurora ? aurora(seed * 2.3, 0.95, '#3dffb0', '#a04bff', (hex) => color(hex, 0.85)) : undefined;
  const hasMoon = hour === 'night' && !isGrey && !hasAurora;
  const isStreet = isParis || place === 'city' || place === 'village';
  const view = { air, season, seed, hasMoon, isStreet, curtains, isWhite: season === 'winter' || weather === 'snow' };
  const rendered = isParis ? undefined : viewOf(script, seed);
  return {
    ...scene,
    ...(rendered && { view: rendered }),
    light: hour === 'night' ? byNight(scene.light, isStreet, sideOf(seed)) : scene.light,
    name: ['afar-17', isParis ? 'paris' : place, hour, season, weather, hasAurora, seed].join('-'),
    // Windows would tell that a street is only painted.
    soft: isStreet ? 0.019 : place === 'desert' ? 0.009 : 0.014,
    paint: (size) => {
      const own: View = { ...view, wide: size.width / size.height };
      return Picture.paint(size, (x, y) => {
        const [u, v] = [(x - size.width / 2) / size.height, horizon - y / size.height];
        const seen = sight(u, v, own);
        return isParis ? tower(u, v, own, seen) : seen;
      });
    },
  };
}
