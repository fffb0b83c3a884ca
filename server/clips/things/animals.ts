import { beast } from './beast.ts';
import { box, dot, group, line, oval, shape, soft, thin } from './svg.ts';
import type { Thing } from './thing.ts';

const muzzle = (fill: string) => oval(330, 190, 52, 36, fill);
const pointed = 'M352 84L406 10Q424 60 418 124Z';
const round = 'M372 92C366 40 430 30 434 78C436 104 414 124 400 122Z';
const wide = 'M366 96C356 16 452 4 460 70C464 112 424 134 402 126Z';
const floppy = 'M380 80C420 60 458 110 446 170C440 200 414 196 408 170C402 140 396 110 380 80Z';
const long = 'M344 84C336 20 352 -56 380 -58C410 -58 404 30 384 92Z';
const aside = 'M392 84C440 60 470 90 462 116C440 130 410 124 396 112Z';

const size = { box: [460, 400] as const, tall: 0.3, lives: 'land' as const, isAlive: true, isDressy: true };
const small = { ...size, tall: 0.22 };

/** Two dark patches around the eyes. */
const mask = (fill: string, tilt = 24) =>
  [-1, 1]
    .map(
      (side) =>
        `<ellipse cx="${330 + side * 44}" cy="152" rx="27" ry="32" fill="${fill}" transform="rotate(${-side * tilt} ${330 + side * 44} 152)"/>`,
    )
    .join('');

const spines = Array.from({ length: 34 }, (_, at) => {
  const turn = Math.PI * (0.98 + (at % 17) / 15.4);
  const [x, y, reach] = [212 + Math.cos(turn) * 104, 244 + Math.sin(turn) * 66, at < 17 ? 52 : 22];
  return line(
    `M${x} ${y}l${Math.cos(turn - 0.3) * reach} ${Math.sin(turn - 0.3) * reach}`,
    at % 2 ? '#5c4434' : '#8a6a50',
    15,
  );
}).join('');

const wool = [
  [120, 226],
  [150, 190],
  [196, 174],
  [244, 174],
  [290, 192],
  [318, 228],
  [306, 270],
  [258, 288],
  [206, 290],
  [154, 282],
  [118, 262],
  [200, 232],
  [254, 230],
]
  .map(([x = 0, y = 0]) => dot(x, y, 38, '#f6f2ea'))
  .join('');

const spotted = (spots: readonly (readonly [number, number])[]) =>
  spots.map(([x, y]) => dot(x, y, 10, '#6a4420') + dot(x + 1, y + 1, 4, '#c8883a')).join('');

const hippoSnout =
  soft(oval(330, 204, 92, 52, '#b09cae')) +
  oval(300, 182, 10, 13, '#5a4e60') +
  oval(360, 182, 10, 13, '#5a4e60') +
  line('M270 222Q330 250 390 222', '#5a4e60', 6);
const horns =
  soft(oval(330, 206, 66, 40, '#858d96')) +
  thin(shape('M296 200C300 140 318 70 350 30C362 90 366 150 362 200Z', '#f2ead8')) +
  oval(296, 212, 7, 9, '#3a4048') +
  oval(366, 212, 7, 9, '#3a4048');

