import { clamp, smooth } from '../../art/kit/color.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import type { Face, Point } from '../base/faces.ts';
import { along } from '../base/flow.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { faceMarks } from './face-marks.ts';
import { contourOf, type Likeness, withClearSkin } from './likeness.ts';
import { blurred, lightOf } from './lines.ts';
import { slowly } from './slowly.ts';
import { faceWidth, partsIn, type Study, studyOf } from './study.ts';

/** How light the five tones of skin are, beside a face's middle one, and where each begins, in spreads of the face's own light. */
const skinTones = [-0.15, -0.07, 0, 0.035, 0.06] as const;
const skinSteps = [-3.2, -1.3, 0.6, 1.5] as const;
/** The same for the four tones of hair. */
const hairTones = [-1.7, -0.5, 0.6, 2] as const;
const hairSteps = [-1, 0.1, 1.3] as const;
/** From one tone of cloth to the next, and the same for what a fine brush draws on faces. */
const [clothStep, fineStep] = [0.105, 0.085];

/** How rich skin is at least, and between which hues it lies, from red to yellow. */
const leastRich = 0.072;
const hues = [0.84, 1.05] as const;

/** Where a chin ends. */
const chin = 152;
/** Tip, wings and nostrils. */
const nose = [48, 115, 220, 45, 4, 275, 440, 344, 278, 294, 327, 326, 2, 97, 98, 64];

