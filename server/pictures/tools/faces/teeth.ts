import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { type Seen, seen, shown } from '../../base/seen.ts';
import type { Place } from './cut.ts';
import { skinOf } from './face.ts';

/** What a mouth has of the light around it. */
export interface MouthLight {
  /** The colour of a tooth in front. */
  tooth: Seen;
  /** And of the tongue, in the shade. */
  tongue: Seen;
}

/** Where the upper teeth end beside the middle, as shares of half a mouth. */
const teeth = [0.29, 0.5, 0.68, 0.81, 0.91, 1.1] as const;

/** The whites of the eyes have the light and the tint that teeth would have. */
export function mouthLight(photo: Photo, face: Face): MouthLight {
  const whites = rings.eyes.flatMap((ring) => {
    const places = ring.map((at) => face.points[at] as Place);
    const [cx, cy] = [0, 1].map((axis) => places.reduce((sum, place) => sum + (place[axis] as number), 0) / 16) as [
      number,
      number,
    ];
    return places.flatMap(([x, y]) =>
      [0.3, 0.5, 0.7].map((share) => {
        const [u, v] = [Math.round(cx + (x - cx) * share), Math.round(cy + (y - cy) * share)];
        return seen(photo.data, (clamp(v, 0, photo.height - 1) * photo.width + clamp(u, 0, photo.width - 1)) * 3);
      }),
    );
  });
  whites.sort((a, b) => b[0] - a[0]);
  const some = whites.slice(8, 24);
  const white = some.reduce((sum, [light]) => sum + light, 0) / some.length;
  const [light, red, yellow] = seen(skinOf(photo, face), 0);
  const dim = clamp(light * 1.6 - 0.1, 0.3, 1);
  return {
    // Skin tells the tint of the light.
    tooth: [
      clamp(Math.max(white * 1.03, light * 1.05), 0.3, 0.93),
      0.014 + clamp((red - 0.05) * 0.5, -0.008, 0.012),
      0.032 + clamp((yellow - 0.06) * 0.6, -0.035, 0.01),
    ],
    // In the dark it would glow like blood.
    tongue: [light * 0.6, 0.085 * dim, (0.035 + clamp((yellow - 0.06) * 0.6, -0.02, 0.04)) * dim],
  };
}

/**
 * What shows between lips that are `open` so far, at a place `across` from one corner, -1, to the other, 1, and `down` from the
 * upper lip.
 */
export function mouthInside(
  across: number,
  down: number,
  open: number,
  { tooth, tongue }: MouthLight,
  soft: number,
  hasTeeth = false,
): readonly number[] {
  const far = Math.abs(across);
  const at = teeth.findIndex((end) => far < end);
  const to = teeth[at] ?? 1.1;
  const from = teeth[at - 1] ?? 0;
  // From one side of a tooth to the other.
  const inside = (far - from) / (to - from);
  const rim = Math.min(inside, 1 - inside) * (to - from) * 0.38;
  const dark = smooth(0.15, 0.75, down / open) * smooth(0.95, 0.5, far);
  const deep = [0.23, 0.06, 0.027].map((part, index) => part + ((tongue[index] as number) - part) * dark) as Seen;
  // An astonished mouth shows their edges alone, in the shade of the lip.
  const end = 0.042 * smooth(0.85, 0.3, far);
  const blur = soft + 0.008;
  const isTooth = hasTeeth ? 0 : smooth(-blur, blur, end - down) * 0.9 * smooth(0.8, 0.4, far);
  // Lips throw a shadow, and the last teeth are deep in the mouth.
  const shade = (0.8 + 0.2 * smooth(0, 0.035, down)) * (1 - 0.5 * smooth(0.45, 1, far));
  // Each is round, and wet: they hardly have lines between them.
  const round = 0.05 * smooth(0.03, 0, rim) + 0.045 * Math.min(1, 0.007 / soft) * smooth(0.004 + soft * 0.6, 0, rim);
  const gap = 1 - round - 0.05 * smooth(0.75, 1, down / end);
  const colour = [tooth[0] * shade * gap, tooth[1] + 0.035 * (1 - shade), tooth[2] + 0.012 * (1 - shade)];
  return shown(
    colour.map((part, index) => (deep[index] as number) + (part - (deep[index] as number)) * isTooth) as Seen,
  );
}
