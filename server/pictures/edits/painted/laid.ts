import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { type Seen, seen, shown } from '../../base/seen.ts';
import { calmed } from '../../techniques/calm.ts';
import { drawLines, lightOf } from '../../techniques/lines.ts';
import { unitOf } from '../../techniques/study.ts';

/** The photo's own light on a painted area. */
export interface Fall {
  /** Darker or lighter than most of the area, from about -0.5 to 0.5. */
  light: Float32Array;
  /** The same without single hairs and threads. */
  folds: Float32Array;
  /** How light most of the area is. */
  middle: number;
  /** How much of the ink of a drawn line lies there. */
  ink?: Float32Array;
}

const tones = [-0.3, -0.02, 0.24] as const;
/** Few flat tones, as a pen and three markers would give. */
const flat = (light: number) =>
  tones[0] + (tones[1] - tones[0]) * smooth(-0.15, -0.11, light) + (tones[2] - tones[1]) * smooth(0.14, 0.18, light);

/**
 * Reads the light of an area. Dark things have little light and shade of their own: what there is is spread out, or blue on
 * black would stay black.
 */
export function fallOn(photo: Photo, area: Mask, isDrawn: boolean): Fall {
  const { width: w, height: h } = photo;
  const unit = unitOf(photo);
  const { photo: source, flow } = isDrawn ? calmed(photo, unit, 20, 2) : { photo, flow: undefined };
  const own = new Float32Array(w * h);
  for (let at = 0; at < own.length; at++) own[at] = seen(source.data, at * 3)[0];
  const inside = own.filter((_, at) => (area[at] as number) > 0.6 && at % 3 === 0).sort();
  const [low, middle, high] = [0.08, 0.5, 0.92].map(
    (share) => inside[Math.floor(inside.length * share)] ?? 0.5,
  ) as Seen;
  const gain = clamp(0.34 / Math.max(0.03, high - low), 0.75, 2.4);
  const spread = (plane: Float32Array) => plane.map((value) => 0.5 * Math.tanh((value - middle) * gain * 2));
  const calm = soften(own, w, h, 5 * unit);
  if (!flow) {
    // Single hairs and threads are what tells hair from a cap.
    const crisp = own.map((value, at) => value + 1.1 * (value - (calm[at] as number)));
    return { light: spread(crisp), folds: spread(calm), middle };
  }
  const light = spread(own);
  const lines = drawLines(lightOf(source), flow, w, h, { thick: 1.3 * unit, calm: 0.12, long: 8 * unit });
  const drawn = light.map(flat);
  return { light: drawn, folds: drawn, middle, ink: lines };
}

/** Paints an area. `at` gives the colour of each pixel, in light. */
export function painted(photo: Photo, area: Mask, { ink }: Fall, at: (pixel: number) => Seen): Photo {
  const { width: w, height: h } = photo;
  const data = photo.data.slice();
  // A drawn area has an outline.
  const near = ink && soften(area, w, h, 1.6 * unitOf(photo));
  for (let pixel = 0; pixel < area.length; pixel++) {
    const cover = area[pixel] as number;
    if (cover < 0.004) continue;
    const edge = near ? smooth(0.78, 0.62, near[pixel] as number) : 0;
    const pen = ink ? Math.max(ink[pixel] as number, edge) : 0;
    const colour = shown(at(pixel));
    for (let part = 0; part < 3; part++) {
      const value = (colour[part] as number) * (1 - pen) + 22 * pen;
      data[pixel * 3 + part] = (photo.data[pixel * 3 + part] as number) * (1 - cover) + value * cover;
    }
  }
  return { ...photo, data };
}

/** Shadows and highlights have less colour than what lies between. */
export const shaded = ([light, red, yellow]: Seen, by: number): Seen => {
  const level = clamp(light + by, 0.03, 0.985);
  const rich = smooth(-0.05, 0.28, level) * smooth(1.15, 0.75, level);
  return [level, red * rich, yellow * rich];
};

/** A place on a row of colours, from the first at 0 to the last at 1. */
export function between(colours: readonly Seen[], place: number): Seen {
  const along = clamp(place) * (colours.length - 1);
  const first = Math.min(colours.length - 2, Math.floor(along));
  const [a, b, share] = [colours[first] as Seen, colours[first + 1] as Seen, along - first];
  return [a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share, a[2] + (b[2] - a[2]) * share];
}
