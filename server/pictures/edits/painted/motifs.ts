import { hours } from '../../../clips/scene/light.ts';
import { dot, group, line, oval, shape, soft, thin } from '../../../clips/things/svg.ts';
import { things } from '../../../clips/things/things.ts';
import type { Ornament, ThingName } from '../../../words/table.ts';

export type MotifName = ThingName | Ornament | 'flame';

/** A small drawing; its parts say how round they are, as those of the clips do. */
export interface Motif {
  box: readonly [wide: number, tall: number];
  /** `tints` are three shades of one colour: plain, light, deep. `kind` tells several of them apart. */
  draw(tints: Tints, kind: number): string;
  /** Colours that it has when none is named. */
  colours: readonly string[];
  /** Lies about in numbers, at any angle; others stand once, upright. */
  isStrewn?: boolean;
  /** Worn on a head: how wide it is in widths of the face, and how far down its rim is. */
  worn?: readonly [wide: number, rim: number];
}
export type Tints = readonly [plain: string, light: string, deep: string];

const box = [200, 200] as const;
const strewn = { box, isStrewn: true };

const around = (count: number, inner: string, first = 0) =>
  Array.from({ length: count }, (_, turn) =>
    soft(group(`rotate(${first + (turn * 360) / count} 100 100)`, inner)),
  ).join('');

/** Seen from above: a wide blossom, a daisy, a rose. */
function blossom([plain, light, deep]: Tints, kind: number): string {
  if (kind % 3 === 1) {
    const petal = (fill: string, long: number) => oval(100, 100 - long * 0.56, 13, long * 0.44, fill);
    return (
      around(13, petal(plain, 96)) +
      around(11, petal(light, 72), 14) +
      soft(dot(100, 100, 24, '#f2b42c')) +
      dot(96, 95, 9, '#ffd868')
    );
  }
  if (kind % 3 === 2) {
    const petal = (far: number, size: number, fill: string) =>
      `<ellipse cx="100" cy="${100 - far}" rx="${size}" ry="${size * 0.78}" fill="${fill}" stroke="${deep}" stroke-width="2.5"/>`;
    return (
      around(5, petal(52, 42, plain)) +
      around(5, petal(34, 34, light), 36) +
      around(4, petal(18, 25, plain), 10) +
      soft(dot(100, 100, 15, deep))
    );
  }
  const petal = shape('M100 100C58 78 52 18 84 8C94 4 98 12 100 18C102 12 106 4 116 8C148 18 142 78 100 100Z', plain);
  const vein = line('M100 88V44M93 84Q84 62 82 44M107 84Q116 62 118 44', deep, 2.5);
  return around(5, petal + vein) + around(5, oval(100, 80, 10, 20, light), 36) + soft(dot(100, 100, 15, '#f6c53a'));
}

const star = ([plain, light]: Tints) =>
  soft(
    shape(
      'M100 8C106 8 122 58 128 66C138 72 190 72 192 78C194 86 152 114 148 124C146 134 164 184 158 188C150 194 110 160 100 160C90 160 50 194 42 188C36 184 54 134 52 124C48 114 6 86 8 78C10 72 62 72 72 66C78 58 94 8 100 8Z',
      plain,
    ),
  ) + shape('M100 36L112 80L100 100L88 80Z', light);

const heart = ([plain, light]: Tints) =>
  soft(
    shape(
      'M100 184C30 134 8 98 8 62C8 30 32 14 56 14C76 14 92 26 100 44C108 26 124 14 144 14C168 14 192 30 192 62C192 98 170 134 100 184Z',
      plain,
    ),
  ) + oval(52, 52, 14, 20, light);

const wing = ([plain, light, deep]: Tints) =>
  soft(
    shape('M100 98C104 44 150 4 188 16C200 50 168 96 104 106Z', plain) +
      shape('M102 106C146 104 176 126 166 164C140 186 106 152 100 116Z', light),
  ) +
  line('M188 16C200 50 168 96 104 106M112 92Q140 60 176 34', deep, 4) +
  dot(158, 44, 9, '#fff8e4') +
  dot(140, 142, 8, deep);
