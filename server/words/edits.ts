import { mentionsIn } from './mentions.ts';
import { type Reading, read } from './read.ts';
import type { Color, Edit, Mention, Part } from './table.ts';

/** What a sentence wants of a photo. */
export interface EditReading extends Reading {
  /** Colors, and what is to have them: without a part it's the whole photo. */
  paints: { part?: Part | undefined; color: Color }[];
  parts: Part[];
  edits: Edit[];
  /** Width by height, where it names a form. */
  form?: number | undefined;
}

/** The word next to another one. Between two that are as near, the language says on which side it is. */
function nearest(word: Mention, among: Mention[], isBefore: boolean): Mention | undefined {
  const gap = ({ at, end }: Mention) =>
    (at >= word.end ? at - word.end : word.at - end) + (at > word.at === isBefore ? 0 : 0.5);
  return among.toSorted((a, b) => gap(a) - gap(b))[0];
}

/** Reads what someone wants to have changed, in any of the app's ten languages. */
export function readEdit(sentence: string): EditReading {
  const { mentions, isColorFirst } = mentionsIn(sentence);
  const own = mentions.filter(({ kind }) => kind === 'part' || kind === 'edit');
  // "Square" is also a place, and "black and white" aren't two colors here.
  const others = mentions.filter((one) => !own.some(({ at }) => at === one.at));
  const owners = mentions.filter(({ kind }) => kind === 'part' || kind === 'thing');
  const paints = others.flatMap((word) => {
    if (word.kind !== 'color') return [];
    const owner = nearest(word, owners, isColorFirst);
    if (owner?.kind === 'thing' && owner.at !== word.at) return [];
    return [{ part: owner?.kind === 'part' ? owner.name : undefined, color: word.name }];
  });
  const isNamed = (kind: Mention['kind'], name: string) => others.some((one) => one.kind === kind && one.name === name);
  const reading = read(sentence);
  const places = reading.places.filter((place) => isNamed('place', place));
  const [, wide, high] = /(\d{1,2}) ?[:x×] ?(\d{1,2})/.exec(sentence) ?? [];
  const names = <Name>(list: { name: Name }[]) => [...new Set(list.map(({ name }) => name))];
  const edits = names(own.filter((one) => one.kind === 'edit'));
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
    parts: names(own.filter((one) => one.kind === 'part')),
    edits,
    form: Number(wide) && Number(high) ? Number(wide) / Number(high) : edits.includes('square') ? 1 : undefined,
  };
}

/** What stands between two wishes. */
const between = /[,;.!?、，。！？]+|\s(?:and|then|und|dann|et|puis|y|e)\s|และ|그리고/iu;
/** Says that something is to stay as it is. */
const isKept = /^(please|thanks|keep|leave|without|do not|don't)\b/i;

/** The wishes of a sentence in which no change is named that anybody here knows. */
export function unreadIn(sentence: string): string[] {
  const wishes = sentence.split(between).map((wish) => wish.trim());
  return wishes.filter((wish) => {
    if (wish.length < 4 || isKept.test(wish) || !/\s|[^\p{Script=Latin}]/u.test(wish)) return false;
    const { paints, place, hour, season, weather, edits, form, things } = readEdit(wish);
    return !(paints.length || place || hour || season || weather || edits.length || form || things.length);
  });
}
