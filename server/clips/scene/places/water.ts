import { color, mix, smooth } from '../../../art/kit/color.ts';
import { finish } from '../../../art/kit/finish.ts';
import { Picture, type Size } from '../../../art/kit/picture.ts';
import { clouds, noise, ridges } from '../../../art/kit/random.ts';
import type { Land } from '../../../art/scenes/land.ts';
import { palm } from '../../things/plants.ts';
import { group, line, oval, shape, soft, thin } from '../../things/svg.ts';
import type { Mood, Place, Prop } from '../setting.ts';
import { bareRock, firTrees, front, paintTerrain } from './land.ts';

const wet = ({ light }: Mood, day: string) => (light.isDark ? color('#0a1c3c', 0.5) : color(day, 0.8));
const waterOf = (mood: Mood, ripples: number, day = '#1f7fa8') => ({ level: 0, color: wet(mood, day), ripples });

const sand = color('#e8cf9c');
/** Mountains and woods on the far side of a lake. */
const farShore: Land['height'] = (x, z) =>
  ridges(x * 0.17 + 9, z * 0.17, 7, 5) * 4.4 * smooth(9, 18, z) + clouds(x * 0.5, 3, 2, 2) * smooth(7, 9, z) - 0.4;
/** The hero stands on this side of the water. */
const nearShore = (x: number, z: number) => 0.16 * smooth(1.9, 1.3, z + 0.25 * noise(x * 0.9, 1)) - 0.1;

const bend = (z: number) => 0.5 * Math.sin(z * 0.5 + 0.4) * smooth(1.5, 4, z);
/** Water between two banks; where one stands ashore it lies behind the hero. */
const banks =
  (ashore: boolean): Land['height'] =>
  (x, z) => {
    const away = Math.abs(x - bend(z)) - 0.62 - 0.05 * z;
    const bank = smooth(0, 0.5, away) * (0.2 + clouds(x * 0.5, z * 0.5, 2, 3) * 0.5) - 0.1;
    return Math.max(bank, ashore ? nearShore(x, z) : -1);
  };

/** The edges of still water, with firs. */
const firShore: Prop = {
  ...firTrees(8, 0.1, 0.4, 0.5),
  spots: [
    [-0.24, 0.028, 0.3],
    [-0.3, 0.035, 0.36],
    [0.25, 0.03, 0.32],
    [0.31, 0.036, 0.38],
    [-0.6, 0.04, 0.4],
    [0.7, 0.04, 0.4],
  ],
};
const palms: Prop = {
  box: [400, 520],
  tall: 0.62,
  draw: () => palm(2),
  spots: [
    [-0.25, 0.3],
    [0.3, 0.285, 0.75],
    [0.95, 0.295, 0.9],
    [1.7, 0.3],
  ],
};

const parasol: Prop = {
  box: [420, 300],
  tall: 0.2,
  spots: [
    [0.22, 0.315],
    [1.15, 0.315],
  ],
  draw: () =>
    thin(line('M214 286L186 60', '#f4ecdc', 10)) +
    soft(shape('M20 130C30 40 130 0 190 10C280 20 350 70 360 150Q190 70 20 130Z', '#f2603e')) +
    shape('M110 106C116 50 150 14 190 10C214 30 240 70 246 116Q180 92 110 106Z', '#fff6e8') +
    thin(line('M250 270H390M264 270V290M380 270V290', '#f4ecdc', 10)) +
    soft(shape('M240 250H350L400 200L416 214L366 272H240Z', '#3fa8b8')),
};
const star = (x: number, y: number, r: number) =>
  [0, 72, 144, 216, 288]
    .map((turn) => group(`rotate(${turn} ${x} ${y})`, line(`M${x} ${y}V${y - r}`, '#f2803e', r * 0.62)))
    .join('');
/** Starfish and shells in the sand. */
const finds: Prop = {
  box: [300, 90],
  tall: 0.06,
  isFlat: true,
  spots: [
    [-0.17, 0.43],
    [0.16, 0.5, 1.2],
    [0.7, 0.44],
    [1.3, 0.48, 1.1],
  ],
  draw: () =>
    group('scale(1 .62)', thin(star(60, 76, 40))) +
    thin(shape('M190 70C180 30 214 16 226 16C240 16 272 30 262 70Q226 84 190 70Z', '#f8d8d0')) +
    line('M226 22V74M208 26L212 72M244 26L240 72', '#d8a49a', 4) +
    thin(oval(136, 74, 13, 8, '#fbf4e8')),
};

const sea = (size: Size, mood: Mood) =>
  paintTerrain(size, mood, {
    horizon: 0.5,
    height: () => -1,
    camera: { y: 0.5, horizon: 0.5 },
    water: waterOf(mood, 0.8),
  });

