import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import { lights } from '../../art/kit/effects.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import type { Lit } from './own-edges.ts';

/** Where a selfie was taken. */
export interface Room {
  /** How bright it is now, on an average. */
  room: Color;
  hasLamps?: true;
}

/** Streets by night. */
const lamps: readonly Color[] = [
  [1.9, 0.8, 0.2],
  [1.8, 1.1, 0.5],
  [1.5, 0.25, 0.35],
  [0.2, 0.6, 1.4],
];

/** Lamps out of focus behind somebody, and a few before them, beside their head. */
function addLamps({ picture, people, behind }: Lit): void {
  const { width, data } = picture;
  const [{ left, right, top, bottom }] = people.faces as [Face];
  const [x, y, tall] = [(left + right) / 2, (top + bottom) / 2, bottom - top];
  const [far, near] = [lights(picture, 5, 60, lamps, 0.07), lights(picture, 8, 9, lamps, 0.15)];
  for (let at = 0; at < behind.length; at++) {
    const aside = 0.4 * smooth(0.8, 1.15, Math.hypot((at % width) - x, Math.floor(at / width) - y) / tall);
    for (let part = at * 4; part < at * 4 + 3; part++)
      data[part] =
        (data[part] as number) +
        (far.data[part] as number) * (behind[at] as number) +
        (near.data[part] as number) * aside;
  }
}

/** Somebody where they are, with more or less light behind them, and paler colours, which don't draw eyes away. */
export function inOwnRoom(lit: Lit, { room, hasLamps }: Room): Picture {
  const { picture, behind, level } = lit;
  const { data } = picture;
  const gain = clamp(0.35 / level, 0.3, 1.6);
  for (let at = 0; at < behind.length; at++) {
    const to = at * 4;
    const share = behind[at] as number;
    const grey = 0.25 * (data[to] as number) + 0.65 * (data[to + 1] as number) + 0.1 * (data[to + 2] as number);
    for (let part = 0; part < 3; part++) {
      const own = data[to + part] as number;
      data[to + part] = own * (1 - share) + 0.5 * (own + grey) * share * (room[part] as number) * gain;
    }
  }
  if (hasLamps) addLamps(lit);
  return picture;
}
