import type { Photo } from '../base/photo.ts';
import { facelessOf } from '../base/subject.ts';
import type { UserPhoto } from '../user-photo.ts';

/** Smaller pieces of a photo are blurred. Who is small in it is one of a group, or belongs to the place. */
const [least, small] = [0.45, 0.13];

/** How much larger than a photo's shorter side a piece may be, for a group. Its edges then go on as in a mirror. */
const beyond = 1.3;

/**
 * A square piece of the photo as it is: around the faces, so that a circle holds them, else with the head of who turns away, else
 * its middle. What shows this needs no outline, so it suits every photo.
 * With `hidden`, that share of its height is covered below.
 */
export async function closeUp(user: UserPhoto, closer = 1, hidden = 0): Promise<Photo> {
  const [photo, faces] = [await user.at(), await user.faces()];
  const { width, height } = photo;
  const most = Math.min(width, height);
  let [x, y, across] = [width / 2, height / 2, most];
  const [first] = faces;
  if (first) {
    const high = first.bottom - first.top;
    const near = faces.filter(({ top, bottom }) => bottom - top > high * 0.5);
    const [left, right] = [Math.min(...near.map((one) => one.left)), Math.max(...near.map((one) => one.right))];
    const [top, bottom] = [Math.min(...near.map((one) => one.top)), Math.max(...near.map((one) => one.bottom))];
    x = (left + right) / 2;
    y = (top + bottom) / 2;
    const group = near.length > 1 ? (1.3 * Math.hypot(right - left, bottom - top)) / Math.min(1, closer) : 0;
    across = Math.max(high < most * small ? most : most * least, (2.6 * high) / closer, group);
  } else {
    const crown = (await facelessOf(user))?.findIndex((value) => value > 0.5) ?? -1;
    if (crown >= 0) {
      x = crown % width;
      y = Math.floor(crown / width) + most * 0.42;
    }
  }
  const side = Math.floor(Math.min(most * (faces.length > 1 || hidden ? beyond : 1), across));
  const begin = (middle: number, room: number, seen: number) =>
    Math.round(seen > room ? (room - seen) / 2 : Math.min(room - seen, Math.max(0, middle - seen / 2)));
  return square(photo, begin(x, width, side), begin(y, height, side * (1 - hidden)), side);
}

/** A square of a photo. What lies beyond its edges is mirrored. */
function square({ data, width, height }: Photo, left: number, top: number, side: number): Photo {
  const piece = new Uint8ClampedArray(side * side * 3);
  const inside = (at: number, room: number) => (at < 0 ? -1 - at : at < room ? at : 2 * room - 1 - at);
  const columns = Int32Array.from({ length: side }, (_, x) => inside(left + x, width) * 3);
  for (let y = 0, to = 0; y < side; y++) {
    const row = inside(top + y, height) * width * 3;
    for (let x = 0; x < side; x++) {
      const from = row + (columns[x] as number);
      for (let part = from; part < from + 3; part++) piece[to++] = data[part] as number;
    }
  }
  return { data: piece, width: side, height: side };
}
