import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';

/** How much the light of a photo differs from one place to the next. */
function unevenness({ data, width, height }: Photo): Mask {
  const light = new Float32Array(width * height).map((_, at) => lightness(data, at * 3));
  const off = soften(light, width, height, 2).map((value, at) => Math.abs(value - (light[at] as number)));
  return soften(off, width, height, 2);
}

/**
 * Gives a photo what was done to a smaller copy of it. Its own finest lines stay: lighter where the copy became lighter, or new
 * light colours would look blurred. Those along stripes that were taken out go with them.
 */
export async function enlarged(photo: Photo, before: Photo, after: Photo): Promise<Photo> {
  const { width, height } = photo;
  if (width === before.width) return after;
  const [was, is] = [unevenness(before), unevenness(after)];
  const left = was.map((value, at) => Math.min(1, ((is[at] as number) + 1) / (value + 1)));
  const [old, fresh, lines] = await Promise.all([
    resize(before, width, height),
    resize(after, width, height),
    resizeMask(left, before, width, height),
  ]);
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const [r, g, b] = [at, at + 1, at + 2];
    if (old.data[r] === fresh.data[r] && old.data[g] === fresh.data[g] && old.data[b] === fresh.data[b]) continue;
    const lighter = Math.min(2, Math.max(0.5, (lightness(fresh.data, at) + 10) / (lightness(old.data, at) + 10)));
    const times = lighter * (lines[at / 3] as number);
    for (let part = at; part < at + 3; part++)
      data[part] = (fresh.data[part] as number) + ((data[part] as number) - (old.data[part] as number)) * times;
  }
  return { width, height, data };
}
