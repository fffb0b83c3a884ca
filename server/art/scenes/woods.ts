/*
 * Builds a forest in mist from back to front. Each row of pines is laid on the picture and then
 * veiled together with all before it, so the order of rows and the waiting for each one matter.
 */
import { color, mix, smooth } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { clouds } from '../kit/random.ts';
import { forest } from './things.ts';

/** Rows of pines that fade into the morning mist. */
export async function mistyWoods(size: Size): Promise<Picture> {
  const { height } = size;
  const misty = [
    forest(size, { seed: 2, foot: 0.38, tall: 0.24, count: 26, color: '#9dbab8' }),
    forest(size, { seed: 3, foot: 0.5, tall: 0.3, count: 20, color: '#6b9494' }),
    forest(size, { seed: 4, foot: 0.66, tall: 0.38, count: 15, color: '#3a666a' }),
    forest(size, { seed: 5, foot: 0.88, tall: 0.46, count: 10, color: '#143a42' }),
  ];
  const woods = Picture.paint(size, (x, y) =>
    mix(color('#f4c9a4'), color('#c8dcd8'), smooth(0.12, 0.5, y / height + 0.1 * clouds(x / 200, y / 90, 2, 3))),
  );
  for (const layer of misty) {
    woods.over(await Picture.fromSvg(layer, size));
    // Where mist is thickest, the first row keeps 0.74 ** 4, about 30 percent, of its color, the
    // last 74.
    woods.map((at, x, y) => mix(at, color('#dbe6e0'), 0.26 * smooth(0.35, 0.75, clouds(x / 240, y / 70, 6, 4))));
  }
  return woods;
}