/** The means of planes where `cover` is, over some distance, and farther around where there is nothing of it. */
function meansOf(planes: readonly Mask[], cover: Mask, w: number, h: number, far: number): Mask[] {
  const by = Math.max(1, Math.floor(far / 5));
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const around = (plane: Mask) => {
    const small = by === 1 ? plane : shrunk(plane, w, h, by);
    const [near, wide] = [soften(small, sw, sh, far / by), soften(small, sw, sh, (far * 5) / by)];
    for (let at = 0; at < near.length; at++) near[at] = (near[at] as number) + 0.08 * (wide[at] as number);
    return near;
  };
  const all = around(cover);
  return planes.map((plane) => {
    const mean = around(plane.map((value, at) => value * (cover[at] as number)));
    for (let at = 0; at < mean.length; at++) mean[at] = (mean[at] as number) / Math.max(1e-5, all[at] as number);
    return by === 1 ? mean : stretched(mean, w, h, by);
  });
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

/** The middle light of each face, and how much it changes across its skin. */
function tonesOf(light: Mask, bare: Mask, w: number, faces: readonly Face[]) {
  return faces.map(({ left, right, top, bottom }) => {
    const found: number[] = [];
    for (let y = Math.max(0, Math.round(top)); y < bottom; y += 2)
      for (let x = Math.max(0, Math.round(left)); x < Math.min(w, right); x += 2)
        if ((bare[y * w + x] ?? 0) > 0.8) found.push(light[y * w + x] as number);
    found.sort((a, b) => a - b);
    const at = (share: number) => found[Math.floor(found.length * share)] ?? 0.65;
    return { middle: at(0.55), spread: clamp((at(0.8) - at(0.2)) / 2, 0.022, 0.06) };
  });
}

/** Dark hairs on chins and lips are no shade of the skin below. */
function withoutBeards(bare: Mask, light: Mask, bearded: Mask, { photo: { width: w }, faces }: Study): void {
  for (const [at, { middle }] of tonesOf(light, bare, w, faces).entries()) {
    const { left, right, top, bottom } = faces[at] as Face;
    const [first, last] = [Math.max(0, Math.round((top + bottom) / 2)), bottom + (bottom - top) * 0.3];
    for (let y = first; y < last && y * w < bare.length; y++)
      for (let x = Math.max(0, Math.round(left)); x < Math.min(w, right); x++) {
        const place = y * w + x;
        const dark = smooth(middle * 0.72, middle * 0.62, light[place] as number);
        bare[place] = (bare[place] as number) * (1 - dark * (bearded[place] as number));
      }
  }
}

/**
 * People as an illustrator paints them, in flat colours with clear edges: skin in five tones of its own colour, hair in long locks, cloth in
 * its folds. What differs from the skin below it (eyes, brows, lips, beards, glasses) is drawn over it with a fine brush.
 */
export async function inFlatColours(spotted: People, finer = 1): Promise<Likeness> {
  const people = await withClearSkin(spotted);
  const study = await studyOf(people, { finer, range: 16, rounds: 3, smallFace: 120 });
  const { photo, faces, flow, unit } = study;
  const { width: w, height: h } = photo;
  const own = people.photo.width === w ? people.photo : await resize(people.photo, w, h);
  const [{ hair, skin, head }, marks] = await Promise.all([partsIn(people, study), faceMarks(study)]);
  const wide = faceWidth(study);
  const [light, red, yellow] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  const sharp = new Float32Array(w * h);
  const clear = (part: Mask) => blurred(part, w, h, 1.2 * unit).map((value) => smooth(0.35, 0.65, value));
  const [isSkin, isHair] = [clear(skin), clear(hair)];
  const isCloth = isSkin.map((value, at) => {
    isHair[at] = (isHair[at] as number) * (1 - value);
    return 1 - value - (isHair[at] as number);
  });
  for (let at = 0; at < light.length; at++) {
    [light[at], red[at], yellow[at]] = seen(photo.data, at * 3) as [number, number, number];
    sharp[at] = 0.3 * (light[at] as number) + 0.7 * seen(own.data, at * 3)[0];
  }
  const drawnOn = (draw: (face: Face, wide: number, tall: number) => string) =>
    drawnMask(faces.map((face) => draw(face, face.right - face.left, face.bottom - face.top)).join(''), photo);
  const [noses, bearded, inner] = await Promise.all([
    drawnOn((face, wide) => `<polygon points="${polygon(face, nose)}" stroke="#000" stroke-width="${wide / 20}"/>`),
    drawnOn((face, wide) => {
      const [x, y] = face.points[chin] as Point;
      return `<polygon points="${polygon(face, rings.oval)}"/><circle cx="${x}" cy="${y}" r="${wide * 0.18}"/>`;
    }),
    drawnOn(
      ({ left, right, top, bottom }, wide, tall) =>
        `<ellipse cx="${(left + right) / 2}" cy="${(top + bottom) / 2}" rx="${wide * 0.46}" ry="${tall * 0.42}"/>`,
    ),
  ]);
  const bare = skin.map(
    (cover, at) => cover * cover * (1 - (marks.features[at] as number)) * (1 - 0.8 * (noses[at] as number)),
  );
  withoutBeards(bare, light, bearded, study);
  const [below] = meansOf([light], bare, w, h, wide * 0.03) as [Mask];
  const [skinRed, skinYellow] = meansOf([red, yellow], bare, w, h, wide * 0.5) as [Mask, Mask];
  for (let at = 0; at < bare.length; at++) {
    const [r, y] = [skinRed[at] as number, skinYellow[at] as number];
    // Between peach and olive, and never grey: in few tones, a wall's light would be the colour of somebody's skin.
    const rich = Math.max(leastRich, Math.hypot(r, y));
    const hue = clamp(Math.atan2(y, r), ...hues);
    skinRed[at] = rich * Math.cos(hue);
    skinYellow[at] = rich * Math.sin(hue);
  }
  const tones = tonesOf(below, bare, w, faces);
  const toneAt = (of: 'middle' | 'spread', usual: number) =>
    slowly(w, h, (x, y) => {
      let [sum, all] = [usual * 1e-6, 1e-6];
      for (const [at, { left, right, top, bottom }] of faces.entries()) {
        const far = Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) / (bottom - top);
        const share = 1 / (far ** 6 + 0.01);
        sum += share * (tones[at]?.[of] as number);
        all += share;
      }
      return sum / all;
    });
  const [middles, spreads] = [toneAt('middle', 0.65), toneAt('spread', 0.04)];
  // Eyes and mouths of small faces are some pixels, and stay as they are.
  const small = smooth(170, 90, wide / unit);
  const soft = small && blurred(sharp, w, h, 2.5 * unit);
  const fine =
    soft && small === 1
      ? sharp.map((value, at) => 1.8 * value - 0.8 * (soft[at] as number))
      : along(blurred(sharp, w, h, Math.max(0.6, wide * 0.0035)), flow, w, h, wide * 0.009, { within: isSkin });
  // On dark skin, as on light skin, a beard is half as light.
  const darker = below.map(
    (value, at) => ((isSkin[at] as number) * (value - (fine[at] as number)) * 0.68) / clamp(value, 0.35, 0.8),
  );
  // Stubble and folds of a neck would be scraps: only what is large is a beard.
  const beards = soften(
    darker.map((value) => smooth(0.14, 0.18, value)),
    w,
    h,
    wide * 0.04,
  );
  const locks = along(blurred(sharp, w, h, Math.max(unit, wide * 0.008)), flow, w, h, 22 * unit, {
    stride: 2,
    within: isHair,
  });
  const folds = along(blurred(light, w, h, 2.2 * unit), flow, w, h, 8 * unit, { stride: 2, within: isCloth });
  const [hairLight, hairRed, hairYellow] = meansOf([locks, red, yellow], isHair, w, h, wide * 0.7) as [
    Mask,
    Mask,
    Mask,
  ];
  const off = locks.map((value, at) => Math.abs(value - (hairLight[at] as number)));
  const [hairSpread] = meansOf([off], isHair, w, h, wide * 0.3) as [Mask];
  const data = new Uint8ClampedArray(w * h * 3);
  for (let at = 0; at < light.length; at++) {
    const [bareness, locky, cloth] = [isSkin[at] as number, isHair[at] as number, isCloth[at] as number];
    let [l, a, b] = [0, 0, 0];
    if (cloth > 0) {
      // White cloth has few folds, or a lamp would leave stains on it.
      const fold = folds[at] as number;
      const calm = fold + 0.55 * smooth(0.76, 0.88, fold) * (0.95 - fold);
      l = cloth * (stepped(calm, clothStep) + 0.2 * clothStep);
      a = cloth * 1.2 * (red[at] as number);
      b = cloth * 1.2 * (yellow[at] as number);
    }
    if (locky > 0) {
      const [middle, spread] = [hairLight[at] as number, clamp(hairSpread[at] as number, 0.02, 0.08)];
      let tone = hairTones[0] as number;
      for (let step = 0; step < hairSteps.length; step++)
        tone +=
          ((hairTones[step + 1] as number) - (hairTones[step] as number)) *
          above(locks, at, w, middle + spread * (hairSteps[step] as number));
      l += locky * (middle + tone * spread);
      a += locky * 1.2 * (hairRed[at] as number);
      b += locky * 1.2 * (hairYellow[at] as number);
    }
    if (bareness > 0) {
      const [middle, spread] = [middles[at] as number, spreads[at] as number];
      let tone = skinTones[0] as number;
      for (let step = 0; step < skinSteps.length; step++)
        tone +=
          ((skinTones[step + 1] as number) - (skinTones[step] as number)) *
          above(below, at, w, middle + spread * (skinSteps[step] as number));
      // Shade is warm.
      const rich = 1.05 - 1.3 * tone;
      const [r, y] = [(skinRed[at] as number) * rich + 0.03 * Math.max(0, -tone), (skinYellow[at] as number) * rich];
      const drawn = marks.features[at] as number;
      const shade = darker[at] as number;
      const other = Math.hypot(
        shade,
        1.8 * ((red[at] as number) - (skinRed[at] as number)),
        1.2 * ((yellow[at] as number) - (skinYellow[at] as number)),
      );
      const over = Math.max(
        Math.max(small, smooth(0.045, 0.075, other)) * smooth(0.1, 0.4, drawn),
        smooth(0.04, 0.065, shade) * (noses[at] as number),
        smooth(0.13, 0.17, shade) * smooth(0.4, 0.6, beards[at] as number) * (bearded[at] as number),
        // Also where the mesh is wrong, as on tilted heads.
        smooth(0.13, 0.17, other) * (inner[at] as number),
        head?.[at] ?? 0,
      );
      const own = fine[at] as number;
      const line = middle + (own + (stepped(own, fineStep) - own) * (1 - small) - middle) * (1 + 0.3 * drawn);
      l += bareness * (middle + tone + (line - middle - tone) * over);
      a += bareness * (r + ((red[at] as number) * 1.06 - r) * over);
      b += bareness * (y + ((yellow[at] as number) - y) * over);
    }
    data.set(shown([l, a, b]), at * 3);
  }
  const flat = { data, width: w, height: h };
  return { ...marks, study, photo: flat, skin, hair, contour: contourOf(study, lightOf(flat)) };
}
