import type { CSSProperties } from 'react';
import { wholeNumber } from '../../common/numbers';
import { type Attributes, read, readColor, readList, readNumber, readWord } from './attributes';

const alignments = {
  baseline: 'baseline',
  aboveBaseline: 'baseline',
  top: 'text-top',
  bottom: 'text-bottom',
  middle: 'middle',
};

/** How something that is no plain text stands in its line. */
export const alignmentOf = (attributes: Attributes): CSSProperties['verticalAlign'] =>
  read(attributes, ['alignment'], readWord(alignments));

/** From left to right across the words; they show it where they would be white. */
function gradientBox(attributes: Attributes): CSSProperties | undefined {
  const colors = readList(attributes, 'colors', readColor);
  if (!colors.length) return undefined;
  const stops = readList(attributes, 'stops', readNumber);
  const steps = colors.map((color, index) => {
    const stop = stops.length === colors.length && stops[index];
    return typeof stop === 'number' ? `${color} ${100 * stop}%` : color;
  });
  // One colour alone is no gradient.
  if (steps.length === 1) steps.push(...steps);
  const angle = 90 + (read(attributes, ['rotation'], wholeNumber) ?? 0);
  return {
    backgroundImage: `linear-gradient(${angle}deg, ${steps.join(', ')})`,
    backgroundClip: 'text',
    color: 'transparent',
  };
}

/** One value for all sides, two for upright and across, three for top, across and bottom, or four from the left on. */
function paddingBox(attributes: Attributes): CSSProperties | undefined {
  const pixels = (...values: (number | undefined)[]) => ({
    padding: values.map((value) => `${value ?? 0}px`).join(' '),
  });
  const [first, second, third, fourth] = readList(attributes, 'padding', readNumber);
  if (fourth !== undefined) return pixels(second, third, fourth, first);
  if (third !== undefined) return pixels(first, second, third, second);
  if (first !== undefined) return pixels(first, second ?? first);
  const [left, right = left] = readList(attributes, 'hor', readNumber);
  const [top, bottom = top] = readList(attributes, 'ver', readNumber);
  return left === undefined && top === undefined ? undefined : pixels(top, right, bottom, left);
}

/** The tags that give their words a box of their own; one that says too little makes none. */
export const boxes = new Map([
  ['gradient', gradientBox],
  ['padding', paddingBox],
]);
