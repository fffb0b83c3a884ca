import type { Role } from '../../clips/scene/casting.ts';
import { drawLit } from '../../clips/scene/clay.ts';
import { hours } from '../../clips/scene/light.ts';
import type { Hour, Season } from '../../words/table.ts';
import type { Photo } from '../base/photo.ts';

interface Spot {
  /** Its middle and its foot, and how tall it is, in pixels. */
  x: number;
  foot: number;
  tall: number;
  /** The moment of its movement. */
  beat?: number;
  isTurned?: boolean;
}
interface Time {
  hour?: Hour | undefined;
  season?: Season | undefined;
}

/** Lays one of the things of the clips over a photo, lit. */
export async function stand(
  photo: Photo,
  { thing, does, tint }: Role,
  { x, foot, tall, beat = 0.2, isTurned = false }: Spot,
  { hour = 'day', season = 'summer' }: Time = {},
): Promise<Photo> {
  const light = hours[hour];
  const drawing = thing.draw({ beat, does, tint, light, season });
  const { frames, width, height } = await drawLit(drawing, thing.box, tall, light);
  const bytes = new Uint8Array((frames[0] as Int32Array).buffer);
  const data = photo.data.slice();
  const [x0, y0] = [Math.round(x - width / 2), Math.round(foot - height)];
  for (let v = Math.max(0, -y0); v < Math.min(height, photo.height - y0); v++)
    for (let u = Math.max(0, -x0); u < Math.min(width, photo.width - x0); u++) {
      const from = (v * width + (isTurned ? width - 1 - u : u)) * 4;
      const to = ((v + y0) * photo.width + u + x0) * 3;
      const rest = 1 - (bytes[from + 3] as number) / 255;
      for (let part = 0; part < 3; part++)
        data[to + part] = (data[to + part] as number) * rest + (bytes[from + part] as number);
    }
  return { ...photo, data };
}
