/*
 * Runs a draw of three pictures on a mocked studio and ends them out of order, to see that they
 * are handed out by place.
 */
import { expect, it, vi } from 'vitest';
import { Drawing } from './drawing.ts';
import { Making } from './making.ts';
import type { PictureOrder } from './order.ts';

/**
 * `vi.mock` is moved above the imports, so the array that its factory uses must be hoisted with
 * it.
 */
const makings = vi.hoisted((): Making[] => []);
vi.mock('./studio.ts', () => ({
  places: 4,
  inLineBefore: () => 2,
  makePictures: (orders: PictureOrder[]) => {
    makings.push(...orders.map((order) => new Making(order)));
    return makings;
  },
}));

it('hands out each picture as soon as it and those before it are made', async () => {
  const wishes = Array.from({ length: 3 }, () => ({ template: 101, prompt: '', strength: 0.5 }));
  const drawing = new Drawing({ recipe: '101', photos: [], wishes });
  const run = drawing.run();
  await vi.waitFor(() => expect(makings).toHaveLength(3));
  const state = () => [drawing.state.draw_status, drawing.state.progress.in_line, drawing.finished.length];
  expect(state()).toEqual(['WAITING', 2, 0]);
  for (const making of makings) making.begin();
  // Place 1 ends first and is held back: 0 finished. Place 0 then releases both: 2. Place 2 makes
  // 3.
  const seen = [1, 0, 2].map((place) => {
    makings[place]?.end();
    return state();
  });
  expect(seen).toEqual([0, 2, 3].map((count) => ['RENDERING', 0, count]));
  await run;
});
