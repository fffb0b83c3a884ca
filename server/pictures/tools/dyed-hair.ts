import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import { dyeBeard } from './beard.ts';
import { hairMatte } from './bodies/hair-matte.ts';
import { hazeOf, inHaze, ofHex } from './colours.ts';
import { shadesOf } from './dyes.ts';
import { skinOf, tallOf } from './faces/face.ts';
import { strandsOf } from './strands.ts';

export const tooDark = 'Choose a photo with more light on the hair.';
export const tooFar = 'Choose a photo in which the face is larger.';
/** Also said to those who have none. */
export const tooShort = 'This works with longer hair. Choose another photo.';

export interface Dye {
  colour: string;
  /** Another colour towards the ends. */
  ends?: string;
}

type Tint = readonly [red: number, yellow: number];

/** What hair has been like so far. */
interface Before {
  /** Its light from the darkest to the brightest locks. */
  low: number;
  middle: number;
  high: number;
  tint: Tint;
  /** Whether it is as red, green or blue as none is by itself. */
  isStained: boolean;
  /** Whether skin shines through white hair: a colour would be paint on the head, and patches where all of it is uncertain. */
  isThin: boolean;
}

/** No skin is blue or green: what hair has of that is light, too. */
const isInColouredLight = (skin: Seen) => skin[1] < 0 || skin[2] < -0.02;

function hairBefore({ data }: Photo, hair: Mask, found: Mask, skin: Seen, tall: number): Before {
  const lights: number[] = [];
  let [reds, yellows, colour, unsure] = [0, 0, 0, 0];
  for (let at = 0; at < hair.length; at += 5) {
    const cover = found[at] as number;
    if (cover > 0.1 && cover <= 0.8) unsure++;
    if ((hair[at] as number) <= 0.8) continue;
    const [light, red, yellow] = seen(data, at * 3);
    lights.push(light);
    reds += red;
    yellows += yellow;
    colour += Math.hypot(red, yellow);
  }
  const count = lights.length;
  if (count * 5 < tall * tall * 0.07) throw new Refusal(tooShort);
  lights.sort((a, b) => a - b);
  const [low, middle, high] = [0.1, 0.5, 0.93].map((share) => lights[Math.floor(count * share)]) as Seen;
  // In a dim room white is grey, and so are faces.
  const isWhite = middle > Math.min(0.62, skin[0] * 0.6) && colour < count * 0.04;
  return {
    ...{ low, middle, high, tint: [reds / count, yellows / count] },
    isStained: !isInColouredLight(skin) && (reds / count < -0.03 || reds / count > 0.09 || yellows / count < -0.03),
    isThin: unsure > count * (isWhite ? 0.4 : 1.2) || (isWhite && count * 5 < tall * tall * 0.3),
  };
}

/**
 * An old dye has coloured the skin at the hairline as well: that gets its own colour back. `own` is the photo with hair's own
 * colours, which are no part of that skin.
 */
function withCleanHairline(
  { data, width: w, height: h }: Photo,
  own: Photo,
  hair: Mask,
  face: Face,
  skin: Seen,
  dye: Tint,
): Photo['data'] {
  const tall = tallOf(face);
  const near = soften(hair, w, h, tall / 9);
  const way = [dye[0] - skin[1], dye[1] - skin[2]] as const;
  const long = Math.max(0.01, Math.hypot(...way));
  const clean = data.slice();
  const behind = [0, 0, 0];
  for (let at = 0; at < Math.min(hair.length, (face.top + tall * 0.4) * w); at++) {
    const bare = 1 - (hair[at] as number);
    const beside = smooth(0.02, 0.12, near[at] as number);
    if (bare < 0.1 || !beside) continue;
    for (let part = 0; part < 3; part++) {
      const lock = own.data[at * 3 + part] as number;
      behind[part] = clamp((lock + ((data[at * 3 + part] as number) - lock) / bare) / 255) * 255;
    }
    const [light, red, yellow] = seen(behind, 0);
    const dyed = ((red - skin[1]) * way[0] + (yellow - skin[2]) * way[1]) / long;
    const share = beside * smooth(0.012, 0.05, dyed) * smooth(0.35, 0.15, skin[0] - light);
    if (!share) continue;
    const skinned = shown([light + 0.04 * share, red + (skin[1] - red) * share, yellow + (skin[2] - yellow) * share]);
    for (let part = 0; part < 3; part++)
      clean[at * 3 + part] =
        (data[at * 3 + part] as number) + ((skinned[part] as number) - (behind[part] as number)) * bare;
  }
  return clean;
}