const lake = (size: Size, mood: Mood, ashore: boolean) =>
  paintTerrain(size, mood, {
    horizon: 0.48,
    height: (x, z) => Math.max(farShore(x, z), ashore ? nearShore(x, z) : -1),
    rock: bareRock,
    camera: { y: 0.5, horizon: 0.48 },
    water: waterOf(mood, 0.5, '#2c7f9c'),
  });

const river = (size: Size, mood: Mood, ashore: boolean) =>
  paintTerrain(size, mood, {
    horizon: 0.46,
    height: banks(ashore),
    camera: { y: 0.55, horizon: 0.46 },
    water: waterOf(mood, 0.7, '#2c8fa4'),
  });

const riverTrees = firTrees(10, 0.16, 0.42, 0.62);

/** Water for what swims and floats; `ashore` is the same place for everybody else. */
export const waterPlaces = {
  sea: { horizon: 0.5, stand: 0.2, is: 'water', paint: sea },
  lake: {
    horizon: 0.48,
    stand: 0.22,
    is: 'water',
    paint: (size, mood) => lake(size, mood, false),
    props: () => [firShore],
  },
  river: {
    horizon: 0.46,
    stand: 0.26,
    is: 'water',
    paint: (size, mood) => river(size, mood, false),
    props: () => [riverTrees],
  },
} satisfies Record<string, Place>;

export const shorePlaces = {
  beach: {
    horizon: 0.44,
    stand: 0.34,
    paint: (size, mood) =>
      paintTerrain(size, mood, {
        horizon: 0.44,
        height: (x, z) => 0.16 - smooth(1.2, 2.6, z + 0.25 * noise(x * 0.8, 1)) * 0.5,
        ground: () => sand,
        camera: { y: 0.5, horizon: 0.44 },
        water: waterOf(mood, 0.6, '#1f8fb0'),
      }),
    props: ({ season }) => (season === 'summer' ? [palms, parasol, finds] : []),
  },
  lakeside: {
    horizon: 0.48,
    stand: 0.385,
    paint: (size, mood) => lake(size, mood, true),
    props: () => [firShore, front],
  },
  riverside: {
    horizon: 0.46,
    stand: 0.41,
    paint: (size, mood) => river(size, mood, true),
    props: () => [riverTrees, front],
  },
} satisfies Record<string, Place>;

const branches = (fill: string) =>
  line(
    'M150 300V200M150 220Q80 190 70 90M150 200Q220 170 230 70M150 230Q150 120 140 30M84 150Q40 130 36 70M214 130Q262 120 268 60M146 130Q190 90 186 30',
    fill,
    24,
  );
const tubes = [
  [60, 150],
  [110, 70],
  [166, 110],
  [220, 170],
]
  .map(([x = 0, y = 0]) => line(`M${x} 300V${y}`, '#f2a43e', 42) + oval(x, y - 4, 14, 7, '#7a4a1c'))
  .join('');
const weed = [40, 90, 140, 190, 240]
  .map((x, at) =>
    line(`M${x} 300C${x - 30} 220 ${x + 34} 160 ${x} ${60 + (at % 3) * 36}`, at % 2 ? '#3fa06a' : '#2f8a5c', 17),
  )
  .join('');
const reef = (inner: string, spots: Prop['spots']): Prop => ({
  box: [300, 300],
  tall: 0.24,
  spots,
  draw: () => thin(inner),
});

const [shallows, depths, seafloor] = [color('#3ac6dc', 0.9), color('#06284e', 0.7), color('#3f8a94', 0.6)];

export const underwater: Place = {
  horizon: 0.3,
  stand: 0.34,
  drifts: 'bubbles',
  is: 'weightless',
  light: { key: '#f2fbff', around: '#5a86a4', rim: '#9af0ff' },
  paint: (size) => {
    const picture = Picture.paint(size, (x, y) => {
      const [u, v] = [x / size.height, y / size.height];
      const rays = noise(((u - 0.3) / (v + 0.5)) * 9 + 20, 1, 3) ** 2 * smooth(0.85, 0, v);
      const base = mix(shallows, depths, smooth(0, 0.9, v));
      const seabed = smooth(0.86, 0.98, v + 0.05 * noise(u * 5, 1));
      return mix([base[0] + rays * 0.25, base[1] + rays * 0.5, base[2] + rays * 0.5], seafloor, seabed * 0.7);
    });
    return finish(picture, { grain: 0.008 });
  },
  props: () => [
    reef(weed, [
      [-0.12, 0.57, 0.8],
      [0.2, 0.6],
      [-0.5, 0.6],
    ]),
    reef(branches('#f2708e'), [
      [-0.21, 0.6],
      [0.1, 0.58, 0.62],
      [0.55, 0.6],
    ]),
    reef(tubes, [
      [0.25, 0.64, 0.9],
      [-0.02, 0.63, 0.7],
    ]),
    reef(branches('#a06ae0'), [
      [0.02, 0.56, 0.5],
      [-0.3, 0.66],
    ]),
  ],
};
