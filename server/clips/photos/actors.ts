import { coloured } from '../../pictures/places/coloured.ts';
import { begin, closest, cutSides, framed, laid, type People } from '../../pictures/places/frame.ts';
import { cutFaceless, cutOut, smallestFace } from '../../pictures/places/in-place.ts';
import { type Light, relit } from '../../pictures/places/light.ts';
import { Refusal } from '../../pictures/refusal.ts';
import { turned } from '../../pictures/tools/faces/face.ts';
import type { UserPhoto } from '../../pictures/user-photo.ts';
import type { Size } from '../frame.ts';
import { type Eyes, eyesOf } from './lids.ts';
import { sheetOfArt } from './sheet.ts';

/** Pixels a side below which outlines are ragged, and faces blurred. */
const smallestPhoto = 240;

/** Whoever can be taken out of a photo: people, or else a pet. Who is hardly to be seen belongs to the land. */
export async function actorsOf(photo: UserPhoto): Promise<People | undefined> {
  const { width, height } = await photo.at();
  if (Math.min(width, height) < smallestPhoto) throw new Refusal('Choose a larger photo.');
  const people = await cutOut(photo);
  const [first] = people?.faces ?? [];
  if (people && first) return first.bottom - first.top > people.photo.height * smallestFace ? people : undefined;
  const faceless = await cutFaceless(photo);
  if (!faceless) return;
  // Without a head, or at a photo's side, somebody is there by chance.
  const { top, left, right } = cutSides(faceless.mask, faceless.photo);
  return top || left !== right ? undefined : faceless;
}

/** The rows between which somebody is, and the middle between their sides. */
function extentOf({ mask, photo: { width } }: People) {
  const isIn = (value: number) => value > 0.5;
  let [left, right] = [width, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) <= 0.5) continue;
    left = Math.min(left, at % width);
    right = Math.max(right, at % width);
  }
  const [top, foot] = [mask.findIndex(isIn), mask.findLastIndex(isIn)].map((at) => Math.floor(at / width)) as [
    number,
    number,
  ];
  return { top, foot, middle: (left + right) / 2 };
}

/** People in the frame, whose lower edge cuts them off: no place of a clip has a ground to stand on. */
export async function inFrame(people: People, size: Size): Promise<People> {
  const { photo, mask, faces } = people;
  const cut = cutSides(mask, photo);
  if (cut.bottom) return framed(people, size, { zoom: 1 });
  const { top, foot, middle } = extentOf(people);
  const [face] = faces;
  const isWhole = !face || foot - face.top > 5.5 * (face.bottom - face.top);
  const end = top + (foot - top) * (isWhole ? 0.6 : 0.7);
  const cover = Math.max(size.width / photo.width, size.height / photo.height);
  const scale = Math.min(cover * closest, (size.height * 0.84) / (end - top));
  const x = begin(size.width / 2 - middle * scale, size.width - photo.width * scale, cut.left, cut.right);
  return laid(people, size, { scale, x, y: size.height - end * scale });
}

/** People who are laid over a place, in its light and in colours. */
export async function inLight(seen: People, light: Light): Promise<Eyes> {
  const people = await coloured(seen);
  // From the side, a face's own relief would be a stain on the cheek.
  const faces = people.faces.filter((face) => turned(face) <= 1.2);
  return eyesOf(sheetOfArt(relit({ ...people, faces }, light)), people);
}
