import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { followEdges } from '../base/planes.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { changed } from './changed.ts';
import { maskBack, type Place } from './faces/cut.ts';
import { type Eyelid, eyelidOf } from './faces/eyelids.ts';
import { findEye, type Side } from './faces/eyes.ts';
import { isDrawn, leastOf, mostTurned, tallOf, turned } from './faces/face.ts';
import { between, FaceCanvas, middleOf, type Paint, shareOf } from './faces/face-canvas.ts';
import { wearsGlasses } from './faces/glasses.ts';
import { areLipsHidden, paintDrawnLips, paintLips } from './faces/lipstick.ts';
import { wantsLess, whomToMakeUp } from './faces/made-up.ts';
import { onFaces } from './faces/on-faces.ts';

interface Look {
  lips: Paint;
  /** `deep` is the colour of the outer corner and the crease, `shimmer` how much light the middle catches, `under` how much is below the eye. */
  lids: Paint & { deep: string; height?: number; shimmer?: number; under?: number };
  /** `nose`: how much of the blush goes across the nose, as the sun does it. */
  cheeks: Paint & { nose?: number };
  /** From 0 to 1: how dark the line along the lashes is. */
  liner: number;
  /** Calmer skin with more light on cheekbones and nose. */
  glow: number;
}

/** By the ids of `makeupOptions`. */
const looks: Record<number, Look> = {
  31301: {
    lips: { colour: '#e25a62', cover: 0.9, shine: 2.5 },
    lids: { colour: '#d9a58c', deep: '#9c6450', cover: 0.55, shimmer: 0.09 },
    cheeks: { colour: '#f0827e', cover: 0.4 },
    liner: 0.8,
    glow: 2.2,
  },
  31302: {
    lips: { colour: '#b8101f', cover: 0.95, shine: 1 },
    lids: { colour: '#b98a74', deep: '#8a5c4a', cover: 0.5 },
    cheeks: { colour: '#e88a80', cover: 0.3 },
    liner: 1,
    glow: 0.8,
  },
  31303: {
    lips: { colour: '#c8605e', cover: 0.55, shine: 1 },
    lids: { colour: '#4a3c3d', deep: '#1f181a', cover: 0.7, height: 1.34, under: 0.44 },
    cheeks: { colour: '#c98074', cover: 0.24 },
    liner: 1,
    glow: 0.4,
  },
  31304: {
    lips: { colour: '#ea6c60', cover: 0.8, shine: 1.4 },
    lids: { colour: '#f0a284', deep: '#c4765a', cover: 0.42, height: 1.2, shimmer: 0.05, under: 0.1 },
    cheeks: { colour: '#f98468', cover: 0.5, nose: 0.3 },
    liner: 0.5,
    glow: 0.6,
  },
  31305: {
    lips: { colour: '#861a30', cover: 0.92, shine: 1.2 },
    lids: { colour: '#8c4660', deep: '#521f35', cover: 0.52, height: 1.1, under: 0.3 },
    cheeks: { colour: '#c9587a', cover: 0.32 },
    liner: 0.8,
    glow: 0.4,
  },
  31306: {
    lips: { colour: '#d95a44', cover: 0.82, shine: 2 },
    lids: { colour: '#dda068', deep: '#7a4630', cover: 0.6, height: 1.42, shimmer: 0.14, under: 0.3 },
    cheeks: { colour: '#e6805c', cover: 0.42 },
    liner: 1,
    glow: 0.8,
  },
};
/** Pixels of a face, below which makeup is a bright spot on a mouth, or nothing. */
const smallest = 60;
/** How much of a look a man gets: it is seen, and suits him. */
const [lessOfLids, lessOfLips, lessOfCheeks] = [0.6, 0.34, 0.75] as const;
const strengths: Record<string, number> = { low: 1.15, middle: 1.7, high: 2.1 };

const weaker = <P extends Paint>(paint: P, by: number): P => ({ ...paint, cover: Math.min(1, paint.cover * by) });

