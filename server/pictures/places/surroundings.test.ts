/*
 * Checks that black and grey surroundings alike give neutral light.
 */
import { expect, it } from 'vitest';
import { Picture } from '../../art/kit/picture.ts';
import { surroundingsOf } from './surroundings.ts';

it('takes no colour away from whoever stands before a black sky', () => {
  const sky = Picture.paint({ width: 96, height: 96 }, (_, y) => (y > 60 ? [0.8, 0.8, 0.8] : [0, 0, 0]));
  const colours = surroundingsOf(sky);
  // Equal channels divide to 1, even 0.001 / 0.001 in black.
  expect(Math.min(...colours)).toBeCloseTo(1, 1);
});
