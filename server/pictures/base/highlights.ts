import { smooth } from '../../art/kit/color.ts';
import type { Face, Point } from './faces.ts';
import { ovalOf } from './heads.ts';
import { isWithin, rings } from './mesh.ts';
import type { Mask, Photo } from './photo.ts';
import { middleOf, soften } from './planes.ts';
import { seen, shown } from './seen.ts';

/** Skin shines below this. Dark skin does so beautifully. */
const shining = 0.74;
/** How much lighter than the middle of a face its highlights are in soft light. */
const usual = 0.08;

/** Above `most`, light gives way, and never gets farther than `room` beyond it. */
const rolledOff = (light: number, most: number, room: number) =>
  light > most ? most + room * (1 - Math.exp((most - light) / room)) : light;

function calm(data: Photo['data'], photo: Photo, people: Mask, face: Face): void {
  const tall = face.bottom - face.top;
  const [x0, y0] = [Math.max(0, Math.floor(face.left - tall / 8)), Math.max(0, Math.floor(face.top - tall / 8))];
  const w = Math.min(photo.width, Math.ceil(face.right + tall / 8)) - x0;
  const h = Math.min(photo.height, Math.ceil(face.bottom + tall / 8)) - y0;
  if (w < 8 || h < 8) return;
  const placeIn = ovalOf(face);
  const others = [rings.lips, ...rings.eyes].map((ring) => ring.map((at) => face.points[at] as Point));
  const [skin, light, features] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  const [lights, reds, yellows] = [[], [], []] as [number[], number[], number[]];
  let brightest = 0;
  for (let at = 0; at < skin.length; at++) {
    const [x, y] = [x0 + (at % w), y0 + Math.floor(at / w)];
    const from = y * photo.width + x;
    const inside = smooth(0.6, 0.52, placeIn(x, y).far) * (people[from] as number);
    if (inside === 0) continue;
    if (others.some((ring) => isWithin(ring, x, y))) {
      features[at] = inside;
      continue;
    }
    const own = seen(photo.data, from * 3);
    [skin[at], light[at]] = [inside, own[0]];
    if (inside < 0.9) continue;
    brightest = Math.max(brightest, own[0]);
    lights.push(own[0]);
    if (own[0] > 0.3 && own[0] < shining) {
      reds.push(own[1]);
      yellows.push(own[2]);
    }
  }
  const most = Math.max(shining, middleOf(lights) + usual);
  if (brightest < most || reds.length < lights.length * 0.2) return;
  const [red, yellow] = [middleOf(reds), middleOf(yellows)];
  const rich = Math.hypot(red, yellow);
  const near = soften(skin, w, h, tall / 6);
  const around = soften(
    skin.map((share, at) => share * (light[at] as number)),
    w,
    h,
    tall / 6,
  );
  const cover = soften(skin, w, h, tall / 120);
  const blurred = soften(light, w, h, tall / 50);
  const inner = soften(skin, w, h, tall / 50);
  const rough = soften(
    light.map((own, at) =>
      (inner[at] as number) > 0.95 ? Math.abs(own - (blurred[at] as number)) * (skin[at] as number) : 0,
    ),
    w,
    h,
    tall / 20,
  );
  const lowered = new Float32Array(skin.length);
  for (let at = 0; at < skin.length; at++) {
    const share = Math.min(skin[at] as number, cover[at] as number);
    if (share === 0) continue;
    const to = ((y0 + Math.floor(at / w)) * photo.width + x0 + (at % w)) * 3;
    const [own, ownRed, ownYellow] = seen(photo.data, to);
    // A whole cheek in the sun comes down as one, and keeps its form.
    const wide = (around[at] as number) / Math.max(0.02, near[at] as number);
    const off = own - wide;
    const spot = (off - rolledOff(off, 0.05, 0.07)) * smooth(most - 0.1, most + 0.15, own);
    const lower = off - spot + rolledOff(wide, most, 0.12);
    const made = own + (rolledOff(lower, most, 0.1) - own) * share;
    // Where light has burnt skin, its colour is lost as well. White beards are rough.
    const burnt = smooth(-0.08, 0.1, own - most) * smooth(0.055, 0.03, rough[at] as number);
    const lost = 0.75 * share * burnt * smooth(1, 0.4, Math.hypot(ownRed, ownYellow) / rich);
    if (lost === 0 && made === own) continue;
    lowered[at] = made - own;
    data.set(shown([made, ownRed + (red - ownRed) * lost, ownYellow + (yellow - ownYellow) * lost]), to);
  }
  // Eyes and lips get as much darker as the skin around them, or they are lost in it.
  const [sum, all] = [soften(lowered, w, h, tall / 12), soften(skin, w, h, tall / 12)];
  for (let at = 0; at < features.length; at++) {
    const by = ((sum[at] as number) / Math.max(0.05, all[at] as number)) * (features[at] as number);
    if (by > -0.002) continue;
    const to = ((y0 + Math.floor(at / w)) * photo.width + x0 + (at % w)) * 3;
    const [own, ownRed, ownYellow] = seen(photo.data, to);
    data.set(shown([own + by, ownRed, ownYellow]), to);
  }
}

/** Small spots that the sun or a lamp has burnt on faces, in the tones of the skin around them: in less light they would be cream. */
export function withSoftHighlights(photo: Photo, people: Mask, faces: readonly Face[]): Photo {
  const data = photo.data.slice();
  for (const face of faces) calm(data, photo, people, face);
  return { ...photo, data };
}
