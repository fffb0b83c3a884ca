import { clamp, smooth } from '../../art/kit/color.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import { along } from '../base/flow.ts';
import { type Mask, type Photo, resize } from '../base/photo.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { faceMarks } from './face-marks.ts';
import { flatSkin, meanOf, type Planes } from './flat-skin.ts';
import { contourOf, type Likeness, withClearSkin } from './likeness.ts';
import { blurred, lightOf } from './lines.ts';
import { faceWidth, partsIn, type Study, studyOf } from './study.ts';

/** How light the four tones of hair are, beside its middle one, and where each begins, in spreads of its own light. */
const hairTones = [-1.7, -0.5, 0.6, 2] as const;
const hairSteps = [-1, 0.1, 1.3] as const;
/** From one tone of cloth to the next. */
const clothStep = 0.105;
/** How much richer hair and cloth are than in the photo. */
const rich = 1.2;
/** How far cloth in the colours of skin goes towards white. */
const paler = 0.35;

/** How much pale cloth or grey hair is like skin, of which rich inks would make bare skin. `most` is how rich that may be for its light. */
function likeSkin(light: number, red: number, yellow: number, most: number): number {
  const hue = Math.atan2(yellow, red);
  const isWarm = smooth(0.05, 0.4, hue) * smooth(1.5, 1.2, hue);
  const isDull = smooth(most, most * 0.6, Math.hypot(red, yellow) / Math.max(0.1, light));
  return isWarm * isDull * smooth(0.35, 0.5, light);
}

/** 0 below a light and 1 above it, with an edge as fine as a pixel. */
function above(plane: Mask, at: number, w: number, light: number): number {
  const own = plane[at] as number;
  const across = (plane[at + 1] ?? own) - (plane[at - 1] ?? own);
  const down = (plane[at + w] ?? own) - (plane[at - w] ?? own);
  const soft = clamp(0.3 * (Math.abs(across) + Math.abs(down)), 0.0005, 0.03);
  return smooth(light - soft, light + soft, own);
}

/** In even steps, with fine edges. */
function stepped(light: number, step: number): number {
  const steps = light / step;
  const whole = Math.floor(steps);
  return (whole + smooth(0.36, 0.64, steps - whole)) * step;
}

const empty = (count: number): Planes => ({
  light: new Float32Array(count),
  red: new Float32Array(count),
  yellow: new Float32Array(count),
});

function planesOf({ data }: Photo): Planes {
  const planes = empty(data.length / 3);
  for (let at = 0; at < planes.light.length; at++) {
    const colour = seen(data, at * 3);
    planes.light[at] = colour[0];
    planes.red[at] = colour[1];
    planes.yellow[at] = colour[2];
  }
  return planes;
}

/** The light of what is drawn finely: mostly the photo's own, before its colours flowed together. A small face has nothing to spare. */
function sharpLight(light: Mask, own: Photo, cloth: Mask, wide: number): Mask {
  const sharp = light.slice();
  const calm = 0.3 * smooth(110, 220, wide);
  for (let at = 0; at < sharp.length; at++)
    if ((cloth[at] as number) < 1) sharp[at] = calm * (light[at] as number) + (1 - calm) * seen(own.data, at * 3)[0];
  return sharp;
}

/** Gives the means of planes within a part of people, so many widths of a face around each place. */
function meanIn(study: Study, part: Mask): (plane: Mask, far: number) => Mask {
  const { width: w, height: h } = study.photo;
  const by = 4;
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const cover = shrunk(part, w, h, by);
  return (plane, far) =>
    stretched(meanOf(shrunk(plane, w, h, by), cover, sw, sh, (faceWidth(study) * far) / by), w, h, by, part);
}

/** Long locks in four tones of one colour. */
function flatHair(study: Study, planes: Planes, hair: Mask, sharp: Mask) {
  const { photo, flow, unit } = study;
  const { width: w, height: h } = photo;
  const wide = faceWidth(study);
  const locks = along(blurred(sharp, w, h, Math.max(unit, wide * 0.008)), flow, w, h, 22 * unit, {
    stride: 2,
    within: hair,
  });
  const mean = meanIn(study, hair);
  const [middles, red, yellow] = [mean(planes.light, 0.7), mean(planes.red, 0.7), mean(planes.yellow, 0.7)];
  const spreads = mean(
    locks.map((value, at) => (hair[at] ? Math.abs(value - (middles[at] as number)) : 0)),
    0.3,
  );
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) {
    if (!hair[at]) continue;
    const middle = middles[at] as number;
    const spread = clamp(spreads[at] as number, 0.02, 0.08);
    let tone: number = hairTones[0];
    for (let step = 0; step < hairSteps.length; step++)
      tone +=
        ((hairTones[step + 1] as number) - (hairTones[step] as number)) *
        above(locks, at, w, middle + spread * (hairSteps[step] as number));
    // Hard steps alone were blotches in curls.
    light[at] = middle + 0.45 * tone * spread + 0.6 * ((locks[at] as number) - middle);
  }
  return { light, red, yellow };
}

