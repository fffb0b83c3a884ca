import { scale } from '../../art/kit/color.ts';
import { desert } from '../../art/scenes/places.ts';
import { placeOf } from '../places/said.ts';
import type { Scene } from '../places/set-before.ts';

/**
 * A place that can still be told when it is drawn in few strokes: sharp, and with what belongs there, behind the people: before
 * them it looked like stickers on their clothes. Strong light from one side would cut faces in two.
 */
const drawable =
  (said: string) =>
  (view: number): Scene => {
    const { light, ...scene } = placeOf(said, view, true);
    const soft = { ...light, key: scale(light.key, 0.6), around: scale(light.around, 1.35) };
    return { ...scene, name: `${scene.name}-lab`, soft: 0.002, light: soft };
  };

const camel = drawable('a camel in the desert');
/** Flat sand is nothing to draw; dunes are. */
const dunes = (view: number): Scene => ({
  ...camel(view),
  name: `dunes-lab-${view % 4}`,
  paint: (size) => desert(size, { seed: 2 + (view % 4), horizon: 0.46, sun: { across: -0.24, up: 0.24 } }),
});

export const themes: ReadonlyMap<string, (view: number) => Scene> = new Map([
  ['space', drawable('a rocket in space')],
  ['forest', drawable('a fox and an owl in the forest by day')],
  ['city', drawable('a city by night')],
  ['ocean', drawable('a sailing boat and a whale on the sea by day')],
  ['desert', dunes],
  ['winter', drawable('a snowman in the snow, a village in winter')],
]);
