import { color, mix, scale, smooth } from '../../../art/kit/color.ts';
import { finish } from '../../../art/kit/finish.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { noise, seeded } from '../../../art/kit/random.ts';
import { buildings } from '../../things/buildings.ts';
import { leafTree } from '../../things/plants.ts';
import { box, darker, dot, group, line, oval, shape, soft, thin } from '../../things/svg.ts';
import { type Mood, type Place, type Prop, skyOf } from '../setting.ts';
import { farTrees, firTrees, front, grass, hills, paintTerrain, woods } from './land.ts';

/** A row of towers, 1600 by 500; their windows are lit after sunset. */
function towers({ light }: Mood, seed: number, tints: readonly string[]): string {
  const random = seeded(seed);
  let out = '';
  for (let x = 0; x < 1600; ) {
    const [wide, tall] = [70 + random() * 80, 150 + random() ** 1.6 * 330];
    const wall = tints[Math.floor(random() * tints.length)] as string;
    out += box(x, 500 - tall, wide - 4, tall, wall, 5);
    if (random() > 0.6) out += line(`M${x + wide / 2} ${500 - tall}v-34`, wall, 5);
    for (let y = 500 - tall + 18; y < 470; y += 24)
      for (let pane = x + 11; pane < x + wide - 20; pane += 19) {
        const isLit = light.isDark && random() > 0.5;
        const lamp = random() > 0.3 ? '#ffd48a' : '#bfe4ff';
        out += box(pane, y, 10, 14, isLit ? lamp : light.isDark ? '#1c2746' : '#ffffff55', 2);
      }
    x += wide;
  }
  return out;
}

const fronts = [
  ['#e8dcc4', '#d8483a'],
  ['#8fb8b0', '#f2c24a'],
  ['#e0a888', '#2f8a84'],
  ['#c8ccd8', '#3f6ab8'],
  ['#f0d8a0', '#8a5ab0'],
  ['#b8c8a0', '#e8703a'],
] as const;
/** Shops along the street, 1600 by 200, with light in their windows after sunset. */
function shops({ light: { isDark } }: Mood): string {
  const pane = isDark ? '#ffd88a' : '#bfe0ee';
  const shop = (at: number) => {
    const [wall, awning] = fronts[(at * 5) % fronts.length] as (typeof fronts)[number];
    const stripes = [0, 1, 2, 3, 4, 5, 6, 7].map((stripe) =>
      shape(`M${10 + stripe * 22.5} 66h22.5l3 44q-13 16 -26 0z`, stripe % 2 ? '#fff6e8' : awning),
    );
    return group(
      `translate(${at * 200} 0)`,
      soft(box(0, 10, 200, 190, isDark ? darker(darker(wall)) : wall, 6)) +
        box(18, 100, 100, 70, pane, 5) +
        box(134, 100, 46, 98, isDark ? '#ffc870' : '#7a5238', 5) +
        box(30, 24, 140, 28, awning, 8) +
        line('M54 38H146', '#fff6e8', 7) +
        thin(stripes.join('')),
    );
  };
  return Array.from({ length: 8 }, (_, at) => shop(at)).join('');
}

const blossoms = ['#f2583e', '#ffd23e', '#f7a0c0', '#ffffff'];
/** Flowers on the pavement. */
const tub: Prop = {
  box: [300, 200],
  tall: 0.13,
  spots: [
    [-0.23, 0.42],
    [0.27, 0.47, 1.15],
    [0.95, 0.43],
    [1.6, 0.46],
    [2.3, 0.43],
  ],
  draw: ({ season }) =>
    soft(
      [60, 110, 160, 210, 246]
        .map((x, at) => oval(x, 92 - (at % 2) * 16, 44, 36, season === 'winter' ? '#f2f7fc' : '#5a9a48'))
        .join(''),
    ) +
    (season === 'winter'
      ? ''
      : thin(
          Array.from({ length: 17 }, (_, at) =>
            dot(34 + at * 15, 88 - ((at * at * 13) % 47), 10, blossoms[at % 4] as string),
          ).join(''),
        )) +
    soft(box(24, 106, 254, 88, '#c8784c', 14)),
};

const lamp: Prop = {
  box: [100, 400],
  tall: 0.62,
  spots: [
    [-0.36, 0.1, 0.45],
    [0.4, 0.1, 0.45],
    [-0.62, 0.2, 0.7],
    [0.72, 0.2, 0.7],
    [1.5, 0.2, 0.7],
  ],
  draw: ({ light: { isDark } }) =>
    thin(line('M50 398V90', '#2c3040', 9)) +
    (isDark ? dot(50, 66, 48, '#ffd89038') : '') +
    dot(50, 66, 24, isDark ? '#ffe9b0' : '#f4f4f0'),
};

