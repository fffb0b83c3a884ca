import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Point } from '../../base/faces.ts';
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

/** Fresh air: all of a face is a little lighter than it was, with its beard, its brows and its folds. */
export function freshen(canvas: FaceCanvas, oval: Mask, strength: number): void {
  const { colours, skin, lit } = canvas;
  const lighter = clamp((0.8 * lit - skin[0]) * 0.7, 0.018, 0.065) * strength;
  for (const [at, share] of canvas.blur(oval, 0.06).entries()) {
    if (share < 0.01) continue;
    const own = colours.light[at] as number;
    const now = own * (1 + (lighter / skin[0]) * share);
    colours.light[at] = now;
    colours.red[at] = (colours.red[at] as number) * (now / Math.max(0.05, own));
    colours.yellow[at] = (colours.yellow[at] as number) * (now / Math.max(0.05, own));
  }
}

/** Along the upper edge of both cheekbones, down the nose, and above the lips: where skin catches light anyway. */
const bones = [
  { points: [118, 117, 111, 143], width: 0.05 },
  { points: [347, 346, 340, 372], width: 0.05 },
  { points: [168, 197, 195], width: 0.025 },
  { points: [37, 0, 267], width: 0.012 },
];
/** Below the cheekbones, at the temples and along the jaw. */
const hollows = [
  { points: [137, 147, 187], width: 0.09 },
  { points: [366, 376, 411], width: 0.09 },
  { points: [54, 21, 162], width: 0.08 },
  { points: [284, 251, 389], width: 0.08 },
  { points: [172, 136, 150], width: 0.05 },
  { points: [397, 365, 379], width: 0.05 },
];
/** Forehead, below the eyes, chin. */
const heights = [
  { points: [151, 9], width: 0.22 },
  { points: [121, 101, 118], width: 0.08 },
  { points: [350, 330, 347], width: 0.08 },
  { points: [199, 200], width: 0.1 },
];

/** Gives a face more form, as light from above does: a little bronze below the bones, more light in the middle. */
export async function sculpt(canvas: FaceCanvas, oval: Mask, strength: number): Promise<void> {
  const [shade, lift] = [
    canvas.blur(await canvas.lines(hollows), 0.14),
    canvas.blur(await canvas.lines(heights), 0.12),
  ];
  const { light, red, yellow } = canvas.colours;
  for (let at = 0; at < light.length; at++) {
    const own = light[at] as number;
    // What lies in the shade or shines already has its form.
    const share = (oval[at] as number) * strength * smooth(-0.25, -0.05, own - canvas.skin[0]);
    if (share < 0.01) continue;
    const darker = share * (shade[at] as number);
    light[at] = own * (1 - 0.09 * darker) + 0.22 * share * (lift[at] as number) * Math.max(0, 0.95 * canvas.lit - own);
    // Shade alone would be dirt.
    red[at] = (red[at] as number) + 0.012 * darker;
    yellow[at] = (yellow[at] as number) + 0.02 * darker;
  }
}

/** Light on the bones of a face. It joins what shines there already: a spot of its own would be a flash. */
export async function highlight(canvas: FaceCanvas, oval: Mask, colour: string, cover: number): Promise<void> {
  const area = canvas.blur(await canvas.lines(bones), 0.06);
  for (let at = 0; at < area.length; at++) {
    const lighter = (canvas.colours.light[at] as number) - canvas.skin[0];
    area[at] = (area[at] as number) * (oval[at] as number) * smooth(-0.2, 0.02, lighter);
  }
  canvas.gild(area, colour, cover, 0.2);
}

/** Blush tints skin, which keeps its own light. It sweeps up along the bone and ends nowhere. */
export async function paintCheeks(
  canvas: FaceCanvas,
  oval: Mask,
  { nose = 0, ...paint }: Paint & { nose?: number },
): Promise<void> {
  const { face, colours } = canvas;
  // Eyes that are seen from aside are closer together, but cheeks as long.
  const [a, b] = [face.points[33], face.points[263]] as [Point, Point];
  const wide = Math.min(1.6, Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]) / Math.hypot(a[0] - b[0], a[1] - b[1]));
  const sides = [
    [101, 50, 116, 34],
    [330, 280, 345, 264],
  ].map((points) => ({ points, width: 0.13 * wide }));
  const areas = await canvas.lines(sides);
  if (nose) {
    const across = await canvas.lines([{ points: [50, 5, 280], width: 0.1 }]);
    for (let at = 0; at < areas.length; at++) areas[at] = Math.max(areas[at] as number, nose * (across[at] as number));
  }
  const rosy = canvas.blur(areas, 0.19 * wide);
  const warm = smooth(0.08, 0.16, Math.hypot(canvas.skin[1], canvas.skin[2]) / canvas.skin[0]);
  const [before, reds] = [colours.light.slice(), colours.red.slice()];
  canvas.lay(
    rosy.map((value, at) => value * (oval[at] as number)),
    // On pale skin, little is seen already.
    { ...paint, cover: paint.cover * (1.15 - 0.35 * smooth(0.72, 0.88, canvas.skin[0])) },
  );
  for (const [at, own] of before.entries()) {
    colours.light[at] = own + ((colours.light[at] as number) - own) * 0.3;
    // In warm, dim light skin may be as red as the paint: there it still gets rosier.
    const rosier = (0.04 + 0.08 * warm) * own * Math.min(1, paint.cover) * (rosy[at] as number) * (oval[at] as number);
    colours.red[at] = Math.max(colours.red[at] as number, (reds[at] as number) + rosier);
  }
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
