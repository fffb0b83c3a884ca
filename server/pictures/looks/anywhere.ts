import { defocus } from '../../art/kit/effects.ts';
import type { Size } from '../../art/kit/picture.ts';
import { drifting, type Flight } from '../../art/scenes/things.ts';
import { tell } from '../../clips/scene/story.ts';
import { read } from '../../words/read.ts';
import type { Hour } from '../../words/table.ts';
import { afar } from '../places/afar.ts';
import { hardlyOn } from '../places/beside.ts';
import { at, awayTo, type Row } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import { Refusal } from '../refusal.ts';

/** For those who say nothing. */
const quiet = [
  'a beach by day in summer',
  'mountains by day in summer',
  'Paris by night',
  'a forest by day in autumn',
] as const;

/** Where the user's own words lead. The hour changes from picture to picture, unless they name one. */
export const anywhere = awayTo((turn) => {
  const said = turn.prompt.trim();
  const { places, things, ornaments, hour: saidHour, season, weather } = read(said);
  const isKnown = places.length + things.length + ornaments.length > 0 || (saidHour ?? season ?? weather) !== undefined;
  if (said && !isKnown) throw new Refusal('Not possible yet:', said);
  const script = tell(said || at(turn, quiet));
  const late: Row<Hour> = said ? ['dusk', 'dawn', 'dusk', 'night'] : ['dusk', 'day', 'night', 'dusk'];
  const hour = at<Hour>(turn, [script.hour, 'dusk', 'day', 'night'], late);
  const isOpen = said ? !saidHour : (turn.isFlashed || turn.isDim) && script.hour === 'day';
  // Things stay behind the people: before them, they look like stickers on a photo.
  return afar(isOpen ? { ...script, hour } : script, turn.turn + turn.round);
});

/** Only where snow is white: in woods in the sun it is yellow, and among lamps brown. */
const winters = [
  ['snowfall-day-1', 'snowfall-day-2'],
  ['lake-day-winter-1', 'lake-day-winter-2'],
  ['mountains-day-winter-1', 'mountains-day-winter-2'],
  ['snowfall-day-2', 'snowfall-day-1'],
] as const;

export const snowDay = awayTo((turn) => {
  const seed = 5 + turn.turn + 4 * turn.round;
  const flakes = (size: Size, flight: Omit<Flight, 'colors' | 'shape'>) =>
    drifting(size, { ...flight, colors: ['#ffffff', '#eef4ff'], shape: 'snow' });
  const far: Layer = { draw: (size) => flakes(size, { seed: seed + 9, count: 1500, size: 0.009 }) };
  const falling: Layer = {
    draw: async (size, people) => hardlyOn(people, await flakes(size, { seed, count: 260, size: 0.012 })),
  };
  /** Right before the lens. */
  const near: Layer = {
    draw: async (size, people) =>
      hardlyOn(people, defocus(await flakes(size, { seed: seed + 4, count: 40, size: 0.034 }), size.width * 0.006)),
  };
  const view = winters[turn.turn as 0 | 1 | 2 | 3][turn.round % 2 ? 1 : 0];
  return { ...inView(view), rise: 0.12, behind: [far], front: [falling, near] };
});
