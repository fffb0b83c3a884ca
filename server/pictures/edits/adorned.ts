import type { Size } from '../../art/kit/picture.ts';
import type { EditReading } from '../../words/edits.ts';
import { type Face, type Point, placedFace } from '../base/faces.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { mostTurned, tallOf, turned } from '../tools/faces/face.ts';
import { withAdded } from './painted/added.ts';
import { motifOf } from './painted/motifs.ts';
import { wishOf } from './painted/wish.ts';

/** The size in which hats are looked for. */
const viewed = 1024;
/** How much of a photo's height flowers fill, from its lower edge. */
const bed = 0.13;
/** How far a head may be turned: on a side of it, half a wreath would hang beside the hair. */
const mostForWreath = 0.8;

/** Where a wreath lies, from one temple to the other. */
const wreathOn = (size: Size, faces: readonly Face[]): Promise<Mask> => {
  const lines = faces.map((face) => {
    const up = tallOf(face) * 0.17;
    const places = [21, 54, 103, 67, 109, 10, 338, 297, 332, 284, 251].map((at) => {
      const [x, y] = face.points[at] as Point;
      return `${x},${y - up}`;
    });
    return `<polyline points="${places.join(' ')}" fill="none" stroke="#000" stroke-width="${tallOf(face) * 0.2}"/>`;
  });
  return drawnMask(lines.join(''), size);
};

/** Those of some faces over which nothing is worn yet. */
async function bareHeaded({ photo, mask, faces }: People, heads: readonly Face[]): Promise<Face[]> {
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const outline = await resizeMask(mask, photo, small.width, small.height);
  const near = faces.map((face) => placedFace(face, scale));
  const { clothes } = await partsOf(small, outline, near);
  return heads.filter((face) => {
    const [x, y] = face.points[10] as Point;
    const above = Math.max(0, Math.round((y - tallOf(face) * 0.2) * scale));
    return (clothes[above * small.width + Math.round(x * scale)] ?? 0) < 0.5;
  });
}

/** Puts glasses on faces, flowers into hair or along the lower edge, and lets other small things fly around people. */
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
  if (isOnHead && !faces.length) throw new Refusal('Choose a photo with a face in it.');
  const seen = isOnHead ? faces.filter((face) => turned(face) < (isWreath ? mostForWreath : mostTurned)) : [];
  if (isOnHead && !seen.length) throw new Refusal('Choose a photo that shows the face from the front.');
  const heads = isWreath ? await bareHeaded(people, seen) : seen;
  if (isWreath && !heads.length) throw new Refusal('Choose a photo without a hat.');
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
