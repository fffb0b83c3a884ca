import { colorOf } from '../../../words/colors.ts';
import { type PaintReading, readPaint } from '../../../words/paint.ts';
import type { Color } from '../../../words/table.ts';
import type { Added } from './added.ts';
import { materials, metals, type Stuff } from './materials.ts';
import { type Motif, type MotifName, motifOf, type Tints } from './motifs.ts';
import { cssOf, inTurn, lit } from './shades.ts';

/** How far the words may go: another colour, another material, new things. */
export type Strength = 'Control' | 'Balanced' | 'Free';

export interface Wish {
  /** What the words mean when nobody has chosen a strength. */
  strength: Strength;
  /** The colour of all that has none of its own. */
  colour: string;
  /** The same, if the words have named one. */
  spoken?: string | undefined;
  /** Its name, where words ask for nothing else. */
  only?: Color | undefined;
  stuff?: Stuff | undefined;
  /** Things to be printed or added. */
  added: readonly Added[];
  /** Words name things, and not only what something is like. */
  hasThings: boolean;
  isElsewhere: boolean;
}

/** For what has no colour of its own. */
const usualColour = '#e79ab0';

const tintsOf = (hex: string, turn: number, darker = 0): Tints => {
  const colour = lit(inTurn(hex, turn), -darker);
  return [cssOf(colour), cssOf(lit(colour, 0.17, 0.6)), cssOf(lit(colour, -0.17, 0.95))];
};

function addedOf(motif: Motif, colour: string | undefined, darker: number, turn: number, count = 1): Added {
  const { colours } = motif;
  if (colour) return { motif, count, tints: [0, 1, 3].map((step) => tintsOf(colour, turn + step, darker)) };
  if (!colours.length) return { motif, count, tints: [['', '', '']] };
  return {
    motif,
    count,
    tints: colours.map((_, at) => tintsOf(colours[(at + turn) % colours.length] as string, 0, darker)),
  };
}

const strengthOf = ({ things, color, material, isElsewhere }: PaintReading): Strength => {
  if (things.length) return 'Free';
  return color && !material && !isElsewhere ? 'Control' : 'Balanced';
};

/** Nothing where the words name nothing that anybody here knows. */
export function wishOf(prompt: string, turn: number, isDrawn: boolean): Wish | undefined {
  const reading = readPaint(prompt);
  const { things, color, material, isElsewhere } = reading;
  // Light makes large things brighter than small ones.
  const darkerOf = ({ isStrewn }: Motif) => (isDrawn || isStrewn ? 0 : 0.12);
  const stuff = material ? materials[material] : things.length ? undefined : color && metals[color];
  const known = things.flatMap(({ name, color, count }) => {
    const motif = motifOf(name);
    const metal = color === 'gold' || color === 'silver' ? color : undefined;
    return motif ? [{ motif, count, metal, colour: color && colorOf[color] }] : [];
  });
  // A crown of flowers is made of flowers.
  const meant = known.some(({ motif }) => motif === motifOf('flower'))
    ? known.filter(({ motif }) => !motif.worn)
    : known;
  if (!meant.length && !color && !material && !isElsewhere) return undefined;
  const spoken = color && !(stuff && !material) ? colorOf[color] : undefined;
  const colour = spoken ?? meant[0]?.motif.colours[0] ?? usualColour;
  const usual: MotifName = stuff?.sheds ?? 'flower';
  const added = meant.length
    ? meant
        .slice(0, 3)
        .map(({ motif, colour, count, metal }) => ({ ...addedOf(motif, colour, darkerOf(motif), turn, count), metal }))
    : [addedOf(motifOf(usual) as Motif, stuff ? undefined : colour, 0, turn)];
  return {
    strength: strengthOf(reading),
    colour,
    spoken,
    only: strengthOf(reading) === 'Control' ? color : undefined,
    stuff,
    added,
    hasThings: meant.length > 0,
    isElsewhere,
  };
}
