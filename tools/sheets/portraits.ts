import { findFaces } from '../../server/pictures/base/faces.ts';
import { crop, readPhoto, savePhoto } from '../../server/pictures/base/photo.ts';
import { portraitSets } from '../../server/pictures/portraits/sets.ts';
import { row } from './pictures.ts';
import type { Families, Row } from './row.ts';

/** Cuts out a face about as the app does, which leaves little around it. */
async function selfieOf(photo: string, target: string): Promise<string> {
  const whole = await readPhoto(photo, 4000);
  const [face] = await findFaces(whole);
  if (!face) return photo;
  const half = Math.max(face.right - face.left, face.bottom - face.top) * 0.8;
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  const [left, top] = [Math.max(0, Math.round(x - half)), Math.max(0, Math.round(y - half))];
  const width = Math.min(whole.width, Math.round(x + half)) - left;
  const height = Math.min(whole.height, Math.round(y + half)) - top;
  const file = `${target}-selfie.jpg`;
  await savePhoto(await crop(whole, { left, top, width, height }), file);
  return file;
}

const portrait = (id: number): Row => {
  const { name, make } = row(String(id), '/ai-photo', { template: id });
  return { name, make: async (photo, target, column) => make(await selfieOf(photo, target), target, column) };
};

/** Each photo as the only selfie of somebody. Men get the same portraits as women. */
export const portraits: Families = Object.fromEntries(
  portraitSets.map(({ name, templates }) => [
    name,
    templates.filter(({ sex }) => sex !== 'male').map(({ id }) => portrait(id)),
  ]),
);
