import { clamp, smooth } from '../../art/kit/color.ts';
import { crop, type Mask, type Photo, resize } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import { apart, type Seen, seen } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { partsIn } from './bodies/worn.ts';
import type { Cloth } from './cloths.ts';
import { coloursOf } from './colours.ts';

/** Pixels a side at which a garment is looked at, and those of its cloth. */
const [viewed, tile] = [700, 256];

/** What a photo of a garment shows: what its wearer wears, or what differs from the photo's own border. */
async function garmentIn(user: UserPhoto, photo: Photo): Promise<Mask> {
  if (await user.people()) return (await partsIn(user, viewed)).clothes;
  const { width: w, height: h } = photo;
  const places = [0, w - 1, (h - 1) * w, h * w - 1, w >> 1, (h >> 1) * w, (h >> 1) * w + w - 1];
  const border = places.map((at) => seen(photo.data, at * 3));
  const mask = new Float32Array(w * h).map((_, at) => {
    const own = seen(photo.data, at * 3);
    return smooth(0.05, 0.12, Math.min(...border.map((edge) => apart(edge, own, 1))));
  });
  // A picture that is all cloth has no border to tell it from: what differs there are the letters and flowers of a print.
  const found = pieces(new Uint8Array(mask.map((value) => (value > 0.5 ? 1 : 0))), w).map(({ length }) => length);
  const largest = Math.max(0, ...found);
  const isGarment = largest > w * h * 0.08 && largest > 0.6 * found.reduce((sum, size) => sum + size, 0);
  return isGarment ? mask : mask.fill(1);
}

/** The most even square of the garment, in the colour that there is most of: a suit's shirt and collar are calm too. */
function bestSquare(photo: Photo, mask: Mask) {
  const { width: w, height: h } = photo;
  const { light, red, yellow } = coloursOf(photo);
  const inside = [...mask.keys()].filter((at) => (mask[at] as number) > 0.9);
  const middles = [light, red, yellow].map((plane) => {
    const sorted = Float32Array.from(inside, (at) => plane[at] as number).sort();
    return sorted[sorted.length >> 1] ?? 0;
  }) as Seen;
  let best = { score: Number.NEGATIVE_INFINITY, left: 0, top: 0, side: 0 };
  for (const share of [0.5, 0.36, 0.26, 0.18, 0.12, 0.08]) {
    const side = Math.floor(Math.min(w, h) * share);
    const blur = (plane: Mask, by: number) => soften(plane, w, h, side / by);
    const [cover, l, r, y, calm] = [
      blur(mask, 2.4),
      blur(light, 2.4),
      blur(red, 2.4),
      blur(yellow, 2.4),
      blur(light, 6),
    ];
    const busy = blur(
      light.map((value, at) => Math.abs(value - (calm[at] as number))),
      2.4,
    );
    for (let top = 0; top + side < h; top += 8)
      for (let left = 0; left + side < w; left += 8) {
        const at = (u: number, v: number) => Math.floor(top + side * v) * w + Math.floor(left + side * u);
        const places = [0, 0.5, 0.99].flatMap((v) => [0, 0.5, 0.99].map((u) => at(u, v)));
        const centre = at(0.5, 0.5);
        if (places.some((place) => (mask[place] as number) < 0.9) || (cover[centre] as number) < 0.85) continue;
        const lights = places.map((place) => calm[place] as number);
        const uneven = Math.max(...lights) - Math.min(...lights);
        const colour: Seen = [l[centre] as number, r[centre] as number, y[centre] as number];
        const score = share * 0.4 - uneven - (busy[centre] as number) * 4 - apart(colour, middles, 1) * 2;
        if (score > best.score) best = { score, left, top, side };
      }
  }
  return best;
}

/** Takes colours and texture from a photo of a garment: a square of it becomes the cloth, mirrored at its edges. */
export async function clothFrom(user: UserPhoto): Promise<Cloth> {
  const photo = await user.at(viewed);
  const { left, top, side } = bestSquare(photo, await garmentIn(user, photo));
  if (!side) throw new Refusal('Choose a photo of a piece of clothing.');
  const piece = await resize(await crop(photo, { left, top, width: side, height: side }), tile, tile);
  const { light, red, yellow } = coloursOf(piece);
  const slow = soften(light, tile, tile, tile / 10);
  const middle = slow.reduce((sum, value) => sum + value, 0) / slow.length;
  const mirrored = (value: number) => {
    const turn = ((Math.floor(value) % (2 * tile)) + 2 * tile) % (2 * tile);
    return turn < tile ? turn : 2 * tile - 1 - turn;
  };
  const scale = tile / clamp((side / Math.min(photo.width, photo.height)) * 2.4, 0.35, 1.2);
  return {
    at(x, y) {
      const at = mirrored(y * scale) * tile + mirrored(x * scale);
      return [(light[at] as number) - (slow[at] as number) + middle, red[at] as number, yellow[at] as number];
    },
    contrast: 1,
    shine: 0.1,
  };
}
