/*
 * Builds two looping Lottie scenes in which a stack of three picture cards fans out, sparkles and
 * closes again. Card contents and their grounds go as parallel lists into one function, which adds
 * the white rim, the shadow and the motion and returns the JSON text. The drawing helpers work in
 * a card space of 120 by 150 units, which is moved so that a card turns and scales about its
 * middle. In lists of shapes and layers the first item lies on top, so their order decides what
 * covers what.
 */
import { spark } from '../logo.ts';
import type { AssetFile } from '../picture.ts';
import { animation, box, circle, fill, gradient, group, layer, type Motion, path } from './shapes.ts';

type Json = ReturnType<typeof group>;

const frames = 150;
const [middle, level] = [230, 150];

/** Someone seen from the front; the waist is what differs. */
const figure = (waist: number): Json[] => {
  // Right edge of the waist for 1, left edge for -1: a waist of 13 gives 73 and 47, mirrored about
  // x = 60.
  const side = (sign: number) => 60 + sign * waist;
  const torso = `M42 62C50 56 70 56 78 62C88 70 ${side(1) + 6} 88 ${side(1)} 100C${side(1) + 2} 118 90 128 90 150L30 150C30 128 ${side(-1) - 2} 118 ${side(-1)} 100C${side(-1) - 6} 88 32 70 42 62Z`;
  return [
    group([circle(30, 34, [60, 34]), fill('#FFFFFF')]),
    group([...path(torso), gradient(['#FFFFFF', '#D9C9FF'], [40, 50], [80, 150])]),
  ];
};

/**
 * Shared end of both hill paths: it takes over at the right edge, x = 120, and rounds the lower
 * corners by 12 like the card, so no hill sticks out there.
 */
const foot = 'L120 138C120 145 115 150 108 150L12 150C5 150 0 145 0 138Z';
/** Hills with a thing that was painted into them. */
const painted = (thing: Json): Json[] => [
  thing,
  group([...path(`M0 118C30 96 60 100 84 114C100 104 112 104 120 108${foot}`), fill('#3A1E9E')]),
  group([...path(`M0 96C24 74 40 76 62 96C84 78 104 80 120 92${foot}`), fill('#7C55E8')]),
];

const balloon = group([
  group([...path('M56 78L64 78L60 71Z'), box([2.5, 22], 1, [60, 88]), fill('#FF9CC4')]),
  group([circle(38, 46, [60, 48]), gradient(['#FFC2DC', '#F0508E'], [48, 28], [72, 72])]),
]);
const star = group([...path(spark(60, 50, 25)), gradient(['#FFF3C4', '#FFB84D'], [46, 30], [72, 74])]);
const moon = group([
  ...path('M66 26C44 28 36 44 42 60C48 74 66 78 80 66C64 68 54 54 66 26Z'),
  gradient(['#FFFFFF', '#C9BBFF'], [46, 30], [72, 74]),
]);

/** Three versions of one picture come out of the first one and go back into it. */
function threeOfThem(contents: Json[][], grounds: [string, string][]): string {
  // Rests until frame 12, is apart from 44 to 122 and ends on its first value, so the loop closes
  // without a jump.
  const spread = (rest: number | number[], far: number | number[]): Motion => [
    [0, rest],
    [12, rest],
    [44, far],
    [122, far],
    [frames, rest],
  ];
  // Index 1 comes first and so covers the other two while all lie at the same spot. Index 0 then
  // goes left to x = 102 and index 2 right to x = 358, both 16 lower and tilted by 12 degrees.
  const cards = [1, 0, 2].map((at) => {
    const aside = at - 1;
    const shapes = [
      ...(contents[at] as Json[]).map((each) => group([each], { at: [-60, -75] })),
      group([box([120, 150], 12), gradient(grounds[at] as [string, string], [-50, -75], [50, 75])]),
      group([box([136, 166], 18), fill('#FFFFFF')]),
      group([box([140, 170], 20, [3, 8]), fill('#000000', 22)]),
    ];
    return layer(shapes, {
      at: spread([middle, level], [middle + aside * 128, level + Math.abs(aside) * 16]),
      turn: spread(0, aside * 12),
      scale: spread(96, aside ? 92 : 108),
    });
  });
  // Scale is 0 at both ends, so a spark is unseen outside its 40 frames. The last one runs from 66
  // to 106 and is gone before the cards close at 122.
  const twinkle = (x: number, y: number, radius: number, start: number) =>
    layer([...path(spark(0, 0, radius)), gradient(['#FFE6FF', '#E45CFF'], [-radius, -radius], [radius, radius])], {
      at: [x, y],
      scale: [
        [start, 0],
        [start + 14, 110],
        [start + 40, 0],
      ],
    });
  const sparks = [twinkle(112, 34, 24, 40), twinkle(352, 28, 18, 54), twinkle(300, 276, 16, 66)];
  return animation({ size: [460, 300], frames, layers: [...sparks, ...cards] });
}

const violet: [string, string] = ['#B48CFF', '#5B35C9'];

export const createMoreFiles: AssetFile[] = [
  {
    path: 'lottie/body_contour_json/createMore.json',
    make: async () =>
      threeOfThem([figure(24), figure(18), figure(13)], [['#8FA8FF', '#3F3FC9'], violet, ['#FF9CD0', '#A03FC9']]),
  },
  {
    path: 'lottie/inpaint_json/createMore.json',
    make: async () =>
      threeOfThem(
        [painted(balloon), painted(star), painted(moon)],
        [
          ['#9CC4FF', '#B48CFF'],
          ['#FFB3C9', '#B48CFF'],
          ['#5B4FC9', '#2A1E78'],
        ],
      ),
  },
];
