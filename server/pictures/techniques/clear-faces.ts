import type { Photo } from '../base/photo.ts';
import { strangeness } from '../places/coloured.ts';
import type { People } from '../places/frame.ts';
import { fromTheDark } from './from-the-dark.ts';
import { withoutGlare } from './glare.ts';
import { withLitEyes } from './shaded-eyes.ts';

/** How strange the colours of faces are in the light of signs. What is less is the sun or a lamp. */
export const leastStrange = 0.06;

/**
 * Faces that few tones, lines and inks can be made of: in enough light, with eyes that are seen. `old` is the photo with its place. Who
 * stands in the light of signs gets another one later, and would be burnt.
 */
export async function withClearFaces(photo: Photo, old: Photo, people: People): Promise<Photo> {
  const { faces } = people;
  if (!faces.length || strangeness({ ...people, photo: old }) > leastStrange) return photo;
  const clear = await withoutGlare(fromTheDark(photo, old, people), faces);
  return withLitEyes(clear, faces);
}
