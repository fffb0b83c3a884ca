import { smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { followEdges, middleOf, soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';

/** How much of what makes a hand lighter than the face stays. */
const rest = 0.3;

const toneOf = (colours: readonly Seen[]) =>
  [0, 1, 2].map((part) => middleOf(colours.map((colour) => colour[part] as number))) as Seen;

/**
 * Hands, necks and shoulders that are hardly lighter than the face, and have its colours. Nearer to a window or a flash they are nearly
 * white, and another light makes them look scalded.
 */
export async function likeTheFace({ photo, mask }: People, skin: Mask, face: Face): Promise<Photo> {
  const { width, height } = photo;
  const tall = face.bottom - face.top;
  const oval = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
  const inside: Seen[] = [];
  const light = new Float32Array(skin.length);
  for (let at = 0; at < skin.length; at++) {
    if ((mask[at] as number) < 0.05) continue;
    const own = seen(photo.data, at * 3);
    light[at] = own[0];
    if (at % 5 === 0 && Math.min(skin[at] as number, oval[at] as number) > 0.9) inside.push(own);
  }
  inside.sort((a, b) => a[0] - b[0]);
  const [bright, red, yellow] = toneOf(inside.slice(inside.length * 0.65, inside.length * 0.9));
  // Foreheads go on above the oval, and shine.
  const [[fx, fy], [cx, cy]] = [face.points[10], face.points[152]] as [Point, Point];
  const long = (fx - cx) ** 2 + (fy - cy) ** 2;
  const near = soften(oval, width, height, tall / 30).map((cover, at) => {
    const up = (((at % width) - cx) * (fx - cx) + (Math.floor(at / width) - cy) * (fy - cy)) / long;
    return Math.max(cover, smooth(0.4, 0.6, up));
  });
  const beside = skin.map((cover, at) => cover * (1 - (near[at] as number)));
  const pale: Seen[] = [];
  for (let at = 0; at < skin.length; at += 5)
    if ((beside[at] as number) > 0.9 && (light[at] as number) > bright + 0.02) pale.push(seen(photo.data, at * 3));
  if (inside.length < 100 || pale.length < 100) return photo;
  const hand = toneOf(pale);
  // A net that tells skin takes the edge of a white hand for cloth.
  const around = soften(beside, width, height, tall / 7);
  const forms = followEdges(photo, light, Math.max(2, Math.round(tall / 20)), 0.002);
  const data = photo.data.slice();
  for (let at = 0; at < skin.length; at++) {
    const over = (forms[at] as number) - bright;
    const reach = (mask[at] as number) * (1 - (near[at] as number)) * smooth(0.02, 0.12, around[at] as number);
    if (reach < 0.02 || over < -0.05) continue;
    const own = seen(photo.data, at * 3);
    const alike = smooth(0.24, 0.12, Math.hypot(own[0] - hand[0], 3 * (own[1] - hand[1]), 3 * (own[2] - hand[2])));
    const cover = Math.max(beside[at] as number, reach * alike);
    const share = cover * smooth(-0.05, 0.01, over);
    data.set(
      shown([
        own[0] - cover * Math.max(0, over) * (1 - rest),
        own[1] + Math.max(0, 0.4 * red - own[1]) * share,
        own[2] + Math.max(0, 0.6 * yellow - own[2]) * share,
      ]),
      at * 3,
    );
  }
  return { ...photo, data };
}
