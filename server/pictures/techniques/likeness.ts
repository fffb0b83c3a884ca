import { smooth } from '../../art/kit/color.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { calmSkin } from '../base/freckles.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo, resize } from '../base/photo.ts';
import { lightness, mean, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { type FaceMarks, faceMarks } from './face-marks.ts';
import { inPlanes } from './face-planes.ts';
import { blurred, lightOf } from './lines.ts';
import { lightOn } from './skin.ts';
import { type Manner, partsIn, type Study, studyOf } from './study.ts';
import { withWholeTeeth } from './whole-teeth.ts';

export interface Likeness extends FaceMarks {
  study: Study;
  /** The study, in which faces are still those of the photo. */
  photo: Photo;
  /** Where faces and bare skin are, from 0 to 1: no technique's own manner belongs there. */
  skin: Mask;
  hair: Mask;
  /** Where a line tells light people from a light ground. */
  contour: Mask;
}

/** How much of a photo's detail stays on cheeks and foreheads: skin gets younger, not older. */
const leastDetail = 0.3;
/** A face among others has few pixels for its form: as smooth as a large one, it would be an egg. */
const moreDetail = 0.6;

/** From here on, cloth is so light that paper or a pale sky would swallow it. */
const pale = 0.7;

/** Light cloth gets some tone, and its folds more of theirs. */
function toned({ data, width, height }: Photo, clothes: Mask, unit: number): void {
  const light = lightOf({ data, width, height });
  const around = blurred(light, width, height, 9 * unit);
  for (let at = 0; at < clothes.length; at++) {
    const own = light[at] as number;
    const share = (clothes[at] as number) * smooth(pale - 0.1, pale + 0.1, own);
    if (share < 0.01) continue;
    const wanted = pale + 0.55 * (own - pale) + 0.7 * Math.min(0, own - (around[at] as number));
    const gain = 1 + share * (Math.min(1, wanted / own) - 1);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * gain;
  }
}

/** What becomes of black cloth in a group: with their hair, and with each other's, it would be one black lump. */
const night = [42, 51, 88] as const;

function withNightBlue({ data, width }: Photo, clothes: Mask, light: Float32Array, faces: readonly Face[]): void {
  // Above chins it is hair.
  const from = new Float32Array(width).map((_, x) => {
    const near = faces.filter(
      ({ left, right, top, bottom }) => Math.abs(x - (left + right) / 2) < 1.3 * (bottom - top),
    );
    return Math.min(...(near.length ? near : faces).map(({ bottom }) => bottom));
  });
  for (let at = 0; at < clothes.length; at++) {
    const own = light[at] as number;
    if (own > 0.26 || at < (from[at % width] as number) * width) continue;
    const [red, green, blue] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    // A red dress in the shade isn't black.
    const grey = smooth(46, 22, Math.max(red, green, blue) - Math.min(red, green, blue));
    const share = 0.8 * grey * smooth(0.4, 0.9, clothes[at] as number) * smooth(0.26, 0.1, own);
    if (share < 0.01) continue;
    for (let part = 0; part < 3; part++) {
      const ink = (night[part] as number) * (0.8 + 2.5 * own);
      data[at * 3 + part] = (data[at * 3 + part] as number) * (1 - share) + ink * share;
    }
  }
}

/** A fine line along the inner edge of people where they are light: a sleeve, a finger or a shoe would be lost in the paper. */
export function contourOf({ mask, unit, photo: { width, height } }: Study, light: Float32Array): Mask {
  const near = mean(mask, width, height, 1.6 * unit);
  return mask.map(
    (cover, at) => cover && cover * smooth(0.86, 0.62, near[at] as number) * smooth(0.4, 0.65, light[at] as number),
  );
}

/** Without freckles and the gaps between teeth, of which few colours would make sores and black holes. */
export async function withClearSkin(people: People): Promise<People> {
  const calm = await calmSkin(people.photo, people.faces);
  return { ...people, photo: await withWholeTeeth(calm, people.faces) };
}

/**
 * A painter smooths a face with a soft brush and draws eyes, brows and lips with a fine one. Lines and few tones, which suit all else,
 * make faces old, and strangers of them.
 */
export async function likenessOf(spotted: People, manner: Manner): Promise<Likeness> {
  const people = await withClearSkin(spotted);
  const study = await studyOf(people, manner);
  const { photo: calm, faces } = study;
  const { width: w, height: h } = calm;
  const own = people.photo.width === w ? people.photo : await resize(people.photo, w, h);
  const parts = await partsIn(people, study);
  const { hair, clothes, head } = parts;
  const skin = parts.skin.slice();
  const light = lightOf(own);
  const data = calm.data.slice();
  // Hair is its strands: calm hair would be a cap or a hood, and pale hair bare skin.
  for (let at = 0; at < hair.length; at++) {
    const detail = (hair[at] as number) * (0.5 + 0.2 * smooth(0.3, 0.5, light[at] as number));
    if (detail < 0.01) continue;
    // Only their light: the colours of single strands are a photo's noise, and strong inks make sparks of them.
    const before = lightness(data, at * 3);
    const gain = 1 + ((255 * (light[at] as number) - before) * detail) / Math.max(12, before);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * gain;
  }
  for (let at = 0; head && at < head.length; at++) {
    const detail = head[at] as number;
    for (let part = at * 3; detail && part < at * 3 + 3; part++)
      data[part] = (data[part] as number) + ((own.data[part] as number) - (data[part] as number)) * detail;
  }
  for (const face of faces) {
    const wide = face.right - face.left;
    const [left, top] = [
      Math.max(0, Math.floor(face.left - wide * 0.2)),
      Math.max(0, Math.floor(face.top - wide * 0.2)),
    ];
    const box = {
      width: Math.min(w, Math.ceil(face.right + wide * 0.2)) - left,
      height: Math.min(h, Math.ceil(face.bottom + wide * 0.2)) - top,
    };
    if (box.width < 2 || box.height < 2) continue;
    const here = placedFace(face, 1, -left, -top);
    const shape = (ring: readonly number[]) => `<polygon points="${polygon(here, ring)}"/>`;
    const drawn = [...rings.eyes, ...rings.brows, rings.lips].map(shape).join('');
    const [oval, features] = await Promise.all([
      drawnMask(shape(rings.oval), box),
      drawnMask(`<g stroke="#000" stroke-width="${wide / 18}">${drawn}</g>`, box),
    ]);
    const [near, fine] = [
      soften(oval, box.width, box.height, wide / 24),
      soften(features, box.width, box.height, wide / 40),
    ];
    const bright = lightOn(light, w, face);
    const least = leastDetail + moreDetail * smooth(260, 120, wide / study.unit);
    for (let y = 0, from = 0; y < box.height; y++)
      for (let x = 0; x < box.width; x++, from++) {
        const inside = near[from] as number;
        if (inside < 0.01) continue;
        const at = (top + y) * w + left + x;
        // A hairline is no oval.
        skin[at] = Math.max(skin[at] as number, inside * (1 - (hair[at] as number)));
        // Beards and the rims of glasses are dark, and keep their hairs and lines.
        const dark = smooth(0.66, 0.46, (light[at] as number) / bright);
        const detail = inside * Math.max(least, fine[from] as number, dark);
        for (let part = at * 3; part < at * 3 + 3; part++)
          data[part] = (data[part] as number) + ((own.data[part] as number) - (data[part] as number)) * detail;
      }
  }
  const photo = { data, width: w, height: h };
  toned(photo, clothes, study.unit);
  if (faces.length > 2) withNightBlue(photo, clothes, light, faces);
  const marks = await faceMarks(study);
  if (manner.planes) inPlanes(photo, skin, marks, faces, manner.planes);
  return { ...marks, study, photo, skin, hair, contour: contourOf(study, light) };
}
