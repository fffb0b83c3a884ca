import { clamp, smooth } from '../../art/kit/color.ts';
import { shrunk } from '../../art/kit/scaled.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { blurred } from './lines.ts';
import { faceWidth, type Study } from './study.ts';

/** A picture's colours as the eye tells them apart, each in a plane of its own. */
export interface Planes {
  light: Mask;
  red: Mask;
  yellow: Mask;
}

/** Three close tones, beside a face's middle one, and where one passes into the next, softly. */
const tones = [-0.04, 0, 0.04] as const;
const steps = [-0.032, 0.024] as const;
const border = 0.009;
/** How much is left of the light and shade that lie on a whole face: an illustrator lights faces evenly. */
const leftShade = 0.6;
/** How dark the shade below a chin is, and how far it reaches, in heights of the face. */
const [chinShade, chinReach] = [0.075, 0.13];
/** How much of a photo's own light stays on plain skin, and how much clearer the shade of noses, the whites of eyes, teeth and lips are than in it. */
const [leastOwn, clearer] = [0.5, 0.3];

/** How rich skin is at least, and at most for its light, and between which hues it lies, from red to yellow. */
const [leastRich, mostRich] = [0.08, 0.16];
const hues = [0.74, 0.99] as const;

/** Where a chin ends. */
const chin = 152;
/** Tip, wings and nostrils. */
const nose = [48, 115, 220, 45, 4, 275, 440, 344, 278, 294, 327, 326, 2, 97, 98, 64];

/** The mean of a plane where `cover` is, over some distance, and farther around where there is nothing of it. */
export function meanOf(plane: Mask, cover: Mask, w: number, h: number, far: number): Mask {
  const around = (one: Mask) => {
    const [near, wide] = [soften(one, w, h, far), soften(one, w, h, far * 5)];
    for (let at = 0; at < near.length; at++) near[at] = (near[at] as number) + 0.08 * (wide[at] as number);
    return near;
  };
  const [sums, all] = [around(plane.map((value, at) => value * (cover[at] as number))), around(cover)];
  return sums.map((sum, at) => sum / Math.max(1e-5, all[at] as number));
}

/** What is usual for each face. */
const usualOf = (plane: Mask, bare: Mask, w: number, faces: readonly Face[], by: number) =>
  faces.map(({ left, right, top, bottom }) => {
    const found: number[] = [];
    for (let y = Math.max(0, Math.round(top / by)); y < bottom / by; y++)
      for (let x = Math.max(0, Math.round(left / by)); x < Math.min(w, right / by); x++)
        if ((bare[y * w + x] ?? 0) > 0.8) found.push(plane[y * w + x] as number);
    return found.sort((a, b) => a - b)[found.length >> 1];
  });

/** Dark hairs on chins and lips are no shade of the skin below. Skin in the shade is as rich in colour as in the light. */
function withoutBeards(
  bare: Mask,
  { light, red, yellow }: Planes,
  bearded: Mask,
  w: number,
  faces: Face[],
  by: number,
) {
  const rich = light.map((own, at) => Math.hypot(red[at] as number, yellow[at] as number) / Math.max(0.1, own));
  const [lights, riches] = [light, rich].map((plane) => usualOf(plane, bare, w, faces, by)) as [number[], number[]];
  for (const [at, { left, right, top, bottom }] of faces.entries()) {
    const [usual, usualRich] = [lights[at] ?? 0.65, riches[at] ?? 0.1];
    const last = Math.min(bare.length / w, (bottom + (bottom - top) * 0.3) / by);
    for (let y = Math.max(0, Math.round((top + bottom) / 2 / by)); y < last; y++)
      for (let x = Math.max(0, Math.round(left / by)); x < Math.min(w, right / by); x++) {
        const place = y * w + x;
        const grey = smooth(0.95, 0.75, (rich[place] as number) / usualRich);
        const dark = grey * smooth(0.72, 0.62, (light[place] as number) / usual);
        bare[place] = (bare[place] as number) * (1 - dark * (bearded[place] as number));
      }
  }
}

