import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { Refusal } from '../refusal.ts';
import { isDrawn } from './faces/face.ts';
import { FaceCanvas } from './faces/face-canvas.ts';

/** What of a face isn't skin, and how far around it nothing is smoothed. */
const features = [...rings.eyes, ...rings.brows, rings.lips, [48, 115, 220, 45, 4, 275, 440, 344, 278, 294, 2, 64]];

/** From how far around a spot is closed. */
const reach = 0.05;

/** Skin without lines and spots. Its forms stay, and its finest grain: without that it looks like wax. */
export async function smoothed(photo: Photo, face: Face): Promise<Photo> {
  if (await isDrawn(photo, face)) throw new Refusal('Nothing could be changed. Choose another photo.');
  const canvas = await FaceCanvas.of(photo, face);
  const { light, red, yellow } = canvas.colours;
  const oval = await canvas.oval();
  const others = await Promise.all(features.map((ring) => canvas.area(canvas.at(ring))));
  const near = canvas.blur(
    light.map((_, at) => Math.max(...others.map((other) => other[at] as number))),
    0.025,
  );
  // Hair before the face is dark all over, lines are so only here and there.
  const dark = canvas.blur(
    light.map((value) => smooth(0.2, 0.3, Math.abs(value - canvas.skin[0]))),
    0.03,
  );
  const skin = oval.map(
    (value, at) => value * smooth(0.3, 0.05, near[at] as number) * smooth(0.5, 0.25, dark[at] as number),
  );
  const planes = [light, red, yellow];
  const evenIn = (weights: Mask) => {
    const around = canvas.blur(weights, reach);
    return planes.map((plane) =>
      canvas
        .blur(
          plane.map((value, at) => value * (weights[at] as number)),
          reach,
        )
        .map((value, at) => value / Math.max(1e-3, around[at] as number)),
    );
  };
  /** Where something differs from the skin around it, from 0 to 1. */
  const spotsIn = (even: Mask[]) =>
    light.map((_, at) => {
      const far = planes.reduce(
        (sum, plane, part) => sum + Math.abs((plane[at] as number) - (even[part]?.[at] ?? 0)),
        0,
      );
      return smooth(0.05, 0.1, far);
    });
  // Spots are closed with what lies around them, not with themselves.
  const first = spotsIn(evenIn(skin));
  const even = evenIn(skin.map((value, at) => value * (1.02 - (first[at] as number))));
  const [spots, grain] = [spotsIn(even), canvas.blur(light, 0.01)];
  for (const [at, share] of skin.entries()) {
    if (share < 0.01) continue;
    const fine = (light[at] as number) - (grain[at] as number);
    const by = share * (0.5 + 0.45 * (spots[at] as number));
    for (const [part, plane] of planes.entries())
      plane[at] = (plane[at] as number) + ((even[part]?.[at] ?? 0) - (plane[at] as number)) * by;
    light[at] = (light[at] as number) + 0.5 * by * Math.min(0.02, Math.max(-0.02, fine));
  }
  return canvas.done();
}

/** Whiter is whatever is pale and bright between the lips. */
export async function withWhiteTeeth(photo: Photo, face: Face): Promise<Photo> {
  const canvas = await FaceCanvas.of(photo, face);
  const { light, red, yellow } = canvas.colours;
  const mouth = canvas.blur(await canvas.area(canvas.at(rings.mouth)), 0.008);
  const least = Math.max(0.4, canvas.skin[0] - 0.2);
  const teeth = mouth.map(
    (value, at) => value * smooth(least, least + 0.15, light[at] as number) * smooth(0.06, 0.03, red[at] as number),
  );
  if (!teeth.some((value) => value > 0.5)) throw new Refusal('Choose a photo that shows teeth.');
  for (const [at, share] of teeth.entries()) {
    light[at] = (light[at] as number) + 0.28 * (1 - (light[at] as number)) * share;
    red[at] = (red[at] as number) * (1 - 0.5 * share);
    yellow[at] = (yellow[at] as number) * (1 - 0.85 * share);
  }
  return canvas.done();
}
