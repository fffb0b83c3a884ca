import { mentionsIn } from './mentions.ts';
import { nearest } from './related.ts';
import {
  type Action,
  type Color,
  type Hour,
  hatNames,
  type Mention,
  type Ornament,
  type Place,
  type Season,
  type ThingName,
  type Weather,
} from './table.ts';
import { en } from './tables/en.ts';

/** A thing that a sentence names, with what belongs to it. */
export interface SaidThing {
  name: ThingName;
  count: number;
  color?: Color | undefined;
  /** What it does, where others do something else. */
  does?: Action | undefined;
}

/** What a sentence speaks of; what it doesn't say is missing. */
export interface Reading {
  place?: Place | undefined;
  /** All places that it names; the first one is `place`. */
  places: Place[];
  hour?: Hour | undefined;
  season?: Season | undefined;
  weather?: Weather | undefined;
  action?: Action | undefined;
  /** All that is done; the first one is `action`. */
  actions: Action[];
  colors: Color[];
  things: SaidThing[];
  ornaments: Ornament[];
  /** Whose hats are worn. */
  hats: ThingName[];
  /** Things that are said to be one, such as a cat and a pirate. */
  pairs: [ThingName, ThingName][];
}

type Of<Kind extends Mention['kind']> = Extract<Mention, { kind: Kind }>;
const counts = { two: 2, three: 3, four: 4, five: 5 } satisfies Record<Of<'number'>['name'], number>;

/** What a weather tells of the season. */
const seasonOf: Partial<Record<Weather, Season>> = { snow: 'winter', petals: 'spring', leaves: 'autumn' };
/** Nearly every place has a sky, and many are in a city. */
const vagueness = (place: Place) => (place === 'clouds' ? 2 : Number(place === 'city'));

/** What a color or a number belongs to: the thing said with it or next to it, on the side where the language puts it. */
export function owner<T extends Mention>(word: Mention, things: readonly T[], isBefore: boolean): T | undefined {
  const same = things.find(({ at }) => at === word.at);
  if (same) return same;
  const after = things.find(({ at }) => at >= word.end);
  const before = things.findLast(({ end }) => end <= word.at);
  const near = isBefore ? after && after.at - word.end < 12 : before && word.at - before.end < 12;
  return (near ? isBefore : !isBefore) ? (after ?? before) : (before ?? after);
}

const young =
  /^(baby|bebe|아기|赤ちゃん|宝宝|寶寶|family|familie|가족|家族|一家|lovers|amoureux|enamorados|verliebte|apaixonados|恋人|연인)$/;
/** Animals stand first in the tables. */
const animals = new Set(Object.keys(en.thing).slice(0, Object.keys(en.thing).indexOf('woman')));

const between = (one: Mention, other: Mention, text: string) =>
  one.at >= other.end ? text.slice(other.end, one.at) : text.slice(one.end, other.at);

/** A baby elephant is no child, and cats in love are no people. */
function isOnlyYoung(word: Mention, things: readonly Mention[], text: string): boolean {
  const isNext = (one: Mention) => animals.has(one.name) && /^[ の]?$/.test(between(one, word, text));
  return (
    young.test(text.slice(word.at, word.end)) &&
    things.some((one) => (one.at >= word.end || one.end <= word.at) && isNext(one))
  );
}

/** What stands between two words for one and the same, as in "a cat dressed as a pirate" or "a pirate cat". */
const same =
  /^(| |の| ((dressed|disguised) )?(as|like|als|comme|como|en) ((an?|the|ein|eine|une?|una|uma?) )?| (deguisee?|habillee?) en | (disfrazad[oa]|vestid[oa]|fantasiad[oa]) de )$/;

/** Between a hat and whose it is, who is said where a color would be: "a witch hat", "un chapeau de sorcière". */
const ofHat = /^(| |s | s |の|的| (de|du|d) (la )?)$/;

/** Reads a sentence in any of the app's ten languages. */
export function read(sentence: string): Reading {
  const { mentions, isColorFirst, text } = mentionsIn(sentence);
  const all = <Kind extends Mention['kind']>(kind: Kind) =>
    mentions.filter((mention): mention is Of<Kind> => mention.kind === kind);
  const names = <Name>(list: { name: Name }[]): Name[] => [...new Set(list.map(({ name }) => name))];
  const places = names(all('place')).sort((a, b) => vagueness(a) - vagueness(b));
  const weather = all('weather')[0]?.name;
  // A sunny morning is a morning.
  const hour = all('hour').find(({ name }) => name !== 'day') ?? all('hour')[0];

  // "A blue sky" leaves the bird below it as it is.
  const colored = mentions.filter(({ kind }) => kind === 'thing' || kind === 'place' || kind === 'weather');
  const colors = new Map<Mention, Color>();
  // A green parrot is green, though most are red.
  const isOwn = ({ at }: Mention) => Number(colored.some((one) => one.at === at));
  for (const color of all('color').sort((a, b) => isOwn(a) - isOwn(b))) {
    const found = owner(color, colored, isColorFirst);
    if (found && !colors.has(found)) colors.set(found, color.name);
  }
  const numbers = new Map<Mention, number>();
  for (const number of all('number')) {
    const found = owner(number, all('thing'), true);
    if (found) numbers.set(found, counts[number.name]);
  }
  const actions = all('action');
  const hat = all('ornament').find(({ name }) => hatNames.includes(name));
  const isOfHat = (thing: Mention) =>
    hat !== undefined &&
    !animals.has(thing.name) &&
    (thing.at === hat.at || (thing.at < hat.at === isColorFirst && ofHat.test(between(thing, hat, text))));
  const named = all('thing').filter((thing) => !isOfHat(thing));
  const pairs = named.flatMap((one, index) =>
    named
      .slice(index + 1)
      .filter((other) => other.at >= one.end && same.test(between(one, other, text)))
      .map(({ name }): [ThingName, ThingName] => [one.name, name]),
  );
  const things = new Map<ThingName, SaidThing>();
  for (const thing of named) {
    if (things.has(thing.name) || isOnlyYoung(thing, all('thing'), text)) continue;
    // Some words mean two things at once: three children are boys and a girl.
    const meant = all('thing').filter(({ at }) => at === thing.at);
    const count = numbers.get(meant[0] ?? thing) ?? (thing.isMany ? 3 : 1);
    const share = Math.max(1, Math.ceil((count - meant.indexOf(thing)) / meant.length));
    const does = names(actions).length > 1 ? nearest(thing, actions, false)?.name : undefined;
    things.set(thing.name, { name: thing.name, count: share, color: colors.get(thing), does });
  }
  return {
    place: places[0],
    places,
    hour: hour?.name,
    season: all('season')[0]?.name ?? (weather && seasonOf[weather]),
    weather,
    action: actions[0]?.name,
    actions: names(actions),
    colors: names(all('color')),
    things: [...things.values()],
    // A word may also mean an animal.
    ornaments: names(all('ornament').filter(({ at }) => !named.some((one) => one.at === at))),
    hats: names(all('thing').filter(isOfHat)),
    pairs,
  };
}
