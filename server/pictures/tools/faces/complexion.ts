import { clamp, smooth } from '../../../art/kit/color.ts';
import { rings } from '../../base/mesh.ts';
import type { Mask } from '../../base/photo.ts';
import { followEdges } from '../../base/planes.ts';
import type { FaceCanvas, Paint } from './face-canvas.ts';

/** Evens out spots and redness. Pores stay, or skin would be wax, and so does its light: a face lighter than the neck is a mask. */
export async function calmSkin(canvas: FaceCanvas, oval: Mask, strength: number): Promise<void> {
  const { colours, skin, photo, unit } = canvas;
  const { light } = colours;
  const features = [...rings.eyes, ...rings.brows, rings.lips].map((ring) => canvas.area(canvas.at(ring)));
  const kept = new Float32Array(light.length);
  for (const area of await Promise.all(features))
    for (let at = 0; at < kept.length; at++) kept[at] = Math.max(kept[at] as number, area[at] as number);
  const near = canvas.blur(kept, 0.018);
  const calm = followEdges(photo, light, unit / 12, 1.2e-3);
  const smoother = canvas.blur(light, 0.012);
  const tints = [colours.red, colours.yellow] as const;
  const even = tints.map((tint) => followEdges(photo, tint, unit / 8, 4e-4));
  const shares = oval.map((value, at) => {
    const wide = calm[at] as number;
    // Beards, glasses and nostrils are no skin.
    const isSkin = smooth(0.3, 0.14, skin[0] - wide) * smooth(0.16, 0.06, Math.abs((light[at] as number) - wide));
    return value * smooth(0.35, 0.05, near[at] as number) * isSkin * Math.min(1, strength);
  });
  for (let at = 0; at < light.length; at++) {
    const own = light[at] as number;
    const wide = calm[at] as number;
    const share = shares[at] as number;
    if (!share) continue;
    const pores = 0.6 * (own - (smoother[at] as number));
    light[at] = own + (wide + pores - own) * 0.7 * share;
    for (const [part, tint] of tints.entries())
      tint[at] = (tint[at] as number) + ((even[part]?.[at] as number) - (tint[at] as number)) * 0.7 * share;
  }
}

/** Forehead, nose, cheeks below the eyes and chin: where a lamp before a face is seen most. */
const heights = [
  { points: [151, 9], width: 0.3 },
  { points: [168, 197, 195], width: 0.06 },
  { points: [121, 101, 118, 117], width: 0.14 },
  { points: [350, 330, 347, 346], width: 0.14 },
  { points: [199, 200], width: 0.12 },
];

/** As with a soft lamp beside the camera: all of a face is a little lighter, most where it is nearest. What is bright stays. */
export async function lightUp(canvas: FaceCanvas, oval: Mask, strength: number): Promise<void> {
  const { light, red, yellow } = canvas.colours;
  const [wide, near] = [canvas.blur(oval, 0.08), canvas.blur(await canvas.lines(heights), 0.18)];
  // In a dark photo, as little light as in a bright one would not be seen.
  const dim = 1 + 0.8 * smooth(0.65, 0.4, canvas.skin[0]);
  for (let at = 0; at < light.length; at++) {
    const own = light[at] as number;
    const more =
      1 + 0.06 * dim * strength * (wide[at] as number) * (0.5 + (near[at] as number)) * smooth(0.98, 0.72, own);
    light[at] = own * more;
    red[at] = (red[at] as number) * more;
    yellow[at] = (yellow[at] as number) * more;
  }
}

/** Blush is hardly more than a healthy colour: it sweeps up along the bone, and ends nowhere. */
export async function paintCheeks(
  canvas: FaceCanvas,
  oval: Mask,
  { nose = 0, ...paint }: Paint & { nose?: number },
): Promise<void> {
  const sides = [
    [50, 123, 116],
    [280, 352, 345],
  ].map((points) => ({ points, width: 0.1 }));
  if (nose) sides.push({ points: [50, 5, 280], width: 0.06 * nose });
  const area = canvas.blur(await canvas.lines(sides), 0.16);
  // Seen from aside, a cheek ends at the outline.
  const inside = canvas.blur(oval, 0.08);
  canvas.tint(
    area.map((value, at) => value * (oval[at] as number) * smooth(0.6, 1, inside[at] as number)),
    paint,
    'skin',
  );
}

/** Combed brows have fuller, darker hairs; the skin between them stays. */
export async function groomBrows(canvas: FaceCanvas, hair: Mask, strength: number): Promise<void> {
  const { light } = canvas.colours;
  const [a, b] = (await Promise.all(rings.brows.map((ring) => canvas.area(canvas.at(ring))))) as [Mask, Mask];
  const near = canvas.blur(
    a.map((value, at) => Math.max(value, b[at] as number)),
    0.03,
  );
  // A deep-set eye lies in the shade: only what is finer is hair.
  const around = canvas.blur(light, 0.035);
  for (let at = 0; at < light.length; at++) {
    const share = (near[at] as number) * (1 - (hair[at] as number)) * strength;
    if (share > 0.01)
      light[at] = (light[at] as number) - share * clamp((around[at] as number) - (light[at] as number), 0, 0.12);
  }
}

/** Rested eyes: the whites lose their yellow and red, and a little more light falls in. */
export function clearEye(canvas: FaceCanvas, eye: Mask, strength: number): void {
  const { light, red, yellow } = canvas.colours;
  const usual = canvas.skin[0];
  for (let at = 0; at < eye.length; at++) {
    const share = (eye[at] as number) * strength;
    if (share < 0.01) continue;
    const own = light[at] as number;
    const isWhite = smooth(usual - 0.25, usual - 0.05, own) * smooth(0.1, 0.04, Math.abs(red[at] as number));
    light[at] = own + share * (0.03 * smooth(0.25, 0.45, own) + 0.04 * isWhite) * canvas.lit;
    red[at] = (red[at] as number) * (1 - 0.6 * share * isWhite);
    yellow[at] = (yellow[at] as number) * (1 - 0.5 * share * isWhite);
  }
}
