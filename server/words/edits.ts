import { skinColors } from './colors.ts';
import { mentionsIn } from './mentions.ts';
import { type Reading, read, type SaidThing } from './read.ts';
import { lessened, nearest, withShades } from './related.ts';
import type { Color, Edit, Mention, Ornament, Part, Style, ThingName } from './table.ts';

/** What a sentence wants of a photo. */
export interface EditReading extends Reading {
  /** Colors, and what is to have them: without a part it's the whole photo. */
  paints: { part?: Part | undefined; color: Color }[];
  parts: Part[];
  edits: Edit[];
  styles: Style[];
  /** What is to be put on somebody, or to lie about. */
  added: (ThingName | Ornament)[];
  /** Width by height, where it names a form. */
  form?: number | undefined;
}

const ownKinds: readonly Mention['kind'][] = ['part', 'edit', 'style'];

/** What can be put on somebody in a photo, or about them. */
const addable: readonly Mention['name'][] = [
  'sunglasses',
  'glasses',
  'flower',
  'heart',
  'butterfly',
  'bubble',
  'feather',
  'hat',
  'beanie',
  'cap',
  'strawHat',
  'cowboyHat',
  'topHat',
  'witchHat',
  'santaHat',
  'partyHat',
  'crown',
];
const isAddable = (one: Mention): one is Extract<Mention, { kind: 'thing' | 'ornament' }> =>
  (one.kind === 'thing' || one.kind === 'ornament') && addable.includes(one.name);

/** Who names something like this doesn't want to have it. */
const isBare = /\b(without|ohne|sans|sin|sem)\b|\bno (hat|(sun)?glasses)\b|なし|없이|ไม่/i;

/** "A red hat" is something new, "the red hat" isn't. */
const isNew = /^(an?|eine?n?|une?|una|uma?)\s/i;

/** In languages without spaces a small word shows what is to be changed; here that isn't the photo. */
const hasObject =
  /[把将將](?![照图圖相它整])|(?<!写真|画像|全体)を|(?<!사진|이미지|전체)[을를](?!\p{L})|เปลี่ยน(?!ภาพ|รูป|เป็น|สี)/u;

/** Reads what someone wants to have changed, in any of the app's ten languages. */
export function readEdit(sentence: string): EditReading {
  const { mentions: words, isColorFirst, text, strange } = mentionsIn(sentence);
  const mentions = withShades(words);
  // Colourful balloons don't make the photo more colourful.
  const isOfThing = ({ name, end }: Mention) =>
    name === 'richer' &&
    mentions.some(({ kind, at }) => (kind === 'thing' || kind === 'ornament') && at >= end && at - end < 2);
  const own = lessened(mentions.filter((one) => ownKinds.includes(one.kind) && !isOfThing(one)));
  // "Square" is also a place, and "black and white" aren't two colors here.
  const others = mentions.filter(
    (one) => !own.some(({ at, kind }) => at === one.at && !(kind === 'part' && one.kind === 'color')),
  );
  const owners = mentions.filter(({ kind }) => kind === 'part' || kind === 'thing' || kind === 'ornament');
  const paints = others.flatMap((word) => {
    if (word.kind !== 'color') return [];
    const owner = nearest(word, owners, isColorFirst);
    if (owner && owner.kind !== 'part' && owner.at !== word.at) return [];
    // A blue door isn't a blue photo.
    if (!owner && (strange.length || hasObject.test(text))) return [];
    return [{ part: owner?.kind === 'part' ? owner.name : undefined, color: word.name }];
  });
  const isNamed = (kind: Mention['kind'], name: string) => others.some((one) => one.kind === kind && one.name === name);
  const reading = read(sentence);
  const [, wide, high] = /(\d{1,2}) ?[:x×] ?(\d{1,2})/.exec(sentence) ?? [];
  const names = <Name>(list: { name: Name }[]) => [...new Set(list.map(({ name }) => name))];
  const asked = names(own.filter((one) => one.kind === 'edit'));
  // Only hair grows.
  const isHair = own.some(({ name }) => name === 'hair');
  const edits = asked.filter(
    (edit) => edit !== 'add' && (edit !== 'leftward' || asked.includes('turned')) && (edit !== 'longer' || isHair),
  );
  const styles = names(own.filter((one) => one.kind === 'style'));
  // The sky is a part of most photos; who wants to be above the clouds wants to be elsewhere.
  const isAloft = edits.includes('aloft');
  // In Korean eyes and snow are one word: only eyes get a color.
  const areEyes =
    paints.some(({ part }) => part === 'eyes') &&
    mentions.some(({ kind, at }) => kind === 'weather' && own.some((one) => one.at === at && one.name === 'eyes'));
  const isSky = reading.places.includes('clouds') && !isAloft;
  const places = reading.places.filter((place) => (place === 'clouds' ? isAloft : isNamed('place', place)));
  // A rose is a flower, and in some languages a color.
  const shown = others.filter(({ at }) => !others.some((one) => one.kind === 'color' && one.at === at));
  // Behind people Christmas is a season: who says no more doesn't ask for a tree.
  const isFestive = reading.season === 'winter' && own.some(({ name }) => name === 'background');
  const isFlower = shown.some(({ name }) => name === 'flower');
  const isOnlyHair = own.length > 0 && own.every(({ name }) => name === 'hair');
  // "With sunglasses": who names nothing else wants to have them.
  const isAdding =
    asked.includes('add') ||
    (isNew.test(sentence) && own.every(({ at }) => at > (shown.find(isAddable)?.at ?? at))) ||
    (isFlower && isOnlyHair && !isBare.test(sentence)) ||
    (!own.length && !others.some(({ kind }) => kind === 'color') && !isBare.test(sentence));
  const added = isAdding ? names(shown.filter(isAddable)) : [];
  // Flowers in the hair are a wreath, and so is a crown of them.
  const isInHair =
    added.includes('flower') &&
    (own.some(({ name }) => name === 'hair') || isNamed('thing', 'crown') || isNamed('ornament', 'crown'));
  return {
    ...reading,
    ...(areEyes && { weather: undefined, season: undefined }),
    places,
    place: places[0],
    things: reading.things.filter(
      ({ name }) =>
        !(isFestive && name === 'christmasTree') && shown.some((one) => one.kind === 'thing' && one.name === name),
    ),
    paints,
    parts: [...new Set([...names(own.filter((one) => one.kind === 'part')), ...(isSky ? ['sky' as const] : [])])],
    edits,
    added: isInHair ? [...added, 'crown'] : added,
    // Who has an old photo restored doesn't want it to look old.
    styles: styles.includes('restored') ? styles.filter((style) => style !== 'vintage') : styles,
    form: Number(wide) && Number(high) ? Number(wide) / Number(high) : edits.includes('square') ? 1 : undefined,
  };
}

