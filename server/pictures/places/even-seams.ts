import { smooth } from '../../art/kit/color.ts';
import { soften } from '../base/planes.ts';
import type { People } from './frame.ts';

/** Sleeves and shoulders with an even edge: where a wall was nearly as light as a shirt, the outline had teeth. Hair keeps all of its own. */
export function withEvenSeams(people: People): People {
  const { photo, mask, marks } = people;
  const { width, height } = photo;
  const reach = Math.max(1.4, Math.max(width, height) / 600);
  const near = soften(mask, width, height, reach);
  const hair = marks?.locks && soften(marks.locks, width, height, reach * 2);
  const fine = marks?.fine;
  return {
    ...people,
    mask: mask.map((cover, at) => {
      const around = near[at] as number;
      if (around < 0.01 || around > 0.99) return cover;
      const cloth = smooth(0.2, 0.02, hair?.[at] ?? 0) * (1 - (fine?.[at] ?? 0));
      return cover + (smooth(0.2, 0.8, around) - cover) * cloth;
    }),
  };
}
