import { type Reading, read } from '../../words/read.ts';
import type { Hour, Place, Season, Weather } from '../../words/table.ts';
import type { Thing } from '../things/thing.ts';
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

/** Makes a scene of what a sentence speaks of. What isn't known gets a gentle place. */
export function tell(sentence: string): Script {
  const reading = read(sentence);
  const { hour, season = 'summer', things, hasBubbles } = reading;
  const all = castOf(reading);
  const named = all.map(({ thing }) => thing);
  const place = placeFor(reading, named);
  // A tower says that the cafe is in Paris, but it doesn't fit in.
  const cast = places[place].is === 'inside' ? all.filter(({ thing }, at) => at === 0 || !isOutside(thing)) : all;
  const weather = place === 'arctic' ? (reading.weather ?? 'snow') : weatherOf(reading);
  const hasAurora = things.some(({ name }) => name === 'aurora');
  const ownHour = hasAurora ? 'night' : named.map((thing) => thing.hour).find((one) => one !== undefined);
  const light = hour ?? ownHour ?? hourFor(place, cast.length > 0);
  return { cast, place, hour: light, season, weather, hasAurora, hasBubbles };
}

function hourFor(place: SetName, hasHero: boolean): Hour {
  return !hasHero || place === 'clouds' ? 'dusk' : 'day';
}

const isOutside = ({ stands, place }: Thing) => stands === 'behind' && place !== 'room';

/** These suit anything, so other places come first. */
const mild: readonly Place[] = ['meadow', 'garden', 'room', 'clouds'];
const floating: readonly Place[] = ['sea', 'lake', 'river', 'underwater', 'clouds', 'space', 'moon', 'arctic'];
/** Who doesn't swim stays on the shore. */
const shores: Partial<Record<Place, SetName>> = { sea: 'beach', lake: 'lakeside', river: 'riverside' };

function placeFor({ places: said, action, weather, hour }: Reading, cast: readonly Thing[]): SetName {
  const [hero] = cast;
  if (!hero) return said[0] ?? 'meadow';
  if (action === 'surf') return 'sea';
  // A counter would hide a piano.
  if (said[0] === 'cafe' && cast.some(({ stands }) => stands === 'before')) return 'room';
  // Nobody speaks of rain to see a room.
  const isWeathered = weather !== undefined && weather !== 'clear';
  const own = cast.map((thing) => thing.place ?? 'meadow');
  const isOpen = isWeathered || cast.some(isOutside);
  const open = isOpen ? [...own.filter((name) => name !== 'room'), 'garden' as const] : own;
  const known = open.find((name) => !mild.includes(name)) ?? open[0] ?? 'meadow';
  // In space it is always night: by day, rockets start.
  const usual = known === 'space' && hour && hour !== 'night' ? 'desert' : known;
  const goes = hero.isAlive && (action === 'walk' || action === 'run');
  const swims = hero.lives === 'deep' || (hero.lives === 'water' && !goes) || action === 'swim';
  if (!swims) {
    const place = said[0] ?? usual;
    return hero.lives === 'air' ? place : (shores[place] ?? place);
  }
  if (action === 'fly' && !said.length) return 'clouds';
  const wet = said.find((name) => floating.includes(name));
  if (wet) return wet;
  // A boat between mountains lies on a lake; a whale may fly through a town.
  if (said[0] === 'mountains' || said[0] === 'forest') return 'lake';
  if (hero.lives === 'deep') return said[0] === 'beach' ? 'sea' : (said[0] ?? usual);
  return floating.includes(usual) ? usual : 'sea';
}
