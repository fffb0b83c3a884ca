import { type Color, color, mix, scale, smooth } from '../../../art/kit/color.ts';
import { finish } from '../../../art/kit/finish.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { clouds, noise, ridges } from '../../../art/kit/random.ts';
import { type Land, paintLand } from '../../../art/scenes/land.ts';
import { forest } from '../../../art/scenes/things.ts';
import type { Season } from '../../../words/table.ts';
import { leafTree, litter, palm, pine, plantRow, tuft } from '../../things/plants.ts';
import { box, rooted, thin } from '../../things/svg.ts';
import { gloom, greyed, isGrey, type Mood, type Place, type Prop, skyOf } from '../setting.ts';

const soil: Record<Season, readonly [string, string]> = {
  spring: ['#4f8a34', '#9ac85a'],
  summer: ['#5f8434', '#b4b85a'],
  autumn: ['#7a6428', '#c9963f'],
  winter: ['#aabed8', '#dce7f4'],
};

type Height = Land['height'];
interface Terrain extends Partial<Omit<Land, 'ground'>> {
  horizon: number;
  height: Height;
  /** How bare the rock lies, from 0 to 1. */
  rock?: (y: number, steep: number) => number;
  /** Changes the color of the season's grass. */
  ground?: (grass: Color, x: number, z: number, y: number) => Color;
}

const [bareStone, snowCap] = [color('#5f6472'), color('#eef3fa')];

/** Land under the sky of the hour, in the colors of the season. */
export function paintTerrain(size: Size, mood: Mood, { horizon, rock, ground, ...more }: Terrain) {
  const { light, season, weather } = mood;
  const [low, high] = soil[season].map((hex) => color(hex)) as [Color, Color];
  const [haze, thick] = light.haze;
  const dim = isGrey(mood);
  const land = paintLand(size, {
    sky: skyOf(mood),
    ground: (x, z, y, steep) => {
      const grass = mix(low, high, noise(x * 46, z * 7) * 0.55 + 0.45 * noise(x * 2, z * 2, 4));
      const found = ground ? ground(grass, x, z, y) : grass;
      const stone = mix(bareStone, snowCap, smooth(0.9, 1.7, y - steep));
      return rock ? mix(found, stone, rock(y, steep)) : found;
    },
    sun: {
      color: scale(color(light.land.hex), light.land.strength * gloom(mood) * (dim ? 0.35 : 1)),
      from: light.land.from,
    },
    ambient: scale(light.land.ambient, gloom(mood)),
    haze: { color: scale(greyed(haze, mood), thick * gloom(mood)), distance: weather === 'fog' ? 5 : dim ? 12 : 24 },
    camera: { y: 0.34, horizon },
    ...more,
  });
  return finish(land, { grain: 0.008 });
}

export const hills: Height = (x, z) => clouds(x * 0.24 + 3, z * 0.2, 1, 3) * 2 - 1.4 + 0.006 * noise(x * 60, z * 60);
const flat: Height = (x, z) => clouds(x * 0.3 + 3, z * 0.3, 1, 2) * 0.34 - 0.28 + 0.006 * noise(x * 60, z * 60);
export const peaks: Height = (x, z) =>
  ridges(x * 0.17 + 9, z * 0.17, 7, 5) * 4.6 * smooth(4, 13, z) + clouds(x * 0.4, z * 0.4, 3, 4) * 0.4 - 0.35;
export const bareRock = (y: number, steep: number) => smooth(0.25, 0.6, y * 0.5 + steep * 0.6);

/** The same thing many times to both sides of the way, from far to near. */
export function along(count: number, nearest: number, free: number): [number, number, number][] {
  return Array.from({ length: count }, (_, at) => {
    const near = 0.25 + 0.75 * ((at + 0.5) / count);
    const away = free * (0.45 + 0.7 * near) + ((at * 0.618) % 1) * 1.4 * near;
    return [at % 2 ? away * 1.4 : -away, near * nearest, near];
  });
}

const blend = (a: string, b: string, share: number) => {
  const part = (hex: string, at: number) => Number.parseInt(hex.slice(at, at + 2), 16);
  const mixed = [1, 3, 5].map((at) => Math.round(part(a, at) * (1 - share) + part(b, at) * share));
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
};
const firs: Record<Season, string> = { spring: '#4f8a5c', summer: '#3f7a54', autumn: '#b07a3a', winter: '#c4d4e4' };