export const city: Place = {
  horizon: 0.56,
  stand: 0.22,
  paint: (size, mood) => {
    const sky = skyOf(mood);
    const isWet = mood.weather === 'rain' || mood.weather === 'storm';
    const [dark, pale] = mood.light.isDark
      ? [color('#1c2444'), color('#3a4468')]
      : [color('#8a8f9c'), color('#d4cdc0')];
    const edge = scale(pale, 1.25);
    const lamplight = color('#ffc070', 0.7);
    const picture = Picture.paint(size, (x, y) => {
      const [u, v] = [(x - size.width / 2) / size.height, 0.56 - y / size.height];
      if (v > 0) return sky(u, v);
      const [gx, gz] = [u / (0.004 - v), 0.3 / (0.004 - v)];
      // The street between two pavements.
      const street = smooth(0.125, 0.132, -v) * smooth(0.345, 0.338, -v);
      const curb = smooth(0.012, 0.006, Math.abs(-v - 0.128));
      const stripe = smooth(0.02, 0.016, Math.abs(-v - 0.34));
      const ground = mix(pale, dark, street * 0.85);
      const [stoneX, stoneZ] = [(gx * 1.6 + 0.5 * (Math.floor(gz * 2.2) % 2)) % 1, (gz * 2.2) % 1];
      const joint = Math.max(smooth(0.05, 0.02, Math.abs(stoneX)), smooth(0.07, 0.03, stoneZ)) * (1 - street) * 0.16;
      const grain = 0.86 - joint + 0.2 * noise(gx * 9, gz * 9) + 0.1 * noise(gx * 60, gz * 60);
      // By night the shops light up the pavement.
      const lit = mix(ground, lamplight, mood.light.isDark ? 0.35 * smooth(0.22, 0.02, -v) : 0);
      const dry = scale(mix(lit, edge, Math.min(1, curb + stripe * 0.8)), grain);
      if (!isWet) return dry;
      const puddle = smooth(0.5, 0.62, noise(gx * 1.2, gz * 5, 5)) * street;
      return mix(scale(dry, 0.72), sky(u, 0.1 - v * 0.6, true), puddle * 0.7);
    });
    return finish(picture, { grain: 0.008 });
  },
  props: (mood) => {
    const { isDark } = mood.light;
    const near = isDark ? ['#2c3560', '#343f70', '#283058'] : ['#c9a890', '#b8c4cf', '#e0cdb4', '#a4b4c6'];
    const far = isDark ? ['#27386c', '#2f4278'] : ['#b4cbe2', '#c3d6e8'];
    return [
      { box: [1600, 500], tall: 0.42, spots: [[0, 0.012]], draw: () => towers(mood, 4, far) },
      { box: [1600, 500], tall: 0.34, spots: [[0.1, 0.03]], draw: () => soft(towers(mood, 9, near)) },
      {
        box: [1600, 200],
        tall: 0.115,
        spots: [
          [0, 0.062],
          [0.92, 0.062],
        ],
        draw: () => shops(mood),
      },
      {
        box: [300, 400],
        tall: 0.42,
        spots: [
          [-0.22, 0.07, 0.36],
          [0.24, 0.07, 0.34],
          [-0.5, 0.1, 0.45],
          [0.56, 0.1, 0.5],
          [1.3, 0.1, 0.5],
        ],
        draw: ({ season }) => leafTree(season === 'spring' && mood.weather !== 'petals' ? 'summer' : season, 3),
      },
      lamp,
      tub,
    ];
  },
};

const homes = ['#f2e2c4', '#e8c8a8', '#d8e0dc'] as const;
/** Houses at the foot of a hill. */
export const village: Place = {
  horizon: 0.48,
  stand: 0.3,
  paint: (size, mood) => paintTerrain(size, mood, { horizon: 0.48, height: (x, z) => hills(x, z) * smooth(3, 9, z) }),
  props: (mood) => [
    woods(0.015, 0.12, 0.6),
    ...homes.map(
      (tint, at): Prop => ({
        box: buildings.house.box,
        tall: 0.3,
        draw: ({ light, season }) => buildings.house.draw({ beat: 0.3, does: 'stand', tint, light, season }),
        spots: [-0.3, 0.15, 0.6, 1.05].map(
          (x) => [x + at * 0.15, 0.06 + 0.022 * ((at * 2) % 3), 0.42 + 0.1 * ((at * 2) % 3)] as const,
        ),
      }),
    ),
    mood.season === 'winter'
      ? firTrees(5, 0.14, 0.4)
      : {
          ...farTrees,
          spots: [
            [-0.3, 0.13, 0.5],
            [0.36, 0.12, 0.5],
            [1.1, 0.12, 0.5],
          ],
        },
    grass(8),
    front,
  ],
};
