import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, type Seen, typical } from '../../base/seen.ts';
import type { Colours } from '../colours.ts';
import type { Shares } from './usual.ts';

const least = (colour: Seen, among: readonly Seen[]) =>
  among.reduce((best, other) => Math.min(best, apart(colour, other)), 1);

/** From here on two colours are no longer the same hair. */
const other = 0.1;

/**
 * Follows hair down over shoulders and chest, as long as it can be told from the clothes. Hands and sleeves beside a head
 * are no hair. Where only heads are seen, all stays as it was found. The answer is how sure hair is: over clothes of its own
 * colour it has no end that could be seen, and so fades out.
 */
export function followDown(
  [hair, skin, clothes]: Shares,
  person: Mask,
  faces: readonly Face[],
  { light, red, yellow }: Colours,
  width: number,
): Mask {
  const height = person.length / width;
  const colourAt = (at: number): Seen => [light[at] as number, red[at] as number, yellow[at] as number];
  const sure = new Float32Array(person.length).fill(1);
  const owner = nearestFace(faces, width, height);
  const low = Math.min(...faces.map(({ top, bottom }) => 2 * bottom - top));
  if (low > height) return sure;
  for (const [index, { left, right, top, bottom }] of faces.entries()) {
    const [tall, middle] = [bottom - top, (left + right) / 2];
    const own = [...owner.keys()].filter((at) => owner[at] === index && (person[at] as number) > 0.6);
    const within = (part: Mask, from: number, to: number, most: number) =>
      own.filter((at) => {
        const [x, y] = [Math.abs((at % width) - middle) / tall, (Math.floor(at / width) - top) / tall];
        return (part[at] as number) > 0.6 && y > from && y < to && x < most;
      });
    const chest = within(clothes, 1.6, 3.5, 0.5);
    const crown = within(hair, -1, 0.12, 0.6);
    if (crown.length < tall * tall * 0.04) continue;
    const lights = crown.map((at) => light[at] as number).sort((a, b) => a - b);
    const usual = lights[Math.floor(lights.length / 2)] as number;
    const locks = typical(crown.filter((at) => Math.abs((light[at] as number) - usual) < 0.15).map(colourAt), 5);
    // Hair may hang before a cheek and the chest as well.
    const rest = (places: readonly number[]) => {
      const colours = places.map(colourAt);
      const unlike = colours.filter((colour) => least(colour, locks) > other * 0.8);
      return typical(unlike.length > colours.length * 0.4 ? unlike : colours, 4);
    };
    const [worn, bare] = [rest(chest), rest(within(skin, 0.3, 0.9, 0.3))];

    const isCrown = new Set(within(hair, -1, 0.1, 0.65));
    for (const at of within(hair, -1, 9, 9)) {
      if (isCrown.has(at)) continue;
      const colour = colourAt(at);
      const [asHair, asSkin] = [least(colour, locks), least(colour, bare)];
      if (asHair < other * 1.3 || (asSkin > asHair * 0.8 && asHair < other * 2.5)) continue;
      const to = asSkin < other ? skin : clothes;
      to[at] = (to[at] as number) + (hair[at] as number);
      hair[at] = 0;
    }
    const open = within(hair, -1, 9, 9);
    for (let at = open.pop(); at !== undefined; at = open.pop())
      for (const to of [at - 1, at + 1, at - width, at + width]) {
        if (owner[to] !== index || (person[to] as number) < 0.5 || (hair[to] as number) > 0.6) continue;
        const y = (Math.floor(to / width) - top) / tall;
        if (y < 0.5 || y > 3.4 || Math.abs((to % width) - middle) > tall * 1.3) continue;
        const colour = colourAt(to);
        const asHair = least(colour, locks);
        if (asHair > other || asHair + 0.03 > Math.min(least(colour, worn), least(colour, bare))) continue;
        [hair[to], skin[to], clothes[to]] = [1, 0, 0];
        open.push(to);
      }
    // Beside jaw and neck, a strip of dark background is no hair.
    const wide = soften(hair, width, height, tall / 7);
    for (const at of within(hair, 0.35, 9, 9)) {
      if ((wide[at] as number) > 0.42) continue;
      clothes[at] = (clothes[at] as number) + (hair[at] as number);
      hair[at] = 0;
    }
    const [near, dressed] = [hair, clothes].map((part) => soften(part, width, height, tall / 5)) as [Mask, Mask];
    for (const at of own) {
      const share = (near[at] as number) / ((near[at] as number) + (dressed[at] as number) + 1e-6);
      sure[at] = 1 - smooth(other * 1.4, other * 0.7, least(colourAt(at), worn)) * smooth(0.98, 0.55, share);
    }
  }
  return sure;
}

/** For each place the number of the face whose body it most likely is. */
function nearestFace(faces: readonly Face[], width: number, height: number): Int16Array {
  return new Int16Array(width * height).map((_, at) => {
    const far = ({ left, right, top, bottom }: Face) => {
      const [u, v] = [(at % width) - (left + right) / 2, Math.floor(at / width) - (top + bottom) / 2];
      return Math.hypot(u, v < 0 ? v : v * 0.4) / (bottom - top);
    };
    return faces.reduce((best, face, index) => (far(face) < far(faces[best] as Face) ? index : best), 0);
  });
}
