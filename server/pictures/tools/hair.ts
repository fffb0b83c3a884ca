import { clamp, smooth } from '../../art/kit/color.ts';
import { ownColours } from '../base/clean-cut.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face } from '../base/faces.ts';
import type { Area, Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { colourAt, shareAt } from './bend.ts';
import { hairMatte } from './bodies/hair-matte.ts';
import { withTails } from './bodies/loose-hair.ts';
import { headsIn } from './bodies/whose-hair.ts';
import { changed, isAlike } from './changed.ts';
import { coloursOf, hazeOf, inHaze, ofHex } from './colours.ts';
import { type Shades, shadesOf } from './dyes.ts';
import { mostTurned, skinOf, tallOf, turned } from './faces/face.ts';
import { strandsOf } from './strands.ts';

interface Dye {
  colour: string;
  /** Another colour towards the ends. */
  ends?: string;
  /** How much more light there is on what shines already. */
  shine: number;
}
interface Growth {
  /** How much farther it stands out, and how much lower it hangs, as shares of now. */
  fuller: number;
  longer: number;
}

/** By the ids of `hairOptions`. */
const looks: Record<number, Dye | Growth> = {
  31001: { colour: '#a45c39', shine: 0.8 },
  31002: { colour: '#d4aa7c', shine: 0.7 },
  31003: { colour: '#171920', shine: 1.4 },
  31004: { colour: '#c4c3c4', shine: 0.6 },
  31005: { colour: '#d99c97', shine: 0.6 },
  31006: { colour: '#5a3b29', ends: '#d6ad80', shine: 0.9 },
  31007: { fuller: 0.2, longer: 0 },
  31008: { fuller: 0.08, longer: 0.45 },
};

/** Where skin shines through white hair, a colour would be paint on the head, and patches where all of it is uncertain. */
function isThin({ data }: Photo, hair: Mask, light: number, skin: number): boolean {
  let [sure, unsure, colour] = [0, 0, 0];
  for (const [at, cover] of hair.entries()) {
    if (cover > 0.8) {
      const [, red, yellow] = seen(data, at * 3);
      colour += Math.hypot(red, yellow);
      sure++;
    } else if (cover > 0.1) unsure++;
  }
  // In a dim room white is grey, and so are faces.
  const isWhite = light > Math.min(0.62, skin * 0.6) && colour < sure * 0.04;
  return unsure > sure * (isWhite ? 0.15 : 0.65);
}

/** Whether hair is as red, green or blue as none is by itself. */
function hasDye({ data }: Photo, hair: Mask): boolean {
  let [reds, yellows, all] = [0, 0, 1];
  for (let at = 0; at < hair.length; at += 7) {
    if ((hair[at] as number) < 0.9) continue;
    const [, red, yellow] = seen(data, at * 3);
    reds += red;
    yellows += yellow;
    all++;
  }
  return reds / all < -0.03 || reds / all > 0.09 || yellows / all < -0.03;
}

/** An old dye has coloured the skin at the hairline as well: that gets its own colour back. */
function withCleanHairline({ data, ...size }: Photo, hair: Mask, face: Face, skin: Seen): Photo {
  const { width: w, height: h } = size;
  const tall = tallOf(face);
  const near = soften(hair, w, h, tall / 9);
  const clean = data.slice();
  for (let at = 0; at < Math.min(hair.length, (face.top + tall * 0.4) * w); at++) {
    const bare = smooth(0.02, 0.12, near[at] as number) * (1 - (hair[at] as number));
    if (!bare) continue;
    const [light, red, yellow] = seen(data, at * 3);
    const share = bare * smooth(0.012, 0.05, red - skin[1]) * smooth(0.35, 0.15, skin[0] - light);
    if (share)
      clean.set(
        shown([light + 0.04 * share, red + (skin[1] - red) * share, yellow + (skin[2] - yellow) * share]),
        at * 3,
      );
  }
  return { ...size, data: clean };
}

const tooDark = 'Choose a photo with more light on the hair.';

/** How red and yellow skin is by day, at most: what is more is the colour of a lamp or the evening sun. */
const byDay = [0.05, 0.055] as const;

/**
 * Gives hair another colour. Its own light and shadow stay; their middle moves to the lightness of the new colour. `people` is
 * whoever is there, where hair ends before what is behind them, and `strange` the hair of others beside it.
 */
export async function dyed(
  photo: Photo,
  face: Face,
  found: Mask,
  look: Dye,
  people = found,
  strange?: Mask,
): Promise<Photo> {
  const { width: w, height: h } = photo;
  // Beside neck and jaw, lines of shadow are taken for hair.
  const all = strange ? found.map((value, at) => value + (strange[at] as number)) : found;
  const thick = soften(all, w, h, tallOf(face) / 18);
  const firm = all.map((value, at) => value * smooth(0.3, 0.5, thick[at] as number));
  const { cover: hair, own: bare } = await hairMatte(photo, firm, people, face);
  if (strange) {
    const [near, beside] = [found, strange].map((mask) => soften(mask, w, h, tallOf(face) / 24)) as [Mask, Mask];
    for (let at = 0; at < hair.length; at++) if ((beside[at] as number) > (near[at] as number)) hair[at] = 0;
  }
  const places = [...hair.keys()].filter((at) => (hair[at] as number) > 0.02);
  const own = new Float32Array(w * h);
  const tints = [new Float32Array(w * h), new Float32Array(w * h)] as const;
  for (const at of places) [own[at], tints[0][at], tints[1][at]] = seen(bare.data, at * 3);
  const lights = Float32Array.from(
    places.filter((at) => (hair[at] as number) > 0.8),
    (at) => own[at] as number,
  ).sort();
  const tall = tallOf(face);
  if (lights.length < tall * tall * 0.07) throw new Refusal('Choose a photo that shows more hair.');
  const [low, middle, high] = [0.1, 0.5, 0.93].map((share) => lights[Math.floor(lights.length * share)]) as Seen;
  const skin = seen(skinOf(photo, face), 0);
  const isStained = hasDye(bare, hair);
  if (isThin(photo, found, middle, skin[0])) throw new Refusal('Choose a photo that shows more hair.');
  // Black hair without a single strand to be seen would be a cap, and on a small head look bald.
  const isDark = high - low < (tall < 80 ? 0.12 : 0.05);
  if (isDark && ofHex(look.ends ?? look.colour)[0] > middle + 0.2) throw new Refusal(tooDark);
  // Dark hair has little light and shade of its own: what there is is spread out.
  const spread = clamp(0.3 / Math.max(0.05, high - low), 0.75, 2.4);
  // It stays darker than the colour on the box, most of all at its roots and where no strands are seen, or it is a wig.
  const darkest = 0.3 + 0.3 * smooth(0.26, 0.1, high - low);
  const filled = own.map((value) => value || middle);
  const calm = soften(filled, w, h, tall / 14);
  const { streaks, lights: strands } = await strandsOf(photo, filled, tall, smooth(0.5, 0.3, middle));

  // Roots show at a hairline, but not where hair ends before a wall.
  const inner = soften(
    hair.map((value, at) => Math.max(value, 1 - (people[at] as number))),
    w,
    h,
    tall / 12,
  );
  // Short hair has its light ends on top.
  const lowest = Math.floor((places[Math.floor(places.length * 0.95)] as number) / w);
  const short = smooth(0.9, 0.5, (lowest - face.top) / tall);

  const haze = hazeOf(coloursOf(photo));
  const [lampRed, lampYellow] = byDay.map((usual, part) =>
    clamp(((skin[part + 1] as number) - usual) * 0.5, 0, 0.035),
  ) as [number, number];

  // Among the pale colours of some photos, and in the dark, rich ones would look pasted in.
  const rich = clamp(0.4 + Math.hypot(skin[1], skin[2]) / 0.08, 0.7, 1) * smooth(0.1, 0.7, skin[0]);

  const [cx, cy] = [(face.left + face.right) / 2, face.top + tall * 0.4];
  const { data } = isStained ? withCleanHairline(photo, hair, face, skin) : { data: photo.data.slice() };
  // In dim light new colours would glow: hair is hardly ever much lighter than the face.
  const dim = clamp(skin[0] / 0.72, 0.62, 1);
  const [from, to] = [look.colour, look.ends ?? look.colour].map(shadesOf) as [Shades, Shades];
  for (const at of places) {
    const down = (Math.floor(at / w) - face.top) / tall;
    const [here, near] = [strands[at] as number, calm[at] as number];
    // Lighter ends begin in single strands, and where the sun would have bleached them.
    const end = clamp(
      smooth(-0.1, 1.1, down) +
        (0.5 + 0.3 * short) * smooth(middle, high, near) +
        (0.35 + 0.25 * short) * (streaks[at] as number) +
        0.1 * short -
        0.1,
    );
    const wanted = (from.light + (to.light - from.light) * end) * dim;
    const isLighter = smooth(0.03, 0.25, wanted - middle);
    // Light hair that is dyed black keeps its locks, or it would be a cap.
    const isDarker = smooth(0.1, 0.35, middle - wanted);
    const kept = 0.14 + 0.12 * isDarker + isLighter * (darkest - 0.16 * smooth(-0.1, 0.8, down));
    const base = wanted + Math.min((middle - wanted) * kept, 0.09);
    const strand =
      ((here - near) * (0.9 + 0.2 * isLighter) + (near - middle)) * spread * (0.55 + 0.5 * base + 0.3 * isDarker);
    const glint = look.shine * clamp((near - middle) * spread * 0.4, 0, 0.1);
    const streak = (streaks[at] as number) * (0.03 + 0.09 * isLighter) * smooth(0.2, 0.6, base);
    const light = clamp(
      base + (strand < 0 ? Math.max(strand, -0.5 * base) : 0.3 * Math.tanh(strand / 0.3)) + glint + streak,
      0.03,
      0.985,
    );
    // Where a dye takes less it is paler, too.
    const taken = rich * (0.35 + 0.65 * clamp(base / wanted));
    const [root, tip] = [from.tint(light), to.tint(light)];
    const lit = isStained ? 0 : 0.8 * smooth(0, 0.35, light);
    // Colours that no hair has by itself are those of the light on it.
    const strange = (tints[0][at] as number) - clamp(tints[0][at] as number, -0.01, 0.06);
    const [l, r, yellow] = inHaze(
      [light, (root[0] + (tip[0] - root[0]) * end) * taken, (root[1] + (tip[1] - root[1]) * end) * taken],
      haze,
    );
    const painted = shown([
      // Black makes no hair lighter.
      to.light < 0.25 ? Math.min(l, here) : l,
      r + lampRed * light + strange * lit + 0.03 * light * isDarker,
      yellow + lampYellow * light + Math.min(0, (tints[1][at] as number) + 0.01) * lit + 0.05 * light * isDarker,
    ]);
    // The old colour of dyed hair is no root.
    const rooted = isStained
      ? 1
      : smooth(0.1, 0.55, inner[at] as number) * (0.5 + 0.5 * smooth(low - 0.12, low + 0.04, here));
    // Black begins as softly on a forehead as the hair did.
    const [x, y] = [(at % w) - cx, Math.floor(at / w) - cy];
    const inward = 1 - tall / 12 / Math.max(tall / 4, Math.hypot(x, y));
    const line =
      isDarker * (1 - smooth(0.05, 0.7, inner[Math.round(cy + y * inward) * w + Math.round(cx + x * inward)] ?? 1));
    const cover = (hair[at] as number) * (1 - isLighter * (1 - rooted)) * (1 - 0.6 * line);
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (data[at * 3 + part] as number) + ((painted[part] as number) - (bare.data[at * 3 + part] as number)) * cover;
  }
  return { ...photo, data };
}

/** The height down to which hair hangs beside the face, leaving out single strands. */
function hangsTo(hair: Mask, { left, right, top }: Face, tall: number, width: number): number {
  const [from, to] = [left - tall * 0.5, right + tall * 0.5];
  const isBeside = (x: number) => (x > from && x < left + tall * 0.1) || (x < to && x > right - tall * 0.1);
  const rows: number[] = [];
  for (let at = 0; at < hair.length; at += 2)
    if ((hair[at] as number) > 0.5 && isBeside(at % width)) rows.push(Math.floor(at / width));
  return Math.max(top + tall * 0.3, rows[Math.floor(rows.length * 0.96)] ?? 0);
}

/** Lays hair over the photo once more, larger. The hairline stays where it is, and so does what hangs over the face. */
function grown(photo: Photo, face: Face, found: Mask, people: Mask, { fuller, longer }: Growth): Photo {
  if (turned(face) > mostTurned) throw new Refusal('Choose a photo that shows the face from the front.');
  const { width: w, height: h } = photo;
  const [tall, across] = [tallOf(face), (face.right - face.left) / 2];
  // Thin lines beside ears, neck and glasses would grow into threads. Single hairs belong to what they stand out of.
  const thick = soften(found, w, h, tall / 9).map((value) => smooth(0.6, 0.85, value));
  const near = soften(thick, w, h, tall / 12);
  const hair = found.map((value, at) => value * smooth(0.02, 0.2, near[at] as number));
  const size = hair.reduce((all, value) => all + value, 0) / tall ** 2;
  if (size < 0.12) throw new Refusal('Choose a photo that shows more hair.');
  const [cx, cy] = [(face.left + face.right) / 2, face.top + tall * 0.35];
  const hairline = face.top - tall * 0.05;
  const end = hangsTo(hair, face, tall, w);
  // Of cropped hair only single strands would hang down, of all that ends above the mouth a helmet.
  if (longer && (size < 0.6 || end < face.top + tall * 0.65)) throw new Refusal('Choose a photo that shows more hair.');
  const times = Math.min(2.3, 1 + (longer * tall) / (end - hairline));
  // Beside a face with short hair are ears: there it only stands out at the top, and less.
  const isShort = end < face.top + tall * 0.75;
  const out = fuller * (isShort ? 0.6 : 1);

  const own = ownColours(photo, hair);
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  let [fresh, strange] = [1, 0];
  for (let at = 0; at < w * h; at++) {
    const [x, y] = [(at % w) - cx, Math.floor(at / w) - cy];
    const far = Math.hypot(x / across, y / (tall * (y < 0 ? 0.45 : 0.7)));
    if (far > 4) continue;
    const wide = 1 + out * smooth(0.95, 1.7, far) * (isShort ? smooth(0.25, -0.75, y / tall) : 1);
    const below = y + cy - hairline;
    const [u, v] = [cx + x / wide, hairline + below / (below > 0 ? times : wide)];
    // Longer hair hangs beside the face. Pulled down less and less towards it, locks would get kinks.
    const beside = times > 1 && below > 0 ? smooth(0.6, 0.95, Math.abs(x) / across) : 1;
    const cover = shareAt(hair, w, u, v) * beside;
    if (cover < 0.01 || (wide === 1 && times === 1)) continue;
    if (cover > 0.5 && (found[at] as number) < 0.3 && y + cy < face.bottom) {
      fresh++;
      if (far > 1.2 && (people[at] as number) > 0.5) strange++;
    }
    colourAt(own, u, v, colour);
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (colour[part] as number) * cover;
  }
  // Over a hat, a hand or a neighbour, hair would be in pieces.
  if (strange > fresh * 0.25) throw new Refusal('Choose a photo that shows more hair.');
  return { ...photo, data };
}

/**
 * Puts what has changed of a part back into its photo: where people are close together, their parts overlap. A head in front
 * is laid whole, over the hair that has grown behind it.
 */
export function lay(part: Photo, before: Photo, photo: Photo, { left, top, width }: Area, front?: Face): void {
  const reach = front ? tallOf(front) * 0.7 : 0;
  const [cx, cy] = front ? [(front.left + front.right) / 2, (front.top + front.bottom) / 2] : [0, 0];
  for (let at = 0; at < part.data.length; at++) {
    const row = Math.floor(at / 3 / width);
    const isHead = reach > 0 && Math.hypot(Math.floor(at / 3) - row * width - cx, row - cy) < reach;
    if (part.data[at] === before.data[at] && !isHead) continue;
    photo.data[((top + row) * photo.width + left) * 3 + at - row * width * 3] = part.data[at] as number;
  }
}

/** In black and white only how light hair is can be seen to change. */
function isOnlyColour({ colour, ends = colour }: Dye): boolean {
  const [, red, yellow] = ofHex(ends);
  return Math.hypot(red, yellow) > 0.09;
}

/** Changes everybody's hair, unless nobody has any that could be changed. */
export const hair: Recipe = async ({ photo, template }) => {
  const look = looks[template];
  if (!look) throw new Error(`There is no hair ${template}.`);
  const whole = await photo.at(2048);
  if ('colour' in look && isOnlyColour(look) && isColourless(whole)) throw new Refusal('Choose a photo in color.');
  const result = { ...whole, data: whole.data.slice() };
  let refusal: Refusal | undefined;
  const heads = await headsIn(photo, 2048);
  // The largest heads are in front.
  for (const { photo: near, face, hair: found, strange, people, area } of heads.toReversed()) {
    try {
      if ('colour' in look) {
        const all = withTails(near, found, people, tallOf(face));
        const outline = people.map((value, at) => Math.max(value, all[at] as number));
        lay(await dyed(near, face, all, look, outline, strange), near, result, area);
      } else lay(grown(near, face, found, people, look), near, result, area, face);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      // One of several friends alone would look like a mistake.
      if (error.message === tooDark && tallOf(face) > tallOf((heads[0] as (typeof heads)[0]).face) * 0.6) throw error;
      refusal = error;
    }
  }
  if (refusal && isAlike(whole, result)) throw refusal;
  return changed(whole, result, 'Choose a photo that shows more hair.');
};
