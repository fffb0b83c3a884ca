import type { Size } from '../../art/kit/picture.ts';
import { resize } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import { areApart } from '../places/at-home.ts';
import { at, cutOut, staged, type Turn } from '../places/in-place.ts';
import { setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { closeUp } from './close-up.ts';
import { inCircle } from './in-circle.ts';
import { inGlass, sideInGlass } from './in-glass.ts';

/** Each globe holds a season. */
const seasons = ['snowfall-day-1', 'petals-day-1', 'beach-day-2', 'forest-day-autumn-1'] as const;

/** Snow, grass, sand or leaves hide what is below this share of the globe's height. */
const above = 0.75;

const asTheyAre = ({ photo, size }: Turn) => closeUp(photo, (size as Size).width, 1, above);

/** What is in the globe: people in a world of their own, else their photo. */
const world = staged({
  takesPets: true,
  placed: (people, { width }) => inCircle(people, width, above),
  people: (people, turn) => setBefore(people, inView(at(turn, seasons))),
  atHome: (_, turn) => asTheyAre(turn),
  whole: (_, turn) => asTheyAre(turn),
});

/** Somebody so small that they live in a snow globe. */
export const littleMe: Recipe = async (brief) => {
  const { photo, variant, strength } = brief;
  const whole = await photo.at();
  const { width, height } = brief.size ?? whole;
  const side = sideInGlass({ width, height });
  const isWhole = areApart((await cutOut(photo))?.faces ?? []);
  const inside = isWhole
    ? await closeUp(photo, side, 1, above)
    : await world({ ...brief, strength: 0.5, size: { width: side, height: side } });
  const made = await inGlass(`glass-globe-${(variant % 4) + 1}`, inside, { width, height });
  return strength < 0.4 ? mixPhotos(await resize(whole, width, height, 'cover'), made, strength / 0.4) : made;
};
