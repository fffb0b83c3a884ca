import { expect, it } from 'vitest';
import type { Face, Point } from '../base/faces.ts';
import { dyeBeard } from './beard.ts';
import { shadesOf } from './dyes.ts';

it('dyes a full beard, but not a smooth chin in the shade', async () => {
  const side = 240;
  const points = Array.from({ length: 468 }, (): Point => [120, 90, 0]);
  for (const [index, at] of [93, 58, 150, 152, 379, 288, 323, 327, 98].entries()) {
    const angle = (index / 8) * Math.PI;
    points[at] = [120 - 70 * Math.cos(angle), 130 + 70 * Math.sin(angle), 0];
  }
  for (const at of [199, 200, 208, 428, 171, 396, 140, 369]) points[at] = [120, 170, 0];
  const face: Face = { score: 1, points, roll: 0, left: 40, right: 200, top: 20, bottom: 200 };
  const dyedWith = async (hairs: number) => {
    const data = new Uint8ClampedArray(side * side * 3);
    for (let at = 0; at < side * side; at++) {
      const isHair = (at % side) & 2 ? hairs : -hairs;
      data.set(at / side < 130 ? [235, 195, 170] : [90 + isHair, 65 + isHair, 50 + isHair], at * 3);
    }
    const after = data.slice();
    await dyeBeard({ data, width: side, height: side }, face, shadesOf('#c3c4c8'), 0.3, after);
    return after.some((value, at) => value !== data[at]);
  };
  expect([await dyedWith(25), await dyedWith(1)]).toEqual([true, false]);
});
