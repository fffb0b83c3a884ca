import { expect, test } from 'vitest';
import { type DrawModel, makeDrawModel } from '../../../data/draw-model';
import { layoutOf, offeredSizes } from './layout';

test.each<[Partial<DrawModel>, boolean, string]>([
  [{ modelType: 1, isEnableNumberInput: true }, true, 'cropTool'],
  [{ supportCustom: true }, false, 'cropTool'],
  [{ modelType: 2, isEnableNumberInput: true }, true, 'couple'],
  [{ isEnableNumberInput: true }, true, 'number'],
  [{}, true, 'strength'],
  [{ modelType: 99 }, false, 'plain'],
])('%o, with a strength: %s, is prepared with "%s"', (template, hasStrength, layout) => {
  expect(layoutOf(makeDrawModel(template), hasStrength)).toBe(layout);
});

const [tall, none, wide] = [
  { width: 3, height: 4 },
  { width: 0, height: 4 },
  { width: 4, height: 3 },
];
test.each<[string, Partial<DrawModel>, number, number, string]>([
  ['without sizes', {}, 8, 1, '768x768'],
  ['that begins with the free choice', { supportSizes: [tall, wide], defaultSizeIndex: -1 }, 3, 0, 'InfinityxInfinity'],
  ['without sizes but a place', { defaultSizeIndex: 3 }, 8, 4, '768x1024'],
  ['with its own', { supportSizes: [tall, wide], defaultSizeIndex: 1 }, 3, 2, '4x3'],
  ['whose place lies beyond', { supportSizes: [tall, wide], defaultSizeIndex: 7 }, 3, 1, '3x4'],
  ['with a size of nothing', { supportSizes: [none, tall, wide], defaultSizeIndex: 2 }, 3, 2, '4x3'],
  ['that begins with nothing', { supportSizes: [none, tall], defaultSizeIndex: 0 }, 2, 1, '3x4'],
  ['with nothing else', { supportSizes: [none] }, 8, 1, '768x768'],
])('a template %s', (_, template, count, first, size) => {
  const offered = offeredSizes(makeDrawModel(template));
  const { width, height } = offered.sizes[first] ?? none;
  expect([offered.sizes.length, offered.first, `${width}x${height}`]).toEqual([count, first, size]);
});
