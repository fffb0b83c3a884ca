import type { Size } from '../../art/kit/picture.ts';
import type { EditReading } from '../../words/edits.ts';
import type { Face, Point } from '../base/faces.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { Refusal } from '../refusal.ts';
import { mostTurned, tallOf, turned } from '../tools/faces/face.ts';
import { withAdded } from './painted/added.ts';
import { motifOf } from './painted/motifs.ts';
import { wishOf } from './painted/wish.ts';

/** How much of a photo's height flowers fill, from its lower edge. */
const bed = 0.13;

/** Where a wreath lies, from one temple to the other. */
const wreathOn = (size: Size, faces: readonly Face[]): Promise<Mask> => {
  const lines = faces.map((face) => {
    const up = tallOf(face) * 0.08;
    const places = [21, 54, 103, 67, 109, 10, 338, 297, 332, 284, 251].map((at) => {
      const [x, y] = face.points[at] as Point;
      return `${x},${y - up}`;
    });
    return `<polyline points="${places.join(' ')}" fill="none" stroke="#000" stroke-width="${tallOf(face) * 0.2}"/>`;
  });
  return drawnMask(lines.join(''), size);
};

/** Puts hats on heads, flowers along the lower edge, and lets other small things fly around people. */
export async function adorned(
  people: People,
  words: string,
  names: EditReading['added'],
  turn: number,
): Promise<Photo> {
  const { photo, mask, faces } = people;
  const wanted = names.map(motifOf);
  const added = (wishOf(words, turn, false)?.added ?? []).filter(({ motif }) => wanted.includes(motif));
  const [worn, flowers, flying] = [
    added.filter(({ motif }) => motif.worn),
    added.filter(({ motif }) => motif === motifOf('flower')),
    added.filter(({ motif }) => !motif.worn && motif !== motifOf('flower')),
  ];
  // A crown of flowers comes as flowers.
  const isWreath = flowers.length > 0 && names.includes('crown');
  const isOnHead = isWreath || worn.length > 0;
  if (isOnHead && !faces.length) throw new Refusal('There is no face in the photo.');
  const heads = isOnHead ? faces.filter((face) => turned(face) < mostTurned) : [];
  if (isOnHead && !heads.length) throw new Refusal('The face is seen from the side.');
  const low = isWreath ? await wreathOn(photo, heads) : mask.map((_, at) => Number(at > mask.length * (1 - bed)));
  const open = mask.map((value) => 1 - value);
  const all = new Float32Array(mask.length).fill(1);
  let made = photo;
  // Each face gets its own: what is worn sits on the first one that it is given.
  for (const face of worn.length ? heads : [])
    made = await withAdded(made, all, [face], worn, { isDrawn: false, turn });
  if (flowers.length) made = await withAdded(made, low, [], flowers, { isDrawn: false, turn });
  if (flying.length) made = await withAdded(made, open, [], flying, { isDrawn: false, turn, isSparse: true });
  return made;
}