/** How red and yellow skin is by day: what differs is the colour of a lamp or the evening sun. */
const byDay = [0.045, 0.055] as const;

/** Hair as finely as the photo shows it, without that of others. */
export async function matteOf(photo: Photo, face: Face, found: Mask, people: Mask, strange?: Mask) {
  const { width: w, height: h } = photo;
  const tall = tallOf(face);
  const all = found.slice();
  if (strange) for (let at = 0; at < all.length; at++) all[at] = (all[at] as number) + (strange[at] as number);
  // Beside neck and jaw, lines of shadow are taken for hair. A thin lock at the far side of a head lies before the wall.
  const [thick, taken] = [soften(all, w, h, tall / 18), soften(people, w, h, tall / 18)];
  for (let at = 0; at < all.length; at++) {
    const [near, wall] = [thick[at] as number, 1 - (taken[at] as number)];
    all[at] =
      (all[at] as number) * Math.max(smooth(0.3, 0.5, near), smooth(0.15, 0.35, wall) * smooth(0.08, 0.2, near));
  }
  const matte = await hairMatte(photo, all, people, face);
  if (strange?.some((value) => value > 0)) {
    const [near, beside] = [soften(found, w, h, tall / 24), soften(strange, w, h, tall / 24)];
    for (let at = 0; at < all.length; at++) if ((beside[at] as number) > (near[at] as number)) matte.cover[at] = 0;
  }
  // What hangs together with no head is a piece of the wall.
  const there = Uint8Array.from(matte.cover, (value) => Number(value > 0.05));
  for (const piece of pieces(there, w))
    if (piece.length < tall * tall * 0.01) for (const at of piece) matte.cover[at] = 0;
  return matte;
}

/** How well hair can be told from what is beside it, along its whole edge. */
function contrastAround(hair: Mask, contrast: Mask): number {
  let [sum, count] = [0, 1e-6];
  for (let at = 0; at < hair.length; at++) {
    if ((hair[at] as number) < 0.1 || (hair[at] as number) > 0.9) continue;
    sum += contrast[at] as number;
    count++;
  }
  return sum / count;
}

