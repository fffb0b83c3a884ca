import type { Photo } from '../base/photo.ts';
import { lightness, mean, soften } from '../base/planes.ts';

/** Between which distances the dots of a printed picture are looked for, in pixels. */
const [nearest, farthest] = [3, 16];

/** How alike a plane is to itself so many pixels further on: 1 is the same, 0 has nothing to do with it. */
function repeats(plane: Float32Array, step: number): number {
  let [own, both] = [1e-6, 0];
  for (let at = 0; at + step < plane.length; at += 3) {
    const value = plane[at] as number;
    own += value * value;
    both += value * (plane[at + step] as number);
  }
  return both / own;
}

/** The distance at which something repeats all over the plane, if it does. */
function periodOf(plane: Float32Array, along: number): number | undefined {
  const alike = Array.from({ length: farthest + 2 }, (_, far) => repeats(plane, far * along));
  for (let far = nearest; far <= farthest; far++) {
    const own = alike[far] as number;
    const isPeak = own > (alike[far - 1] as number) && own >= (alike[far + 1] as number);
    if (isPeak && own > 0.3 && Math.min(...alike.slice(1, far)) < own - 0.3) return far;
  }
  return undefined;
}

/** Brings the dots of a newspaper or a book together to what they were to show. */
export function withoutScreen(photo: Photo): Photo {
  const { width: w, height: h } = photo;
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(photo.data, at * 3);
  const soft = soften(light, w, h, farthest / 2);
  const dots = light.map((value, at) => value - (soft[at] as number));
  const [across, down] = [periodOf(dots, 1), periodOf(dots, w)];
  // Blinds and bricks repeat one way only.
  if (!across || !down || Math.abs(across - down) > 1) return photo;
  const data = photo.data.slice();
  for (let part = 0; part < 3; part++) {
    const plane = new Float32Array(w * h);
    for (let at = 0; at < plane.length; at++) plane[at] = photo.data[at * 3 + part] as number;
    const reach = across / 2;
    const whole = mean(mean(plane, w, h, reach), w, h, reach / 2);
    for (let at = 0; at < plane.length; at++) data[at * 3 + part] = whole[at] as number;
  }
  return { ...photo, data };
}
