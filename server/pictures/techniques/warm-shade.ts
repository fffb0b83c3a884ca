import { clamp, smooth } from '../../art/kit/color.ts';
import type { Point } from '../base/faces.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import type { People } from '../places/frame.ts';

/** The corners of both eyes. */
const eyes = [
  [33, 133],
  [362, 263],
] as const;

/**
 * The shade on faces and necks in the colour of their skin, not in the blue that a wall, a lens or a filter has left in it: drawn in lighter
 * tones, the corner of an eye would be bruised. Irises keep their colour.
 */
export function withWarmShade(photo: Photo, { faces, marks }: People): Photo {
  const skin = marks?.skin;
  if (!skin || !faces.length) return photo;
  let [red, green, blue] = [1, 1, 1];
  for (let at = 0; at < skin.length; at += 5) {
    if ((skin[at] as number) < 0.9) continue;
    red += photo.data[at * 3] as number;
    green += photo.data[at * 3 + 1] as number;
    blue += photo.data[at * 3 + 2] as number;
  }
  // In blue light, all of somebody is blue.
  const isWarm = smooth(1.05, 1.25, red / blue);
  if (isWarm === 0) return photo;
  const all = 0.3 * red + 0.59 * green + 0.11 * blue;
  const usual = [red / all, green / all, blue / all] as const;
  const { width: w } = photo;
  const irises = faces.flatMap(({ points }) =>
    eyes.map(([from, to]) => {
      const [[x, y], [u, v]] = [points[from] as Point, points[to] as Point];
      return { x: (x + u) / 2, y: (y + v) / 2, far: 0.36 * Math.hypot(x - u, y - v) };
    }),
  );
  const data = photo.data.slice();
  for (let at = 0; at < skin.length; at++) {
    const cover = skin[at] as number;
    if (cover < 0.05) continue;
    // Lips have less blue than that.
    const strange = smooth(0.62, 0.85, (data[at * 3 + 2] as number) / Math.max(1, data[at * 3] as number));
    const light = lightness(data, at * 3);
    if (strange === 0 || light > 130) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    let open = 1;
    for (const iris of irises) open = Math.min(open, Math.hypot(x - iris.x, y - iris.y) / iris.far);
    const much =
      isWarm * cover * strange * smooth(130, 90, light) * clamp(smooth(0.7, 1, open) + smooth(45, 25, light));
    for (let part = 0; part < 3; part++) {
      const own = data[at * 3 + part] as number;
      data[at * 3 + part] = own + (light * (usual[part] as number) - own) * much;
    }
  }
  return { ...photo, data };
}