/** Evens out spots and redness and lifts shadows, as good light does. Pores stay, or skin would be wax. */
async function calmSkin(canvas: FaceCanvas, oval: Mask, strength: number): Promise<void> {
  const { colours, skin, photo, unit } = canvas;
  const { light } = colours;
  const features = [...rings.eyes, ...rings.brows, rings.lips].map((ring) => canvas.area(canvas.at(ring)));
  const kept = new Float32Array(light.length);
  for (const area of await Promise.all(features))
    for (let at = 0; at < kept.length; at++) kept[at] = Math.max(kept[at] as number, area[at] as number);
  const near = canvas.blur(kept, 0.03);
  const calm = followEdges(photo, light, unit / 12, 1.2e-3);
  const smoother = canvas.blur(light, 0.012);
  const tints = [colours.red, colours.yellow] as const;
  const even = tints.map((tint) => followEdges(photo, tint, unit / 8, 4e-4));
  for (let at = 0; at < light.length; at++) {
    const own = light[at] as number;
    const wide = calm[at] as number;
    // Beards, glasses and nostrils are no skin.
    const isSkin = smooth(0.3, 0.14, skin[0] - wide) * smooth(0.16, 0.06, Math.abs(own - wide));
    const share = (oval[at] as number) * smooth(0.35, 0.05, near[at] as number) * isSkin * Math.min(1, strength);
    if (!share) continue;
    const pores = 0.6 * (own - (smoother[at] as number));
    const lift = (0.045 + 0.25 * clamp(skin[0] - wide, 0, 0.14)) * clamp(strength, 1, 1.3);
    light[at] = own + (wide + pores - own) * 0.7 * share + lift * (1 - own) * 1.8 * share;
    for (const [part, tint] of tints.entries())
      tint[at] = (tint[at] as number) + ((even[part]?.[at] as number) - (tint[at] as number)) * 0.7 * share;
  }
}

async function lightUp(canvas: FaceCanvas, oval: Mask, strength: number): Promise<void> {
  const bones = [
    [117, 50],
    [346, 280],
  ] as const;
  const spots = bones.map(([a, b]) => {
    const [from, to] = canvas.at([a, b]) as [Place, Place];
    return { at: between(from, to, 0.35), rx: 0.09, ry: 0.09 };
  });
  const [cheeks, nose] = [await canvas.spots(spots), await canvas.line(canvas.at([6, 197, 195]), 0.035)];
  const lit = canvas.blur(
    cheeks.map((value, at) => Math.max(value, nose[at] as number)),
    0.06,
  );
  canvas.lighten(
    lit.map((value, at) => value * (oval[at] as number)),
    0.05 * strength,
  );
}

/** Blush is a tint of the skin, which keeps its own light: a colour laid over it would be sunburn. */
async function paintCheeks(canvas: FaceCanvas, oval: Mask, { nose = 0, ...paint }: Look['cheeks']): Promise<void> {
  const { face, colours } = canvas;
  // Eyes that are seen from aside are closer together, but cheeks as long.
  const [a, b] = [face.points[33], face.points[263]] as [Point, Point];
  const wide = Math.min(1.6, Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]) / Math.hypot(a[0] - b[0], a[1] - b[1]));
  const cheeks = [
    { points: [50, 117, 123, 187], turn: 32 },
    { points: [280, 346, 352, 411], turn: -32 },
  ];
  const spots = cheeks.map(({ points, turn }) => ({
    at: middleOf(canvas.at(points)),
    rx: 0.24 * wide,
    ry: 0.1 * wide,
    turn,
  }));
  const across = nose ? await canvas.line(canvas.at([50, 5, 280]), 0.12) : undefined;
  const areas = (await canvas.spots(spots)).map((value, at) => Math.max(value, nose * (across?.[at] ?? 0)));
  const rosy = canvas.blur(canvas.blur(areas, 0.13 * wide), 0.1 * wide);
  const before = colours.light.slice();
  canvas.lay(
    rosy.map((value, at) => value * (oval[at] as number)),
    paint,
  );
  for (const [at, own] of before.entries()) colours.light[at] = own + ((colours.light[at] as number) - own) * 0.35;
}

