import { expect, it } from 'vitest';
import { realistic } from './enhance.ts';

it('leaves teeth between red lips white', async () => {
  const side = 150;
  const data = new Uint8ClampedArray(side * side * 3);
  for (let at = 0; at < data.length; at += 3) {
    const far = Math.abs(at / 3 / side - side / 2);
    data.set(far < 4 ? [215, 215, 215] : far < 14 ? [190, 90, 90] : [214, 160, 135], at);
  }
  const made = await realistic({ width: side, height: side, data });
  const middle = (made.height / 2) * made.width * 3;
  const tooth = made.data.slice(middle, middle + 3);
  expect(Math.max(...tooth) - Math.min(...tooth)).toBeLessThan(15);
});
