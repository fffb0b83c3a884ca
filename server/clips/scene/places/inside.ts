import { type Color, color, mix, scale, smooth } from '../../../art/kit/color.ts';
import { finish } from '../../../art/kit/finish.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { noise, seeded } from '../../../art/kit/random.ts';
import { box, dot, full, group, line, oval, shape, soft, thin } from '../../things/svg.ts';
import { isGrey, type Place, type Prop, skyOf } from '../setting.ts';

/** The window of every room, where it is painted. */
const window = { left: 271, top: 155, right: 654, bottom: 510 };
const frameColor: Color = [0.9, 0.86, 0.8];

/** Wall, floor and window; the window shows the hour outside. */
const inside =
  (wall: string, floor: string): Place['paint'] =>
  (size, mood) => {
    const sky = skyOf(mood);
    const { isDark } = mood.light;
    const [paper, board] = [color(wall, isDark ? 0.55 : 0.95), color(floor, isDark ? 0.5 : 0.9)];
    const trim = scale(frameColor, isDark ? 0.4 : 1);
    const picture = Picture.paint(size, (x, y) => {
      const [u, v] = [(x - size.width / 2) / size.height, y / size.height];
      const glow = (isDark ? 1.1 : 0.5) * Math.exp(-Math.hypot(u + 0.16, v - 0.3) * 3.2);
      if (v < 0.6) {
        const [wx, wy] = [Math.abs(u - 0.08) / 0.15, Math.abs(v - 0.26) / 0.14];
        if (wx < 1 && wy < 1) return wx < 0.035 || wy < 0.035 ? trim : sky(u - 0.08, 0.42 - v);
        if (wx < 1.1 && wy < 1.1) return trim;
        const [r, g, b] = scale(v > 0.575 ? trim : paper, 0.72 + glow);
        return [r + glow * 0.12, g + glow * 0.07, b + glow * 0.02];
      }
      const deep = 0.3 / (v - 0.56);
      const plank = Math.floor(u * deep * 7);
      const tone = 0.72 + 0.3 * noise(plank * 9.7, deep * 0.8) + 0.12 * noise(u * deep * 60, deep * 3);
      // The sun draws the window on the floor.
      const isSunny = !isDark && !isGrey(mood);
      const patch = isSunny
        ? smooth(0.2, 0.16, Math.abs(u + 0.05 - (v - 0.75) * 0.6)) * smooth(0.1, 0.07, Math.abs(v - 0.78))
        : 0;
      const light = 0.75 + glow;
      return [
        board[0] * tone * (light + patch),
        board[1] * tone * (light + patch * 0.85),
        board[2] * tone * (light + patch * 0.6),
      ];
    });
    return finish(picture, { grain: 0.008 });
  };

const leaves = [-60, -34, -8, 18, 44, 66]
  .map((lean) =>
    shape(
      `M100 190Q${100 + lean * 0.3} 110 ${100 + lean} ${46 + Math.abs(lean) * 0.8}Q${120 + lean * 0.6} 130 108 190Z`,
      lean % 4 ? '#4f9a5a' : '#3d8450',
    ),
  )
  .join('');
const plant: Prop = {
  box: [200, 300],
  tall: 0.36,
  spots: [[0.27, 0.08]],
  draw: () => thin(leaves) + soft(shape('M58 180H142L130 292H70Z', '#d8724a')),
};
const painting: Prop = {
  box: [200, 160],
  tall: 0.13,
  spots: [[-0.2, -0.24]],
  draw: () =>
    thin(box(4, 4, 192, 152, '#8a5c3c', 6)) +
    box(20, 20, 160, 120, '#f6d8a8', 0) +
    shape('M20 140V104L70 60L110 104L136 80L180 124V140Z', '#6a9a84') +
    dot(140, 52, 13, '#f2803e'),
};
const rug = (fill: string, ring: string): Prop => ({
  box: [600, 130],
  tall: 0.11,
  spots: [[0, 0.295]],
  isFlat: true,
  draw: () => oval(300, 65, 290, 58, fill) + oval(300, 62, 240, 44, ring) + oval(300, 60, 190, 32, fill),
});

const jars =
  box(20, 88, 50, 62, '#e8b04a', 8) +
  box(82, 104, 44, 46, '#d8604a', 8) +
  box(140, 74, 44, 76, '#6a9ac0', 8) +
  box(200, 98, 60, 52, '#f2ead8', 10);
const shelf: Prop = {
  box: [300, 200],
  tall: 0.16,
  spots: [[-0.17, -0.16]],
  draw: () => thin(box(0, 150, 300, 14, '#9a6a44') + jars),
};
const doors = [30, 250, 470, 690]
  .map((x) => thin(box(x, 66, 190, 220, '#93c0ae', 10)) + dot(x + 168, 160, 8, '#f2d28a'))
  .join('');
const counter: Prop = {
  box: [900, 300],
  tall: 0.3,
  spots: [[0, 0.4]],
  draw: () => soft(box(0, 30, 900, 270, '#7fae9c')) + doors + soft(box(-10, 8, 920, 34, '#f0e2cc', 8)),
};

