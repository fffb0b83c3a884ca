import type { EditReading } from '../../words/edits.ts';
import { crop, type Photo, toSharp } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { tallOf } from '../tools/faces/face.ts';

/** How tall a close look is, in heights of the face: as a rule, and where a face fills the photo, with all of its hair. */
const [closest, tightest] = [3, 2.2];
/** The smallest piece that is still sharp, as a share of the photo. */
const smallest = 0.4;

/** A piece of the photo in another form, or a closer one, around the faces. */
function cut({ photo, faces }: Pick<People, 'photo' | 'faces'>, form?: number, isClose = false): Promise<Photo> {
  const { width: w, height: h } = photo;
  const face = isClose && faces[0] ? tallOf(faces[0]) / h : 0;
  const own = face ? Math.max(smallest, Math.min(closest * face, Math.max(0.75, tightest * face))) : 0.75;
  // Nobody of a group is cut in two.
  const spans = [
    (Math.max(...faces.map(({ right }) => right)) - Math.min(...faces.map(({ left }) => left))) / w,
    (Math.max(...faces.map(({ bottom }) => bottom)) - Math.min(...faces.map(({ top }) => top))) / h,
  ];
  const part = Math.min(1, Math.max(own, faces.length > 1 && face ? Math.max(...spans) + 1.5 * face : 0));
  const size = form
    ? { width: Math.min(w, Math.round(h * form)), height: Math.min(h, Math.round(w / form)) }
    : { width: Math.round(w * part), height: Math.round(h * part) };
  /** Where the piece begins: around all faces, or around the largest where they don't fit in. */
  const begin = (from: 'left' | 'top', to: 'right' | 'bottom', whole: number, piece: number) => {
    const span = Math.max(...faces.map((face) => face[to])) - Math.min(...faces.map((face) => face[from]));
    const kept = span > piece ? faces.slice(0, 1) : faces;
    const sum = kept.reduce((total, face) => total + face[from] + face[to], 0);
    const middle = kept.length ? sum / 2 / kept.length : whole / 2;
    return Math.round(Math.min(whole - piece, Math.max(0, middle - piece / 2)));
  };
  return crop(photo, {
    left: begin('left', 'right', w, size.width),
    top: begin('top', 'bottom', h, size.height),
    ...size,
  });
}

async function mirrored(photo: Photo): Promise<Photo> {
  const data = await toSharp(photo).flop().raw().toBuffer();
  return { ...photo, data: new Uint8ClampedArray(data) };
}

async function turned(photo: Photo, by: number): Promise<Photo> {
  const { data, info } = await toSharp(photo).rotate(by).raw().toBuffer({ resolveWithObject: true });
  return { width: info.width, height: info.height, data: new Uint8ClampedArray(data) };
}

/** Cuts, turns and mirrors a photo, as far as words ask for it. */
export async function reframed(people: Pick<People, 'photo' | 'faces'>, { edits, form }: EditReading): Promise<Photo> {
  const isClose = edits.includes('closer');
  let photo = edits.includes('cut') || isClose || form ? await cut(people, form, isClose) : people.photo;
  if (edits.includes('upended')) photo = await turned(photo, 180);
  else if (edits.includes('turned')) photo = await turned(photo, edits.includes('leftward') ? 270 : 90);
  return edits.includes('mirror') ? mirrored(photo) : photo;
}