/** What stands between two wishes. */
const between = /[,;.!?、，。！？]+|\s(?:and|then|und|dann|et|puis|y|e)\s|และ|그리고/iu;
/** The pieces of a sentence, each of which may be a wish, and where they stand. */
export function piecesOf(sentence: string): { words: string; at: number; end: number }[] {
  const ends = [...sentence.matchAll(new RegExp(between, 'giu'))].map(({ 0: { length }, index }) => [
    index,
    index + length,
  ]);
  return [...ends, [sentence.length, 0]].flatMap(([end = 0], place) => {
    const at = ends[place - 1]?.[1] ?? 0;
    const words = sentence.slice(at, end).trim();
    return words ? [{ words, at, end }] : [];
  });
}

/** Two words, or as much as that in scripts without spaces. */
const isWish = /\S\s+\S|[^\p{Script=Latin}\s]{3}/u;
/** Asks for nothing: it's only kind, or says that something is to stay as it is. */
const isKept =
  /^((please|thanks?|keep|leave|without|do not|don't|bitte|danke|vielen dank|por favor|gracias|merci|s'il|obrigad[oa])\b|お願い|よろしく|ありがと|変えて$|고마|감사|부탁|ขอบคุณ|谢谢|謝謝|拜托|拜託)/i;

/** Says, where all else is to become black and white, that what it names keeps its colours. */
export const isSparing =
  /\b((keep|leave)(?! (it|this|the (photo|picture))\b)|except|apart from|in colou?r|ausser|außer|bis auf|in farbe|farbig|sauf|garde|en couleurs?|excepto|salvo|en color|exceto|em cores|colorid[oa])\b|以外|カラー|除了|彩色|빼고|제외|컬러|ยกเว้น/iu;

/** People whom none of the tables has. */
const somebody = /\b(every(one|body)|persons?)\b|人|คน|사람/iu;
/** Whether somebody or something is to be taken out of the photo, rather than off a person. */
export function isRemoval(wish: string): boolean {
  const { edits, things, ornaments } = readEdit(wish);
  return edits.includes('without') && !ornaments.length && (things.length > 0 || somebody.test(wish));
}

const sides = {
  left: /\bleft\b|\blink(s|e|en|er)\b|izquierd|\bgauche\b|esquerd|左|왼|ซ้าย/iu,
  right: /\bright\b|\brecht(s|e|en|er)\b|derech|\bdroite?\b|direit|右|오른|ขวา/iu,
};
/** On which side of the photo something is that a wish names, if it says so. */
export const sideIn = (wish: string): 'left' | 'right' | undefined =>
  (['left', 'right'] as const).find((side) => sides[side].test(wish));

/** Whether a wish names a change that somebody here knows. */
function isKnown(wish: string, isShown: (thing: SaidThing) => boolean): boolean {
  const { paints, parts, place, hour, season, weather, edits, styles, added, form, things } = readEdit(wish);
  // Of all that could be taken away only the background and flaws of the skin can.
  if (edits.includes('without')) return (parts.includes('background') || parts.includes('skin')) && !things.length;
  if (paints.some(({ part, color }) => part === 'skin' && !skinColors.includes(color))) return false;
  const isAlone = (['background', 'sky', 'skin', 'teeth'] as const).some((part) => parts.includes(part));
  const changes = [paints, edits, styles, added, things.filter(isShown)];
  return isAlone || Boolean(place ?? hour ?? season ?? weather ?? form) || changes.some(({ length }) => length > 0);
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
  const wishes = piecesOf(sentence).map(({ words }) => words);
  const unknown = wishes.filter(
    (wish) =>
      isWish.test(wish) &&
      !isKept.test(wish) &&
      !isSparing.test(wish) &&
      !isKnown(wish, (thing) => isElsewhere || isSight(thing)),
  );
  // Whole where it can be: "black and white" is one wish.
  return { known: unknown.length ? wishes.filter((wish) => !unknown.includes(wish)).join(', ') : sentence, unknown };
}
