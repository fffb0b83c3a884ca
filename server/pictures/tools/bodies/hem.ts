import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { amongThem, apart, type Seen, typical } from '../../base/seen.ts';
import { coloursOf } from '../colours.ts';
import type { Body } from './body.ts';
import { scaleFor } from './one-piece.ts';

const usual = (some: number[]) => some.sort((a, b) => a - b)[some.length >> 1] ?? 0;

/**
 * What somebody wears below a plain garment, where the photo ends soon after it: a belt and the upper end of trousers. All across
 * the body the garment ends there at a sharp line, and doesn't begin again.
 */
export async function belowHem(photo: Photo, clothes: Mask, body: Body): Promise<Mask | undefined> {
  const scale = scaleFor(photo, body);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const toSmall = w / body.photo.width;
  const [tall, half, shoulders] = [body.tall * toSmall, body.half * toSmall, body.shoulders * toSmall];
  const long = (body.hips - body.shoulders) * toSmall;
  if (long < tall) return undefined;
  const [small, worn] = [await resize(photo, w, h), await resizeMask(clothes, photo, w, h)];
  const planes = Object.values(coloursOf(small)).map((plane: Mask) => soften(plane, w, h, 1.2)) as [Mask, Mask, Mask];
  const colours = Array.from(
    worn,
    (_, at): Seen => [planes[0][at] as number, planes[1][at] as number, planes[2][at] as number],
  );
  const columns: number[] = [];
  const middle = Math.round(body.middle(body.waist) * toSmall);
  for (let x = Math.max(0, Math.ceil(middle - half)); x < Math.min(w, middle + half); x++) columns.push(x);
  const trunk: Seen[] = [];
  for (let y = Math.round(shoulders + long * 0.2); y < shoulders + long * 0.7; y++)
    for (const x of columns) if ((worn[y * w + x] ?? 0) > 0.5) trunk.push(colours[y * w + x] as Seen);
  const main = [0, 1, 2].map((part) => usual(trunk.map((colour) => colour[part] as number))) as Seen;
  const isOwn = (colour: Seen) => apart(colour, main, 0.5) < 0.12;
  if (trunk.length < tall * tall * 0.5 || trunk.filter(isOwn).length < trunk.length * 0.75) return undefined;
  const ends = new Map<number, number>();
  let open = 0;
  const step = Math.max(2, Math.round(tall / 16));
  for (const x of columns) {
    const places: number[] = [];
    // Hands may lie on it.
    for (let y = Math.round(shoulders + long * 0.55); y < h; y++)
      if ((worn[y * w + x] as number) > 0.5) places.push(y * w + x);
    if (places.length < step * 3) continue;
    open++;
    let [best, end] = [0.15, 0];
    for (let place = step; place < places.length - step; place++) {
      const [above, beneath] = [colours[places[place - step] as number], colours[places[place + step] as number]];
      const jump = apart(above as Seen, beneath as Seen, 1);
      if (jump > best) [best, end] = [jump, place];
    }
    const rest = places.slice(end + 1).filter((at) => apart(colours[at] as Seen, main, 1) > 0.13);
    if (end && rest.length > (places.length - end - 1) * 0.85) ends.set(x, Math.floor((places[end] as number) / w));
  }
  const hem = usual([...ends.values()]);
  const level = [...ends.values()].filter((y) => Math.abs(y - hem) < tall * 0.3);
  if (hem < shoulders + long * 0.6 || level.length < open * 0.6 || level.length < half) return undefined;
  const under: Seen[] = [];
  for (const [x, from] of ends)
    for (let y = from + 1; y < h; y++) if ((worn[y * w + x] as number) > 0.5) under.push(colours[y * w + x] as Seen);
  const others = typical(under, 4);
  // A hem in the shade is as dark as trousers, but so are the sleeves.
  const upper = Math.round(shoulders + long * 0.6) * w;
  const isAbove = amongThem(colours.slice(0, upper).filter((_, at) => (worn[at] as number) > 0.9));
  const isUnder = (colour: Seen) =>
    !isAbove(colour) && Math.min(...others.map((one) => apart(one, colour, 0.5))) < apart(main, colour, 0.5);
  const found = new Float32Array(w * h);
  for (let x = Math.max(0, Math.floor(middle - half * 1.5)); x < Math.min(w, middle + half * 1.5); x++) {
    const from = ends.get(x) ?? hem;
    for (let y = Math.round(Math.abs(from - hem) < tall * 0.3 ? from : hem); y < h; y++)
      if (isUnder(colours[y * w + x] as Seen)) found[y * w + x] = 1;
  }
  return resizeMask(soften(found, w, h, 1), small, photo.width, photo.height);
}
