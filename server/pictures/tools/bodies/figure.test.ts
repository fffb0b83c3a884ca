import { expect, it } from 'vitest';
import type { Body } from './body.ts';
import { shaped } from './figure.ts';

it('broadens shoulders, and leaves a hand held beside them as it is', () => {
  const at = (x: number, y: number) => ({ x, y, score: 0.5 });
  const body = {
    ...{ face: { bottom: 100 }, tall: 80, half: 70, head: 20, shoulders: 140, waist: 260, hips: 340, feet: 600 },
    middle: () => 300,
    pose: { leftWrist: at(450, 170), rightWrist: at(290, 330) },
  };
  const way = shaped(body as unknown as Body, { shoulders: 0.2, chest: 0.2 }, 1);
  expect(way(235, 160)[0]).toBeGreaterThan(240);
  expect(way(440, 160)).toEqual([440, 160]);
});
