import { clamp } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { runNet } from '../base/nets.ts';
import { type Area, crop, type Photo, resize, toSharp } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import { realistic } from '../looks/enhance.ts';
import { UserPhoto } from '../user-photo.ts';

/** Pixels of the longer side of what heads are cut out of. */
export const longest = 3000;
/** Pixels below which a head would be soft in a portrait. */
const leastHigh = 640;

/** Where head and shoulders are, in the form of the portrait. Most selfies end sooner. */
export function headAndShoulders({ left, right, top, bottom, points }: Face, photo: Size, form: Size): Area {
  const [wide, tall] = [right - left, bottom - top];
  const ratio = form.width / form.height;
  const height = Math.min(photo.height, photo.width / ratio, tall * 2.9);
  const width = height * ratio;
  const [nose] = points[1] as Point;
  // Who looks aside has most of the head on the other side of the face, which stays in the picture all the same.
  const room = Math.max(0, (width - wide * 1.2) / 2);
  const middle = (left + right) / 2 + clamp(0.4 * ((left + right) / 2 - nose), -room, room);
  const within = (wanted: number, most: number) => Math.floor(clamp(wanted, 0, Math.max(0, most)));
  return {
    left: within(middle - width / 2, photo.width - width),
    top: within(top - (height - tall) * 0.4, photo.height - height),
    width: Math.floor(width),
    height: Math.floor(height),
  };
}

/** Pixels of the longer side below which the enhancer leaves a photo as soft as it is. */
const tiny = 340;

/** Larger and crisper. The net alone would draw lips and wrinkles like a painter. */
async function clearer(photo: Photo): Promise<Photo> {
  const drawn = await (Math.max(photo.width, photo.height) < tiny ? runNet('smooth-x4', photo) : realistic(photo));
  return mixPhotos(await resize(photo, drawn.width, drawn.height), drawn, 0.5);
}

/** What of a selfie becomes a portrait, as a photo of its own. */
export async function headshotOf(selfie: UserPhoto, form: Size): Promise<UserPhoto> {
  const bytes = await selfie.find(`headshot-2-${form.width}-${form.height}`, async () => {
    const [photo, [face]] = [await selfie.at(longest), await selfie.faces(longest)];
    const near = face ? await crop(photo, headAndShoulders(face, photo, form)) : photo;
    return toSharp(near.height < leastHigh ? await clearer(near) : near)
      .jpeg({ quality: 95 })
      .toBuffer();
  });
  return UserPhoto.from(bytes);
}
