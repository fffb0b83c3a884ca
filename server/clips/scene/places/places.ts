import type { Place as PlaceName } from '../../../words/table.ts';
import type { Place } from '../setting.ts';
import { city, village } from './city.ts';
import { insidePlaces } from './inside.ts';
import { landPlaces } from './land.ts';
import { skyPlaces } from './sky.ts';
import { stadium } from './stadium.ts';
import { shorePlaces, underwater, waterPlaces } from './water.ts';

export type SetName = PlaceName | keyof typeof shorePlaces;

/** Where a clip can take place: all that a sentence may name, and the shores beside the water. */
export const places: Readonly<Record<SetName, Place>> = {
  ...landPlaces,
  ...waterPlaces,
  ...shorePlaces,
  ...skyPlaces,
  ...insidePlaces,
  underwater,
  city,
  village,
  stadium,
};