/** Above the drawn eye, wherever that is, from its upper line to below the brow. */
async function paintDrawnLid(canvas: FaceCanvas, oval: Mask, side: Side, lids: Look['lids']): Promise<void> {
  const { photo, unit, face, colours, skin } = canvas;
  const { cut, whole, isHidden } = await findEye(photo, canvas.faceInside, side, true);
  if (isHidden) return;
  const eye = await maskBack(whole, cut, photo);
  const { width } = photo;
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  // Where a pixel lies when the head is upright; its columns begin far enough to the left for every tilt.
  const across = (at: number) => Math.round((at % width) * cos + Math.floor(at / width) * sin) + width;
  const down = (at: number) => Math.floor(at / width) * cos - (at % width) * sin;
  const tops = new Float32Array(width * 3).fill(Number.POSITIVE_INFINITY);
  let [first, last] = [width * 3, 0];
  for (const [at, on] of eye.entries()) {
    if (on < 0.5) continue;
    const column = across(at);
    tops[column] = Math.min(tops[column] as number, down(at));
    [first, last] = [Math.min(first, column), Math.max(last, column)];
  }
  const high = unit * 0.17 * (lids.height ?? 1);
  const lid = eye.map((_, at) => {
    const column = across(at);
    const above = (tops[column] as number) - down(at);
    if (!(above > -unit * 0.03)) return 0;
    const corner = smooth(0, 0.3, Math.min(column - first, last - column) / (last - first));
    // The drawn line stays dark.
    const isLine = smooth(-0.15, -0.35, (colours.light[at] as number) - skin[0]);
    return smooth(high * (0.5 + 0.5 * corner), high * 0.2, above) * (1 - isLine) * (oval[at] as number);
  });
  canvas.lay(canvas.blur(lid, 0.008), { ...weaker(lids, 1.3), shade: 0.1 });
}

/** Both eyes, as far as they can be seen: no paint on glasses, on hair, or on what is only guessed. */
async function paintLids(canvas: FaceCanvas, hair: Mask, look: Look, strength: number): Promise<void> {
  const far = farEye(canvas);
  const areas = await Promise.all(rings.eyes.map((ring) => canvas.area(canvas.at(ring))));
  const sides = ([0, 1] as const).filter((side) => side !== far && shareOf(hair, areas[side] as Mask) < 0.4);
  const lids = await Promise.all(sides.map((side) => eyelidOf(canvas, side, look.lids.height ?? 1)));
  // In the shade of a hat or of hair, as much paint as on the other eye would be a black hole.
  const lights = lids.map(({ shadow }) => lightOn(canvas, shadow));
  const shares = lights.map((light) => smooth(0.6, 0.92, light / Math.max(...lights)));
  for (const [at, lid] of lids.entries())
    paintLid(canvas, hair, lid, look, (strength * ((shares[at] as number) + Math.min(...shares))) / 2);
}

/** Long lashes and old makeup are dark in any light: it shows beside them. */
function lightOn({ colours }: FaceCanvas, area: Mask): number {
  const lights = colours.light.filter((_, at) => (area[at] as number) > 0.2).sort();
  return lights[Math.floor(lights.length * 0.85)] ?? 1;
}

function paintLid(canvas: FaceCanvas, hair: Mask, lid: Eyelid, { lids, liner }: Look, strength: number): void {
  const bare = (mask: Mask) => mask.map((value, at) => value * (1 - (hair[at] as number)));
  // Of an eye that is a few pixels wide, colour would be a bruise.
  const seen = strength * (0.6 + 0.4 * smooth(8, 18, lid.long));
  canvas.lay(bare(lid.shadow), { ...weaker(lids, seen), shade: 0 });
  canvas.lay(bare(lid.deep), { colour: lids.deep, cover: lids.cover * 0.6 * seen, shade: 0 });
  if (lids.under) canvas.lay(bare(lid.under), { colour: lids.deep, cover: lids.under * seen, shade: 0 });
  if (lids.shimmer) canvas.lighten(bare(lid.shine), lids.shimmer * seen);
  canvas.lay(bare(lid.lashes), { colour: '#1c1414', cover: liner * strength, shade: 0 });
}

