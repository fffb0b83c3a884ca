import { colorOf } from '../../../words/colors.ts';
import { mentionsIn } from '../../../words/mentions.ts';
import { readPaint } from '../../../words/paint.ts';
import type { Ornament, ThingName } from '../../../words/table.ts';
import type { KindName } from './kinds.ts';

export interface Wanted {
  kind: KindName;
  turn: number;
  /** If one was named. */
  colour?: string | undefined;
}

/** Whoever only says "a hat" sees several. */
const anyHat = ['fedora', 'straw', 'beanie', 'cowboy'] as const;
const kindOf: Partial<Record<Ornament | ThingName, KindName>> = {
  beanie: 'beanie',
  cap: 'cap',
  strawHat: 'straw',
  cowboyHat: 'cowboy',
  topHat: 'topHat',
  santaHat: 'santa',
  partyHat: 'party',
  witchHat: 'witch',
  crown: 'crown',
};
export const isHat = (name: Ornament | ThingName): boolean => name === 'hat' || name in kindOf;

/** The hat that words name, picture by picture. */
export function hatIn(words: string, turn: number): Wanted | undefined {
  // By itself it could be a house as well.
  const sentence = /^hut$/i.test(words.trim()) ? 'ein Hut' : words;
  const { things } = readPaint(sentence);
  // A crown of flowers is made of flowers.
  const isWreath = things.some(({ name }) => name === 'flower');
  const named = things.find(({ name }) => isHat(name) && !(isWreath && name === 'crown'));
  if (!named) return undefined;
  const kind = kindOf[named.name] ?? (anyHat[turn % anyHat.length] as KindName);
  // "Black and white" is the photo.
  const { mentions } = mentionsIn(sentence);
  const grey = mentions.find(({ name }) => name === 'colorless');
  const isOwn = !mentions.some(({ kind, name, at }) => kind === 'color' && name === named.color && at === grey?.at);
  return { kind, turn, colour: named.color && isOwn ? colorOf[named.color] : undefined };
}
