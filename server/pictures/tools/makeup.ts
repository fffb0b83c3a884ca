import { smooth } from '../../art/kit/color.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { changed } from './changed.ts';
import { calmSkin, clearEye, groomBrows, lightUp, paintCheeks } from './faces/complexion.ts';
import { maskBack, type Place } from './faces/cut.ts';
import { type Eyelid, eyelidOf } from './faces/eyelids.ts';
import { findEye, type Side } from './faces/eyes.ts';
import { isDrawn, leastOf, mostTurned, tallOf, turned } from './faces/face.ts';
import { FaceCanvas, type Paint, shareOf } from './faces/face-canvas.ts';
import { wearsGlasses } from './faces/glasses.ts';
import { areLipsHidden, paintDrawnLips, paintLips } from './faces/lipstick.ts';
import { isYoung, together, wantsLess } from './faces/made-up.ts';
import { onFaces } from './faces/on-faces.ts';
import { leastLips, trueLips } from './faces/true-lips.ts';

interface Look {
  /** `gloss`: how much light the middle of the lower lip throws back. */
  lips: Paint & { gloss?: number };
  /** `deep` is the colour of the outer corner and the crease, `middle` that of the middle, `under` how much is below the eye. */
  lids: Paint & { deep: string; middle?: string; height?: number; under?: number };
  /** `nose`: how much of the blush goes across the nose, as the sun does it. */
  cheeks: Paint & { nose?: number };
  /** From 0 to 1: how dark the line along the lashes is. */
  liner: number;
  /** Calmer skin, clearer eyes and fuller brows. */
  glow: number;
  /** How much more light falls on the face. */
  light: number;
  /** How much of lips and lids a man beside women gets: what is seen, and suits him. */
  men: { lips: number; lids: number };
  /** In a black and white photo, nothing of it would be left. */
  isColour?: boolean;
  /** Behind glasses, nothing would be left of it. */
  isForEyes?: boolean;
}

/** By the ids of `makeupOptions`. Colours are those of paint on pale skin and lips in white light. */
const looks: Record<number, Look> = {
  31301: {
    lips: { colour: '#ca645e', cover: 0.85, gloss: 1 },
    lids: { colour: '#c08c76', deep: '#96604e', cover: 0.7, middle: '#f2cbb2' },
    cheeks: { colour: '#e2958a', cover: 0.9 },
    liner: 0.9,
    glow: 2.4,
    light: 1.6,
    men: { lips: 0.06, lids: 0 },
  },
  31302: {
    lips: { colour: '#b0202c', cover: 1 },
    lids: { colour: '#b98670', deep: '#8a5642', cover: 0.6 },
    cheeks: { colour: '#e2958a', cover: 0.6 },
    liner: 1.1,
    glow: 1.4,
    light: 0.7,
    men: { lips: 0.08, lids: 0.12 },
  },
  31303: {
    lips: { colour: '#b8604f', cover: 0.8 },
    lids: { colour: '#704e42', deep: '#583a30', cover: 0.95, height: 1.2, under: 0.7 },
    cheeks: { colour: '#d6988a', cover: 0.6 },
    liner: 1.2,
    glow: 1,
    light: 0.6,
    men: { lips: 0.06, lids: 0.28 },
    isForEyes: true,
  },
  31304: {
    lips: { colour: '#d46a58', cover: 0.9, gloss: 0.6 },
    lids: { colour: '#dd957a', deep: '#b9745c', cover: 0.9, height: 1.15, under: 0.4 },
    cheeks: { colour: '#ea9478', cover: 1.15, nose: 1 },
    liner: 0.9,
    glow: 1.4,
    light: 1,
    men: { lips: 0.08, lids: 0 },
    isColour: true,
  },
  31305: {
    lips: { colour: '#962a42', cover: 1 },
    lids: { colour: '#a0625c', deep: '#73403e', cover: 0.9, height: 1.1, under: 0.5 },
    cheeks: { colour: '#da8e88', cover: 0.8 },
    liner: 1.1,
    glow: 1,
    light: 0.6,
    men: { lips: 0.08, lids: 0.18 },
  },
  31306: {
    lips: { colour: '#a85440', cover: 0.95, gloss: 0.8 },
    lids: { colour: '#ca8c66', deep: '#74462c', cover: 0.9, height: 1.15, middle: '#ffd6b0', under: 0.5 },
    cheeks: { colour: '#dc9a74', cover: 1 },
    liner: 1.2,
    glow: 1.6,
    light: 1.2,
    men: { lips: 0.06, lids: 0.25 },
    isForEyes: true,
    isColour: true,
  },
};
/** On a man, rosy cheeks would be sunburn. */
const tan = '#d8a082';
/** Pixels of a face, below which makeup is a bright spot on a mouth, or nothing. */
const smallest = 60;
const strengths: Record<string, number> = { low: 0.7, middle: 1, high: 1.25 };
const variations = [1, 0.88, 1.12, 1.06];

