import { mentionsIn } from './mentions.ts';
import { type Reading, read, type SaidThing } from './read.ts';
import type { Color, Edit, Mention, Part, Style } from './table.ts';

/** What a sentence wants of a photo. */
export interface EditReading extends Reading {
  /** Colors, and what is to have them: without a part it's the whole photo. */
  paints: { part?: Part | undefined; color: Color }[];
  parts: Part[];
  edits: Edit[];
  styles: Style[];
  /** Width by height, where it names a form. */
  form?: number | undefined;
}

/** The word next to another one. Between two that are as near, the language says on which side it is. */
function nearest(word: Mention, among: Mention[], isBefore: boolean): Mention | undefined {
  const gap = ({ at, end }: Mention) =>
    (at >= word.end ? at - word.end : word.at - end) + (at > word.at === isBefore ? 0 : 0.5);
  return among.toSorted((a, b) => gap(a) - gap(b))[0];
}

const ownKinds: readonly Mention['kind'][] = ['part', 'edit', 'style'];

/** Reads what someone wants to have changed, in any of the app's ten languages. */
export function readEdit(sentence: string): EditReading {
  const { mentions, isColorFirst } = mentionsIn(sentence);
  const own = mentions.filter(({ kind }) => ownKinds.includes(kind));
  // "Square" is also a place, and "black and white" aren't two colors here.
  const others = mentions.filter(
    (one) => !own.some(({ at, kind }) => at === one.at && !(kind === 'part' && one.kind === 'color')),
  );
  const owners = mentions.filter(({ kind }) => kind === 'part' || kind === 'thing');
  const paints = others.flatMap((word) => {
    if (word.kind !== 'color') return [];
    const owner = nearest(word, owners, isColorFirst);
    if (owner?.kind === 'thing' && owner.at !== word.at) return [];
    return [{ part: owner?.kind === 'part' ? owner.name : undefined, color: word.name }];
  });
  const isNamed = (kind: Mention['kind'], name: string) => others.some((one) => one.kind === kind && one.name === name);
  const reading = read(sentence);
  const [, wide, high] = /(\d{1,2}) ?[:x×] ?(\d{1,2})/.exec(sentence) ?? [];
  const names = <Name>(list: { name: Name }[]) => [...new Set(list.map(({ name }) => name))];
  const edits = names(own.filter((one) => one.kind === 'edit'));
  // The sky is a part of most photos; who wants to be above the clouds wants to be elsewhere.
  const isAloft = edits.includes('aloft');
  const isSky = reading.places.includes('clouds') && !isAloft;
  const places = reading.places.filter((place) => (place === 'clouds' ? isAloft : isNamed('place', place)));
  return {
    ...reading,
    places,
    place: places[0],
    // A rose is a flower, and in some languages a color.
    things: reading.things.filter(({ name }) =>
      others.some(
        (one) =>
          one.kind === 'thing' &&
          one.name === name &&
          !others.some(({ kind, at }) => kind === 'color' && at === one.at),
      ),
    ),
    paints,
    parts: [...new Set([...names(own.filter((one) => one.kind === 'part')), ...(isSky ? ['sky' as const] : [])])],
    edits,
    styles: names(own.filter((one) => one.kind === 'style')),
    form: Number(wide) && Number(high) ? Number(wide) / Number(high) : edits.includes('square') ? 1 : undefined,
  };
}

/** What stands between two wishes. */
const between = /[,;.!?、，。！？]+|\s(?:and|then|und|dann|et|puis|y|e)\s|และ|그리고/iu;
/** Two words, or as much as that in scripts without spaces. */
const isWish = /\S\s+\S|[^\p{Script=Latin}\s]{3}/u;
/** Says that something is to stay as it is. */
const isKept = /^(please|thanks|keep|leave|without|do not|don't)\b/i;

/** Whether a wish names a change that somebody here knows. */
function isKnown(wish: string, isShown: (thing: SaidThing) => boolean): boolean {
  const { paints, parts, place, hour, season, weather, edits, styles, form, things } = readEdit(wish);
  // Only a whole background can be taken away by words.
  if (edits.includes('without')) return parts.includes('background') && !things.length;
  const isGround = parts.includes('background') || parts.includes('sky');
  const changes = [paints, edits, styles, things.filter(isShown)];
  return isGround || Boolean(place ?? hour ?? season ?? weather ?? form) || changes.some(({ length }) => length > 0);
}

/**
 * Tells the wishes of a sentence that can be followed from those in which no change is named that anybody here knows.
 * Things can be shown around somebody who goes elsewhere; `isSight` says which of them are a place by themselves.
 */
export function wishesIn(
  sentence: string,
  isSight: (thing: SaidThing) => boolean,
): { known: string; unknown: string[] } {
  const { place, parts } = readEdit(sentence);
  const isElsewhere = place !== undefined || parts.includes('background');
  const wishes = sentence
    .split(between)
    .map((wish) => wish.trim())
    .filter(Boolean);
  const unknown = wishes.filter(
    (wish) => isWish.test(wish) && !isKept.test(wish) && !isKnown(wish, (thing) => isElsewhere || isSight(thing)),
  );
  // Whole where it can be: "black and white" is one wish.
  return { known: unknown.length ? wishes.filter((wish) => !unknown.includes(wish)).join(', ') : sentence, unknown };
}
