import { type Color, clamp } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Lit } from './own-edges.ts';

/** Where a selfie was taken. */
export interface Room {
  /** How bright it is now, on an average. */
  room: Color;
}

/** Somebody where they are, with more or less light behind them, and paler colours, which don't draw eyes away. */
export function inOwnRoom(lit: Lit, { room }: Room): Picture {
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
  return picture;
}
