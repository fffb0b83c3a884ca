import { headSvg, type Look } from '../../art/people/head.ts';
import { headwear } from './hats.ts';
import { box, dot, group, line, rounded, shape, soft, thin, wave } from './svg.ts';
import type { Pose } from './thing.ts';

export interface Clothes {
  look: Look;
  /** Others who wear the same. */
  kin?: readonly Look[];
  top: string;
  legs: string;
  shoes: string;
  /** A long or a swinging skirt in place of trousers. */
  skirt?: 'long' | 'wide';
  /** Drawn in place of the legs. */
  tail?: (beat: number) => string;
  /** Hangs down the back. */
  behind?: string;
  /** Worn over the clothes, and on the head. */
  over?: string;
  hat?: string;
}

/** All above the chin; the set's own neck is too broad for a small figure. */
const shown = 'M-400 -600H1400V736H592L545 737C450 724 385 692 350 640H-400Z';
const none = 'transparent';

/** The project's drawn heads, small, without their drawn outline. */
function head({ look, hat = '' }: Pick<Clothes, 'look' | 'hat'>, lean: number, isShut: boolean): string {
  const { skin, hairColor } = look;
  const face = {
    skin,
    hair: hairColor,
    line: '#2b1a20',
    lips: '#8f2f36',
    flowers: '#fff4ec',
    teeth: '#fffaf4',
    outline: skin,
  };
  const hair = { skin: none, hair: hairColor, line: none, lips: none, flowers: none, teeth: none, outline: none };
  const seen = headSvg(isShut ? { ...look, eyes: 19 } : look, face);
  // Twice, since light shines through the seams between the parts of a face.
  const inner = `${headSvg(look, hair)}<g clip-path="url(#shown)">${seen}${seen}</g>`;
  const clip = `<clipPath id="shown"><path d="${shown}"/></clipPath>`;
  return clip + group(`translate(200 158) rotate(${lean} 0 90) scale(.36) translate(-490 -470)`, rounded(inner) + hat);
}

type Point = readonly [x: number, y: number];
const along = ([x, y]: Point, angle: number, length: number): Point => [
  x + Math.sin((angle * Math.PI) / 180) * length,
  y + Math.cos((angle * Math.PI) / 180) * length,
];

interface Limb {
  length: number;
  wide: number;
  fill: string;
  end: string;
}

/** An arm or a leg of two parts; angles in degrees, 0 hangs down, to the viewer's right they grow. */
export function limb(start: Point, [first, second]: Point, { length, wide, fill, end }: Limb): string {
  const middle = along(start, first, length);
  const tip = along(middle, second, length);
  const [x, y] = along(tip, second, 8);
  return line(`M${start.join(' ')}L${middle.join(' ')}L${tip.join(' ')}`, fill, wide) + dot(x, y, wide * 0.46, end);
}

/** Upper and lower angle of left arm, right arm, left leg and right leg. */
export interface Stance {
  arms: readonly [Point, Point];
  legs: readonly [Point, Point];
  /** How far the body comes down, as when someone sits. */
  sunk?: number;
}

const standing = [
  [-5, -3],
  [5, 3],
] as const;
const seated = {
  legs: [
    [70, 8],
    [82, 10],
  ],
  sunk: 84,
} as const;

const onGround = {
  legs: [
    [74, 92],
    [88, 90],
  ],
  sunk: 216,
} as const;

/** Arms and legs of what someone does. */
export function stanceOf(does: Pose['does'], beat: number, isLow = false): Stance {
  const legs = isLow ? onGround : seated;
  const s = wave(beat);
  const c = wave(beat, 0.25);
  switch (does) {
    case 'dance':
      return {
        arms: [
          [-118 - 24 * s, -160 - 16 * c],
          [118 - 24 * s, 160 - 16 * c],
        ],
        legs: [
          [-14 - 12 * s, 4 - 10 * s],
          [14 - 12 * s, -4 - 10 * s],
        ],
      };
    case 'run':
      return {
        arms: [
          [-44 * s, -44 * s + 50],
          [44 * s, 44 * s + 50],
        ],
        legs: [
          [40 * s, 40 * s - 30],
          [-40 * s, -40 * s - 30],
        ],
      };
    case 'walk':
      return {
        arms: [
          [-24 * s, -24 * s + 26],
          [24 * s, 24 * s + 26],
        ],
        legs: [
          [22 * s, 22 * s - 16],
          [-22 * s, -22 * s - 16],
        ],
      };
    case 'jump':
    case 'fly':
      return {
        arms: [
          [-130 - 10 * s, -150],
          [130 + 10 * s, 150],
        ],
        legs: [
          [-20, -8 + 10 * s],
          [20, -6 - 10 * s],
        ],
      };
    case 'play':
    case 'sing':
    case 'cook':
      return {
        arms: [
          [-28, 62 + 14 * s],
          [28, -62 + 14 * c],
        ],
        legs: standing,
      };
    case 'surf':
      return {
        arms: [
          [-96 - 8 * s, -100],
          [96 - 8 * s, 84],
        ],
        legs: [
          [-34, 16],
          [30, -8],
        ],
      };
    case 'swim':
      return {
        arms: [
          [110 + 40 * s, 120 + 40 * s],
          [110 - 40 * s, 120 - 40 * s],
        ],
        legs: [
          [-10 + 14 * s, -20 + 10 * s],
          [-10 - 14 * s, -20 - 10 * s],
        ],
      };
    case 'drive':
      return {
        arms: [
          [44, 76 + 3 * s],
          [52, 80 + 3 * s],
        ],
        legs: [
          [56 + 16 * s, -4 - 8 * s],
          [56 - 16 * s, -4 + 8 * s],
        ],
        sunk: 50,
      };
    case 'sleep':
    case 'sit':
      return {
        arms: [
          [14, 50 + 3 * s],
          [24, 62 + 3 * s],
        ],
        ...legs,
      };
    case 'ride':
      return {
        arms: [
          [30, 74 + 6 * s],
          [40, 78 + 6 * s],
        ],
        legs: [
          [24, -14],
          [46, -8],
        ],
        sunk: 20,
      };
    case 'read':
      return {
        arms: [
          [10, 104 + 2 * s],
          [30, 112 + 2 * s],
        ],
        ...legs,
      };
    case 'fish':
      return {
        arms: [
          [20, 96 + 3 * s],
          [44, 100 + 3 * s],
        ],
        legs: standing,
      };
    case 'eat':
      return {
        arms: [
          [-14, 20],
          [40, 158 + 8 * s],
        ],
        legs: standing,
      };
    case 'hug':
      return {
        arms: [
          [50 + 3 * s, 92],
          [66 + 3 * s, 104],
        ],
        legs: standing,
      };
    default:
      return {
        arms: [
          [-16 - 3 * s, -6],
          [16 + 3 * s, 6],
        ],
        legs: standing,
      };
  }
}