const weaker = <P extends Paint>(paint: P, by: number): P => ({ ...paint, cover: paint.cover * by });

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
  const area = canvas.blur(lid, 0.008);
  canvas.lay(area, { ...weaker(lids, 1.3), shade: 0.1 });
}

/** Both eyes, as far as they can be seen: no paint on glasses, on hair, or on what is only guessed. */
async function paintEyes(canvas: FaceCanvas, hair: Mask, look: Look, strength: number): Promise<void> {
  const far = farEye(canvas);
  const areas = await Promise.all(rings.eyes.map((ring) => canvas.area(canvas.at(ring))));
  const sides = ([0, 1] as const).filter((side) => side !== far && shareOf(hair, areas[side] as Mask) < 0.4);
  const lids = await Promise.all(sides.map((side) => eyelidOf(canvas, side, look.lids.height ?? 1)));
  // In the shade of a hat or of hair, as much paint as on the other eye would be a black hole.
  const lights = lids.map(({ shadow }) => lightOn(canvas, shadow));
  const shares = lights.map((light) => 0.35 + 0.65 * smooth(0.6, 0.92, light / Math.max(...lights)));
  // Deep-set eyes, and those that are made up already, need less.
  const bare = 0.68 + 0.32 * smooth(0.55, 0.9, Math.max(...lights) / canvas.skin[0]);
  for (const [at, lid] of lids.entries()) {
    clearEye(canvas, lid.eye, Math.min(1, look.glow / 2));
    const share = (bare * ((shares[at] as number) + Math.min(...shares))) / 2;
    if (strength) paintLid(canvas, hair, lid, look, strength * share);
  }
}

/** Long lashes and old makeup are dark in any light: it shows beside them. */
function lightOn({ colours }: FaceCanvas, area: Mask): number {
  const lights = colours.light.filter((_, at) => (area[at] as number) > 0.2).sort();
  return lights[Math.floor(lights.length * 0.85)] ?? 1;
}

function paintLid(canvas: FaceCanvas, hair: Mask, lid: Eyelid, { lids, liner }: Look, strength: number): void {
  const bare = (mask: Mask) => mask.map((value, at) => value * (1 - (hair[at] as number)));
  // Of an eye that is a few pixels wide, colour would be a bruise.
  const seen = strength * (0.75 + 0.25 * smooth(8, 18, lid.long));
  canvas.tint(bare(lid.shadow), weaker(lids, seen), 'skin');
  canvas.tint(bare(lid.deep), { colour: lids.deep, cover: lids.cover * 0.4 * seen }, 'skin');
  const under = (lids.under ?? 0) * seen * smooth(10, 24, lid.long);
  if (under) canvas.tint(bare(lid.under), { colour: lids.deep, cover: under * 0.5 }, 'skin');
  if (lids.middle) canvas.tint(bare(lid.shine), { colour: lids.middle, cover: seen }, 'skin');
  // A line as thin as a pixel is a black dash on one eye, and missing on the other. In the shade it is a blot.
  const line = liner * strength * smooth(4, 22, lid.long);
  canvas.tint(bare(lid.lashes), { colour: '#4a332c', cover: line }, 'skin');
}

