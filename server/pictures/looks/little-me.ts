import { resize } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { at, staged, type Turn } from '../places/in-place.ts';
import { setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { closeUp } from './close-up.ts';
import { inGlass, sideInGlass } from './in-glass.ts';

/** Each globe holds a season. */
const seasons = ['snowfall-day-1', 'petals-day-1', 'beach-day-2', 'forest-day-autumn-1'] as const;

/** Snow, grass, sand or leaves hide what is below this share of the globe's height. */
const above = 0.77;

/** Whether all faces are within the glass. */
const isInside = ({ faces, photo: { width } }: People) =>
  faces.every(({ left, right, top, bottom }) =>
    [left, right].every((x) => Math.hypot(x - width / 2, top - width / 2) < width * 0.47 && bottom < width * above),
  );

const asTheyAre = ({ photo }: Turn) => closeUp(photo, 0.8, 1 - above);

/** What is in the globe: people in a world of their own, else their photo. */
const world = staged({
  people: async (people, turn) => {
    if (!isInside(people)) return asTheyAre(turn);
    const { data, width } = await setBefore(people, inView(at(turn, seasons)));
    const whole = new Uint8ClampedArray(width * width * 3);
    whole.set(data);
    return { data: whole, width, height: width };
  },
  atHome: (_, turn) => asTheyAre(turn),
  whole: (_, turn) => asTheyAre(turn),
});

/** Somebody so small that they live in a snow globe. */
export const littleMe: Recipe = async (brief) => {
  const { photo, variant, strength } = brief;
  const whole = await photo.at();
  const { width, height } = brief.size ?? whole;
  const side = sideInGlass({ width, height });
  const inside = await world({ ...brief, strength: 0.5, size: { width: side, height: Math.round(side * above) } });
  const made = await inGlass(`glass-globe-${(variant % 4) + 1}`, inside, { width, height });
  return strength < 0.4 ? mixPhotos(await resize(whole, width, height, 'cover'), made, strength / 0.4) : made;
};