/** A whole edge of the woods, paler the farther it is. */
export const woods = (down: number, tall: number, far: number): Prop => ({
  box: [1800, 300],
  tall,
  spots: [
    [0, down],
    [0.9 * 6 * tall, down],
  ],
  draw: ({ light, season }) => {
    // Warm colours that turn pale look like frost.
    const pale = season === 'autumn' ? 0.35 : 0.75;
    const fill = blend(firs[season], light.sky[0]?.[1] ?? '#ffffff', far * pale);
    const row = { seed: 4 + far * 10, foot: 0.97, tall: 0.82, count: 46, color: fill };
    return rooted(thin(forest({ width: 1800, height: 300 }, row) + box(0, 246, 1800, 300, fill, 0)), 236, 296);
  },
});

const tree = { box: [300, 400], tall: 0.5 } as const;
export const grass = (count = 16): Prop => ({
  box: [400, 100],
  draw: ({ season }) => tuft(season),
  tall: 0.075,
  spots: along(count, 0.44, -0.05),
});
export const front: Prop = {
  box: [400, 100],
  draw: ({ season }) => tuft(season, 5),
  tall: 0.16,
  spots: [-0.62, 0.1, 0.8, 1.5, 2.2].map((across, at) => [across, 0.56 + 0.01 * (at % 3)]),
  blur: 5,
};
export const firTrees = (count: number, nearest: number, free: number, tall = 0.6): Prop => ({
  ...tree,
  tall,
  draw: ({ season }) => pine(season),
  spots: along(count, nearest, free),
});
export const farTrees: Prop = {
  ...tree,
  draw: ({ season }) => leafTree(season),
  spots: [
    [-0.2, 0.04, 0.34],
    [0.22, 0.055, 0.44],
    [0.12, 0.03, 0.24],
    [-0.5, 0.08, 0.5],
    [0.8, 0.09, 0.5],
    [1.3, 0.08, 0.5],
  ],
};

const fallen: Prop = { box: [400, 120], tall: 0.1, isFlat: true, draw: litter, spots: along(30, 0.46, -0.1) };

type Crops = Record<Season, readonly string[]>;
const corn: Crops = {
  spring: ['#9cc45a', '#86b348', '#b4d472'],
  summer: ['#ecc04c', '#dcaa3a', '#f4d474'],
  autumn: ['#f0b93e', '#e0a02e', '#f6cd62'],
  winter: ['#e8f0f8', '#f6fafd', '#dfe9f2'],
};
const blossoms: Crops = {
  ...corn,
  spring: ['#f48ab0', '#ffd84a', '#f2603e'],
  summer: ['#9a6ad8', '#8658c8', '#ac82e4'],
};
/** Rows of what was planted, the nearest at the lower edge. */
const rows = (crops: Crops): Prop[] =>
  [0, 1, 2].map((kind) => ({
    box: [800, 120],
    tall: 0.11,
    draw: ({ season }) => plantRow(crops[season][kind] as string, kind + 3),
    spots: Array.from({ length: 5 }, (_, at) => {
      const down = 0.05 + ((at * 3 + kind) / 15) ** 1.5 * 0.62;
      return [-0.75, 0, 0.75, 1.5, 2.25].map(
        (across) => [across * (0.35 + down * 1.5), down, 0.35 + down * 1.5] as const,
      );
    }).flat(),
  }));

const duneSand = color('#dd9558');
const dunes: Height = (x, z) => {
  const way = z * 0.42 + Math.sin(x * 0.4 + 1) * 1.1 + clouds(x * 0.2, z * 0.2, 1, 3) * 3;
  const share = way - Math.floor(way);
  const crest = share < 0.74 ? smooth(0, 0.74, share) : 1 - smooth(0.74, 1, share);
  return crest * 0.95 + clouds(x * 0.1, z * 0.1, 4, 2) * 1.7 - 1.15;
};

const [tar, paint] = [color('#4a4e5c'), color('#f4efe2')];
/** A road that crosses the picture where the hero stands. */
const asphalt = (grass: Color, x: number, z: number): Color => {
  const [near, far] = [1.02, 1.72];
  const inside = smooth(near - 0.02, near, z) * smooth(far + 0.04, far, z);
  const stripe = smooth(0.03, 0.02, Math.abs(z - 1.3)) * smooth(0.3, 0.28, Math.abs(((((x * 0.8) % 1) + 1) % 1) - 0.5));
  return mix(grass, mix(tar, paint, stripe), inside);
};

