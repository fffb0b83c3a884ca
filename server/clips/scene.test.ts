import { expect, it } from 'vitest';
import { placeFor } from './scene.ts';

it.each([
  ['Sailing ships on a calm sea', 1],
  ['SNOW falls on a cabin', 2],
  ['A whale swims through a sea of pink clouds', 4],
  ['A nice voice starts to search', 5],
  ['', 5],
])('sets "%s" at place %d', (sentence, place) => {
  expect(placeFor(sentence, 5)).toBe(place);
});
