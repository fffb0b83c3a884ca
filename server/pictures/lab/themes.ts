import { scale } from '../../art/kit/color.ts';
import { tell } from '../../clips/scene/story.ts';
import { afar } from '../places/afar.ts';
import type { Scene } from '../places/set-before.ts';
import { inView } from '../places/views.ts';

/** A scene of each theme, another one at each turn. */
export type Themes = ReadonlyMap<string, (turn: number) => Scene>;

/** Places that can still be told when they are drawn in few strokes. */
const views = {
  space: ['space-day-1', 'moon-day-2', 'space-day-3', 'moon-day-4'],
  forest: ['forest-day-2', 'forest-dusk-3', 'forest-day-autumn-1', 'jungle-day-1'],
  city: ['city-night-1', 'paris-night-3', 'city-night-3', 'neon-1'],
  ocean: ['beach-day-1', 'beach-dusk-3', 'beach-day-4', 'beach-night-2'],
  desert: ['desert-day-3', 'desert-dusk-1', 'desert-day-4', 'desert-night-2'],
  winter: ['forest-day-winter-3', 'mountains-day-winter-1', 'forest-dusk-winter-1', 'arctic-day-1'],
};

/**
 * Strong light from one side would cut drawn faces in two, and a bright rim would be a band around heads. By night, few colours
 * would leave nothing of dark faces.
 */
function drawable(view: string): Scene {
  const { light, ...scene } = inView(view);
  const { key, from, around, level = 1 } = light;
  const soft = { key: scale(key, 0.6), from, around: scale(around, 1.35), level: Math.max(0.92, level) };
  return { ...scene, isSharp: true, light: soft, wrap: 0 };
}

export const themes: Themes = new Map(
  Object.entries(views).map(([theme, row]) => [theme, (turn) => drawable(row[turn % row.length] as string)]),
);

const ofClay = (view: string) => (): Scene => ({ ...inView(view), isSharp: true });
/** With a thing of clay in it. In as little light as space has, people were grey. */
const filmed =
  (said: string) =>
  (turn: number): Scene => {
    const { light, ...scene } = afar(tell(said), turn);
    return { ...scene, light: { ...light, level: Math.max(1, light.level ?? 1) } };
  };

/** The same themes as little worlds of clay. */
export const clayThemes: Themes = new Map([
  ['space', filmed('a rocket in space')],
  ['forest', ofClay('toys-1')],
  ['city', ofClay('toys-3')],
  ['ocean', ofClay('toys-4')],
  ['desert', filmed('a camel in the desert')],
  ['winter', ofClay('toys-2')],
]);
