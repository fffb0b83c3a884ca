import { clamp, linearOfByte, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { ovalOf } from '../base/heads.ts';
import { lightness, soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from './frame.ts';

/** How much stays of what a flash has made brighter than the middle of a face. */
const rest = 0.55;
/** Skin that is lighter than this is burnt. Dark skin shines beautifully. */
const burnt = 0.78;

/** No face is lighter than this, all in all. */
const pale = 0.84;

/** The value below which a share of them lies. */
const levelOf = (values: number[], share: number) =>
  values.sort((a, b) => a - b)[Math.floor(values.length * share)] ?? 0;

/** Where a face lies, with a little around it. */
function placeOf({ left, right, top, bottom }: Face, { photo: { width, height } }: People) {
  const tall = bottom - top;
  const [cx, cy, a, b] = [(left + right) / 2, top * 0.54 + bottom * 0.46, (right - left) * 0.62, tall * 0.68];
  const [x0, y0] = [Math.max(0, Math.floor(cx - a)), Math.max(0, Math.floor(cy - b))];
  const [w, h] = [Math.min(width, Math.ceil(cx + a)) - x0, Math.min(height, Math.ceil(cy + b)) - y0];
  return { cx, cy, a, b, x0, y0, w, h, tall };
}

function calmFace(data: Uint8ClampedArray, people: People, face: Face): void {
  const { photo, mask } = people;
  const { cx, cy, a, b, x0, y0, w, h, tall } = placeOf(face, people);
  const lights: number[] = [];
  const reds: number[] = [];
  const yellows: number[] = [];
  const step = Math.max(1, Math.round(tall / 60));
  for (let y = Math.max(0, Math.round(cy - b * 0.5)); y < Math.min(photo.height, cy + b * 0.5); y += step)
    for (let x = Math.max(0, Math.round(cx - a * 0.5)); x < Math.min(photo.width, cx + a * 0.5); x += step) {
      if ((mask[y * photo.width + x] as number) < 0.9) continue;
      const own = seen(photo.data, (y * photo.width + x) * 3);
      lights.push(own[0]);
      reds.push(own[1]);
      yellows.push(own[2]);
    }
  if (levelOf(lights, 0.9) < burnt) return;
  const middle = Math.min(pale, levelOf(lights, 0.5));
  // Where much of a face has lost its colour, the rest tells it.
  const [warm, golden] = [levelOf(reds, 0.65), levelOf(yellows, 0.65)];
  // Eyes, brows, teeth and beards have a light of their own: that of the skin around them counts.
  const light = new Float32Array(w * h);
  const skin = new Float32Array(w * h);
  const [mouthX, mouthY] = face.points[13] as Point;
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const from = (y + y0) * photo.width + x + x0;
      const red = linearOfByte[photo.data[from * 3] as number] as number;
      const green = linearOfByte[photo.data[from * 3 + 1] as number] as number;
      const blue = linearOfByte[photo.data[from * 3 + 2] as number] as number;
      const own = Math.cbrt(0.25 * red + 0.66 * green + 0.09 * blue);
      const far = Math.hypot((x + x0 - cx) / a, (y + y0 - cy) / b);
      const lips = Math.hypot((x + x0 - mouthX) / (tall * 0.24), (y + y0 - mouthY) / (tall * 0.11));
      light[at] = own;
      skin[at] =
        smooth(1, 0.8, far) *
        smooth(middle * 0.55, middle * 0.78, own) *
        smooth(0.8, 1.1, lips) *
        (mask[from] as number);
    }
  const near = soften(skin, w, h, tall / 16);
  const shine = soften(
    skin.map((share, at) => share * (light[at] as number)),
    w,
    h,
    tall / 16,
  );
  const placeIn = ovalOf(face);
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const around = (shine[at] as number) / Math.max(0.02, near[at] as number);
      const over = around - middle;
      // More than that is the sun on one side of a face.
      const hot = smooth(burnt, 0.9, around) * smooth(0.3, 0.14, over);
      const far = Math.hypot((x + x0 - cx) / a, (y + y0 - cy) / b);
      const share = smooth(1, 0.7, far) * smooth(0.02, 0.3, near[at] as number);
      const bare = share * (skin[at] as number);
      if (share === 0 || (hot === 0 && bare === 0)) continue;
      const to = ((y + y0) * photo.width + x + x0) * 3;
      const [own, red, yellow] = seen(photo.data, to);
      const less = over > 0 ? (over * (1 - rest) * hot) / around : 0;
      const spot = Math.max(0, own - around) * 0.25 * hot;
      const place = placeIn(x + x0, y + y0);
      // Beside a face is grey hair.
      const aside = Math.sqrt(Math.max(0, place.far ** 2 - place.down ** 2));
      // Burnt skin has lost its colour, and hot cheeks have too much of it.
      const lost = 0.7 * bare * hot * smooth(0.01, 0.12, own - middle) * smooth(0.52, 0.46, aside);
      const flushed = red > warm * 1.25 ? 0.4 * bare : 0;
      const made = shown([
        clamp(own * (1 - less * share) - spot * bare),
        red + (warm - red) * lost + (warm * 1.25 - red) * flushed,
        yellow + (golden - yellow) * lost,
      ]);
      data[to] = made[0];
      data[to + 1] = made[1];
      data[to + 2] = made[2];
    }
}

