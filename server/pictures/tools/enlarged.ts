import { type Photo, resize } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';

/**
 * Gives a photo what was done to a smaller copy of it. Its own finest lines stay: lighter where the copy became lighter, or new
 * light colours would look blurred.
 */
export async function enlarged(photo: Photo, before: Photo, after: Photo): Promise<Photo> {
  const { width, height } = photo;
  if (width === before.width) return after;
  const [old, fresh] = await Promise.all([resize(before, width, height), resize(after, width, height)]);
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const [r, g, b] = [at, at + 1, at + 2];
    if (old.data[r] === fresh.data[r] && old.data[g] === fresh.data[g] && old.data[b] === fresh.data[b]) continue;
    const times = Math.min(2, Math.max(0.5, (lightness(fresh.data, at) + 10) / (lightness(old.data, at) + 10)));
    for (let part = at; part < at + 3; part++)
      data[part] = (fresh.data[part] as number) + ((data[part] as number) - (old.data[part] as number)) * times;
  }
  return { width, height, data };
}
