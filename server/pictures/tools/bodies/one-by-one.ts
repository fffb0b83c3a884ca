/*
 * Turns a photo into one entry for each person who counts, with the face and outline in the
 * coordinates of that person's own cut-out. Somebody alone and close by keeps the whole photo.
 * Otherwise people are told apart in the photo's default size, and each share is enlarged and laid
 * over the finer outline before `partsOf` looks at the cut-out.
 */
import type { Face, Point } from '../../base/faces.ts';
import type { Parts } from '../../base/parts.ts';
import { splitPeople } from '../../base/people.ts';
import { type Area, crop, type Photo, resizeMask } from '../../base/photo.ts';
import { Refusal } from '../../order.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { tallOf } from '../faces/face.ts';
import { partsOf } from './parts.ts';
import { partsIn } from './worn.ts';

/** Heads smaller than this share of the largest are those of passers-by. */
const least = 0.4;

/** Somebody of a photo, cut out of it. */
interface Person {
  photo: Photo;
  face: Face;
  parts: Parts;
  area: Area;
}

/**
 * Cut off at the photo's edges: in a photo 1000 wide, a face 100 tall with its middle at 100 gets
 * columns 0 to 270, not -70 to 270.
 */
function areaOf(face: Face, { width, height }: Photo): Area {
  const [tall, middle] = [tallOf(face), (face.left + face.right) / 2];
  const [left, top] = [Math.max(0, middle - tall * 1.7), Math.max(0, face.top - tall)].map(Math.floor) as [
    number,
    number,
  ];
  const [right, bottom] = [Math.min(width, middle + tall * 1.7), Math.min(height, face.bottom + tall * 2.2)];
  return { left, top, width: Math.floor(right) - left, height: Math.floor(bottom) - top };
}

const moved = (face: Face, { left, top }: Area): Face => ({
  ...face,
  points: face.points.map(([x, y, z]): Point => [x - left, y - top, z]),
  left: face.left - left,
  right: face.right - left,
  top: face.top - top,
  bottom: face.bottom - top,
});

/** Looks at everybody from as close by as at somebody alone: in a group, each has hair and clothes of their own. */
export async function oneByOne(user: UserPhoto, longest: number): Promise<Person[]> {
  const [photo, faces] = [await user.at(longest), await user.faces(longest)];
  const [first] = faces;
  if (!first) throw new Refusal('There is no face in the photo.');
  const people = await user.people(longest);
  if (!people) throw new Refusal('There is nobody in the photo.');
  if (faces.length === 1 && tallOf(first) > Math.max(photo.width, photo.height) / 4)
    return [{ photo, face: first, parts: await partsIn(user, longest), area: { left: 0, top: 0, ...photo } }];
  const small = await user.at();
  // Owners are compared with positions in `faces` below, so both sizes must list the faces in the
  // same order.
  const owners = await splitPeople(small, (await user.people()) as Float32Array, await user.faces());
  const found: Person[] = [];
  for (const [index, face] of faces.entries()) {
    // The first face is the measure, so the largest must lead: beside one of 200, one of 79 is
    // left out. Its pixels still have their own owner and go to nobody else.
    if (tallOf(face) < tallOf(first) * least) continue;
    const area = areaOf(face, photo);
    const own = await resizeMask(
      Float32Array.from(owners, (owner) => (owner === index ? 1 : 0)),
      small,
      photo.width,
      photo.height,
    );
    const outline = new Float32Array(area.width * area.height);
    for (let at = 0; at < outline.length; at++) {
      const from = (area.top + Math.floor(at / area.width)) * photo.width + area.left + (at % area.width);
      // The lower value keeps the fine edge of `people` and drops neighbours: 0.6 there and 1 in
      // `own` give 0.6, but 0 in `own` gives 0.
      outline[at] = Math.min(own[from] as number, people[from] as number);
    }
    const [near, nearFace] = [await crop(photo, area), moved(face, area)];
    found.push({ photo: near, face: nearFace, parts: await partsOf(near, outline, [nearFace]), area });
  }
  return found;
}
