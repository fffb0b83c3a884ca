import { afar } from '../places/afar.ts';
import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';

/** No air softens the sun, but bright dust throws its light back. */
const light: Light = {
  key: [1.2, 1.16, 1.1],
  from: [0.7, -0.4, 0.6],
  around: [0.36, 0.36, 0.37],
  rim: [1.5, 1.47, 1.42],
};

/** A weekend on the moon, below the earth. */
export const moonwalker = awayTo(({ turn, round }) => ({
  ...afar({ place: 'moon', hour: 'day' }, turn + 4 * round),
  light,
}));