export const animals = {
  fox: {
    ...size,
    place: 'forest',
    isItsColor: true,
    draw: beast({
      fur: '#ee7a33',
      dark: '#a84a1c',
      belly: '#fff3e4',
      ears: pointed,
      tail: 'bushy',
      face: shape(
        'M334 226C286 226 240 200 236 154C276 146 312 160 330 186C348 160 384 146 424 154C420 200 380 226 334 226Z',
        '#fff3e4',
      ),
    }),
  },
  cat: {
    ...size,
    kin: ['#ec9c50', '#f8f2ea'],
    place: 'room',
    draw: beast({
      fur: '#8f96a8',
      dark: '#5f6678',
      belly: '#f2f2f4',
      ears: pointed,
      tail: 'thin',
      face: line('M330 74V104M304 78L308 102M356 78L352 102', '#5f6678', 9) + muzzle('#f2f2f4'),
    }),
  },
  dog: {
    ...size,
    kin: ['#f6ead6', '#8a5c3c'],
    place: 'meadow',
    draw: beast({
      fur: '#d99a54',
      dark: '#9a6430',
      belly: '#fff0dc',
      ears: floppy,
      tail: 'thin',
      face: shape('M316 66H344C350 110 352 150 372 200C350 226 310 226 288 200C308 150 310 110 316 66Z', '#fff0dc'),
    }),
  },
  wolf: {
    ...size,
    place: 'forest',
    draw: beast({
      fur: '#76808f',
      dark: '#4a5260',
      belly: '#e8ecf2',
      ears: pointed,
      tail: 'bushy',
      legs: 1.1,
      face: muzzle('#e8ecf2'),
    }),
  },
  bear: {
    ...size,
    tall: 0.33,
    place: 'forest',
    draw: beast({
      fur: '#8f5c38',
      dark: '#633c22',
      belly: '#b98558',
      ears: round,
      tail: 'short',
      face: muzzle('#d9ae80'),
    }),
  },
  teddy: {
    ...size,
    tall: 0.2,
    isAlive: false,
    isDressy: false,
    does: 'sit',
    place: 'room',
    draw: beast({
      fur: '#c8925a',
      dark: '#946236',
      belly: '#f6e2c4',
      ears: round,
      tail: 'short',
      face: muzzle('#f6e2c4'),
    }),
  },
  polarBear: {
    ...size,
    tall: 0.33,
    place: 'arctic',
    draw: beast({
      fur: '#f6f4ee',
      dark: '#cfd2d6',
      belly: '#ffffff',
      ears: round,
      tail: 'short',
      face: muzzle('#e6e2d8'),
    }),
  },
  panda: {
    ...size,
    place: 'forest',
    isItsColor: true,
    draw: beast({
      fur: '#f4f4f2',
      dark: '#2c2c34',
      paws: '#34343e',
      belly: '#ffffff',
      ears: round,
      tail: 'short',
      face: mask('#2c2c34'),
    }),
  },
  rabbit: {
    ...size,
    kin: ['#c8966a', '#9a9cac'],
    box: [460, 460],
    tall: 0.28,
    place: 'meadow',
    draw: (pose) =>
      group(
        'translate(0 60)',
        beast({
          fur: '#e9dccb',
          dark: '#b8a48c',
          belly: '#ffffff',
          ears: long,
          tail: 'short',
          legs: 0.8,
          face: muzzle('#ffffff'),
        })(pose),
      ),
  },
  mouse: {
    ...small,
    place: 'meadow',
    draw: beast({
      fur: '#b4a89c',
      dark: '#8a7e74',
      belly: '#f2e6dc',
      ears: wide,
      tail: 'thin',
      legs: 0.7,
      face: muzzle('#f2e6dc'),
    }),
  },
  squirrel: {
    ...small,
    tall: 0.24,
    place: 'forest',
    draw: beast({
      fur: '#b56a34',
      dark: '#7c4420',
      belly: '#fbe6d0',
      ears: 'M366 82L392 14Q418 50 408 108Z',
      tail: 'curled',
      legs: 0.75,
      face: muzzle('#fbe6d0'),
    }),
  },
  hedgehog: {
    ...small,
    place: 'forest',
    draw: beast({
      fur: '#c9a684',
      dark: '#8a6a50',
      belly: '#ecd8c0',
      ears: round,
      tail: 'short',
      legs: 0.6,
      back: thin(spines),
      face: muzzle('#ecd8c0'),
    }),
  },
  monkey: {
    ...size,
    place: 'jungle',
    draw: beast({
      fur: '#8a5f42',
      dark: '#5f3f2a',
      belly: '#e8c6a0',
      ears: aside,
      tail: 'thin',
      legs: 1.05,
      face: oval(302, 148, 40, 44, '#e8c6a0') + oval(358, 148, 40, 44, '#e8c6a0') + oval(330, 188, 62, 38, '#e8c6a0'),
    }),
  },
  koala: {
    ...size,
    tall: 0.27,
    place: 'forest',
    draw: beast({
      fur: '#a4abb6',
      dark: '#7a818e',
      belly: '#eef0f2',
      ears: 'M366 100C344 20 470 -4 480 70C484 120 430 142 402 130Z',
      tail: 'short',
      legs: 0.85,
      face: oval(330, 176, 26, 36, '#3a3f4a'),
    }),
  },
  raccoon: {
    ...size,
    tall: 0.26,
    place: 'forest',
    draw: beast({
      fur: '#8c929c',
      dark: '#5a606c',
      belly: '#e8eaee',
      ears: round,
      tail: 'bushy',
      legs: 0.85,
      face: muzzle('#eef0f2') + mask('#3a404c', 60),
    }),
  },
  capybara: {
    ...size,
    tall: 0.27,
    place: 'river',
    draw: beast({
      fur: '#b07a4c',
      dark: '#7c5230',
      belly: '#c99664',
      ears: 'M384 84C396 52 424 56 424 84C424 104 404 116 392 112Z',
      tail: 'short',
      legs: 0.7,
      nose:
        soft(box(258, 152, 144, 104, '#9c6a42', 44)) +
        oval(304, 182, 9, 7, '#4a2f1e') +
        oval(356, 182, 9, 7, '#4a2f1e') +
        line('M330 204V222Q312 234 296 226M330 222Q348 234 364 226', '#4a2f1e', 5),
    }),
  },
  elephant: {
    ...size,
    box: [490, 400],
    tall: 0.38,
    place: 'meadow',
    saddle: 0.62,
    draw: beast({
      fur: '#98a4b6',
      dark: '#6c7890',
      belly: '#b4bfce',
      ears: 'M384 60C470 30 500 120 470 190C440 230 396 200 392 160Z',
      tail: 'thin',
      legs: 1.1,
      trunk: '#98a4b6',
    }),
  },
  pig: {
    ...size,
    tall: 0.26,
    place: 'meadow',
    draw: beast({
      fur: '#f6b0b8',
      dark: '#d88a96',
      belly: '#fcd0d4',
      ears: 'M362 76L420 34Q430 90 412 124Z',
      tail: 'short',
      legs: 0.75,
      face: oval(330, 184, 34, 25, '#e88e9c'),
    }),
  },
  cow: {
    ...size,
    tall: 0.33,
    place: 'meadow',
    draw: beast({
      fur: '#fbf8f2',
      dark: '#b8b0a8',
      belly: '#f6d2cc',
      ears: aside,
      tail: 'thin',
      back: soft(oval(176, 214, 44, 30, '#3a3034') + oval(262, 246, 36, 26, '#3a3034')),
      face: muzzle('#f6c4bc') + shape('M240 130C236 90 262 66 300 68C310 110 290 160 250 170Z', '#3a3034'),
    }),
  },
  sheep: {
    ...size,
    place: 'meadow',
    draw: beast({
      fur: '#e2d2bc',
      dark: '#a8977f',
      belly: '#f6f2ea',
      ears: aside,
      tail: 'short',
      legs: 0.9,
      back: soft(wool),
      face: soft(dot(296, 78, 30, '#f6f2ea') + dot(330, 64, 34, '#f6f2ea') + dot(366, 78, 30, '#f6f2ea')),
    }),
  },
  lion: {
    ...size,
    tall: 0.34,
    place: 'meadow',
    draw: beast({
      fur: '#e8b050',
      dark: '#b07c2c',
      belly: '#fbe6b8',
      ears: round,
      tail: 'thin',
      mane: dot(330, 146, 124, '#a85a24'),
      face: muzzle('#fbe6b8'),
    }),
  },
  tiger: {
    ...size,
    tall: 0.33,
    place: 'jungle',
    isItsColor: true,
    draw: beast({
      fur: '#f09038',
      dark: '#b8601c',
      belly: '#fff4e4',
      ears: round,
      tail: 'thin',
      back: line('M150 184L160 214M196 176L200 212M244 176L240 212M288 182L280 214', '#3a2418', 12),
      face:
        muzzle('#fff4e4') +
        line(
          'M330 70V108M300 76L306 106M360 76L354 106M240 140L262 146M420 140L398 146M242 172L264 170M418 172L396 170',
          '#3a2418',
          11,
        ),
    }),
  },
  panther: {
    ...size,
    tall: 0.33,
    place: 'jungle',
    isItsColor: true,
    draw: beast({
      fur: '#454a60',
      dark: '#2c3044',
      belly: '#5c6280',
      ears: round,
      tail: 'thin',
      face: muzzle('#5c6280'),
    }),
  },
  leopard: {
    ...size,
    tall: 0.33,
    place: 'meadow',
    isItsColor: true,
    draw: beast({
      fur: '#f0b850',
      dark: '#b8822c',
      belly: '#fff4e0',
      ears: round,
      tail: 'thin',
      back: spotted([
        [140, 206],
        [172, 192],
        [206, 204],
        [240, 190],
        [270, 208],
        [152, 238],
        [190, 234],
        [226, 240],
        [262, 242],
      ]),
      face:
        muzzle('#fff4e0') +
        spotted([
          [330, 84],
          [300, 94],
          [360, 94],
          [270, 116],
          [390, 116],
          [252, 150],
          [408, 150],
        ]),
    }),
  },
  hippo: {
    ...size,
    tall: 0.32,
    place: 'river',
    draw: beast({
      fur: '#9a8ca0',
      dark: '#6e6278',
      belly: '#d8b8c0',
      ears: round,
      tail: 'short',
      legs: 0.75,
      nose: hippoSnout,
    }),
  },
  rhino: {
    ...size,
    tall: 0.34,
    place: 'meadow',
    draw: beast({
      fur: '#98a0a8',
      dark: '#6a727c',
      belly: '#b8bec6',
      ears: 'M372 84L398 24Q418 60 404 104Z',
      tail: 'thin',
      legs: 0.9,
      nose: horns,
    }),
  },
} satisfies Partial<Record<string, Thing>>;