/** For each place what is usual for the face whose skin lies there. */
function ofNearest(usual: readonly (number | undefined)[], w: number, h: number, faces: readonly Face[], by: number) {
  const out = new Float32Array(w * h);
  for (let y = 0, to = 0; y < h; y++)
    for (let x = 0; x < w; x++, to++) {
      let [sum, all] = [0.65e-6, 1e-6];
      for (const [at, { left, right, top, bottom }] of faces.entries()) {
        const [aside, below] = [(x + 0.5) * by - (left + right) / 2, (y + 0.5) * by - (top + bottom) / 2];
        const far = (aside * aside + below * below) / (bottom - top) ** 2;
        const share = 1 / (far * far * far + 0.01);
        sum += share * (usual[at] ?? 0.65);
        all += share;
      }
      out[to] = sum / all;
    }
  return out;
}

/** A small copy's value between its squares. */
function between(small: Mask, sw: number, u: number, v: number): number {
  const left = Math.floor(u);
  const top = Math.floor(v);
  const at = top * sw + left;
  const beside = left < sw - 1 ? at + 1 : at;
  const down = at + sw < small.length ? sw : 0;
  const upper = (small[at] as number) + ((small[beside] as number) - (small[at] as number)) * (u - left);
  const lower =
    (small[at + down] as number) + ((small[beside + down] as number) - (small[at + down] as number)) * (u - left);
  return upper + (lower - upper) * (v - top);
}

interface Bare {
  skin: Mask;
  /** Eyes, brows and mouths. */
  features: Mask;
  /** A head that is turned away. */
  head: Mask | undefined;
  /** The photo's own light, before anything in it flowed together. */
  sharp: Mask;
}

/**
 * Skin as an illustrator paints it: evenly lit, in three close tones of its own colour, with a soft shade that parts chin and neck. What
 * differs from the skin around it (eyes, brows, lips, beards, glasses, fingers) comes from the photo, in the same even light.
 */
