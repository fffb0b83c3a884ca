import { belongsThere, withoutSeat } from '../places/at-home.ts';
import { coloured } from '../places/coloured.ts';
import { type Framing, framed } from '../places/frame.ts';
import { cutOut } from '../places/in-place.ts';
import { setBefore } from '../places/set-before.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { styles } from './styles.ts';

/** People leave room for the place. Who asks for the same again sees it from elsewhere. */
const framings: readonly Framing[] = [
  { zoom: 0.8 },
  { zoom: 0.74, aside: 0.06 },
  { zoom: 0.9 },
  { zoom: 0.78, aside: -0.06 },
];

/** A face in a place, both in one style. */
export const lab: Recipe = async ({ photo, size, larger = 1, variant, style = '', theme = '' }) => {
  const { themes, draw } = styles.get(style) ?? {};
  const place = themes?.get(theme);
  if (!place) throw new Error(`The lab has no "${style}" or no "${theme}".`);
  const cut = await cutOut(photo);
  if (!cut) throw new Refusal('Choose a photo with a face in it.');
  const { width, height } = size ?? { width: 768 * larger, height: 1024 * larger };
  const finer = draw ? larger : 1;
  const draft = { width: Math.round(width / finer), height: Math.round(height / finer) };
  const taken = (await belongsThere(photo, cut))
    ? await withoutSeat(photo, cut, draft)
    : await framed(cut, draft, framings[variant % framings.length] as Framing);
  if (!taken) throw new Refusal('Choose a close photo that shows the face from the front.');
  const people = await coloured(taken);
  const picture = await setBefore(people, place(variant));
  return draw ? draw({ ...people, photo: picture }, finer) : picture;
};