function flatCloth({ photo: { width: w, height: h }, flow, unit }: Study, light: Mask, cloth: Mask): Mask {
  const folds = along(blurred(light, w, h, 2.2 * unit), flow, w, h, 8 * unit, { stride: 2, within: cloth });
  for (let at = 0; at < folds.length; at++) {
    if (!cloth[at]) continue;
    // White cloth has few folds, or a lamp would leave stains on it.
    const fold = folds[at] as number;
    folds[at] = stepped(fold + 0.55 * smooth(0.76, 0.88, fold) * (0.95 - fold), clothStep) + 0.2 * clothStep;
  }
  return folds;
}

/** People as an illustrator paints them, in flat colours with clear edges: skin in even light, hair in long locks, cloth in its folds. */
export async function inFlatColours(spotted: People, finer = 1): Promise<Likeness> {
  const people = await withClearSkin(spotted);
  const study = await studyOf(people, { finer, range: 16, rounds: 3, smallFace: 120 });
  const { photo, unit } = study;
  const { width: w, height: h } = photo;
  const own = people.photo.width === w ? people.photo : await resize(people.photo, w, h);
  const [{ hair, skin, head }, marks] = await Promise.all([partsIn(people, study), faceMarks(study)]);
  const clear = (part: Mask) => blurred(part, w, h, 1.2 * unit).map((value) => smooth(0.35, 0.65, value));
  const [isSkin, isHair] = [clear(skin), clear(hair)];
  const isCloth = isSkin.map((value, at) => {
    isHair[at] = (isHair[at] as number) * (1 - value);
    return 1 - value - (isHair[at] as number);
  });
  const planes = planesOf(photo);
  const sharp = sharpLight(planes.light, own, isCloth, faceWidth(study) / unit);
  const bare = await flatSkin(study, planes, { skin: isSkin, features: marks.features, head, sharp });
  const locks = flatHair(study, planes, isHair, sharp);
  const folds = flatCloth(study, planes.light, isCloth);
  // Told over some distance: of one jacket in the sun, half would be grey.
  const mean = meanIn(study, isCloth);
  const around = { light: mean(planes.light, 0.5), red: mean(planes.red, 0.5), yellow: mean(planes.yellow, 0.5) };
  const data = new Uint8ClampedArray(w * h * 3);
  for (let at = 0; at < w * h; at++) {
    const onSkin = isSkin[at] as number;
    const onHair = isHair[at] as number;
    const onCloth = isCloth[at] as number;
    const greyHair =
      onHair && likeSkin(locks.light[at] as number, locks.red[at] as number, locks.yellow[at] as number, 0.05);
    const [light, red, yellow] = [planes.light[at], planes.red[at], planes.yellow[at]] as [number, number, number];
    // A red pattern on cream cloth stays red.
    const isPlain = onCloth && smooth(0.27, 0.2, Math.hypot(red, yellow) / Math.max(0.1, light));
    const paleCloth =
      isPlain &&
      isPlain * likeSkin(around.light[at] as number, around.red[at] as number, around.yellow[at] as number, 0.16);
    const ofHair = onHair * rich * (1 - 0.65 * greyHair);
    const ofCloth = onCloth * rich * (1 - 0.8 * paleCloth);
    const fold = folds[at] as number;
    // Grey can't be taken for skin, and stays as dark as it is.
    const isCream =
      paleCloth &&
      paleCloth *
        smooth(0.48, 0.6, around.light[at] as number) *
        smooth(0.025, 0.045, Math.hypot(around.red[at] as number, around.yellow[at] as number));
    const cloth = fold + paler * isCream * Math.max(0, 0.95 - fold);
    const colour = shown([
      onSkin * (bare.light[at] as number) + onHair * (locks.light[at] as number) + onCloth * cloth,
      onSkin * (bare.red[at] as number) + ofHair * (locks.red[at] as number) + ofCloth * red,
      onSkin * (bare.yellow[at] as number) + ofHair * (locks.yellow[at] as number) + ofCloth * yellow,
    ]);
    data[at * 3] = colour[0];
    data[at * 3 + 1] = colour[1];
    data[at * 3 + 2] = colour[2];
  }
  const flat = { data, width: w, height: h };
  return { ...marks, study, photo: flat, skin, hair, contour: contourOf(study, lightOf(flat)) };
}
