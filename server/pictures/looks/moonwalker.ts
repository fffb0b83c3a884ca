import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { inView } from '../places/views.ts';

/** Many small warm lamps hang around people, before a dark blue sky. */
const light: Light = {
  key: [1.12, 0.97, 0.82],
  from: [0.45, -0.45, 0.65],
  around: [0.36, 0.36, 0.39],
  rim: [1.2, 0.78, 0.42],
};

/** A weekend on the moon: an evening in a hotel's lounge, below a large earth. */
export const moonwalker = awayTo(({ turn }) => ({
  ...inView(`lounge-${turn + 1}`),
  exposure: 1.8,
  soft: 0.5,
  sight: turn % 2 ? 0.69 : 0.34,
  light,
}));
