import { type Reading, read } from '../../words/read.ts';
import type { Action, Hour, Place, Season, ThingName, Weather } from '../../words/table.ts';
import type { Thing } from '../things/thing.ts';
import { things } from '../things/things.ts';
import { weatherOf } from './air.ts';
import { castOf, type Role } from './casting.ts';
import { places, type SetName } from './places/places.ts';

/** All that a clip shows. */
export interface Script {
  cast: Role[];
  place: SetName;
  hour: Hour;
  season: Season;
  weather: Weather;
  hasAurora: boolean;
  hasBubbles: boolean;
}

/** Who does it, when a sentence tells nobody: "Dancing in the rain". */
const doers: Partial<Record<Action, readonly ThingName[]>> = {
  dance: ['woman'],
  walk: ['woman'],
  read: ['woman'],
  sing: ['woman'],
  surf: ['man'],
  fish: ['man'],
  cook: ['chef'],
  eat: ['woman'],
  hug: ['woman', 'man'],
  drive: ['car'],
};
/** Who or what is always somewhere, so that there is more to see than an empty place. */
const locals: Partial<Record<SetName, readonly ThingName[]>> = {
  city: ['car'],
  road: ['car'],
  sea: ['boat'],
  lake: ['swan'],
  lakeside: ['swan'],
  underwater: ['fish'],
  arctic: ['penguin'],
  room: ['sofa'],
  kitchen: ['chef'],
  cafe: ['cup'],
  stadium: ['player'],
  stage: ['dancer'],
  forest: ['deer'],
  jungle: ['monkey'],
  mountains: ['bird'],
  desert: ['camel'],
  river: ['duck'],
  riverside: ['duck'],
  garden: ['butterfly'],
  flowers: ['butterfly'],
  clouds: ['balloon'],
  space: ['rocket'],
  moon: ['astronaut'],
};
/** Where an evening is more beautiful than a day. */
const glowing: readonly SetName[] = ['meadow', 'sea', 'beach', 'lake', 'lakeside', 'desert', 'clouds', 'city', 'road'];

/** Makes a scene of what a sentence speaks of. What isn't known gets a gentle place. */
export const tell = (sentence: string): Script => scriptOf(read(sentence));

/** The same for a film, in which somebody has to be. */
export function tellFilm(sentence: string): Script {
  const reading = read(sentence);
  const script = scriptOf(reading);
  const { action, things: said } = reading;
  // Food doesn't cook itself.
  const isServed = (action === 'cook' || action === 'eat') && !script.cast.some(({ thing }) => thing.isAlive);
  if (script.cast.length > 0 && !isServed) return script;
  const doing = action && doers[action];
  const names = doing ?? locals[script.place] ?? [];
  const more = scriptOf({ ...reading, things: [...said, ...names.map((name) => ({ name, count: 1 }))] });
  const isFar = places[script.place].is !== 'inside' && script.place !== 'stadium';
  return doing
    ? more
    : { ...more, cast: more.cast.map((role) => ({ ...role, isFar })), place: script.place, hour: script.hour };
}

function scriptOf(reading: Reading): Script {
  const { hour, season = 'summer', ornaments } = reading;
  const all = castOf(reading);
  const named = all.map(({ thing }) => thing);
  // A cat that is an astronaut is where astronauts are.
  const dresses = all.flatMap(({ worn = [] }) =>
    worn.flatMap((one) => (one in things ? [things[one as ThingName] as Thing] : [])),
  );
  const place = placeFor(reading, named, dresses);
  // A tower says that the cafe is in Paris, but it doesn't fit in.
  const cast = places[place].is === 'inside' ? all.filter(({ thing }) => !isOutside(thing)) : all;
  const weather = place === 'arctic' ? (reading.weather ?? 'snow') : weatherOf(reading);
  const hasAurora = reading.things.some(({ name }) => name === 'aurora');
  const ownHour = hasAurora ? 'night' : named.map((thing) => thing.hour).find((one) => one !== undefined);
  const light = hour ?? ownHour ?? hourFor(place, season, cast.length > 0);
  return { cast, place, hour: light, season, weather, hasAurora, hasBubbles: ornaments.includes('bubble') };
}

function hourFor(place: SetName, season: Season, hasHero: boolean): Hour {
  // In the light of dusk, snow is sand.
  const isGlowing = glowing.includes(place) && season !== 'winter';
  return isGlowing && (!hasHero || place === 'clouds') ? 'dusk' : 'day';
}

const isOutside = ({ stands, place }: Thing) => stands === 'behind' && place !== 'room';

/** These suit anything, so other places come first. */
const mild: readonly Place[] = ['meadow', 'garden', 'room', 'clouds'];
const floating: readonly Place[] = ['sea', 'lake', 'river', 'underwater', 'clouds', 'space', 'moon', 'arctic'];
/** Who doesn't swim stays on the shore. */
const shores: Partial<Record<Place, SetName>> = { sea: 'beach', lake: 'lakeside', river: 'riverside' };

function placeFor(
  { places: said, action, weather, hour }: Reading,
  cast: readonly Thing[],
  dresses: readonly Thing[],
): SetName {
  const [hero] = cast;
  if (!hero) return said[0] ?? 'meadow';
  if (action === 'surf') return 'sea';
  if (action === 'cook' && !said.length && cast.every(({ isAlive, stands }) => isAlive || stands === 'table'))
    return 'kitchen';
  // A counter would hide a piano.
  if (said[0] === 'cafe' && cast.some(({ stands }) => stands === 'before')) return 'room';
  // Nobody speaks of rain to see a room.
  const isWeathered = weather !== undefined && weather !== 'clear';
  // A guitar can be taken anywhere.
  const own = [...dresses, ...cast.toSorted((a, b) => Number(Boolean(a.isLoud)) - Number(Boolean(b.isLoud)))]
    // A cat with a fish stays ashore.
    .filter((thing) => thing.lives !== 'deep' || hero.lives !== 'land')
    .map((thing) => thing.place ?? 'meadow');
  const isOpen = isWeathered || cast.some(isOutside);
  const open = isOpen ? [...own.filter((name) => name !== 'room'), 'garden' as const] : own;
  const known =
    open.find((name) => !mild.includes(name)) ?? open.find((name) => name === 'room') ?? open[0] ?? 'meadow';
  // In space it is always night: by day, rockets start.
  const usual =
    known === 'space' && hour && hour !== 'night'
      ? 'desert'
      : known === 'jungle' && weather === 'snow'
        ? 'forest'
        : known;
  const goes = hero.isAlive && (action === 'walk' || action === 'run');
  const swims = hero.lives === 'deep' || (hero.lives === 'water' && !goes) || action === 'swim';
  if (!swims) {
    const place = said[0] ?? usual;
    return hero.lives === 'air' ? place : (shores[place] ?? place);
  }
  if (action === 'fly' && !said.length) return 'clouds';
  const wet = said.find((name) => floating.includes(name));
  // Fish are seen where they live.
  if (wet === 'sea' && hero.place === 'underwater' && action !== 'jump') return 'underwater';
  if (wet) return wet;
  // A boat between mountains lies on a lake; a whale may fly through a town.
  if (said[0] === 'mountains' || said[0] === 'forest') return 'lake';
  if (hero.lives === 'deep') return said[0] === 'beach' ? 'sea' : (said[0] ?? usual);
  return floating.includes(usual) ? usual : 'sea';
}
