import { createHash } from 'node:crypto';
import type { Size } from '../../../art/kit/picture.ts';
import { readEdit } from '../../../words/edits.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { setBefore } from '../../places/set-before.ts';
import { studioIn } from '../../places/studio.ts';
import type { Brief } from '../../recipe.ts';
import { before, readyToGo } from '../background.ts';
import { wallInLampLight } from '../lamp-light.ts';
import { peopleIn } from './meant.ts';
import { colourOfWall, decorated } from './wall-print.ts';
import type { Strength, Wish } from './wish.ts';

/** How much of what is around people is painted over by who wants all of it gone. */
const most = 0.85;

/** Before a wall in a colour of its own, skin needs more light and colour. */
const clear = { exposure: 1.1, contrast: 1.07, saturation: 1.08 };

/**
 * People before another place or a wall with a print, if all that is around them was painted over: in its light, and without what
 * stood on tables before them.
 */
export async function elsewhereAltogether(
  { photo: user, prompt, variant: turn }: Brief,
  photo: Photo,
  stroke: Mask,
  wish: Wish,
  strength: Strength,
): Promise<Photo | undefined> {
  const isPlace = wish.isElsewhere && !wish.hasThings && strength !== 'Control';
  const isPrint = wish.hasThings && strength === 'Balanced' && wish.added.every(({ motif }) => motif.isStrewn);
  const longest = Math.max(photo.width, photo.height);
  const mask = isPlace || isPrint ? await peopleIn(user, longest) : undefined;
  if (!mask) return undefined;
  let [around, covered, worn] = [1, 0, 0];
  for (let at = 0; at < mask.length; at += 3) {
    const open = 1 - (mask[at] as number);
    around += open;
    covered += open * (stroke[at] as number);
    worn += (1 - open) * (stroke[at] as number);
  }
  if (covered < around * most || worn > covered * 0.5) return undefined;
  const all = { photo, mask, faces: await user.faces(longest) };
  if (isPlace) return (await before(user, all, prompt, readEdit(prompt), turn)).photo;
  const { isPerson, isLitByFlash, isSignLit, ...cut } = await readyToGo(user, all);
  const name = createHash('sha1').update(prompt).digest('hex').slice(0, 12);
  const draw = (size: Size) => decorated(size, wish.added, turn);
  const print = { name: `-${name}-${turn % 4}-3`, draw };
  const wall = colourOfWall(turn);
  const scene = isSignLit ? wallInLampLight(cut, wall, print) : studioIn(wall, print);
  return setBefore(cut, { ...scene, finish: { ...scene.finish, ...clear } });
}