/** Angles of an arm that holds something up. */
export const holding: Point = [26, 152];
/** Puts what is held into the hand of an arm. */
export function inHand(item: string | undefined, start: Point, [first, second]: Point, length: number): string {
  const [x, y] = along(along(start, first, length), second, length + 8);
  return item ? group(`translate(${x} ${y})`, item) : '';
}
const shoulder: Point = [254, 288];
const armLength = 74;
const book =
  soft(box(-44, -58, 50, 66, '#d8503a', 5) + box(4, -58, 50, 66, '#c2402e', 5)) + line('M5 -56V8', '#fff6e8', 5);
const rod = (swing: number) =>
  line('M-30 20L170 -170', '#7a5238', 8) +
  line(`M170 -170Q${186 + swing} 60 ${180 + swing} 250`, '#f4f6fa', 2.5) +
  dot(180 + swing, 250, 9, '#e8402e');

/** Someone from head to foot, 400 by 770. */
export function person(clothes: Clothes): (pose: Pose) => string {
  return ({ beat, does, tint, held, isLow, worn, twin = 0 }) => {
    const { legs, shoes, skirt, behind = '', over = '', tail, hat = '' } = clothes;
    const look = clothes.kin?.[twin - 1] ?? clothes.look;
    const top = tint ?? clothes.top;
    const stance = stanceOf(does, beat, isLow);
    const right = held ? holding : stance.arms[1];
    const sleeve = { length: armLength, wide: 32, fill: top, end: look.skin };
    const trouser = { length: 112, wide: 42, fill: skirt ? look.skin : legs, end: shoes };
    const sway = does === 'dance' ? 8 * wave(beat) : 0;
    const isSeated = Boolean(stance.sunk);
    const hem =
      skirt === 'long' && !isSeated
        ? `M142 372H258L${292 + sway} 620Q200 640 ${108 + sway} 620Z`
        : `M146 380H254L${(isSeated ? 300 : 318) + sway * 2} ${isSeated ? 470 : 520}Q${200 + sway} ${isSeated ? 500 : 552} ${(isSeated ? 120 : 82) + sway * 2} ${isSeated ? 470 : 520}Z`;
    const trunk = 'M142 290C142 262 176 254 200 254C224 254 258 262 258 290L252 400L256 456Q200 470 144 456L148 400Z';
    const below = skirt
      ? shape(hem, skirt === 'wide' ? top : legs)
      : shape('M146 428Q200 440 254 428L252 470Q200 482 148 470Z', legs);
    const item = does === 'read' ? book : does === 'fish' ? rod(8 * wave(beat)) : (held ?? '');
    const nod = 4 * wave(beat, 0.1) * (does === 'dance' ? 1.6 : 0.5) + (does === 'read' ? 7 : 0);
    return group(
      `translate(0 ${70 + (stance.sunk ?? 0)})`,
      behind +
        (tail
          ? tail(beat)
          : thin(limb([176, 440], stance.legs[0], trouser) + limb([224, 440], stance.legs[1], trouser))) +
        thin(limb([146, 288], stance.arms[0], sleeve)) +
        thin(line('M202 226V262', look.skin, 42)) +
        soft(shape(trunk, top) + (tail ? '' : below)) +
        over +
        inHand(item, shoulder, right, armLength) +
        thin(limb(shoulder, right, sleeve)) +
        head(
          { look, hat: hat + headwear(hat ? worn?.filter((one) => one === 'sunglasses' || one === 'glasses') : worn) },
          nod,
          does === 'sleep',
        ),
    );
  };
}
