import { smooth } from '../../art/kit/color.ts';
import { type Face, findFaces } from '../base/faces.ts';
import { fillHole } from '../base/fill.ts';
import { kindsOf } from '../base/kinds.ts';
import { layOver, outlinePeople } from '../base/people.ts';
import { crop, type Mask, type Photo, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { levels } from '../base/tone.ts';
import { type Damage, damageOf } from '../mending/damage.ts';
import { isColourless, ranges, stretched, withoutStains } from '../mending/fading.ts';
import { runTogether, withoutScratchesAside } from '../mending/scratches.ts';
import { tinted } from '../mending/tint.ts';
import type { Recipe } from '../recipe.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { realistic } from './enhance.ts';

/** Old photos are soft: half their pixels tell the net as much, in half the time. */
const mostSeen = 350_000;
/** So many long scratches are no accident. */
const mostWithout = 6;
/** The most of a photo in full colour that damage may cover. */
const mostDamaged = 0.22;

/** Inventing a new edge looks patched; losing a few percent of the photo doesn't show. */
async function withoutEdge(photo: Photo, torn: number): Promise<Photo> {
  const inner = { left: torn, top: torn, width: photo.width - 2 * torn, height: photo.height - 2 * torn };
  return resize(await crop(photo, inner), photo.width, photo.height);
}

/** Small holes are closed from their sides: a patch from elsewhere has another light, or is a piece of wall on a cheek. */
async function withoutHoles({ unfolded, holes }: Damage, faces: Face[], people?: Mask): Promise<Photo> {
  const { width: w, height: h } = unfolded;
  const wide = soften(holes, w, h, Math.max(w, h) / 80);
  const open = holes.map((value) => (value > 0.1 ? 1 : 0));
  const small = open.map((on, at) => on * smooth(0.85, 0.6, wide[at] as number));
  const large = holes.map((value, at) => value * (1 - (small[at] as number)));
  const closed = runTogether(unfolded, open);
  if (!large.some((value) => value > 0.4)) return closed;
  const parts = people && (await partsOf(closed, people, faces));
  return fillHole(layOver(unfolded, closed, small), large, people && kindsOf(people, parts, large, w));
}

/** Takes scratches, stains, fading, noise and blur from an old photo, and gives colours to one that never had any. */
export const restore: Recipe = async ({ photo }) => {
  const old = await photo.at();
  const scratchless = withoutScratchesAside(old);
  const [faces, people] = [await photo.faces(), await photo.people()];
  const [dark, bright] = levels(old, [0.01, 0.99]) as [number, number];
  const found = await damageOf(old, faces, people);
  // What looks like damage in a photo in full colour and contrast may be snow, unless there are scratches too.
  // Stripes of cloth and blinds are many long scratches as well, but cover far more than any damage.
  const share = found ? found.holes.reduce((sum, value) => sum + value, 0) / found.holes.length : 0;
  const isOld =
    isColourless(old) ||
    bright - dark < 190 ||
    found?.isSparse ||
    ((found?.scratches ?? 0) >= mostWithout && share < mostDamaged);
  const seen = isOld ? found : undefined;
  // Without its fine scratches a photo has smaller holes: where flakes and scratches meet, half a face would be painted anew.
  const hasFlakes = seen && !seen.isSparse;
  const damage = hasFlakes ? ((await damageOf(await scratchless.result(), faces, people)) ?? seen) : seen;
  scratchless.stop();
  const filled = damage ? await withoutHoles(damage, faces, people) : old;
  const whole = damage?.torn ? await withoutEdge(filled, damage.torn) : filled;
  if (!isColourless(whole)) return realistic(await stretched(whole, ranges(whole), faces), mostSeen);
  const grey = { ...whole, data: new Uint8ClampedArray(whole.data.length) };
  // Only where there is much damage: else brown skin and fair hair would be taken for stains.
  const light = damage && !damage.isSparse ? withoutStains(whole) : undefined;
  for (let at = 0; at < grey.data.length; at += 3) {
    const value = light
      ? (light[at / 3] as number)
      : (whole.data[at] as number) * 0.299 +
        (whole.data[at + 1] as number) * 0.587 +
        (whole.data[at + 2] as number) * 0.114;
    grey.data.fill(value, at, at + 3);
  }
  const range = levels(grey, [0.008, 0.992]) as [number, number];
  const clear = await stretched(grey, [range, range, range], faces);
  // Mended, a face is found where scratches hid it.
  const heads = damage ? await findFaces(clear) : faces;
  return realistic(await tinted(clear, damage ? await outlinePeople(clear, heads) : people, heads), mostSeen);
};