export async function flatSkin(study: Study, planes: Planes, { skin, features, head, sharp }: Bare): Promise<Planes> {
  const { faces, unit, photo } = study;
  const { width: w, height: h } = photo;
  const wide = faceWidth(study);
  // What is told of a whole face, a small copy tells as well.
  const by = clamp(Math.round(wide / 75), 1, 4);
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const small = (plane: Mask) => shrunk(plane, w, h, by);
  const drawnOn = (draw: (face: Face, wide: number, tall: number) => string) => {
    const drawn = faces.map((face) => draw(face, face.right - face.left, face.bottom - face.top)).join('');
    return drawnMask(`<g transform="scale(${1 / by})">${drawn}</g>`, { width: sw, height: sh });
  };
  const oval = (face: Face) => `<polygon points="${polygon(face, rings.oval)}"/>`;
  const [noses, bearded, ovals, lower] = await Promise.all([
    drawnOn((face, wide) => `<polygon points="${polygon(face, nose)}" stroke="#000" stroke-width="${wide / 20}"/>`),
    drawnOn((face, wide) => {
      const [x, y] = face.points[chin] as Point;
      return `${oval(face)}<circle cx="${x}" cy="${y}" r="${wide * 0.18}"/>`;
    }),
    drawnOn(oval),
    drawnOn((face, _, tall) => {
      const [x, y] = [-Math.sin(face.roll), Math.cos(face.roll)].map((way) => way * tall * chinReach);
      return `<g transform="translate(${x} ${y})">${oval(face)}</g>`;
    }),
  ]);
  const own = { light: small(planes.light), red: small(planes.red), yellow: small(planes.yellow) };
  const [cover, drawn] = [small(skin), small(features)];
  const bare = cover.map((value, at) => value ** 2 * (1 - (drawn[at] as number)) * (1 - 0.8 * (noses[at] as number)));
  withoutBeards(bare, own, bearded, sw, faces, by);
  const mean = (plane: Mask, far: number) => meanOf(plane, bare, sw, sh, (wide * far) / by);
  const [below, around, reds, yellows] = [
    mean(own.light, 0.03),
    mean(own.light, 0.16),
    mean(own.red, 0.5),
    mean(own.yellow, 0.5),
  ];
  const middles = ofNearest(usualOf(below, bare, sw, faces, by), sw, sh, faces, by);
  const [gains, tamed] = [new Float32Array(sw * sh), new Float32Array(sw * sh)];
  const shades = soften(lower, sw, sh, (wide * 0.03) / by);
  for (let at = 0; at < gains.length; at++) {
    const [middle, large] = [middles[at] as number, around[at] as number];
    gains[at] = (middle + leftShade * (large - middle)) / Math.max(0.2, large);
    below[at] = (below[at] as number) * (gains[at] as number) - middle;
    shades[at] = chinShade * (shades[at] as number) * (1 - (ovals[at] as number));
    // Between peach and olive, and never grey: in few tones, a wall's light would be the colour of somebody's skin.
    const [red, yellow] = [reds[at] as number, yellows[at] as number];
    const own = Math.hypot(red, yellow);
    const most = Math.max(leastRich, mostRich * middle);
    const rich = clamp(own, leastRich, most);
    // Warm light on brown skin would be a burn.
    tamed[at] = Math.min(1, most / own);
    const hue = clamp(Math.atan2(yellow, red), ...hues);
    reds[at] = rich * Math.cos(hue);
    yellows[at] = rich * Math.sin(hue);
  }
  const fine = blurred(sharp, w, h, Math.max(0.6, wide * 0.003));
  const near = soften(own.light, sw, sh, (wide * 0.05) / by);
  // Of small faces hardly more is known than their pixels.
  const least = Math.max(leastOwn, smooth(250, 110, wide / unit));
  const [light, red, yellow] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < skin.length; at++) {
    if (!skin[at]) continue;
    const u = clamp(((at % w) + 0.5) / by - 0.5, 0, sw - 1);
    const v = clamp((Math.floor(at / w) + 0.5) / by - 0.5, 0, sh - 1);
    const middle = between(middles, sw, u, v);
    // How much lighter a place is than the middle of its face, without what is drawn on it.
    const form = between(below, sw, u, v);
    const drawn = smooth(0.1, 0.5, features[at] as number);
    const sharply = fine[at] as number;
    const onNose = between(noses, sw, u, v);
    const off = sharply - between(near, sw, u, v);
    const brush =
      (sharply + clearer * (drawn * Math.max(0, off) + onNose * (1 - drawn) * clamp(off, -0.03, 0))) *
        between(gains, sw, u, v) -
      middle;
    const tone =
      tones[0] +
      (tones[1] - tones[0]) * smooth(steps[0] - border, steps[0] + border, form) +
      (tones[2] - tones[1]) * smooth(steps[1] - border, steps[1] + border, form) -
      between(shades, sw, u, v);
    const usualRed = between(reds, sw, u, v);
    const usualYellow = between(yellows, sw, u, v);
    const tame = between(tamed, sw, u, v);
    const ownRed = tame * (planes.red[at] as number);
    const ownYellow = tame * (planes.yellow[at] as number);
    const offRed = 1.8 * (ownRed - usualRed);
    const offYellow = 1.2 * (ownYellow - usualYellow);
    const other = Math.sqrt((brush - form) ** 2 + offRed * offRed + offYellow * offYellow);
    const over = Math.max(least, drawn, 0.8 * onNose, smooth(0.03, 0.13, other), head?.[at] ?? 0);
    // Shade is warm.
    const rich = 1.05 - 1.3 * tone;
    const plainRed = usualRed * rich + 0.03 * Math.max(0, -tone);
    const plainYellow = usualYellow * rich;
    light[at] = middle + tone + (brush - tone) * over;
    red[at] = plainRed + (0.96 * ownRed - plainRed) * over;
    yellow[at] = plainYellow + (ownYellow - plainYellow) * over;
  }
  return { light, red, yellow };
}
