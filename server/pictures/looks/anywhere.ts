import { drifting } from '../../art/scenes/things.ts';
import { type Script, tell } from '../../clips/scene/story.ts';
import { read } from '../../words/read.ts';
import { at, awayTo } from '../places/in-place.ts';
import { placeOf } from '../places/said.ts';
import type { Layer } from '../places/set-before.ts';
import { Refusal } from '../refusal.ts';

/** For those who say nothing. */
const quiet = ['a meadow in summer', 'the sea at dusk', 'the mountains in the morning', 'a city by night'] as const;

/** Where the user's own words lead. The hour changes from picture to picture, unless they name one. */
export const anywhere = awayTo((turn) => {
  const said = turn.prompt.trim();
  const { places, things, ornaments, hour: saidHour, season, weather } = read(said);
  const isKnown = places.length + things.length + ornaments.length > 0 || (saidHour ?? season ?? weather) !== undefined;
  if (said && !isKnown) throw new Refusal('Not possible yet:', said);
  const script = tell(said || at(turn, quiet));
  const hour = at(turn, [script.hour, 'dusk', 'day', 'night'] as const);
  // Things stay behind the people: before them, they look like stickers on a photo.
  return placeOf(said && !saidHour ? { ...script, hour } : script, turn.turn + turn.round, true);
});

const winters: readonly [Partial<Script>, Partial<Script>, Partial<Script>, Partial<Script>] = [
  { place: 'village', hour: 'dusk' },
  { place: 'forest', hour: 'dawn' },
  { place: 'city', hour: 'night' },
  { place: 'mountains', hour: 'day' },
];

export const snowDay = awayTo((turn) => {
  const seed = 5 + turn.turn + 4 * turn.round;
  const snow: Layer = {
    draw: (size) => drifting(size, { seed, count: 140, colors: ['#ffffff', '#eef4ff'], size: 0.022, shape: 'snow' }),
  };
  return { ...placeOf({ ...at(turn, winters), season: 'winter', weather: 'snow' }), front: [snow] };
});
