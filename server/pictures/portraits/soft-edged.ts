import { smooth } from '../../art/kit/color.ts';
import { soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';

/** A lens draws no outline as sharp as a knife does. It lies a little within, where nothing is left of the old wall. */
export function softEdged(people: People): People {
  const { width, height } = people.photo;
  const soft = soften(people.mask, width, height, height / 270);
  const fine = people.marks?.fine;
  return {
    ...people,
    mask: soft.map((cover, at) => {
      const known = fine?.[at] ?? 0;
      return smooth(0.42, 1, cover) * (1 - known) + (people.mask[at] as number) * known;
    }),
  };
}
