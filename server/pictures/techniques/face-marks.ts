import { smooth } from '../../art/kit/color.ts';
import { stretched } from '../../art/kit/scaled.ts';
import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { Study } from './study.ts';

/** Where something lies on faces, with soft edges. */
export interface FaceMarks {
  /** Eyes, brows and mouths. */
  features: Mask;
  lips: Mask;
  /** Where a technique's own lines belong: along jaws, and around what is drawn with a fine brush. */
  inked: Mask;
}

/** From ear to ear. */
const jaw = [454, 323, 361, 288, 397, 365, 379, 378, 400, 377, 152, 148, 176, 149, 150, 136, 172, 58, 132, 93, 234];

export async function faceMarks({ photo: { width, height }, faces, unit }: Study): Promise<FaceMarks> {
  // A small copy knows soft edges as well.
  const by = 4;
  const small = { width: Math.ceil(width / by), height: Math.ceil(height / by) };
  const wide = Math.max(...faces.map(({ left, right }) => right - left), 1);
  const marked = async (draw: (face: Face, wide: number) => string): Promise<Mask> => {
    const drawn = faces.map((face) => draw(face, face.right - face.left)).join('');
    const mask = await drawnMask(`<g transform="scale(${1 / by})" stroke-linejoin="round">${drawn}</g>`, small);
    return soften(mask, small.width, small.height, wide / 40 / by);
  };
  const shape = (face: Face, ring: readonly number[]) => `<polygon points="${polygon(face, ring)}"/>`;
  const [features, lips, jaws, open] = await Promise.all([
    marked(
      (face, wide) =>
        `<g stroke="#000" stroke-width="${wide / 11}">${[...rings.eyes, ...rings.brows, rings.lips].map((ring) => shape(face, ring)).join('')}</g>`,
    ),
    marked((face, wide) => `<g stroke="#000" stroke-width="${wide / 30}">${shape(face, rings.lips)}</g>`),
    marked(
      (face, wide) =>
        `<polyline points="${polygon(face, jaw)}" fill="none" stroke="#000" stroke-width="${wide / 14}"/>`,
    ),
    // Lines between teeth would be gaps, and around a small mouth dark lipstick.
    marked(
      (face, wide) =>
        `${shape(face, rings.mouth)}<g opacity="${smooth(170, 90, wide / unit)}" stroke="#000" stroke-width="${wide / 14}">${shape(face, rings.lips)}</g>`,
    ),
  ]);
  const inked = jaws.map((line, at) => Math.max(line, 0.3 * (features[at] as number) * (1 - (open[at] as number))));
  const whole = (mask: Mask) => stretched(mask, width, height, by);
  return { features: whole(features), lips: whole(lips), inked: whole(inked) };
}
