import { appLogError } from '../../common/logger';
import { imagesDirectory } from '../../data/directories';
import type { Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { detectFacesShared, meshInFaceBox } from './detect';
import { alignAndCropFace, type MeasuredFace } from './face-crop';

/** Whether a photo shows one person clearly enough to learn the face from it. */
export type FaceCheck =
  | { state: 'ok'; face: MeasuredFace }
  /** Where it failed, the face can't be made out. What is not loaded says nothing about the photo. */
  | { state: 'failed' | 'noFaces' | 'multipleFaces' | 'notLoaded' };

/** Pixels. A smaller face is a blur in a portrait. */
const leastWidth = 80;
/** Radians. Of a face turned further aside half is out of sight. */
const mostTurned = 0.7;

/** Never throws. */
export async function checkFacesInImage(picture: ImageBitmap): Promise<FaceCheck> {
  try {
    const faces = await detectFacesShared(picture);
    if (!faces) return { state: 'notLoaded' };
    const [face, ...others] = faces;
    if (!face) return { state: 'noFaces' };
    if (others.length) return { state: 'multipleFaces' };
    const { state, landmarks, yaw } = await meshInFaceBox(picture, face);
    if (state === 'notLoaded') return { state };
    const [left, right] = face.points;
    const isClear = state === 'successful' && face.right - face.left >= leastWidth && Math.abs(yaw) < mostTurned;
    if (!isClear || !left || !right) return { state: 'failed' };
    return { state: 'ok', face: { box: face, eyes: [left, right], landmarks } };
  } catch (error) {
    appLogError('A photo could not be looked at', error);
    return { state: 'failed' };
  }
}

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const longestSide = 1024;

/** Writes the face of a photo to a file of its own, its eyes level. */
export async function cropImageToFile(picture: ImageBitmap, face: MeasuredFace): Promise<Path> {
  const { center, size, angle } = alignAndCropFace(face, picture);
  const scale = Math.min(1, longestSide / Math.max(size.width, size.height));
  const whole = scale < 1 ? Math.round : Math.trunc;
  const crop = await pictures.draw(
    { width: whole(size.width * scale), height: whole(size.height * scale) },
    (canvas) => {
      canvas.scale(scale, scale);
      canvas.translate(size.width / 2, size.height / 2);
      canvas.rotate(-angle);
      canvas.drawImage(picture, -center.x, -center.y);
    },
  );
  const picks = crypto.getRandomValues(new Uint8Array(12));
  const name = Array.from(picks, (pick) => letters[pick % letters.length]).join('');
  const path = `${imagesDirectory()}/o_${name}.jpg`;
  if (!(await pictures.writeJpeg(crop, path, 80))) throw new Error('Crop Failed');
  return path;
}