const planted = (crops: Crops): Place => ({
  horizon: 0.46,
  stand: 0.3,
  paint: (size, mood) => paintTerrain(size, mood, { horizon: 0.46, height: (x, z) => hills(x, z) * smooth(2, 9, z) }),
  props: () => [
    { ...farTrees, spots: farTrees.spots.map(([x, y, s = 1]) => [x, y * 0.5, s * 0.6] as const) },
    ...rows(crops),
  ],
});

export const landPlaces = {
  meadow: {
    horizon: 0.5,
    stand: 0.27,
    paint: (size, mood) => paintTerrain(size, mood, { horizon: 0.5, height: hills }),
    props: () => [farTrees, grass(), front],
  },
  field: planted(corn),
  flowers: planted(blossoms),
  garden: {
    horizon: 0.46,
    stand: 0.3,
    paint: (size, mood) => paintTerrain(size, mood, { horizon: 0.46, height: (x, z) => hills(x, z) * smooth(2, 8, z) }),
    props: () => [
      woods(0.02, 0.1, 0.5),
      { ...tree, tall: 0.72, draw: ({ season }) => leafTree(season, 4), spots: along(9, 0.17, 0.32) },
      grass(22),
      front,
    ],
  },
  forest: {
    horizon: 0.5,
    stand: 0.27,
    paint: (size, mood) => paintTerrain(size, mood, { horizon: 0.5, height: flat }),
    props: ({ season }) => [
      woods(0.03, 0.27, 0.9),
      woods(0.055, 0.3, 0.45),
      firTrees(20, 0.21, 0.3, 0.85),
      ...(season === 'winter'
        ? []
        : [{ ...tree, draw: () => leafTree(season, 4), tall: 0.8, spots: along(7, 0.2, 0.3) }]),
      ...(season === 'autumn' ? [fallen] : []),
      grass(),
      front,
    ],
  },
  jungle: {
    horizon: 0.5,
    stand: 0.27,
    paint: (size, mood) => paintTerrain(size, { ...mood, season: 'summer' }, { horizon: 0.5, height: flat }),
    props: () => [
      {
        ...tree,
        tall: 0.36,
        draw: () => leafTree('summer', 7),
        spots: [-0.36, -0.2, -0.04, 0.12, 0.28, 0.44, 0.7, 0.9, 1.1].map(
          (x, at) => [x, 0.03 + 0.01 * (at % 3)] as const,
        ),
      },
      {
        box: [400, 520],
        tall: 0.8,
        draw: () => palm(3),
        spots: [[-0.25, 0.1, 0.7], [0.24, 0.07, 0.62], [-0.08, 0.04, 0.5], ...along(8, 0.2, 0.4)],
      },
      { ...grass(20), draw: () => tuft('summer') },
      { ...front, draw: () => tuft('summer', 5) },
    ],
  },
  mountains: {
    horizon: 0.54,
    stand: 0.26,
    paint: (size, mood) => paintTerrain(size, mood, { horizon: 0.54, height: peaks, rock: bareRock }),
    props: () => [woods(0.03, 0.07, 0.6), firTrees(9, 0.16, 0.34), grass(10), front],
  },
  desert: {
    horizon: 0.46,
    stand: 0.3,
    paint: (size, mood) =>
      paintTerrain(size, mood, {
        horizon: 0.46,
        height: dunes,
        sun: { color: color('#ffd09a', mood.light.isDark ? 0.5 : 2.3), from: [-0.82, 0.34, 0.3] },
        ground: () => duneSand,
        camera: { y: 0.95, horizon: 0.46 },
      }),
  },
  road: {
    horizon: 0.5,
    stand: 0.27,
    paint: (size, mood) =>
      paintTerrain(size, mood, { horizon: 0.5, height: (x, z) => hills(x, z) * smooth(2, 8, z), ground: asphalt }),
    props: () => [
      farTrees,
      woods(0.02, 0.08, 0.5),
      { ...front, spots: front.spots.map(([x, y]) => [x, y + 0.03] as const) },
    ],
  },
  arctic: {
    horizon: 0.56,
    stand: 0.26,
    paint: (size, mood) => paintTerrain(size, { ...mood, season: 'winter' }, { horizon: 0.56, height: peaks }),
    props: () => [
      { ...front, draw: () => tuft('winter', 5) },
      { ...grass(8), draw: () => tuft('winter') },
    ],
  },
} satisfies Record<string, Place>;
