import { piecesOf, readEdit } from '../../words/edits.ts';
import { readPhoto, toSharp } from '../base/photo.ts';
import type { Recipe } from '../recipe.ts';
import { findOnce } from './painted/meant.ts';
import { paintedArea } from './painted-area.ts';
import { paintedIn, removal } from './removal.ts';

/** Whether all that is said of an area is that it should go, if anything is. */
function isTakenOut(prompt: string): boolean {
  const pieces = piecesOf(prompt).map(({ words }) => readEdit(words));
  const isKept = pieces.some(
    ({ edits, things, paints, place }) =>
      !edits.includes('without') && (edits.length > 0 || things.length > 0 || paints.length > 0 || place),
  );
  return !pieces.length || (!isKept && pieces.some(({ edits }) => edits.includes('without')));
}

/** Turns what was painted over into what the words say, or lets the ground go on there: that is one picture, however many are asked for. */
export const inpaint: Recipe = async (brief) => {
  if (!isTakenOut(brief.prompt)) return paintedArea(brief);
  const stroke = await paintedIn(brief, await brief.photo.at());
  const made = await findOnce(brief.photo, 'taken-out-1', stroke, async () =>
    toSharp(await removal(brief))
      .png({ compressionLevel: 1 })
      .toBuffer(),
  );
  return readPhoto(made, 4096);
};
