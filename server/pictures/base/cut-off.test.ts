/*
 * Both cases paint a 200 by 300 photo by hand, with masks to match, run cutOffIn on it and read
 * four pixels of the result: 1 is left out, 0 is kept. The first relies on frames from the
 * detector, the second on colours alone.
 */
import { expect, it } from 'vitest';
import { cutOffIn } from './cut-off.ts';
import type { Face } from './faces.ts';

const [width, height] = [200, 300];
const face = { left: 70, right: 110, top: 40, bottom: 90 } as Face;
/**
 * It reaches the right side and misses the middle of the face, x = 90, so it counts as a
 * stranger's; 0.3 is above the score that leaves no doubt.
 */
const neighbour = { left: 150, right: width, top: 60, bottom: height, kind: 0, score: 0.3 };

it('leaves out half a neighbour who touches somebody, but no arm that the photo cuts off, nor trousers that the foreground hardly sees', () => {
  const [people, foreground] = [new Float32Array(width * height), new Float32Array(width * height)];
  const data = new Uint8ClampedArray(people.length * 3);
  for (let at = 0; at < people.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isNeighbour = x > 160 && y > 60;
    const isOwn = !isNeighbour && ((x > 50 && x < 161 && y > 30) || (x < 51 && y > 120 && y < 160));
    people[at] = Number(isOwn || isNeighbour);
    // Below y = 220 the foreground is as unsure of the trousers as of the neighbour.
    foreground[at] = isOwn && y < 220 ? 0.99 : 0.3;
    data.fill(isNeighbour ? 200 : 90, at * 3, at * 3 + 3);
  }
  const others = cutOffIn(people, foreground, { width, height, data }, [face], [[neighbour], [neighbour]]);
  const at = (x: number, y: number) => others?.[y * width + x];
  expect([at(185, 150), at(155, 150), at(5, 140), at(90, 280)]).toEqual([1, 0, 0, 0]);
});

it('leaves out a strip of a neighbour whom the detector misses, by colours that nobody has farther within, but no badge', () => {
  const people = new Float32Array(width * height);
  const data = new Uint8ClampedArray(people.length * 3);
  for (let at = 0; at < people.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isSleeve = x > 184 && y > 150;
    // Only 19 rows touch the side, too few beside a face 50 tall; the sleeve has 149.
    const isBadge = x < 16 && y > 200 && y < 220;
    people[at] = Number(y > 110 || (x > 50 && x < 130 && y > 30));
    data.set(isSleeve || isBadge ? [60, 80, 160] : [150, 90, 80], at * 3);
  }
  const others = cutOffIn(
    people,
    people.map((value) => value * 0.9),
    { width, height, data },
    [face],
    [[], []],
  );
  const at = (x: number, y: number) => others?.[y * width + x];
  expect([at(195, 220), at(170, 220), at(7, 210), at(90, 280)]).toEqual([1, 0, 0, 0]);
});
