import { type Face, placedFace } from '../../base/faces.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import type { People } from '../../places/frame.ts';
import { partsOf } from '../../tools/bodies/parts.ts';
import { type Head, seenAt } from './head.ts';

/** The size in which hair is looked for. */
const viewed = 900;
/** Whoever has so much of their crown hidden wears a hat, a hood or headphones; a bow or a clip hides less. */
const mostHidden = 0.35;

/** Everybody's hair and skin, and what they wear on their heads. */
export async function wornBy({ photo, mask, faces }: People): Promise<{ hair: Mask; skin: Mask; hats: Mask }> {
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const outline = await resizeMask(mask, photo, small.width, small.height);
  const near = faces.map((face: Face) => placedFace(face, scale));
  const { hair, skin, hats } = await partsOf(small, outline, near);
  const back = (one: Mask) => resizeMask(one, small, photo.width, photo.height);
  return { hair: await back(hair), skin: await back(skin), hats: await back(hats) };
}

/** Whether somebody has a hat on already. */
export function wearsHat(head: Head, hats: Mask, { width, height }: Photo): boolean {
  let [hidden, all] = [0, 0];
  for (let up = 8.5; up <= 12.5; up += 0.5)
    for (let aside = -5; aside <= 5; aside += 0.5) {
      const [x, y] = seenAt(head, [aside, up, 1]);
      if (x < 0 || y < 0 || x >= width || y >= height) continue;
      hidden += hats[Math.floor(y) * width + Math.floor(x)] as number;
      all++;
    }
  return hidden > all * mostHidden;
}
