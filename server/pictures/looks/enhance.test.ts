/*
 * Runs the real nets on two drawn patterns and one photo, and checks that `realistic` enlarges
 * them without changing what they show. Limits leave room for the grain it adds.
 */
import { expect, it } from 'vitest';
import { readPhoto, resize } from '../base/photo.ts';
import { realistic } from './enhance.ts';

it('leaves teeth between red lips white', async () => {
  const side = 150;
  const data = new Uint8ClampedArray(side * side * 3);
  for (let at = 0; at < data.length; at += 3) {
    // Rows from the middle one: grey teeth within 4, red lips up to 14, skin beyond.
    const far = Math.abs(at / 3 / side - side / 2);
    data.set(far < 4 ? [215, 215, 215] : far < 14 ? [190, 90, 90] : [214, 160, 135], at);
  }
  const made = await realistic({ width: side, height: side, data });
  const middle = (made.height / 2) * made.width * 3;
  const tooth = made.data.slice(middle, middle + 3);
  // Grain shifts all three channels alike, so their spread shows only a tint.
  expect(Math.max(...tooth) - Math.min(...tooth)).toBeLessThan(15);
});

it('leaves freckles in a clean photo', async () => {
  const side = 160;
  const data = new Uint8ClampedArray(side * side * 3);
  const isFreckle = (x: number, y: number) => x % 16 < 2 && y % 16 < 2;
  for (let at = 0; at < side * side; at++)
    data.set(isFreckle(at % side, Math.floor(at / side)) ? [196, 142, 116] : [214, 160, 135], at * 3);
  const made = await realistic({ width: side, height: side, data });
  const meanOf = (x: number, y: number) => {
    let sum = 0;
    // Twice as large, freckles repeat every 32 pixels: six along the diagonal average out the
    // grain.
    for (let n = 2; n < 8; n++) sum += made.data[((y + n * 32) * made.width + x + n * 32) * 3] as number;
    return sum / 6;
  };
  // Red differs by 18 between skin and freckle at first; about half must remain.
  expect(meanOf(17, 17) - meanOf(1, 1)).toBeGreaterThan(9);
});

it('leaves a small photo that is sharp what it shows', async () => {
  const photo = await readPhoto('tools/assets/photos/astronaut.webp', 320);
  const made = await realistic(photo);
  const plain = await resize(photo, made.width, made.height);
  const off = made.data.reduce((sum, value, at) => sum + Math.abs(value - (plain.data[at] as number)), 0);
  expect(off / made.data.length).toBeLessThan(2.3);
});