/** How light hair is around each place, as far as `wide`, whatever its locks are. */
function regionsOf(lights: Mask, hair: Mask, middle: number, { width: w, height: h }: Photo, wide: number): Mask {
  const there = soften(hair, w, h, wide);
  const own = lights.map((light, at) => (light - middle) * (hair[at] as number));
  return soften(own, w, h, wide).map((off, at) => middle + off / Math.max(0.001, there[at] as number));
}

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
  const tall = tallOf(face);
  const { cover: hair, own: bare, contrast } = await matteOf(photo, face, found, people, strange);
  const skin = seen(skinOf(photo, face), 0);
  const { low, middle, high, tint, isStained, isThin } = hairBefore(bare, hair, found, skin, tall);
  if (isThin) throw new Refusal(tooShort);
  const lighter = ofHex(look.ends ?? look.colour)[0] - middle;
  // Black hair that is blond in a few pixels is a cap or foil, and red it is a wig.
  if (tall < 62 && lighter > (tall < 55 ? 0.2 : 0.5)) throw new Refusal(tooFar);
  // Where a photo shows nothing but black, light hair would be a cap, and before the night nobody sees where it ends.
  const isFlat = high - low < 0.4 * Math.min(0.21, middle) || middle < 0.1;
  if (lighter > 0.07 && (high < 0.14 || (isFlat && contrastAround(hair, contrast) < 80))) throw new Refusal(tooDark);
  // The fewer strands are seen, the less lighter hair gets, and the more of them are drawn.
  const flat = smooth(0.24, 0.1, high - low);
  const most = middle + 0.05 + Math.max(1.7 * (high - low), 0.6 * lighter);

  const lights = new Float32Array(w * h).fill(middle);
  // Roots show at the hairline of a face, but not where hair ends before a wall, a hat or clothes.
  const [cx, cy] = [(face.left + face.right) / 2, face.top + tall * 0.4];
  const across = (face.right - face.left) / 2;
  const ends = new Float32Array(w * h);
  const counts = new Uint32Array(h);
  let all = 0;
  for (let at = 0; at < ends.length; at++) {
    const cover = hair[at] as number;
    const [x, y] = [((at % w) - cx) / across, (Math.floor(at / w) - cy) / tall];
    const isFace = smooth(1.4, 1.2, Math.hypot(x, y / 0.5)) * smooth(0.4, 0.2, y);
    ends[at] = Math.max(cover, 1 - (people[at] as number) * isFace);
    if (cover <= 0.02) continue;
    lights[at] = seen(bare.data, at * 3)[0];
    const row = Math.floor(at / w);
    counts[row] = (counts[row] as number) + 1;
    all++;
  }
  const [thick, inner, deep] = [
    soften(hair, w, h, tall / 7),
    soften(ends, w, h, tall / 12),
    soften(ends, w, h, tall / 5),
  ];
  // At its edges, skin and walls shine through hair: there it has the light of the locks beside.
  const inside = hair.map((cover, at) => cover * smooth(0.55, 0.95, inner[at] as number) + 0.002 * cover);
  const calm = regionsOf(lights, inside, middle, photo, tall / 14);
  const region = regionsOf(lights, inside, middle, photo, tall / 5);
  // Black locks beside blond ones are those of a neighbour whose face isn't there.
  const locks = middle > 0.55 ? regionsOf(lights, hair, middle, photo, tall / 15) : undefined;
  const { streaks, lights: strands } = await strandsOf(photo, lights, hair, tall, smooth(0.5, 0.3, middle));
  // Short hair has its light ends on top.
  let lowest = h - 1;
  for (let below = 0; lowest > 0 && below <= all * 0.05; lowest--) below += counts[lowest] as number;
  const short = smooth(0.9, 0.5, (lowest - face.top) / tall);
  const onTop = 0.4 * smooth(1.1, 0.75, (lowest - face.top) / tall);
  // Of a bob much more hangs down than sideburns are.
  const hanging = counts.subarray(Math.max(0, Math.round(face.top + tall * 0.3))).reduce((sum, row) => sum + row, 0);
  const sideburns = short * smooth(0.14, 0.09, hanging / Math.max(1, all));
  const long = smooth(0.1, 0.45, hanging / Math.max(1, all));

  const haze = hazeOf(photo);
  // In greenish light, plain blond would be salmon.
  const lampRed = clamp((skin[1] - byDay[0]) * 0.6, -0.022, 0.02);
  const lampYellow = clamp((skin[2] - byDay[1]) * 0.4, 0, 0.02);
  // Among the pale colours of some photos, and in the dark, rich ones would look pasted in.
  const rich = clamp(0.4 + Math.hypot(skin[1], skin[2]) / 0.08, 0.7, 1) * smooth(0, 0.55, skin[0]);
  const data = isStained ? withCleanHairline(photo, bare, hair, face, skin, tint) : photo.data.slice();
  // In dim light new colours would glow: hair is hardly ever much lighter than the face.
  const isLamp = isInColouredLight(skin);
  const dim = clamp(skin[0] / 0.72, 0.62, 1) * (isLamp ? 0.88 : 1);
  const [from, to] = [shadesOf(look.colour), shadesOf(look.ends ?? look.colour)];
  // Blue or green hair has no locks in colours of its own: what black kept of their light would be grey.
  const isBlue = isStained && Math.min(...tint) < -0.03;
  // On black hair only the blue in a black dye is seen; in a dark room it would glow.
  const isBlack = to.light < 0.25 ? (isBlue ? 1 : smooth(0.4, 0.2, middle)) * smooth(0.4, 0.7, skin[0]) : 0;
  const sheen = 1 + 0.3 * isBlack;
  // Grey and black have something of the brown below them, or grey is blue in warm light.
  const grey = smooth(0.05, 0.02, Math.hypot(...to.tint(to.light)));
  const left = isStained ? 0 : (to.light > 0.4 ? 0.5 : 0.25) * grey;
  const silver = to.light > 0.4 ? grey * smooth(0.5, 0.65, middle) : 0;
  const isDarkHair = smooth(0.12, 0.28, skin[0] - middle);
  for (let at = 0; at < ends.length; at++) {
    if ((hair[at] as number) <= 0.02) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const down = (y - face.top) / tall;
    const near = calm[at] as number;
    const here = near + ((strands[at] as number) - near) * smooth(0.45, 0.95, inner[at] as number);
    // Below a blue lamp, single strands would be white wires.
    const streaked = (streaks[at] as number) * (isLamp ? 0.25 : 1);
    // Lighter ends begin in single strands, and where the sun would have bleached them.
    const end = clamp(
      smooth(-0.1, 1.1, down) +
        (0.5 + 0.3 * short) * smooth(middle, high, near) +
        (0.35 + 0.25 * short) * streaked +
        0.1 * short +
        onTop * smooth(0.05, -0.3, down) -
        0.1,
    );
    const onBox = from.light + (to.light - from.light) * end;
    // A pale dye only changes the colour of hair that is as pale already.
    const pale = smooth(0.55, 0.7, onBox) * (middle - 0.06);
    const wanted = Math.max(Math.min(onBox * dim, most), pale);
    const isLighter = smooth(0.03, 0.25, wanted - middle);
    const isDarker = smooth(0.1, 0.35, middle - wanted);
    // No dye hides all of what was there, least of all at the roots.
    const kept = 0.1 + 0.5 * isBlack + 0.12 * isLighter;
    const base = wanted + Math.min((middle - wanted) * kept, isBlue ? 0.04 : 0.09);
    // Hair keeps its own light and shade, as much of it as hair of the new colour has. Light ends take the dye as well.
    const even = near - 0.6 * Math.max(0, (region[at] as number) - middle);
    const gain = clamp(((0.2 + 0.3 * base) / Math.max(0.05, high - low)) ** 0.7, 0.45, 1.7);
    // Where hardly any light falls, bleached hair is as dark as any: it would be a lump of cloth.
    const dark = isLighter * base * (clamp(near / middle) ** 0.8 - 1);
    const shade =
      Math.min((even - middle) * gain, dark) +
      (here - near) * 1.35 * Math.max(gain, 0.8) +
      (0.04 + 0.02 * flat) * isLighter * streaked;
    const room = shade < 0 ? 0.85 * base : 0.97 - base;
    const light = base + room * Math.tanh(shade / room);
    // Where a dye takes less it is paler, too.
    const taken = rich * sheen * (0.6 + 0.4 * clamp(base / wanted));
    const [root, tip] = [from.tint(light), to.tint(light)];
    const tints = seen(bare.data, at * 3);
    // The tint of a dark lock would be far too much on a light one.
    const lit = isStained ? 0 : 0.8 * smooth(0, 0.35, light) * Math.min(1, (1.3 * tints[0]) / light);
    // Colours that no hair has by itself are those of the light on it.
    const lamp = tints[1] - clamp(tints[1], -0.01, 0.06);
    const veiled = inHaze(
      [
        light,
        (root[0] + (tip[0] - root[0]) * end) * taken + left * clamp(tints[1], 0, 0.06),
        (root[1] + (tip[1] - root[1]) * end) * taken + left * clamp(tints[2], 0, 0.08),
      ],
      haze,
    );
    let red = veiled[1] + lampRed * light + lamp * lit + 0.01 * light * isDarker;
    let yellow = veiled[2] + lampYellow * light + Math.min(0, tints[2] + 0.01) * lit + 0.01 * light * isDarker;
    // With the yellow of blond hair alone, silver is mint green.
    yellow += (Math.min(yellow, 0.022) - yellow) * silver;
    red += (Math.max(red, 0.3 * yellow, 0) - red) * silver;
    // Black makes no hair lighter.
    const lightest = to.light < 0.25 ? here + 0.05 + 0.05 * isBlack : 1;
    const painted = shown([Math.min(veiled[0], lightest), red, yellow]);
    // The old colour of dyed hair is no root.
    // Cropped hair has no line where it begins: skin shows more and more.
    const isCropped = smooth(80, 45, contrast[at] as number);
    const begun = smooth(0.1, 0.55, inner[at] as number);
    const rooted = isStained ? 1 : begun + (smooth(0.5, 0.9, deep[at] as number) - begun) * isCropped;
    // Black begins as softly on a forehead as the hair did.
    let line = 0;
    if (isDarker && !isStained) {
      const inward = 1 - tall / 12 / Math.max(tall / 4, Math.hypot(x - cx, y - cy));
      const behind = Math.round(cy + (y - cy) * inward) * w + Math.round(cx + (x - cx) * inward);
      line = isDarker * (1 - smooth(0.05, 0.7, inner[behind] ?? 1));
    }
    // Skin in the shade of a fringe has some of its colour: lighter than it was, it would be painted.
    const told = hair[at] as number;
    // Around light hair that gets dark, the faintest cover would be smoke.
    const own = isStained
      ? told
      : told + (smooth(0.15, 0.75, told) - told) * Math.max(isLighter * (people[at] as number), 0.4 * isDarker);
    // Sideburns stay as dark as beards do: bleached, they are painted on the skin.
    const beside = sideburns * smooth(0.1, 0.36, down) * smooth(0.75, 0.45, thick[at] as number);
    // Roots are darker, but no line in the old colour. So are the depths between locks.
    const grown = isStained ? 0 : 0.62 * long * smooth(0.35, 0.7, to.light) * smooth(0.45, -0.3, down);
    const hidden = Math.max(
      0.45 * smooth(middle, Math.min(low, middle - 0.09), here),
      0.5 * smooth(0.95, 0.6, near / middle),
    );
    // Where hair can't be told from what is beside it, light ends would be a flap.
    const isLost = isStained ? 0 : isCropped * smooth(0.85, 0.4, thick[at] as number);
    const taking =
      Math.max(rooted, 0.65 * smooth(0.9, 0.6, isCropped)) * (1 - grown) * (1 - hidden) * (1 - 0.9 * isLost);
    const isOthers = smooth(0.54, 0.43, ((locks?.[at] as number) ?? middle) / middle);
    // Along a forehead, what is lighter than dark hair is skin between its first hairs: dyed, it would be the rim of a wig.
    const toSkin = ((seen(photo.data, at * 3)[0] as number) - middle) / Math.max(0.05, skin[0] - middle);
    const isSkin = isDarkHair * smooth(0.98, 0.78, inner[at] as number) * smooth(0.2, 0.75, toSkin);
    const cover =
      own * (1 - isSkin) * (1 - isOthers) * (1 - isLighter * (1 - taking * (1 - beside))) * (1 - 0.6 * line);
    for (let part = 0; part < 3; part++) {
      const [own, dye] = [data[at * 3 + part] as number, painted[part] as number];
      const mixed = own + (dye - (bare.data[at * 3 + part] as number)) * cover;
      // Where skin was taken for hair, there would be a bright line along the forehead.
      data[at * 3 + part] = clamp(mixed, Math.min(own, dye) - 3, Math.max(own, dye) + 3);
    }
  }
  if (!isStained) await dyeBeard(photo, face, from, middle, data);
  return { ...photo, data };
}
