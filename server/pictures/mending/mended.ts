import { smooth } from '../../art/kit/color.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face } from '../base/faces.ts';
import { fillHole } from '../base/fill.ts';
import { kindsOf } from '../base/kinds.ts';
import { rings } from '../base/mesh.ts';
import { layOver } from '../base/people.ts';
import { crop, type Mask, type Photo, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { levels } from '../base/tone.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { type Damage, damageOf } from './damage.ts';
import { runTogether, withoutScratchesAside } from './scratches.ts';

/** So many scratches beside flakes are no accident. */
const mostWithout = 6;
/** The most of a photo in full colour that damage may cover. */
const mostDamaged = 0.22;

/** Inventing a new edge looks patched; losing a few percent of the photo doesn't show. */
async function withoutEdge(photo: Photo, torn: number): Promise<Photo> {
  const inner = { left: torn, top: torn, width: photo.width - 2 * torn, height: photo.height - 2 * torn };
  return resize(await crop(photo, inner), photo.width, photo.height);
}

/** Small holes are closed from their sides: a patch from elsewhere has another light, or is a piece of wall on a cheek. */
async function withoutHoles({ unfolded, holes }: Damage, faces: readonly Face[], people?: Mask): Promise<Photo> {
  const { width: w, height: h } = unfolded;
  const wide = soften(holes, w, h, Math.max(w, h) / 28);
  const open = holes.map((value) => (value > 0.1 ? 1 : 0));
  // In a face, the best patch may be a tooth.
  const face = await insideRings(unfolded, faces, rings.oval);
  const small = open.map((on, at) => on * Math.max(face[at] as number, smooth(0.85, 0.6, wide[at] as number)));
  const large = holes.map((value, at) => value * (1 - (small[at] as number)));
  const closed = runTogether(unfolded, open);
  if (!large.some((value) => value > 0.4)) return closed;
  const parts = people && (await partsOf(closed, people, faces));
  return fillHole(layOver(unfolded, closed, small), large, people && kindsOf(people, parts, large, w));
}

/** Takes scratches, folds, flakes and torn edges from a photo. `isFaded`: it looks old without them too. */
export async function mended(
  old: Photo,
  faces: readonly Face[],
  people: Mask | undefined,
  isFaded: boolean,
): Promise<{ whole: Photo; damage?: Damage | undefined }> {
  const scratchless = withoutScratchesAside(old);
  const [dark, bright] = levels(old, [0.01, 0.99]) as [number, number];
  const isWorn = bright - dark < 190 && isColourless(old);
  const found = await damageOf(old, faces, people, isWorn);
  // What looks like flakes in a photo in full colour and contrast may be snow, unless there are scratches too.
  const share = found ? found.holes.reduce((sum, value) => sum + value, 0) / found.holes.length : 0;
  const isSure = isFaded || found?.isSparse || ((found?.scratches ?? 0) >= mostWithout && share < mostDamaged);
  const seen = isSure ? found : undefined;
  // Without its fine scratches a photo has smaller holes: where flakes and scratches meet, half a face would be painted anew.
  const hasFlakes = seen && !seen.isSparse;
  const damage = hasFlakes ? ((await damageOf(await scratchless.result(), faces, people, isWorn)) ?? seen) : seen;
  scratchless.stop();
  if (!damage) return { whole: old };
  const filled = await withoutHoles(damage, faces, people);
  return { whole: damage.torn ? await withoutEdge(filled, damage.torn) : filled, damage };
}