const spines = ['#b8483a', '#3f6a94', '#d8a848', '#4f8460', '#7a5490', '#e0d2b4', '#2f4a5e'];
function books(): string {
  const random = seeded(8);
  let out = box(0, 0, 400, 600, '#6a4630', 6);
  for (let row = 0; row < 5; row++) {
    out += box(14, 14 + row * 117, 372, 106, '#3f281a', 2);
    for (let x = 18; x < 366; ) {
      const [wide, tall] = [12 + random() * 16, 70 + random() * 28];
      out += box(x, 120 + row * 117 - tall, wide, tall, spines[Math.floor(random() * spines.length)] as string, 2);
      x += wide + 2;
    }
  }
  return out;
}
const bookshelf: Prop = {
  box: [400, 600],
  tall: 0.5,
  spots: [
    [-0.21, 0.05],
    [0.37, 0.05],
  ],
  draw: () => thin(books()),
};

const pendant: Prop = {
  box: [200, 400],
  tall: 0.3,
  spots: [
    [-0.2, -0.26],
    [0.22, -0.3],
  ],
  draw: () =>
    thin(
      line('M100 0V250', '#2c2a30', 6) + shape('M40 340C40 280 70 250 100 250C130 250 160 280 160 340Z', '#2f6a64'),
    ) +
    oval(100, 342, 60, 12, '#ffe2a0') +
    oval(100, 350, 95, 46, '#ffd89044'),
};
const bar: Prop = {
  box: [900, 300],
  tall: 0.3,
  spots: [[0, 0.4]],
  draw: () =>
    soft(box(0, 30, 900, 270, '#7a4a30')) +
    [60, 210, 360, 510, 660, 810].map((x) => line(`M${x} 60V290`, '#00000033', 6)).join('') +
    soft(box(-10, 8, 920, 34, '#c89a6a', 8)),
};
const cups: Prop = {
  ...shelf,
  draw: () =>
    thin(
      box(0, 150, 300, 14, '#5a3a28') + [20, 76, 132, 188, 244].map((x) => box(x, 112, 38, 38, '#f6f0e4', 8)).join(''),
    ),
};

const folds = (side: number) => {
  const cloth = Array.from({ length: 6 }, (_, fold) =>
    shape(
      `M${fold * 46} 0H${fold * 46 + 52}C${fold * 46 + 46} 500 ${fold * 38 + 50} 700 ${fold * 40 + 44} 1000H${fold * 40}C${fold * 40} 700 ${fold * 46 + 6} 500 ${fold * 46} 0Z`,
      fold % 2 ? '#a01e34' : '#c22c42',
    ),
  );
  return group(side > 0 ? 'matrix(-1 0 0 1 300 0)' : 'scale(1)', full(cloth.join('')));
};
const curtain = (side: number): Prop => ({
  box: [300, 1000],
  tall: 0.74,
  spots: [[side * 0.25, 0.06]],
  draw: () => folds(side),
});

const spots = [
  [-0.34, 0.02],
  [0.34, -0.02],
  [0, 0],
] as const;
const [backstage, boards, lamplight] = [color('#2a1030', 0.6), color('#5a2c24', 0.45), color('#ffcf98', 0.8)];
const stage: Place = {
  horizon: 0.6,
  stand: 0.18,
  is: 'inside',
  light: { key: '#fff0d0', around: '#4c3a5c', rim: '#ffb8e0', isDark: true },
  paint: (size) => {
    const picture = Picture.paint(size, (x, y) => {
      const [u, v] = [(x - size.width / 2) / size.height, y / size.height];
      let beam = 0;
      for (const [from, to] of spots)
        beam += smooth(0.05 + 0.14 * v, 0, Math.abs(u - from - (to - from) * (v / 0.78))) * smooth(0.86, 0.2, v);
      if (v < 0.62) return mix(backstage, lamplight, beam * 0.3);
      const deep = 0.3 / (v - 0.56);
      const pool = smooth(1, 0.3, Math.hypot(u / 0.3, (v - 0.79) / 0.1));
      const tone = 0.8 + 0.3 * noise(Math.floor(u * deep * 8) * 9.7, deep) + 0.14 * noise(u * deep * 50, deep * 4);
      return scale(mix(boards, lamplight, pool * 0.8), tone);
    });
    return finish(picture, { grain: 0.008 });
  },
  props: () => [curtain(-1), curtain(1)],
};

export const insidePlaces = {
  room: {
    horizon: 0.56,
    window,
    stand: 0.24,
    is: 'inside',
    paint: inside('#c9d8c8', '#b07a4c'),
    props: () => [painting, plant, rug('#b8484a', '#e8b88a')],
  },
  kitchen: {
    horizon: 0.56,
    window,
    stand: 0.27,
    table: 0.13,
    is: 'inside',
    paint: inside('#f2dcb0', '#c99a6a'),
    props: () => [shelf, counter],
  },
  library: {
    horizon: 0.56,
    window,
    stand: 0.24,
    is: 'inside',
    paint: inside('#d8b890', '#8a5634'),
    props: () => [bookshelf, rug('#3f5a78', '#d8b878')],
  },
  cafe: {
    horizon: 0.56,
    window,
    stand: 0.27,
    table: 0.13,
    is: 'inside',
    paint: inside('#b8806a', '#8a5a3c'),
    props: () => [cups, pendant, bar],
  },
  stage,
} satisfies Record<string, Place>;
