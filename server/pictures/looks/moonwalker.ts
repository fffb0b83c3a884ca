import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { inView } from '../places/views.ts';

/** Warm lamps within, the moon's bright dust from behind. */
const light: Light = {
  key: [1.08, 1, 0.9],
  from: [0.3, -0.5, 0.7],
  around: [0.42, 0.4, 0.38],
  rim: [0.9, 0.88, 0.86],
};

/** A weekend on the moon: in a hotel's lounge, below the earth. */
export const moonwalker = awayTo(({ turn }) => ({ ...inView(`lounge-${turn + 1}`), light }));