/** Of a head seen from the side, the far eye is only guessed. */
function farEye({ face, points }: FaceCanvas): Side | undefined {
  if (turned(face) < 1.8) return undefined;
  const [a, b, c, d] = [33, 133, 263, 362].map((point) => points[point] as Place) as [Place, Place, Place, Place];
  return Math.hypot(a[0] - b[0], a[1] - b[1]) < Math.hypot(c[0] - d[0], c[1] - d[1]) ? 0 : 1;
}

/** Only lipstick. */
export async function lipstick(photo: Photo, face: Face, colour: string): Promise<Photo> {
  const canvas = await FaceCanvas.of(photo, face);
  const paint = { colour, cover: 0.9, shine: 1 };
  if (await isDrawn(photo, face)) await paintDrawnLips(canvas, await canvas.oval(), paint);
  else await paintLips(canvas, paint);
  return canvas.done();
}

/** All of a look; the everyday one where none is named. */
export async function madeUp(whole: Photo, face: Face, look = looks[31301] as Look, strength = 1.2): Promise<Photo> {
  if (turned(face) > mostTurned) throw new Refusal('Choose a photo that shows the face from the front.');
  const drawn = await isDrawn(whole, face);
  const hasGlasses = !drawn && (await wearsGlasses(whole, face));
  // On a small face, nobody would see as little as on a close one.
  const more = 1 + 0.35 * smooth(240, 80, tallOf(face));
  const isLess = !drawn && (await wantsLess(whole, face));
  // Behind them, nothing would be left of a look for the eyes.
  if (hasGlasses && (look.lids.height ?? 1) > 1.2) throw new Refusal('Choose a photo without glasses.');
  const canvas = await FaceCanvas.of(whole, face);
  const hair = drawn ? undefined : await canvas.hair();
  const oval = (await canvas.oval()).map((value, at) => value * (1 - (hair?.[at] ?? 0)));
  // More light would be a lamp on each cheek.
  const glow = look.glow * Math.min(1.1, strength);
  if (!drawn) await calmSkin(canvas, oval, glow);
  await lightUp(canvas, oval, glow);
  // Drawn cheeks are rosy already.
  await paintCheeks(canvas, oval, weaker(look.cheeks, strength * (drawn ? 1.5 : isLess ? lessOfCheeks : more)));
  if (hair && !hasGlasses) await paintLids(canvas, hair, look, strength * (isLess ? lessOfLids : more));
  if (drawn)
    for (const side of [0, 1] as const)
      if (side !== farEye(canvas)) await paintDrawnLid(canvas, oval, side, weaker(look.lids, strength));
  if (drawn) await paintDrawnLips(canvas, oval, weaker(look.lips, strength));
  else {
    const areHidden =
      (await areLipsHidden(canvas)) ||
      (await paintLips(canvas, weaker(look.lips, strength * (isLess ? lessOfLips : more))));
    // Without lips, or with one of them, nothing good would be left of such a look.
    if (areHidden && look.lips.cover > 0.9) throw new Refusal('Choose a photo that shows the lips.');
  }
  return changed(
    whole,
    await canvas.done(),
    'Choose a close photo that shows the face from the front.',
    leastOf(whole, face),
  );
}

/** Puts makeup on those whose faces are large enough. */
export const makeup: Recipe = async ({ photo, template, makeupStrength = '', variant }) => {
  const look = looks[template];
  if (!look) throw new Error(`There is no makeup ${template}`);
  // The first picture is what was asked for, the others are a little softer.
  const strength = (strengths[makeupStrength] ?? 1.7) * (1 - 0.1 * (variant % 4));
  return onFaces(photo, (whole, face) => madeUp(whole, face, look, strength), whomToMakeUp, smallest);
};
