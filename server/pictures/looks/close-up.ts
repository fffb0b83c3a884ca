import { crop, type Photo, toSharp } from '../base/photo.ts';
import { facelessOf } from '../base/subject.ts';
import type { UserPhoto } from '../user-photo.ts';

/** Smaller pieces of a photo are blurred. Who is small in it is one of a group, or belongs to the place. */
const [least, small] = [0.45, 0.13];

interface Piece {
  closer?: number;
  tall?: number;
}

/**
 * A piece of the photo as it is: around the faces, else with the head of who turns away, else its middle. `tall` is its height
 * in widths. What shows this needs no outline, so it suits every photo.
 */
export async function closeUp(user: UserPhoto, { closer = 1, tall = 1 }: Piece = {}): Promise<Photo> {
  const [photo, faces] = [await user.at(), await user.faces()];
  const { width, height } = photo;
  const most = Math.min(width, height / tall);
  let [x, y, across] = [width / 2, height / 2, most];
  const [first] = faces;
  if (first) {
    const high = first.bottom - first.top;
    const near = faces.filter(({ top, bottom }) => bottom - top > high * 0.5);
    const [left, right] = [Math.min(...near.map((one) => one.left)), Math.max(...near.map((one) => one.right))];
    const [top, bottom] = [Math.min(...near.map((one) => one.top)), Math.max(...near.map((one) => one.bottom))];
    x = (left + right) / 2;
    y = (top + bottom) / 2;
    across = Math.max(
      high < Math.min(width, height) * small ? most : most * least,
      (2.6 * high) / closer,
      1.5 * (right - left),
      (1.5 * (bottom - top)) / tall,
    );
  } else {
    const crown = (await facelessOf(user))?.findIndex((value) => value > 0.5) ?? -1;
    if (crown >= 0) {
      x = crown % width;
      y = Math.floor(crown / width) + most * tall * 0.42;
    }
  }
  const size = { width: Math.floor(Math.min(most, across)), height: Math.floor(Math.min(most, across) * tall) };
  const begin = (middle: number, piece: number, room: number) =>
    Math.round(Math.min(room - piece, Math.max(0, middle - piece / 2)));
  return crop(photo, { left: begin(x, size.width, width), top: begin(y, size.height, height), ...size });
}

/** The same as an address, for pictures in a drawing. */
export async function closeUpAddress(user: UserPhoto, piece: Piece): Promise<string> {
  const bytes = await toSharp(await closeUp(user, piece))
    .png()
    .toBuffer();
  return `data:image/png;base64,${bytes.toString('base64')}`;
}
