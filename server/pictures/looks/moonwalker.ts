import type { Size } from '../../art/kit/picture.ts';
import { moon } from '../../art/scenes/places.ts';
import { at, awayTo } from '../places/in-place.ts';

/** A weekend on the moon, below the earth, in a sun that no air makes softer. */
export const moonwalker = awayTo((turn) => {
  const seed = 4 + turn.turn + 4 * turn.round;
  const horizon = at(turn, [0.62, 0.68, 0.56, 0.6]);
  const wide = at(turn, [0.13, 0.16, 0.11, 0.14]);
  /** In a corner: behind a head it would be a halo. */
  const planetIn = ({ width, height }: Size) => ({
    across: (turn.turn % 2 ? -1 : 1) * Math.min(0.4, (0.5 * width) / height - wide * 1.1),
    up: horizon - wide * 1.25,
    size: wide,
  });
  return {
    name: `moon-earth-2-${seed}`,
    paint: (size) => moon(size, { seed, horizon, sun: planetIn(size), time: seed, stars: 0.25 }),
    soft: 0.004,
    light: { key: [1.7, 1.62, 1.5], from: [-0.85, -0.3, 0.36], around: [0.13, 0.16, 0.23], rim: [0.9, 0.95, 1.1] },
    wrap: 0.06,
    finish: { bloom: 0.25, contrast: 1.05 },
  };
});