const butterfly = (tints: Tints) =>
  wing(tints) +
  group('translate(200 0) scale(-1 1)', wing(tints)) +
  line('M97 78Q88 50 74 46M103 78Q112 50 126 46', '#33222c', 3) +
  thin(line('M100 82V140', '#3c2630', 11) + dot(100, 78, 8, '#3c2630'));

const leaf = ([plain, light, deep]: Tints, kind: number) =>
  soft(
    shape(
      kind % 2
        ? 'M100 194C96 150 60 160 20 128C40 124 44 116 30 92C56 96 66 88 62 52C80 66 90 58 100 10C110 58 120 66 138 52C134 88 144 96 170 92C156 116 160 124 180 128C140 160 104 150 100 194Z'
        : 'M100 194C30 150 34 60 100 6C166 60 170 150 100 194Z',
      plain,
    ),
  ) + line('M100 190V40M100 150L58 112M100 150L142 112M100 108L70 78M100 108L130 78', kind % 2 ? deep : light, 4);

const flake = ([plain, light]: Tints) =>
  [0, 60, 120, 180, 240, 300]
    .map((turn) =>
      thin(
        group(
          `rotate(${turn} 100 100)`,
          line('M100 100V12M100 62L76 40M100 62L124 40M100 34L86 20M100 34L114 20', plain, 11),
        ),
      ),
    )
    .join('') + soft(dot(100, 100, 17, light));

const bubble = ([plain, light]: Tints) =>
  `<radialGradient id="skin"><stop offset=".55" stop-color="${light}" stop-opacity=".12"/><stop offset=".9" stop-color="${plain}" stop-opacity=".5"/><stop offset="1" stop-color="${light}" stop-opacity=".95"/></radialGradient>` +
  dot(100, 100, 92, 'url(#skin)') +
  line('M40 74Q54 40 88 30', '#ffffff', 11) +
  dot(142, 148, 8, '#ffffff');

const feather = ([plain, light, deep]: Tints) =>
  soft(shape('M104 190C92 170 40 120 58 60C68 28 100 8 128 6C154 50 150 120 104 190Z', plain)) +
  line('M100 196Q92 110 126 12M98 130L62 96M96 104L66 68M102 74L80 46M100 136L138 100M102 108L142 66', light, 4) +
  line('M103 196Q100 180 100 164', deep, 6);

const diamond = ([plain, light, deep]: Tints) =>
  thin(shape('M52 34H148L192 84L100 184L8 84Z', plain)) +
  shape('M52 34L68 84H8ZM148 34L132 84H192ZM68 84H132L100 184Z', light) +
  shape('M68 84L100 184L8 84Z', deep) +
  shape('M100 34L132 84H68Z', '#ffffff');

const clover = ([plain, light, deep]: Tints) =>
  thin(line('M104 104Q116 160 150 190', deep, 9)) +
  [45, 135, 225, 315]
    .map((turn) =>
      group(
        `rotate(${turn} 100 100)`,
        soft(
          shape('M100 100C60 84 52 30 82 24C94 22 100 34 100 40C100 34 106 22 118 24C148 30 140 84 100 100Z', plain),
        ) + line('M100 92V54', light, 4),
      ),
    )
    .join('');

const strawberry = ([plain, light]: Tints) =>
  soft(shape('M100 190C50 170 14 100 30 66C44 40 156 40 170 66C186 100 150 170 100 190Z', plain)) +
  [
    [62, 84],
    [100, 78],
    [138, 84],
    [80, 112],
    [120, 112],
    [66, 136],
    [100, 142],
    [134, 136],
    [100, 170],
  ]
    .map(([x = 0, y = 0]) => oval(x, y, 4, 6, light))
    .join('') +
  thin(shape('M100 10L112 36L150 26L136 52L168 66L120 66L100 88L80 66L32 66L64 52L50 26L88 36Z', '#5a9e3c'));

const cherry = ([plain, light]: Tints) =>
  thin(line('M58 130Q70 60 132 20M142 136Q150 70 132 20', '#5f8a3a', 8)) +
  thin(shape('M132 20C150 -4 184 6 194 30C170 44 142 40 132 20Z', '#5fa84c')) +
  soft(dot(56, 146, 42, plain)) +
  soft(dot(144, 150, 42, plain)) +
  oval(42, 130, 9, 13, light) +
  oval(130, 134, 9, 13, light);

