/*
 * Builds a dark jacket over blue trousers, leaves a block out of the jacket's mask, and expects
 * wholeCloth to fill it without crossing the change of colour at row 100.
 */
import { expect, test } from 'vitest';
import { wholeCloth } from './whole-cloth.ts';

const [width, height] = [120, 160];

test('a jacket of which a part was missed is whole again, and ends at trousers in another colour', async () => {
  const data = new Uint8ClampedArray(width * height * 3);
  const [clothes, worn] = [new Float32Array(width * height), new Float32Array(width * height)];
  for (let at = 0; at < clothes.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    data.set(y < 100 ? [40, 42, 50] : [70, 90, 150], at * 3);
    // Jacket and trousers are both clothes, so this mask alone can't tell where the jacket ends.
    clothes[at] = x > 10 && x < 110 ? 1 : 0;
    const isMissed = x < 45 && y > 60;
    worn[at] = y < 100 && !isMissed ? (clothes[at] as number) : 0;
  }
  // With 160 pixels at most, below 420, the photo is worked on at full size.
  const whole = await wholeCloth({ width, height, data }, worn, clothes, 50);
  const at = (x: number, y: number) => whole[y * width + x];
  expect(at(25, 85)).toBeGreaterThan(0.9);
  expect(at(80, 85)).toBeGreaterThan(0.9);
  expect(at(25, 120)).toBeLessThan(0.1);
  expect(at(80, 120)).toBeLessThan(0.1);
});