/** Takes back what a flash did to faces, foreheads that shine and hot cheeks: no other place has such a light. */
export function withoutFlash(people: People): People {
  const data = people.photo.data.slice();
  for (const face of people.faces) calmFace(data, people, face);
  return { ...people, photo: { ...people.photo, data } };
}

/** How light white cloth is in a photo with enough light, and the lightest that skin gets to be by it. */
const [white, fair] = [0.93, 0.64];

/**
 * Whom a flash only reached weakly, with the light that was missing. Skin can't tell it, or dark skin would get lighter: pale cloth in
 * the same light does.
 */
export function fullyLit(people: People): People {
  const { photo, mask, faces } = people;
  const [cloth, skin] = [[], []] as [number[], number[]];
  let all = 0;
  for (let at = 0; at < mask.length; at += 11) {
    if ((mask[at] as number) < 0.9) continue;
    all++;
    const [light, red, yellow] = seen(photo.data, at * 3);
    if (light > 0.6 && Math.hypot(red, yellow) < 0.05 * light) cloth.push(light);
  }
  if (cloth.length < all * 0.06) return people;
  for (const { left, right, top, bottom } of faces)
    for (let y = Math.round(top * 0.8 + bottom * 0.2); y < top * 0.2 + bottom * 0.8; y += 3)
      for (let x = Math.round(left * 0.8 + right * 0.2); x < left * 0.2 + right * 0.8; x += 3)
        if ((mask[y * photo.width + x] ?? 0) > 0.9) skin.push(seen(photo.data, (y * photo.width + x) * 3)[0]);
  const face = levelOf(skin, 0.5);
  const wanted = Math.min(fair, face * Math.min(1.22, white / levelOf(cloth, 0.8)));
  if (!face || wanted < face * 1.02) return people;
  const power = Math.log(wanted) / Math.log(face);
  // Black hair stays black, and skin gets lighter, not redder.
  const lights = Float32Array.from(
    { length: 256 },
    (_, light) => light + (255 * (light / 255) ** power - light) * smooth(15, 100, light),
  );
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const light = lightness(data, at);
    const more = (lights[Math.round(light)] as number) - light;
    for (let part = at; part < at + 3; part++) data[part] = (data[part] as number) + more;
  }
  return { ...people, photo: { ...photo, data } };
}

/** Whether people were in the dark themselves, and all around them: in daylight they would be the only ones without any of it. */
export function isDim({ photo, mask }: People): boolean {
  const [own, around] = [[], []] as [number[], number[]];
  for (let at = 0; at < mask.length; at += 7) {
    const cover = mask[at] as number;
    if (cover > 0.9) own.push(lightness(photo.data, at * 3));
    else if (cover < 0.05) around.push(lightness(photo.data, at * 3));
  }
  return levelOf(own, 0.95) < 130 && levelOf(around, 0.5) < 50;
}

/** How light faces are, and how much lighter one of their sides is than the other. */
function sidesOfFaces({ photo: { width, height, data }, faces }: People): { skin: number; uneven: number } {
  let [skin, uneven] = [0, 0];
  for (const { left, right, top, bottom } of faces) {
    const [cx, cy, a, b] = [(left + right) / 2, (top + bottom) / 2, (right - left) / 2, (bottom - top) / 2];
    const sides: [number[], number[]] = [[], []];
    const step = Math.max(1, Math.round(b / 40));
    for (let y = Math.max(0, Math.round(cy - b)); y < Math.min(height, cy + b); y += step)
      for (let x = Math.max(0, Math.round(cx - a)); x < Math.min(width, cx + a); x += step) {
        const across = (x - cx) / a;
        if (Math.abs(across) < 0.2 || Math.hypot(across, (y - cy) / b) > 0.95) continue;
        sides[across < 0 ? 0 : 1].push(seen(data, (y * width + x) * 3)[0]);
      }
    const [one, other] = [levelOf(sides[0], 0.6), levelOf(sides[1], 0.6)];
    skin += (one + other) / 2 / faces.length;
    uneven += Math.abs(one - other) / faces.length;
  }
  return { skin, uneven };
}

/** The most by which the sides of faces differ in the light of a flash. */
const even = 0.05;

/**
 * Whether a flash beside the lens lit these people: no side of their faces is darker than the other, and what is around them is darker
 * than they are. Only a photo that still has its own place tells.
 */
export function isFlashed(people: People): boolean {
  const { photo, mask, faces } = people;
  const { width, height, data } = photo;
  if (!faces.length) return false;
  const { skin, uneven } = sidesOfFaces(people);
  if (uneven > even) return false;
  const around: number[] = [];
  const [highest, lowest] = [Math.min(...faces.map(({ top }) => top)), Math.max(...faces.map(({ bottom }) => bottom))];
  for (let y = Math.max(0, Math.round(highest)); y < Math.min(height, lowest); y += 5)
    for (let x = 0; x < width; x += 5)
      if ((mask[y * width + x] as number) < 0.05) around.push(seen(data, (y * width + x) * 3)[0]);
  return levelOf(around, 0.25) < skin * 0.6;
}
