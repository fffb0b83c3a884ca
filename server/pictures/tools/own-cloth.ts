import { clamp, smooth } from '../../art/kit/color.ts';
import { crop, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import { apart, type Seen, seen } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { bodyIn } from './bodies/body.ts';
import { partsIn } from './bodies/worn.ts';
import type { Cloth } from './cloths.ts';
import { type Colours, coloursOf } from './colours.ts';
import { plainOf } from './plain-cloth.ts';

/** Pixels a side at which a garment is looked at, and those of its cloth. */
const [viewed, tile] = [700, 256];

/** What the nearest of some people wears on the chest. */
async function wornOnChest(user: UserPhoto, { width: w, height: h }: Photo): Promise<Mask> {
  const { clothes } = await partsIn(user, viewed);
  const body = await bodyIn(user).catch(() => undefined);
  if (!body) return clothes;
  const outline = await resizeMask(body.outline, body.photo, w, h);
  const scale = body.photo.width / w;
  const chest = clothes.map((value, at) => {
    const y = Math.floor(at / w) * scale;
    const isOwn = y < body.waist && Math.abs((at % w) * scale - body.middle(y)) < body.half;
    return isOwn ? Math.min(value, outline[at] as number) : 0;
  });
  return chest.reduce((sum, value) => sum + value, 0) > viewed * 4 ? chest : clothes;
}

/** What a photo of a garment shows: what its wearer wears, or what differs from the photo's own border. */
async function garmentIn(user: UserPhoto, photo: Photo): Promise<Mask> {
  if (await user.people()) return wornOnChest(user, photo);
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

/** The colour that there is most of, as it is in good light: a suit's shirt and collar are calm too. */
function colourOf({ light, red, yellow }: Colours, inside: readonly number[]): Seen {
  const [lights, reds, yellows] = [light, red, yellow].map((plane) =>
    Float32Array.from(inside, (at) => plane[at] as number).sort(),
  ) as [Mask, Mask, Mask];
  const half = inside.length >> 1;
  return [lights[Math.floor(inside.length * 0.65)] ?? 0, reds[half] ?? 0, yellows[half] ?? 0];
}

/** The largest square of a printed garment in even light. */
function bestSquare({ light }: Colours, mask: Mask, { width: w, height: h }: Photo, most: number) {
  let best = { score: Number.NEGATIVE_INFINITY, left: 0, top: 0, side: 0 };
  for (const share of [0.5, 0.36, 0.26, 0.18, 0.12, 0.08]) {
    const side = Math.floor(Math.min(w, h) * share);
    if (side > most) continue;
    const blur = (plane: Mask, by: number) => soften(plane, w, h, side / by);
    const [cover, calm] = [blur(mask, 2.4), blur(light, 2.4)];
    for (let top = 0; top + side < h; top += 8)
      for (let left = 0; left + side < w; left += 8) {
        const at = (u: number, v: number) => Math.floor(top + side * v) * w + Math.floor(left + side * u);
        const places = [0, 0.5, 0.99].flatMap((v) => [0, 0.5, 0.99].map((u) => at(u, v)));
        const centre = at(0.5, 0.5);
        if (places.some((place) => (mask[place] as number) < 0.9) || (cover[centre] as number) < 0.85) continue;
        const lights = places.map((place) => calm[place] as number);
        const uneven = Math.max(...lights) - Math.min(...lights);
        const score = share - uneven * 1.5;
        if (score > best.score) best = { score, left, top, side };
      }
  }
  return best;
}

/**
 * What a garment is made of: the colour of a plain one, since clothes that are dyed keep all that is sewn, or the cloth of a printed
 * one, of which a square is laid side by side with its mirror images.
 */
export async function clothFrom(user: UserPhoto): Promise<Cloth | Seen> {
  const photo = await user.at(viewed);
  const mask = await garmentIn(user, photo);
  const colours = coloursOf(photo);
  const inside = [...mask.keys()].filter((at) => (mask[at] as number) > 0.9);
  if (inside.length < viewed) throw new Refusal('Choose a photo of a piece of clothing.');
  const { plain } = plainOf(colours, mask, photo, viewed / 18);
  const main = colourOf(colours, inside);
  const isMain = (at: number) => apart(seen(photo.data, at * 3), main, 0.4) < 0.1;
  // White seams on a green top are no print.
  const isPlain =
    inside.reduce((sum, at) => sum + (plain[at] as number), 0) > inside.length * 0.4 ||
    inside.filter(isMain).length > inside.length * 0.7;
  if (isPlain) return main;
  const [face] = await user.faces(viewed);
  // Beside its mirror images, a large piece is a face or a butterfly.
  const { left, top, side } = bestSquare(colours, mask, photo, face ? face.bottom - face.top : photo.width);
  if (!side) return main;
  const piece = await resize(await crop(photo, { left, top, width: side, height: side }), tile, tile);
  const { light, red, yellow } = coloursOf(piece);
  // Its broad light and shade belong to its wearer.
  const slow = soften(light, tile, tile, tile / 2.5);
  const middle = slow.reduce((sum, value) => sum + value, 0) / slow.length;
  const mirrored = (value: number) => {
    const turn = ((Math.floor(value) % (2 * tile)) + 2 * tile) % (2 * tile);
    return turn < tile ? turn : 2 * tile - 1 - turn;
  };
  const faces = face ? side / (face.bottom - face.top) : (side / Math.min(photo.width, photo.height)) * 2.4;
  const scale = tile / clamp(faces, 0.35, 2.4);
  return {
    at(x, y) {
      const at = mirrored(y * scale) * tile + mirrored(x * scale);
      return [(light[at] as number) - (slow[at] as number) + middle, red[at] as number, yellow[at] as number];
    },
  };
}
