import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { inView } from '../places/views.ts';
import { lightBeside } from './open-air.ts';

/** Spots in the hall keep skin warm; the water shines from behind. */
const light: Light = {
  key: [1.06, 1, 0.93],
  from: [0.2, -0.5, 0.7],
  around: [0.4, 0.42, 0.46],
  rim: [0.3, 0.85, 1.25],
  level: 0.92,
};

/** Before the largest window of an aquarium. */
export const deepBlue = awayTo(({ turn }) => ({
  ...inView(`aquarium-${turn + 1}`),
  light,
  exposure: 0.6,
  soft: 0.5,
  front: [lightBeside([0.004, 0.025, 0.04])],
}));