const lips = ([plain, light, deep]: Tints) =>
  soft(
    shape(
      'M6 98C40 66 62 44 80 44C92 44 96 52 100 54C104 52 108 44 120 44C138 44 160 66 194 98C160 148 130 160 100 160C70 160 40 148 6 98Z',
      plain,
    ),
  ) +
  shape('M6 98C50 92 80 88 100 94C120 88 150 92 194 98C150 108 120 112 100 110C80 112 50 108 6 98Z', deep) +
  oval(84, 136, 24, 7, light);

const flame = ([plain, light, deep]: Tints) =>
  soft(
    shape(
      'M100 198C30 198 14 140 40 100C46 124 58 126 62 116C50 70 80 30 112 4C104 44 140 60 148 98C156 92 158 80 156 70C196 120 180 198 100 198Z',
      deep,
    ),
  ) +
  shape(
    'M100 196C54 196 46 156 66 122C72 138 84 136 86 124C82 92 96 70 110 56C110 88 142 104 142 142C142 180 126 196 100 196Z',
    plain,
  ) +
  shape('M100 194C76 194 74 168 100 130C126 168 124 194 100 194Z', light);

const moon = ([plain, light, deep]: Tints) =>
  soft(shape('M134 14A90 90 0 1 0 186 130A74 74 0 0 1 134 14Z', plain)) +
  dot(60, 90, 11, deep) +
  dot(84, 140, 15, deep) +
  dot(50, 126, 7, light) +
  dot(120, 166, 8, light);

const sun = ([plain, light]: Tints) =>
  Array.from({ length: 12 }, (_, turn) =>
    thin(group(`rotate(${turn * 30} 100 100)`, shape('M100 2L112 42H88Z', plain))),
  ).join('') + soft(dot(100, 100, 54, light));

const cloud = ([plain, light]: Tints) =>
  soft(dot(56, 122, 40, plain) + dot(146, 124, 38, plain) + dot(96, 92, 52, plain) + oval(100, 142, 84, 26, plain)) +
  oval(84, 74, 20, 11, light);

const bolt = ([plain, light]: Tints) =>
  soft(shape('M118 4L38 112H88L70 196L164 78H108Z', plain)) + shape('M112 22L60 104H78L116 46Z', light);

const bow = ([plain, light, deep]: Tints) =>
  soft(shape('M92 96L56 184L84 172L104 104ZM108 96L144 184L116 172L96 104Z', deep)) +
  soft(
    shape(
      'M100 88C66 40 20 34 10 50C2 70 4 112 14 126C30 138 76 118 100 96ZM100 88C134 40 180 34 190 50C198 70 196 112 186 126C170 138 124 118 100 96Z',
      plain,
    ),
  ) +
  line('M84 88Q52 66 28 64M84 98Q54 104 30 110M116 88Q148 66 172 64M116 98Q146 104 170 110', light, 4) +
  soft(`<rect x="80" y="70" width="40" height="46" rx="14" fill="${plain}"/>`);

const hat = ([plain, light, deep]: Tints) =>
  soft(shape('M4 218C40 176 110 168 200 168C290 168 360 176 396 218C340 262 60 262 4 218Z', plain)) +
  soft(
    shape(
      'M88 206C84 110 100 26 156 14C184 10 190 24 206 24C222 24 232 8 260 18C306 34 316 120 312 206C250 234 150 234 88 206Z',
      plain,
    ),
  ) +
  soft(shape('M87 164C150 192 250 192 313 164L312 206C250 234 150 234 88 206Z', deep)) +
  line('M140 44Q120 90 116 146', light, 7);

const crown = ([plain, light, deep]: Tints) =>
  soft(shape('M30 226L8 66L96 136L140 30L200 120L260 30L304 136L392 66L370 226C300 256 100 256 30 226Z', plain)) +
  soft(shape('M30 196C120 228 280 228 370 196L368 232C300 262 100 262 32 232Z', deep)) +
  thin(
    [
      [8, 60, '#f2f6ff'],
      [140, 26, '#e8384e'],
      [260, 26, '#e8384e'],
      [392, 60, '#f2f6ff'],
    ]
      .map(([x, y, fill]) => dot(Number(x), Number(y), 15, String(fill)))
      .join(''),
  ) +
  thin(dot(200, 178, 20, '#3a7fd8') + dot(110, 168, 14, '#e8384e') + dot(290, 168, 14, '#e8384e')) +
  line('M52 176L44 112L92 150', light, 6);

