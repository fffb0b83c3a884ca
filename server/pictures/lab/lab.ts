import { clamp } from '../../art/kit/color.ts';
import { layOver } from '../base/people.ts';
import { freshen } from '../base/tone.ts';
import { type Framing, type People, topOf } from '../places/frame.ts';
import { type Scene, setBefore } from '../places/set-before.ts';
import { standingTaller } from '../places/taller.ts';
import { horizonOf } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { withRosyHands } from '../techniques/bleached-hands.ts';
import { inFullLight } from '../techniques/full-light.ts';
import { sharedModel } from '../techniques/model.ts';
import { inOwnTone } from '../techniques/own-tone.ts';
import { posed } from '../techniques/sitters.ts';
import { aroundDarkHeads } from './dark-sky.ts';
import { withLitHands } from './lit-hands.ts';
import { inOwnCloth } from './own-cloth.ts';
import { styles } from './styles.ts';

/** People leave room for the place. Who asks for the same again sees it from elsewhere. */
const framings: readonly Framing[] = [
  { zoom: 0.8 },
  { zoom: 0.74, aside: 0.06 },
  { zoom: 0.9 },
  { zoom: 0.78, aside: -0.06 },
];
/** A group needs all of a tall picture's width, from its first head to the last: behind a wall or in snow, it was cut in two. */
const ofGroup: Framing = { zoom: 1, isClose: true };

/** A group is low in a tall picture: a camera above them sees the land behind their heads, where else much sky would be. */
function behindGroup(scene: Scene, people: People): Scene {
  if (people.faces.length < 2 || !('view' in scene)) return scene;
  const horizon = clamp((0.72 * topOf(people).crown) / people.photo.height, 0.3, 0.5);
  return { ...scene, rise: horizonOf(people) - horizon };
}

/** Somebody in a place, both in one style. */
export const lab: Recipe = async ({ photo, size, larger = 1, variant, style = '', theme = '' }) => {
  const { themes, draw } = styles.get(style) ?? {};
  const place = themes?.get(theme);
  if (!place || !draw) throw new Error(`The lab has no "${style}" or no "${theme}".`);
  const { sitters, cut } = await sharedModel(photo, false);
  if (!sitters || !cut) throw new Refusal('Choose a photo with a person in it.');
  const { width, height } = size ?? { width: 768 * larger, height: 1024 * larger };
  const draft = { width: Math.round(width / larger), height: Math.round(height / larger) };
  const framing = sitters.faces.length > 1 ? ofGroup : (framings[variant % framings.length] as Framing);
  const taken = await posed(photo, { ...sitters, photo: cut }, draft, framing);
  if (!taken) throw new Refusal('Choose a close photo that shows the face from the front.');
  const people = await inFullLight(await standingTaller(taken));
  const scene = behindGroup(place(variant), people);
  // Few colours make stains of such soft shade.
  const picture = await setBefore(people, scene);
  // Places in the mist have few tones for pens and brushes. On people, more contrast made hard shadows.
  const clear = layOver(freshen(picture, 0.6, 1.1), picture, people.mask);
  const fresh = await inOwnCloth(clear, people);
  const lit = withRosyHands(inOwnTone(withLitHands(fresh, people), people.photo, people), people);
  return draw({ ...people, photo: aroundDarkHeads({ ...people, photo: lit }) }, larger);
};
