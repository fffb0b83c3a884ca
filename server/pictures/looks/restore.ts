import { isColourless } from '../base/colourless.ts';
import { findFaces } from '../base/faces.ts';
import { outlinePeople } from '../base/people.ts';
import type { Photo } from '../base/photo.ts';
import { freshen, levels } from '../base/tone.ts';
import { stretched, unfaded, withoutStains } from '../mending/fading.ts';
import { mended } from '../mending/mended.ts';
import { withoutScreen } from '../mending/screen.ts';
import { tinted } from '../mending/tint.ts';
import type { Recipe } from '../recipe.ts';
import { developed } from './developed.ts';
import { crisp, realistic } from './enhance.ts';

/** Old photos are soft: half their pixels tell the net as much, in half the time. */
const mostSeen = 350_000;

const freshened = (photo: Photo) => freshen(photo, 0.4, 1.04);

/** Old paper is yellow or brown. */
function isYellowed({ data }: Photo): boolean {
  let by = 0;
  for (let at = 0; at < data.length; at += 3) by += (data[at] as number) - (data[at + 2] as number);
  return by > data.length * 3;
}

/**
 * Takes scratches, stains, fading, noise and blur from an old photo, and gives colours to one that never had any. Whoever
 * took a black and white photo of late wants it so.
 */
export const restore: Recipe = async ({ photo }) => {
  const seen = await photo.at();
  const old = withoutScreen(seen);
  const [faces, people] = [await photo.faces(), await photo.people()];
  // Of faces made of dots, the net would draw some of its own.
  const finish = async (made: Photo) =>
    old === seen ? crisp(await realistic(made, mostSeen, faces)) : freshened(made);
  const [dark, bright] = levels(old, [0.01, 0.99]) as [number, number];
  const isFaded = bright - dark < 190;
  const { whole, damage } = await mended(old, faces, people, isColourless(old) || isFaded);
  if (!isColourless(whole)) {
    return finish(await developed(await unfaded(whole, faces, damage !== undefined), people, faces));
  }
  // What has faded has no black left.
  if (!damage && dark < 36 && !isYellowed(old)) return finish(whole);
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
  // Nobody knows the colours of streets and things.
  if (!heads.length || old !== seen) return finish(clear);
  return finish(await tinted(clear, damage ? await outlinePeople(clear, heads) : people, heads));
};
