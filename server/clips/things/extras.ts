import { dot, full, group, line, shape, soft, thin, wave } from './svg.ts';
import type { Thing } from './thing.ts';

const spray = [
  [470, 44, 34],
  [530, 48, 40],
  [590, 66, 38],
  [646, 96, 40],
  [694, 140, 38],
  [724, 190, 36],
  [736, 240, 28],
  [410, 42, 26],
] as const;

/** Three of a kind that go up one after the other and fade. */
const rising = (draw: (age: number) => string): Thing => ({
  lives: 'air',
  box: [300, 300],
  tall: 0.2,
  does: 'play',
  draw: ({ beat }) =>
    [0, 0.33, 0.66]
      .map((late, at) => {
        const age = (beat + late) % 1;
        const place = `translate(${75 + at * 70 + 16 * wave(age)} ${250 - age * 205})`;
        return `<g opacity="${Math.min(1, 4 * age * (1 - age))}">${group(place, draw(age))}</g>`;
      })
      .join(''),
});

/** Things that no sentence names, but that belong to what someone does. */
export const extras = {
  surfboard: {
    lives: 'land',
    isStill: true,
    stands: 'under',
    box: [520, 80],
    tall: 0.07,
    draw: () =>
      soft(
        shape('M10 44C120 10 400 10 512 36C400 76 120 76 10 44Z', '#ffd25a') +
          shape('M30 44C140 34 400 32 500 38C400 50 140 54 30 44Z', '#f2603e'),
      ),
  },
  broom: {
    lives: 'air',
    isStill: true,
    does: 'fly',
    saddle: 0.4,
    box: [560, 120],
    tall: 0.1,
    draw: () =>
      thin(line('M170 60H540', '#8a5a34', 15)) +
      soft(shape('M180 40C120 20 60 14 12 26C26 44 26 76 12 98C60 108 120 100 180 80Z', '#e0b04a')) +
      thin(line('M176 38V82', '#a8402c', 14)),
  },
  breaker: {
    lives: 'land',
    isStill: true,
    stands: 'behind',
    box: [900, 460],
    tall: 0.4,
    draw: ({ light }) => {
      const [deep, pale] = light.isDark ? ['#24508a', '#5a8ac0'] : ['#1f8fb8', '#7ad8e4'];
      const streaks = [0, 1, 2, 3, 4].map((at) =>
        line(
          `M${60 + at * 50} ${440 - at * 4}C${130 + at * 50} ${250 - at * 8} ${260 + at * 36} ${120 + at * 10} ${440 + at * 24} ${96 + at * 16}`,
          pale,
          9,
        ),
      );
      const crest =
        'M0 460C60 200 240 30 470 40C640 50 740 150 730 250C700 180 620 150 560 190C480 250 560 400 900 460Z';
      return (
        full(shape(crest, deep)) + streaks.join('') + soft(spray.map(([x, y, r]) => dot(x, y, r, '#f6fcff')).join(''))
      );
    },
  },
  hearts: rising((age) =>
    group(
      `scale(${0.6 + 0.4 * age})`,
      soft(
        shape('M0 40C-40 12 -48 -10 -40 -28C-28 -48 -6 -42 0 -22C6 -42 28 -48 40 -28C48 -10 40 12 0 40Z', '#f0405e'),
      ),
    ),
  ),
  notes: rising(() =>
    thin(line('M12 0V-52L40 -60V-8', '#ffd25a', 7) + dot(3, 2, 12, '#ffd25a') + dot(31, -6, 12, '#ffd25a')),
  ),
} satisfies Record<string, Thing>;
