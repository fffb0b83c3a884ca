import type { en } from './tables/en.ts';

/** The words of one language, in the rows of the English table. */
export type Table = { readonly [Kind in Kinds]: Readonly<Record<NameOf<Kind>, string>> };

type Kinds = keyof typeof en;
type NameOf<Kind extends Kinds> = keyof (typeof en)[Kind];

export type Place = NameOf<'place'>;
export type Hour = NameOf<'hour'>;
export type Season = NameOf<'season'>;
export type Weather = NameOf<'weather'>;
export type Color = NameOf<'color'>;
export type Action = NameOf<'action'>;
export type ThingName = NameOf<'thing'>;
export type Part = NameOf<'part'>;
export type Edit = NameOf<'edit'>;
export type Style = NameOf<'style'>;
export type Material = NameOf<'material'>;
export type Ornament = NameOf<'ornament'>;

export const hatNames: readonly (Ornament | ThingName)[] = [
  ...(['hat', 'beanie', 'cap', 'strawHat', 'cowboyHat', 'topHat'] as const),
  ...(['santaHat', 'partyHat', 'witchHat', 'oddHat'] as const),
];

/** One thing that a sentence speaks of, and where it does. */
export type Mention = { [Kind in Kinds]: { kind: Kind; name: NameOf<Kind> } & Said }[Kinds];

interface Said {
  at: number;
  end: number;
  /** Said in the plural. */
  isMany: boolean;
}
