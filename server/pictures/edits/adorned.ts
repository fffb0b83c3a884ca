import type { EditReading } from '../../words/edits.ts';
import { isColourless } from '../base/colourless.ts';
import { placedFace } from '../base/faces.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { ofHex } from '../tools/colours.ts';
import { mostTurned, turned } from '../tools/faces/face.ts';
import { withHats } from './hats/hats.ts';
import { hatIn, isHat } from './hats/wish.ts';
import { withAdded } from './painted/added.ts';
import { amongFlowers } from './painted/among-flowers.ts';
import { withGlasses } from './painted/glasses.ts';
import { withFlowers } from './painted/in-hair.ts';
import { motifOf } from './painted/motifs.ts';
import { wishOf } from './painted/wish.ts';

/** The size in which hair is looked for. */
const viewed = 1024;

async function hairOf({ photo, mask, faces }: People): Promise<Mask> {
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const outline = await resizeMask(mask, photo, small.width, small.height);
  const { hair } = await partsOf(
    small,
    outline,
    faces.map((face) => placedFace(face, scale)),
  );
  return resizeMask(hair, small, photo.width, photo.height);
}

/** Puts hats on heads, glasses on faces, flowers into hair or along the lower edge, and lets other small things fly around people. */
export async function adorned(
  people: People,
  words: string,
  names: EditReading['added'],
  turn: number,
): Promise<Photo | People> {
  const hat = names.some(isHat) ? hatIn(words, turn) : undefined;
  if (hat) {
    const rest = names.filter((name) => !isHat(name));
    const made = rest.length ? await adorned(people, words, rest, turn) : people;
    return withHats('photo' in made ? made : { ...people, photo: made }, hat);
  }
  const { photo, mask, faces } = people;
  const wanted = names.map(motifOf);
  const wish = wishOf(words, turn, false);
  const added = (wish?.added ?? []).filter(({ motif }) => wanted.includes(motif));
  const [glasses, flowers, flying] = [
    added.filter(({ motif }) => motif === motifOf('glasses') || motif === motifOf('sunglasses')),
    added.filter(({ motif }) => motif === motifOf('flower')),
    added.filter(({ motif }) => !motif.worn && motif !== motifOf('flower')),
  ];
  // A crown of flowers comes as flowers.
  const isWreath = flowers.length > 0 && names.includes('crown');
  const isOnHead = isWreath || glasses.length > 0;
  if (isOnHead && !faces.length) throw new Refusal('Choose a photo with a face in it.');
  const seen = faces.filter((face) => turned(face) < mostTurned);
  if (isOnHead && !seen.length) throw new Refusal('Choose a photo that shows the face from the front.');
  const open = mask.map((value) => 1 - value);
  let made = photo;
  const isGrey = isColourless(photo) && !wish?.spoken;
  if (glasses.length) {
    const isDark = glasses.some(({ motif }) => motif === motifOf('sunglasses'));
    made = await withGlasses(made, seen, { turn, isDark, colour: wish?.spoken, isGrey });
  }
  if (flowers.length) {
    const style = {
      turn,
      colour: wish?.spoken ? ofHex(wish.spoken) : undefined,
      isGrey,
    };
    made = isWreath
      ? withFlowers(made, seen, await hairOf(people), { ...style, isWreath })
      : amongFlowers(made, faces, style);
  }
  if (!flying.length) return made;
  // All that flies about stays behind people.
  const behind = await withAdded(made, open, [], flying, { isDrawn: false, turn, isSparse: true });
  return layOver(behind, made, mask);
}
