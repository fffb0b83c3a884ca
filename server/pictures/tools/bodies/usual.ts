import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { apart, type Seen, seen } from '../../base/seen.ts';
import type { Colours } from '../colours.ts';
import { insideRings } from '../faces/inside-rings.ts';

export type Shares = [hair: Mask, skin: Mask, clothes: Mask];

/** Where a place is, seen from the nearest face and in heights of it: aside from its middle, and below. */
function seenFrom(faces: readonly Face[], x: number, y: number) {
  let [best, aside, below] = [Number.POSITIVE_INFINITY, 0, 0];
  for (const { left, right, top, bottom, roll } of faces) {
    const tall = bottom - top;
    const [u, v] = [x - (left + right) / 2, y - (top + bottom) / 2];
    const far = Math.hypot(u, v < 0 ? v : v * 0.4) / tall;
    if (far >= best) continue;
    // The head may be tilted; the body hangs down all the same.
    const [across, down] = [u * Math.cos(roll) + v * Math.sin(roll), v * Math.cos(roll) - u * Math.sin(roll)];
    [best, aside, below] = [far, Math.abs(v > tall / 2 ? u : across) / tall, Math.max(down, v) / tall];
  }
  return { x: aside, y: below };
}

/** The colours of a face's skin; hair may hang over a cheek, so what is unlike the nose is left out. */
export function skinsOf({ data, width, height }: Photo, { points }: Face): Seen[] {
  const colourOf = (point: number) => {
    const [x, y] = points[point] as Point;
    return seen(data, (clamp(Math.round(y), 0, height - 1) * width + clamp(Math.round(x), 0, width - 1)) * 3);
  };
  const nose = colourOf(5);
  const near = (points: readonly number[], most: number) =>
    points.map(colourOf).filter((one) => apart(one, nose) < most);
  // Beside the mouth hardly any hair hangs, so a cheek in the shade counts as well.
  return [nose, ...near([4, 50, 280, 101, 330, 151, 108, 337], 0.17), ...near([205, 425], 0.21)];
}

/** How much of a colour's light is colour. Light and shade leave that as it is. */
const tone = ([light, red, yellow]: Seen) => [red / Math.max(0.05, light), yellow / Math.max(0.05, light)] as const;

/** From 0 to 1: nearly the same, or the same in brighter light. In the shade skin may look like hair. */
export function likeSkin(skin: Seen, colour: Seen): number {
  const [[a, b], [c, d]] = [tone(skin), tone(colour)];
  const isLit = smooth(0.075, 0.045, Math.hypot(a - c, b - d)) * smooth(0.9, 1, colour[0] / skin[0]);
  return Math.max(isLit, smooth(0.08, 0.035, apart(skin, colour)));
}

function mayBeSkin(skin: Seen, colour: Seen): boolean {
  const [[a, b], [c, d]] = [tone(skin), tone(colour)];
  return Math.hypot(a - c, b - d) < 0.14 && colour[0] > skin[0] * 0.45;
}

/** How likely each place of a person is hair, skin or clothes, before one knows the colours of hair and clothes. */
export async function usualShares(
  photo: Photo,
  person: Mask,
  faces: readonly Face[],
  colours: Colours,
): Promise<Shares> {
  const { width: w, height: h } = photo;
  const ovals = await insideRings(photo, faces, rings.oval);
  const skins = faces.flatMap((face) => skinsOf(photo, face));
  const colourAt = (at: number) =>
    [colours.light[at] as number, colours.red[at] as number, colours.yellow[at] as number] as Seen;
  const isBare = person.map((value, at) =>
    value > 0.1 ? Math.max(...skins.map((skin) => likeSkin(skin, colourAt(at)))) : 0,
  );
  const places = Array.from(person, (_, at) => seenFrom(faces, at % w, Math.floor(at / w)));
  const crown = [...places.keys()].filter((at) => (person[at] as number) > 0.8 && (places[at]?.y ?? 0) < -0.7);
  const isBald = crown.filter((at) => (isBare[at] as number) > 0.5).length > crown.length * 0.55;

  const shares: Shares = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  for (const [at, { x, y }] of places.entries()) {
    const inside = ovals[at] as number;
    const over = smooth(-0.25, -0.45, y);
    const beside = smooth(0.26, 0.4, x) * smooth(1.15, 0.8, x) * smooth(0.5, 0.15, y);
    const hangs = 0.3 * smooth(0.3, 0.45, x) * smooth(1.15, 0.75, x) * smooth(1.9, 0.7, y);
    const neck = smooth(0.44, 0.3, x) * smooth(1.05, 0.7, y);
    const dressed = smooth(0.6, 1.05, y + x * 0.75) * (1 - 0.6 * neck);
    let around = 0.01 + 0.84 * Math.max(over, beside, hangs);
    // High foreheads and bald heads aren't hair, wherever they are; but hair that shines isn't skin.
    const bare = (isBare[at] as number) * (isBald ? 1 : smooth(-0.75, -0.6, y) * smooth(0.3, 0.1, y));
    const skin = Math.max(0.06 + 0.6 * neck * (1 - over) + 0.08 * smooth(-0.4, 0, y), around * bare * 0.8);
    around *= 1 - 0.95 * bare;
    // A fringe may hang down to the nose.
    const isFringe = inside > 0.5 && !skins.some((one) => mayBeSkin(one, colourAt(at)));
    const fringe = isFringe ? 0.5 : (0.02 + 0.3 * over) * (1 - 0.95 * bare);
    shares[0][at] = inside * fringe + (1 - inside) * around;
    shares[1][at] = inside * (0.95 - fringe) + (1 - inside) * skin;
    shares[2][at] = inside * 0.003 + (1 - inside) * (0.004 + 0.8 * dressed);
  }
  return shares;
}