/** Of a head seen from the side, the far eye is only guessed, unless much of it can be seen. */
function farEye({ face, points }: FaceCanvas): Side | undefined {
  if (turned(face) < 1.8) return undefined;
  const [a, b, c, d] = [33, 133, 263, 362].map((point) => points[point] as Place) as [Place, Place, Place, Place];
  const [left, right] = [Math.hypot(a[0] - b[0], a[1] - b[1]), Math.hypot(c[0] - d[0], c[1] - d[1])];
  if (Math.min(left, right) > 0.45 * Math.max(left, right)) return undefined;
  return left < right ? 0 : 1;
}

/** Behind much hair the mesh may have a face beside its place. Then one eye is hair, and the other is lighter than skin. */
async function isBesideItself(canvas: FaceCanvas, hair: Mask): Promise<boolean> {
  const [a, b] = (await Promise.all(rings.eyes.map((ring) => canvas.area(canvas.at(ring))))) as [Mask, Mask];
  const [left, right] = [shareOf(hair, a), shareOf(hair, b)];
  if (Math.max(left, right) < 0.4) return false;
  return shareOf(canvas.colours.light, left < right ? a : b) > canvas.skin[0];
}

/** Only lipstick. */
export async function lipstick(photo: Photo, face: Face, colour: string): Promise<Photo> {
  const drawn = await isDrawn(photo, face);
  const canvas = await FaceCanvas.of(photo, drawn ? face : trueLips(photo, face).face);
  const paint = { colour, cover: 1 };
  if (drawn) await paintDrawnLips(canvas, await canvas.oval(), paint);
  else await paintLips(canvas, paint);
  return canvas.done();
}

/** All of a look; the everyday one where none is named. Men beside women get less of it: `isMixed`. */
export async function madeUp(
  whole: Photo,
  face: Face,
  look = looks[31301] as Look,
  strength = 0.7,
  isMixed = true,
): Promise<Photo> {
  if (turned(face) > mostTurned) throw new Refusal('Choose a photo that shows the face from the front.');
  const drawn = await isDrawn(whole, face);
  const hasGlasses = !drawn && (await wearsGlasses(whole, face));
  if (hasGlasses && look.isForEyes) throw new Refusal('Choose a photo without glasses.');
  if (look.isColour && isColourless(whole)) throw new Refusal('Choose a photo in color.');
  const { face: own, clear } = drawn ? { face, clear: 1 } : trueLips(whole, face);
  const canvas = await FaceCanvas.of(whole, own);
  const hair = drawn ? undefined : await canvas.hair();
  const oval = (await canvas.oval()).map((value, at) => value * (1 - (hair?.[at] ?? 0)));
  if (hair && (await isBesideItself(canvas, hair))) throw new Refusal('Choose a photo that shows both eyes open.');
  if (drawn || !hair) await paintDrawn(canvas, oval, look, strength);
  else {
    const share = await sharesFor(whole, face, look, isMixed);
    // Of a face that is a small part of the photo, nobody would see as little as of a close one.
    const far = smooth(0.4, 0.15, tallOf(face) / Math.max(whole.width, whole.height));
    const glow = Math.min(1.1, strength);
    // Whoever gets less paint gets more light.
    const more = (1 + 0.4 * far) * (share.isTanned || hasGlasses ? 1.5 : 1);
    // Small faces show no pores: with all of it their skin is wax, and their brows are painted.
    const close = smooth(90, 190, tallOf(face));
    // A man's brows and folds are deep: between much lighter skin they would be drawn with ink.
    const most = share.isTanned ? 2 : 2 + 1.3 * close;
    const care = Math.min(most, Math.max(look.glow, share.isTanned ? 1.8 : 0) * glow * more);
    await calmSkin(canvas, oval, care);
    await lightUp(canvas, oval, Math.max(look.light, share.isTanned ? 1 : 0) * glow * more);
    await groomBrows(canvas, hair, Math.min(share.isTanned ? 0.75 : 1, look.glow * 0.5) * glow * (0.4 + 0.6 * close));
    const cheeks = weaker(look.cheeks, strength * share.cheeks);
    await paintCheeks(canvas, oval, share.isTanned ? { ...weaker(cheeks, 0.6), colour: tan, nose: 1 } : cheeks);
    const lids = { ...look.lids, height: (look.lids.height ?? 1) * (1 + 0.12 * far) };
    // On small eyes, dark lids are a bruise.
    const small = look.lids.cover > 0.8 ? 0.8 + 0.2 * smooth(80, 160, tallOf(face)) : 1;
    if (!hasGlasses) await paintEyes(canvas, hair, { ...look, lids }, strength * share.lids * small * (1 + 0.15 * far));
    const isBold = look.lips.cover === 1 && !share.isTanned;
    const lips = {
      ...weaker(look.lips, strength * (isBold ? 1 : 1 + 0.55 * far) * share.lips),
      gloss: (look.lips.gloss ?? 0) * share.lips ** 2,
    };
    // With half a mouth painted, nothing good would be left, either.
    const areHidden =
      clear < leastLips ||
      (await areLipsHidden(canvas)) ||
      (await paintLips(canvas, lips, isBold ? 0.2 : 0.4, !isBold));
    // Without lips, or with one of them, nothing good would be left of such a look.
    if (areHidden && isBold) throw new Refusal('Choose a photo that shows the lips.');
  }
  return changed(
    whole,
    await canvas.done(),
    'Choose a close photo that shows the face from the front.',
    leastOf(whole, face),
  );
}

