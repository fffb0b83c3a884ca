import { smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { drifting } from '../../art/scenes/things.ts';
import { type Script, tell } from '../../clips/scene/story.ts';
import { read } from '../../words/read.ts';
import { afar } from '../places/afar.ts';
import { at, awayTo } from '../places/in-place.ts';
import { openPlace } from '../places/said.ts';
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
  return { ...afar(said && !saidHour ? { ...script, hour } : script, turn.turn + turn.round), home: 'print' };
});

const winters: readonly [Partial<Script>, Partial<Script>, Partial<Script>, Partial<Script>] = [
  { place: 'forest', hour: 'day' },
  { place: 'mountains', hour: 'dawn' },
  { place: 'city', hour: 'night' },
  { place: 'meadow', hour: 'day' },
];

export const snowDay = awayTo((turn) => {
  const seed = 5 + turn.turn + 4 * turn.round;
  const snow: Layer = {
    draw: (size) => drifting(size, { seed, count: 140, colors: ['#ffffff', '#eef4ff'], size: 0.022, shape: 'snow' }),
  };
  const flakes: Layer = {
    draw: (size) => drifting(size, { seed: seed + 9, count: 420, colors: ['#ffffff'], size: 0.011, shape: 'snow' }),
  };
  /** Falling snow hides what is far away. */
  const mist: Layer = {
    draw: async (size, people) =>
      Picture.paint(size, () => [0.8, 0.86, 0.95]).mask(
        new Float32Array(size.width * size.height).map(
          (_, at) => 0.24 * smooth(1.1, 0.2, at / size.width / size.height) * (1 - (people?.mask[at] ?? 0)),
        ),
      ),
  };
  return {
    ...afar({ ...at(turn, winters), season: 'winter', weather: 'snow' }, seed),
    front: [flakes, snow],
    home: {
      ...openPlace({ place: 'mountains', hour: 'day', season: 'winter', weather: 'snow' }),
      light: { key: [0.92, 1, 1.14], from: [-0.5, -0.6, 0.6], around: [0.5, 0.55, 0.66] },
      front: [flakes, snow, mist],
      finish: { bloom: 0.4, saturation: 0.8 },
    },
  };
});
