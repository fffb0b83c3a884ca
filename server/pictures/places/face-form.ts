import { clamp, linearOfByte, smooth } from '../../art/kit/color.ts';
import { ovalOf } from '../base/heads.ts';
import type { Mask } from '../base/photo.ts';
import { middleOf, soften } from '../base/planes.ts';
import type { People } from './frame.ts';

/** How much the light on a face differs from place to place, where it shows the form of brows, nose and cheeks. */
const wanted = 0.3;

/** How much lighter one side of a face is than the other. */
function apartOf(light: Mask, skin: Mask, across: number): number {
  const [sums, all] = [
    [0, 0],
    [1, 1],
  ] as [[number, number], [number, number]];
  for (let at = 0; at < skin.length; at++) {
    const side = at % across < across / 2 ? 0 : 1;
    sums[side] += light[at] as number;
    all[side] += skin[at] as number;
  }
  return Math.abs(sums[0] / all[0] - sums[1] / all[1]);
}

/**
 * How much lighter each place of a face has to be, in half the size, so that its form stays to be seen on film. Only what is as large as
 * a nose counts: wrinkles get no deeper. Also tells whether all sides of faces have the same light.
 */
export function faceForm({ photo: { data, width, height }, mask, faces }: People): { form: Mask; isEven: number } {
  const [w, h] = [Math.ceil(width / 2), Math.ceil(height / 2)];
  const form = new Float32Array(w * h).fill(1);
  const uneven: number[] = [];
  for (const face of faces) {
    const tall = (face.bottom - face.top) / 2;
    const [x0, y0] = [Math.max(0, Math.floor(face.left / 2)), Math.max(0, Math.floor(face.top / 2))];
    const [across, down] = [Math.min(w, Math.ceil(face.right / 2)) - x0, Math.min(h, Math.ceil(face.bottom / 2)) - y0];
    if (across < 12 || down < 12) continue;
    const placeIn = ovalOf(face);
    const lights = new Float32Array(across * down);
    const inside = lights.map((_, at) => {
      const [x, y] = [2 * (x0 + (at % across)), 2 * (y0 + Math.floor(at / across))];
      const from = y * width + x;
      const red = linearOfByte[data[from * 3] as number] as number;
      const green = linearOfByte[data[from * 3 + 1] as number] as number;
      lights[at] = Math.log(0.03 + (red + 2 * green) / 3);
      return smooth(0.52, 0.4, placeIn(x, y).far) * (mask[from] ?? 0);
    });
    const middle = middleOf([...lights.filter((_, at) => (inside[at] as number) > 0.9)]);
    // Eyes, brows and beards are dark by themselves.
    const skin = inside.map((share, at) => share * smooth(-1, -0.6, (lights[at] as number) - middle));
    const light = lights.map((own, at) => own * (skin[at] as number));
    uneven.push(apartOf(light, skin, across));
    const [near, wide] = [tall / 24, tall / 4].map((reach) => {
      const [sum, all] = [soften(light, across, down, reach), soften(skin, across, down, reach)];
      return sum.map((one, at) => one / Math.max(0.01, all[at] as number));
    }) as [Mask, Mask];
    let [square, all] = [0, 1e-6];
    const off = near.map((own, at) => {
      const share = skin[at] as number;
      const one = clamp(own - (wide[at] as number), -0.6, 0.6);
      square += share * one * one;
      all += share;
      return one * share;
    });
    const more = clamp(wanted / Math.sqrt(square / all + 1e-6) - 1, 0, 0.8);
    for (let at = 0; at < off.length; at++) {
      const to = (y0 + Math.floor(at / across)) * w + x0 + (at % across);
      form[to] = (form[to] as number) * Math.exp(more * (off[at] as number));
    }
  }
  const isEven = uneven.length ? smooth(0.4, 0.12, Math.max(...uneven)) : 0;
  return { form, isEven };
}