/** How much of each part of a look suits somebody. */
async function sharesFor(
  photo: Photo,
  face: Face,
  { men, lips }: Look,
  isMixed: boolean,
): Promise<{ lips: number; lids: number; cheeks: number; isTanned?: boolean }> {
  if (await isYoung(photo, face)) return { lips: 0.3, lids: 0, cheeks: 0.6 };
  if (!(await wantsLess(photo, face))) return { lips: 1, lids: 1, cheeks: 1 };
  // Alone he has asked for it himself: stained lips suit him better than painted ones.
  return isMixed
    ? { ...men, cheeks: 1, isTanned: true }
    : { lips: lips.cover === 1 ? 0.38 : 0.35, lids: 0.6, cheeks: 0.6 };
}

async function paintDrawn(canvas: FaceCanvas, oval: Mask, look: Look, strength: number): Promise<void> {
  // Drawn cheeks are rosy already.
  await paintCheeks(canvas, oval, { ...look.cheeks, cover: Math.min(0.75, look.cheeks.cover * strength * 1.5) });
  for (const side of [0, 1] as const)
    if (side !== farEye(canvas)) await paintDrawnLid(canvas, oval, side, weaker(look.lids, strength));
  await paintDrawnLips(canvas, oval, weaker(look.lips, strength * 1.4));
}

/** Puts makeup on those whose faces are large enough. */
export const makeup: Recipe = async ({ photo, template, makeupStrength = '', variant }) => {
  const look = looks[template];
  if (!look) throw new Error(`There is no makeup ${template}`);
  // The first picture is what was asked for, the next ones are softer and bolder.
  const strength = (strengths[makeupStrength] ?? 1) * (variations[variant % 4] as number);
  let isMixed = false;
  const change = (whole: Photo, face: Face) => madeUp(whole, face, look, strength, isMixed);
  // A man alone has asked for it himself.
  const choose = async (whole: Photo, faces: readonly Face[]) => {
    const chosen = await together(whole, faces);
    isMixed = !(await Promise.all(chosen.map((face) => wantsLess(whole, face)))).every(Boolean);
    return chosen;
  };
  return onFaces(photo, change, choose, smallest);
};