/** Both halves of a pair of glasses, and what joins them. */
const pair = (half: string, colour: string) =>
  thin(line('M180 40Q200 24 220 40M24 34L4 40M376 34L396 40', colour, 13)) +
  half +
  group('translate(400 0) scale(-1 1)', half);

const rim = 'M178 34C146 14 66 12 30 28C28 84 52 120 104 120C152 120 174 88 178 34Z';
const glasses = ([plain]: Tints) => pair(thin(line(rim, plain, 13)), plain);
const sunglasses = ([plain, light, deep]: Tints) =>
  pair(thin(shape(rim, deep) + line(rim, plain, 15)) + shape('M64 34C50 50 46 72 54 92L76 40Z', light), plain);

const yellows = ['#f8c63a', '#ffe07a', '#f0a83a'] as const;
const own: Partial<Record<MotifName, Motif>> = {
  flower: { ...strewn, draw: blossom, colours: ['#f07ca4', '#fdf6ee', '#f6b44a', '#c88af0'] },
  heart: { ...strewn, draw: heart, colours: ['#e8304a', '#f8709a', '#ff9ab4'] },
  butterfly: { ...strewn, draw: butterfly, colours: ['#f2803e', '#4a9ae8', '#b86ae0', '#f6c23e'] },
  star: { ...strewn, draw: star, colours: yellows },
  leaf: { ...strewn, draw: leaf, colours: ['#e08a2c', '#c8502a', '#eeb040', '#7f9a3c'] },
  snowflake: { ...strewn, draw: flake, colours: ['#f4f9ff', '#cfe4fa', '#ffffff'] },
  bubble: { ...strewn, draw: bubble, colours: ['#7fd0f4', '#d8a8f4', '#a4f0d8'] },
  feather: { ...strewn, draw: feather, colours: ['#fdf8ee', '#f2c8a4', '#c8dcf0'] },
  diamond: { ...strewn, draw: diamond, colours: ['#7fd0f0', '#c8b0f8', '#f8b0d0'] },
  clover: { ...strewn, draw: clover, colours: ['#4fa048', '#6fba58', '#3a8040'] },
  strawberry: { ...strewn, draw: strawberry, colours: ['#e0303c', '#ec4a4a'] },
  cherry: { ...strewn, draw: cherry, colours: ['#c81e3a', '#e0344a'] },
  lips: { ...strewn, draw: lips, colours: ['#d8203c', '#f0508a', '#b81a50'] },
  flame: { ...strewn, draw: flame, colours: ['#ff9a2a', '#ff7a1e'] },
  cloud: { ...strewn, draw: cloud, colours: ['#f8fbff', '#e4ecf8'] },
  lightning: { ...strewn, draw: bolt, colours: yellows },
  moon: { box, draw: moon, colours: ['#f6dc8a'] },
  sun: { box, draw: sun, colours: ['#f8a82c'] },
  bow: { box, draw: bow, colours: ['#ec5a8a'] },
  hat: { box: [400, 260], draw: hat, colours: ['#6f5138'], worn: [1.75, 0.9] },
  sunglasses: { box: [400, 136], draw: sunglasses, colours: ['#2a2b33'], worn: [1.04, -0.72] },
  glasses: { box: [400, 136], draw: glasses, colours: ['#2a2b33'], worn: [1.04, -0.72] },
  crown: { box: [400, 260], draw: crown, colours: ['#eeb43a'], worn: [1.15, 0.98] },
};

/** The drawing of a thing; what has none here is drawn as in the clips. */
export function motifOf(name: MotifName): Motif | undefined {
  const thing = things[name as ThingName];
  if (own[name] || !thing) return own[name];
  const { does = 'stand' } = thing;
  return {
    box: thing.box,
    colours: [],
    draw: ([tint], kind) =>
      thing.draw({
        beat: 0.2 + kind * 0.3,
        does,
        tint: thing.isItsColor || !tint ? undefined : tint,
        light: hours.day,
        season: 'summer',
      }),
  };
}
