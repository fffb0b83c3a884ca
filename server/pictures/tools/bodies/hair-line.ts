/*
 * Corrects a rough mask of hair in a rectangle around one face, and leaves the mask as it was
 * found elsewhere. Colour and fine contrast are measured first, then compared with samples of sure
 * hair and of cheeks from the same photo. Above the brows hair can be added by its hue, below the
 * eyes it can be taken away where no strands show, and at last pieces that hang on no sure hair
 * are dropped.
 */
import { smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { polygon, rings } from '../../base/mesh.ts';
import type { Parts } from '../../base/parts.ts';
import { drawnMask, type Mask, type Photo } from '../../base/photo.ts';
import { grow, mean, soften } from '../../base/planes.ts';
import { seen } from '../../base/seen.ts';
import { tallOf } from '../faces/face.ts';
import { joined } from '../joined.ts';

/**
 * Sorts a copy, so the caller's order stays. Of an even count it takes the upper middle one, and
 * an empty list gives 0.
 */
const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1] ?? 0;

/**
 * Hair, with its line around the face drawn more truly. A fair fringe is as light as the forehead but less red, and the
 * shadow beside a jaw has the colour of fair hair but no strands.
 */
export async function hairOf(photo: Photo, face: Face, { hair: found, skin, clothes }: Parts): Promise<Mask> {
  const { width: w, height: h } = photo;
  const tall = tallOf(face);
  const heightOf = (points: readonly number[]) => Math.min(...points.map((at) => (face.points[at] as Point)[1]));
  const [brows, eyes] = [heightOf(rings.brows.flat()), heightOf(rings.eyes.flat())];
  const [left, right] = [Math.max(0, face.left - tall * 0.1), Math.min(w, face.right + tall * 0.1)].map(Math.round);
  const [top, bottom] = [Math.max(0, face.top - tall * 0.2), Math.min(h, face.bottom + tall * 0.1)].map(Math.round);

  const [light, red, yellow] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  const places: number[] = [];
  for (let y = top as number; y < (bottom as number); y++)
    for (let x = left as number; x < (right as number); x++) {
      const at = y * w + x;
      [light[at], red[at], yellow[at]] = seen(photo.data, at * 3);
      places.push(at);
    }
  // Strands differ from their own blurred surroundings, a smooth shadow hardly does: the mean of
  // that difference tells them apart.
  const even = soften(light, w, h, tall / 60);
  const strands = mean(
    light.map((value, at) => Math.abs(value - (even[at] as number))),
    w,
    h,
    tall / 30,
  );
  const [reds, yellows] = [red, yellow].map((plane) => mean(plane, w, h, tall / 90)) as [Mask, Mask];
  // More red against yellow gives a larger angle, however strong or pale the colour is.
  const hue = (at: number) => Math.atan2(reds[at] as number, yellows[at] as number);

  const oval = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
  const near = soften(grow(oval, w, h, tall * 0.08), w, h, tall * 0.01);
  // Samples come from where the first mask is least in doubt: hair above the brows, skin below the
  // eyes and well within the oval.
  const sure = places.filter((at) => at < brows * w && (found[at] as number) > 0.9);
  const cheeks = places.filter((at) => at > eyes * w && (oval[at] as number) > 0.9 && (found[at] as number) < 0.1);
  const [ofHair, ofSkin] = [sure, cheeks].map((some) => median(some.map(hue))) as [number, number];
  const usual = median(sure.map((at) => strands[at] as number));
  const middle = (ofHair + ofSkin) / 2;
  // Skin has to be clearly redder than hair, or hue decides nothing and the fringe stays as found.
  const isTold = ofSkin - ofHair > 0.15;

  const hair = found.slice();
  for (const at of places) {
    const own = hair[at] as number;
    if (at < brows * w) {
      const rest = (skin[at] as number) + (clothes[at] as number);
      // With hair at 0.6 and skin at 0.8 the middle is 0.7: up to 0.66 hair takes over all that
      // was held for skin or clothes, from 0.74 on nothing.
      if (isTold) hair[at] = own + rest * smooth(middle + 0.04, middle - 0.04, hue(at));
    } else if (at > eyes * w) {
      const isStrand = Math.max(
        smooth(0.38, 0.28, light[at] as number),
        smooth(usual * 0.3, usual * 0.6, strands[at] as number),
      );
      // Away from the face `near` is 0 and hair stays; right at it, a pixel with `isStrand` at
      // 0.25 keeps a quarter.
      hair[at] = own * (1 - (near[at] as number) * (1 - isStrand));
    }
  }
  // What is left of a shadow hangs on no hair. Others' hair, farther away, is no matter of this face.
  const whole = joined(hair, (at) => at < eyes * w && (hair[at] as number) > 0.9, w);
  // Joined pieces are widened a little, or the soft rim of hair would be cut off with the loose
  // spots.
  const withEdge = grow(Float32Array.from(whole), w, h, tall * 0.02);
  for (const at of places) hair[at] = (hair[at] as number) * (withEdge[at] as number);
  return hair;
}
