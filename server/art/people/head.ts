import * as lorelei from '@dicebear/lorelei';
import type { HeadColors } from './drawn.ts';
import { profileSvg } from './profile.ts';

/** What a head looks like; the numbers choose among the drawn parts. */
export interface Look {
  hair: number;
  hairColor: string;
  skin: string;
  /** 1 to 4; 4 is the slimmest. */
  head?: number;
  eyes?: number;
  /** "happy01" to "happy18" or "sad01" to "sad09". */
  mouth?: string;
  brows?: number;
  nose?: number;
  beard?: number;
  glasses?: number;
  earrings?: number;
  freckles?: boolean;
  flowers?: boolean;
  lips?: string;
  /** Color on the eyelids. */
  lids?: string;
  /** How red the cheeks are. */
  blush?: number;
  /** Seen from the side; no other choice counts then but the colors. */
  isProfile?: boolean;
}

const first = <T>(items: readonly T[], fallback?: T) => items[0] ?? fallback;
/** The set picks parts at random; this source always gives the one that is asked for. */
const chosen = {
  seed: '',
  next: () => 0,
  bool: (chance = 50) => chance > 50,
  integer: (low: number) => low,
  pick: first,
};

const part = (index: number) => [`variant${String(index).padStart(2, '0')}`];
const plain = (hex: string) => [hex.replace('#', '')];
/** Leaves a part of the head out. */
export const clear = 'transparent';

const openMouths = ['happy05', 'happy06', 'happy16'];
/** Marks the mouth among the drawn paths. */
const mouthMark = '#010203';

/** The head as SVG, its neck ending at about 490, 900. */
export function headSvg(look: Look, colors: HeadColors): string {
  if (look.isProfile) return profileSvg(colors);
  const line = plain(colors.line);
  const options = {
    hair: part(look.hair),
    head: part(look.head ?? 4),
    eyes: part(look.eyes ?? 4),
    mouth: [look.mouth ?? 'happy01'],
    eyebrows: part(look.brows ?? 9),
    nose: part(look.nose ?? 2),
    beard: part(look.beard ?? 1),
    beardProbability: look.beard ? 100 : 0,
    glasses: part(look.glasses ?? 1),
    glassesProbability: look.glasses ? 100 : 0,
    earrings: part(look.earrings ?? 1),
    earringsProbability: look.earrings ? 100 : 0,
    freckles: part(1),
    frecklesProbability: look.freckles ? 100 : 0,
    hairAccessories: ['flowers'],
    hairAccessoriesProbability: look.flowers ? 100 : 0,
    hairColor: plain(colors.hair),
    skinColor: plain(colors.skin),
    eyesColor: line,
    eyebrowsColor: line,
    noseColor: line,
    frecklesColor: line,
    glassesColor: line,
    earringsColor: line,
    mouthColor: plain(mouthMark),
    hairAccessoriesColor: plain(colors.flowers),
  };
  const { body } = lorelei.create({ prng: chosen as never, options: options as never });
  const outline = /<path[^>]*d="([^Z]*Z)[^"]*" fill="#010203"\/>/;
  const teeth = openMouths.includes(look.mouth ?? '') ? `<path d="$1" fill="${colors.teeth}"/>` : '';
  return body
    .replace(outline, `${teeth}$&`)
    .replaceAll(mouthMark, colors.lips)
    .replaceAll('#000"', `${colors.outline}"`);
}
