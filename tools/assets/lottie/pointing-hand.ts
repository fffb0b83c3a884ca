/*
 * Builds one layer with a hand of rounded boxes under its fold lines, which callers move by the
 * placing they pass in.
 */
import { hand, handColours, handFolds } from '../hand.ts';
import { box, gradient, group, layer, type Placing, path, stroke } from './shapes.ts';

/** Its finger's tip is where the motion leads. */
export function pointingHand(motion: Placing) {
  const folds = group([...path(handFolds), stroke(handColours.folds, 4)]);
  // A single gradient after all the boxes colours them as one hand, not box by box.
  const skin = group([
    ...hand.map(({ at, size, radius, turn = 0 }) => group([box(size, radius)], { at, turn })),
    gradient([handColours.light, handColours.dark], [0, 10], [60, 190]),
  ]);
  // The tilt sits on the inner group, so a turn in `motion` adds to it and does not replace it.
  return layer([group([folds, skin], { turn: -20 })], motion);
}
