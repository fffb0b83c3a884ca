import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { see, side } from '../base/parts.ts';
import { seen, shown } from '../base/seen.ts';
import { middleOf } from '../base/tone.ts';
import type { People } from './frame.ts';

/** How much of its own light and shade a bare head keeps: else it would be flat. */
const kept = 0.45;

/** Calls `use` for each pixel of somebody's head, with how far up it lies: 0 at the brows, 1 at the crown. */
function eachOf(
  { photo: { width, height }, mask }: People,
  face: Face,
  use: (at: number, up: number, aside: number) => void,
) {
  const tall = face.bottom - face.top;
  const [middle, half] = [(face.left + face.right) / 2, (face.right - face.left) * 0.62];
  for (let y = Math.max(0, Math.round(face.top - tall * 0.5)); y < Math.min(height, face.top + tall * 0.8); y++)
    for (let x = Math.max(0, Math.round(middle - half)); x < Math.min(width, middle + half); x++) {
      const at = y * width + x;
      if ((mask[at] as number) > 0)
        use(at, (face.top + tall * 0.25 - y) / (tall * 0.45), Math.abs(x - middle) / (face.right - face.left));
    }
}

/** Whether a net sees skin where others have hair. */
async function isBare({ photo }: People, { left, right, top, bottom }: Face): Promise<boolean> {
  const tall = bottom - top;
  const view = { x: (left + right) / 2, y: top + tall * 0.5, width: tall * 2.6, height: tall * 2.6 };
  const [hair, skin] = (await see(photo, view)).kinds;
  let [locks, bare] = [0, 0];
  for (let y = Math.round(side * 0.2); y < side * 0.33; y++)
    for (let x = Math.round(side * 0.38); x < side * 0.62; x++) {
      locks += hair[y * side + x] as number;
      bare += skin[y * side + x] as number;
    }
  return bare > 4 * locks;
}

/** Heads without hair, in the colours of their faces: what a bright room laid on them looks like a cap before anything darker. */
export async function withoutCaps(people: People): Promise<People> {
  const data = people.photo.data.slice();
  for (const face of people.faces) {
    const [below, above]: [number[][], number[][]] = [
      [[], [], []],
      [[], [], []],
    ];
    eachOf(people, face, (at, up) => {
      if (at % 3 || (people.mask[at] as number) < 0.9 || (up > 0 && up < 0.5)) return;
      for (const [part, value] of seen(data, at * 3).entries()) (up > 0 ? above : below)[part]?.push(value);
    });
    const [light, red, yellow] = below.map(middleOf) as [number, number, number];
    const [crown, , pale] = above.map(middleOf) as [number, number, number];
    // Most hair is darker than skin, and most bare heads have its colour.
    if ((above[0]?.length ?? 0) < 200 || crown < light * 1.05 || pale > yellow * 0.75) continue;
    if (!(await isBare(people, face))) continue;
    eachOf(people, face, (at, up, aside) => {
      const [own, ownRed, ownYellow] = seen(data, at * 3);
      const temple = smooth(0.36, 0.46, aside) * smooth(0.8, 0.5, ownYellow / yellow);
      const share = Math.max(smooth(-0.1, 0.45, up), temple) * smooth(light * 0.75, light * 0.95, own);
      if (share === 0) return;
      const calm = light * 0.95 + (own - crown) * kept;
      const rich = calm / light;
      const made = shown([
        own + (calm - own) * share,
        ownRed + (red * rich - ownRed) * share,
        ownYellow + (yellow * rich - ownYellow) * share,
      ]);
      data.set(made, at * 3);
    });
  }
  return { ...people, photo: { ...people.photo, data } };
}
