import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { tell } from '../../clips/scene/story.ts';
import { read } from '../../words/read.ts';
import { ownColours } from '../base/clean-cut.ts';
import { isColourless } from '../base/colourless.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { layOver } from '../base/people.ts';
import { crop, drawnMask, fromArt, type Mask, type Photo, resize } from '../base/photo.ts';
import { grow, soften, strokeWidth } from '../base/planes.ts';
import { type Seen, seen } from '../base/seen.ts';
import { afar } from '../places/afar.ts';
import { backdrop } from '../places/backdrop.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { comic } from '../techniques/comic.ts';
import { facelessIn } from '../tools/bodies/body.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { headsIn } from '../tools/bodies/whose-hair.ts';
import { isAlike } from '../tools/changed.ts';
import { ofHex } from '../tools/colours.ts';
import { dyedCloth } from '../tools/dyed-cloth.ts';
import { dyed } from '../tools/dyed-hair.ts';
import { tallOf } from '../tools/faces/face.ts';
import { lay } from '../tools/hair.ts';
import { lipstick } from '../tools/makeup.ts';
import type { UserPhoto } from '../user-photo.ts';
import { hairColours } from './colored.ts';
import { boxOf, facesOf, isFilled, type Style, withAdded } from './painted/added.ts';
import { brighter, dimmed, dimnessOf } from './painted/dimness.ts';
import { between, type Fall, fallOn, painted, shaded } from './painted/laid.ts';
import type { Stuff } from './painted/materials.ts';
import { findOnce, meantBy, peopleIn } from './painted/meant.ts';
import { motifOf } from './painted/motifs.ts';
import { printed } from './painted/pattern.ts';
import { cssOf, inTurn, lit } from './painted/shades.ts';
import { type Strength, type Wish, wishOf } from './painted/wish.ts';
import { withoutPainted } from './removal.ts';

const longest = 1280;
/** The template that draws; the others paint as real as they can. */
const drawing = 401;
/** Templates for which the user has chosen a strength. */
const chosen = [401, 402];

const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** What was painted over; without a stroke it's the whole picture. */
async function paintedIn({ mask }: Brief, photo: Photo): Promise<Mask> {
  const found = await mask?.(photo);
  return found?.some((value) => value > 0.5) ? found : new Float32Array(photo.width * photo.height).fill(1);
}

/** Where hair or a jacket goes on beyond the stroke, a new colour begins slowly. */
function fadedIn(area: Mask, stroke: Mask, size: Size): Mask {
  const { width, height } = size;
  const near = soften(
    stroke,
    width,
    height,
    Math.min(Math.max(width, height) / 45, strokeWidth(stroke, size.width) / 7),
  );
  return area.map((value, at) => value * smooth(0.5, 0.97, near[at] as number));
}

/** What each picture sees of a material: how large its grain is. */
const grains = [1, 1.5, 0.7, 1.15] as const;

/** How much lighter and yellower a material is, picture by picture. */
const shadesOfStuff = [
  [0, 0],
  [0.04, -0.012],
  [-0.05, 0.014],
  [0.02, 0.02],
] as const;

/** The colours of a material, from dark to light. */
function coloursOf({ colours }: Stuff, { spoken }: Wish, turn: number): Seen[] {
  const [, red, yellow] = inTurn(spoken ?? '#000000', turn);
  const [lighter, warmer] = shadesOfStuff[turn % 4] as (typeof shadesOfStuff)[number];
  return colours.map((colour) => {
    const [light, a, b] = ofHex(colour);
    return spoken ? [light, red, yellow] : [Math.min(0.98, light + lighter), a + warmer / 2, b + warmer];
  });
}

/** The same thing in another colour or material: folds, hair and shadows stay. */
function recoloured(photo: Photo, area: Mask, fall: Fall, wish: Wish, turn: number): Photo {
  const { light, middle } = fall;
  if (wish.stuff) {
    const row = coloursOf(wish.stuff, wish, turn);
    return painted(photo, area, fall, (at) => between(row, 0.5 + (light[at] as number) * 1.35));
  }
  const colour = inTurn(wish.colour, turn);
  // Dark things only become as bright as can be believed.
  const base = lit(colour, (middle - colour[0]) * 0.22);
  return painted(photo, area, fall, (at) => shaded(base, (light[at] as number) * 0.72));
}

/** Above which height next to nothing of a mask lies. */
function topOf(mask: Mask, { width }: Photo): number {
  let left = total(mask) * 0.02;
  let at = 0;
  while (at < mask.length && left > 0) left -= mask[at++] as number;
  return Math.floor(at / width);
}

/** Clothes of somebody whose face can't be found: there, caps and shaded cheeks pass for cloth as well. */
async function belowHead(user: UserPhoto, photo: Photo, clothes: Mask, people: Mask): Promise<Mask> {
  const { width, height } = photo;
  const top = topOf(people, photo);
  if (topOf(clothes, photo) > top + (height - top) * 0.3) return clothes;
  const unclear = new Refusal('Choose a photo that shows the clothes clearly.');
  const body = await facelessIn(user);
  if (!body) throw unclear;
  const face = placedFace(body.face, width / body.photo.width);
  const room = (face.right - face.left) / 2;
  const [left, right] = [Math.max(0, Math.round(face.left - room)), Math.min(width - 1, Math.round(face.right + room))];
  const own = clothes.slice();
  let cut = 0;
  for (let y = 0; y < face.bottom; y++) {
    // A head that goes on beside its place is bent, and nobody knows where it ends.
    cut += (clothes[y * width + left] as number) + (clothes[y * width + right] as number);
    own.fill(0, y * width + left, y * width + right + 1);
  }
  if (cut > (face.bottom - face.top) * 0.15) throw unclear;
  return own;
}

/** Everybody's hair that was painted over, as the dye of the editor colours it. */
async function dyedHair(user: UserPhoto, photo: Photo, area: Mask, colour: string): Promise<Photo> {
  const made = { ...photo, data: photo.data.slice() };
  const heads = await headsIn(user, longest);
  let refusal: Refusal | undefined;
  for (const { face, hair, area: place } of heads.reverse()) {
    const near = await crop(photo, place);
    const own = hair.map((value, at) => {
      const from = (place.top + Math.floor(at / place.width)) * photo.width + place.left + (at % place.width);
      return Math.min(value, area[from] as number);
    });
    try {
      lay(await dyed(near, face, own, { colour, shine: 0.6 }), near, made, place);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal = error;
    }
  }
  if (refusal && isAlike(photo, made)) throw refusal;
  return made;
}

/** A material or a print, lying in the photo's own light. */
async function covered(
  photo: Photo,
  area: Mask,
  fall: Fall,
  wish: Wish,
  turn: number,
  isOnCloth: boolean,
): Promise<Photo> {
  const { width, height } = photo;
  const { light, folds } = fall;
  const { stuff } = wish;
  if (stuff) {
    const row = coloursOf(stuff, wish, turn);
    const step = 100 / Math.max(width, height) / (grains[turn % 4] as number);
    return painted(photo, area, fall, (at) => {
      const grain = stuff.grain((at % width) * step + turn * 41, Math.floor(at / width) * step + turn * 23);
      return between(row, stuff.own * grain + (1 - stuff.own) * 0.5 + (folds[at] as number) * (1.1 - 0.6 * stuff.own));
    });
  }
  const far = Math.max(width, height);
  const step = Math.min(far / 8, Math.max(far / 30, strokeWidth(area, photo.width) * 0.55));
  const { print, cover } = await printed(photo, wish.added, step, turn, fall.ink ? 0.013 : 0, isOnCloth);
  const open = area.map((value, at) => value * (cover[at] as number));
  return painted(photo, open, isOnCloth ? { ...fall, ink: undefined } : fall, (at) =>
    shaded(
      seen(print.data, at * 3),
      (folds[at] as number) * 0.6 + ((light[at] as number) - (folds[at] as number)) * 0.25,
    ),
  );
}

/** Hair and shoulders have the colour of the old ground in their edges. */
function withoutRim(photo: Photo, people: Mask, stroke: Mask): Photo {
  const { width, height } = photo;
  const near = grow(people, width, height, Math.max(width, height) / 200);
  return layOver(
    photo,
    ownColours(photo, people),
    near.map((value, at) => value * (stroke[at] as number)),
  );
}

/** When no hour is said, each picture shows another one. */
const hours = ['day', 'dusk', 'dawn', 'night'] as const;

/** Another place where the ground was painted over: all of it fits into the stroke, as a picture or a window on a wall. */
async function elsewhere(photo: Photo, ground: Mask, prompt: string, turn: number, isDrawn: boolean): Promise<Photo> {
  const hour = read(prompt).hour ?? hours[turn % 4] ?? 'day';
  const { left, top, right, bottom } = boxOf(ground, photo);
  const size = { width: right - left + 1, height: bottom - top + 1 };
  // Places are kept: few forms do for all strokes.
  const [width, height] = [size.width, size.height].map((side) => Math.ceil(side / 160) * 160) as [number, number];
  const place = await fromArt(await backdrop(afar({ ...tell(prompt), hour }, turn), { width, height }));
  const view = await resize(place, size.width, size.height, 'cover');
  const nobody = { photo: view, mask: new Float32Array(view.width * view.height), faces: [] };
  const drawn = isDrawn ? await comic(nobody) : view;
  const data = photo.data.slice();
  for (let y = 0; y < drawn.height; y++)
    data.set(drawn.data.subarray(y * drawn.width * 3, (y + 1) * drawn.width * 3), ((top + y) * photo.width + left) * 3);
  return layOver(photo, { ...photo, data }, ground);
}

/** Whose lips a stroke was meant for: it covers them, and not much more. */
async function mouthBelow(stroke: Mask, photo: Photo, faces: readonly Face[]): Promise<Face | undefined> {
  for (const face of faces) {
    const lips = await drawnMask(`<polygon points="${polygon(face, rings.lips)}"/>`, photo);
    const covered = total(lips.map((value, at) => value * (stroke[at] as number)));
    if (covered > total(lips) * 0.5 && total(stroke) < total(lips) * 5) return face;
  }
  return undefined;
}

/** Paint on a face leaves eyes and mouth free. */
const featuresOf = (faces: readonly Face[], photo: Photo): Promise<Mask> =>
  drawnMask(
    faces
      .flatMap((face) => [...rings.eyes, rings.lips].map((ring) => `<polygon points="${polygon(face, ring)}"/>`))
      .join(''),
    photo,
  );

/** New things on a photo. What is meant for hair stays in it, and nothing lies on a face. */
async function strewnOver(
  user: UserPhoto,
  photo: Photo,
  { stroke, people, wish, style }: { stroke: Mask; people: Mask | undefined; wish: Wish; style: Style },
): Promise<Photo> {
  const faces = await user.faces(longest);
  const isStrewn = people && !style.isSparse && wish.added.every(({ motif }) => motif.isStrewn);
  const meant = isStrewn ? await meantBy(user, longest, stroke) : undefined;
  const bare = people && !faces.length ? (await partsOf(photo, people, faces)).skin : await facesOf(faces, photo);
  if (meant?.part !== 'hair') return withAdded(photo, stroke, faces, wish.added, { ...style, spared: bare });
  // The mesh of a face that turns away lies over its hair.
  const spared = bare.map((value, at) => value * (1 - (meant.mask[at] as number)));
  return withAdded(photo, meant.mask, faces, wish.added, { ...style, spared, isInHair: true });
}

const notPossible = ({ prompt }: Brief) => new Refusal('Not possible yet:', prompt.trim());

/** On a copy of the photo that is so many times as bright. */
async function paint(brief: Brief, photo: Photo, gain: number): Promise<Photo> {
  const { photo: user, prompt, variant: turn, template, paintMode } = brief;
  const stroke = await paintedIn(brief, photo);
  const isDrawn = template === drawing;
  const wish = wishOf(prompt, turn, isDrawn);
  if (!wish) throw prompt.trim() ? notPossible(brief) : new Refusal('Say what should change.');
  const strength = chosen.includes(template) ? ((paintMode as Strength | undefined) ?? 'Balanced') : wish.strength;
  const size = total(stroke);
  const isWhole = size > stroke.length * 0.9;
  const outline = await peopleIn(user, longest);
  // Outlines have a thin rim of the old ground.
  const people = outline && grow(outline, photo.width, photo.height, -Math.max(photo.width, photo.height) / 400);
  const beside = people ? stroke.map((value, at) => value * (1 - (people[at] as number))) : stroke;
  const worn = 1 - total(beside) / size;
  const clean = people && worn < 0.4 ? withoutRim(photo, people, stroke) : photo;

  // "Snow" is what a jacket is made of, but weather around somebody.
  const isGround = people ? worn < 0.4 || isWhole : !wish.stuff;
  if (wish.isElsewhere && isGround && !wish.hasThings && strength !== 'Control' && size > stroke.length * 0.06) {
    const soft = soften(beside, photo.width, photo.height, photo.width / 300);
    const open = beside.map((value, at) => value * smooth(0.3, 0.9, soft[at] as number));
    const view = await elsewhere(clean, open, prompt, turn, isDrawn);
    if (strength === 'Balanced' || !wish.stuff) return view;
    return withAdded(view, open, [], wish.added, { isDrawn, turn, isSparse: true });
  }
  const isPlain = strength === 'Control' && !wish.stuff && !isDrawn;
  const isForLips =
    isPlain || (!isDrawn && wish.hasThings && wish.added.every(({ motif }) => motif === motifOf('lips')));
  const faces = isForLips ? await user.faces(longest) : [];
  const mouth = await mouthBelow(stroke, photo, faces);
  if (mouth) return lipstick(photo, mouth, wish.colour);
  if (strength === 'Free') {
    // The brush adds. Without a template a thing takes the place of what was there, but nobody is taken away for it.
    const isLarge = wish.added.some(({ motif }) => !motif.isStrewn) && isFilled(stroke, photo);
    const isTaken = !template && isLarge && worn < 0.2 && size < stroke.length / 3;
    const ground = isTaken
      ? brighter(await findOnce(user, 'without-4', stroke, () => withoutPainted(user, stroke, longest)), gain)
      : photo;
    const isGrey = isColourless(photo) && !wish.spoken;
    const style = { isDrawn, turn, isSparse: isWhole, isGrey };
    return strewnOver(user, ground, { stroke: isWhole && worn < 0.8 ? beside : stroke, people, wish, style });
  }
  // A pattern all over the picture hangs behind people.
  const isBehind = isWhole && strength === 'Balanced' && worn < 0.8;
  const { mask: found, part } = await meantBy(user, longest, isBehind ? beside : stroke, isPlain);
  const open = await featuresOf(faces, photo);
  const meant = faces.length ? found.map((value, at) => value * (1 - (open[at] as number))) : found;
  if (total(meant) < size * 0.05) throw notPossible(brief);
  if (strength === 'Control' && part !== 'clothes' && worn > 0.4 && !isWhole && isColourless(photo))
    throw new Refusal('Choose a photo in color.');
  const [face] = await user.faces(longest);
  const own = part === 'clothes' && !face ? await belowHead(user, photo, meant, people ?? meant) : meant;
  if (strength === 'Control' && part === 'hair' && face) {
    const usual = wish.only && hairColours[wish.only];
    return dyedHair(user, photo, own, cssOf(inTurn(usual ?? wish.colour, turn)));
  }
  if (strength === 'Control' && part === 'clothes' && !wish.stuff) {
    const tall = face ? tallOf(face) : Math.sqrt(total(people ?? own)) / 2.5;
    const colour = inTurn(wish.colour, turn);
    // Black jeans become dark green ones.
    const { middle } = fallOn(photo, own, false);
    return dyedCloth(photo, tall, own, lit(colour, (middle - colour[0]) * 0.4));
  }
  const area = strength === 'Control' && !isDrawn && !isWhole ? fadedIn(own, stroke, photo) : own;
  const fall = fallOn(photo, area, isDrawn);
  return strength === 'Control'
    ? recoloured(clean, area, fall, wish, turn)
    : covered(clean, area, fall, wish, turn, part === 'clothes');
}

/**
 * Turns a painted area towards words. How far it goes is up to the user, or to the words: a colour alone recolours, a thing is
 * added, all else is a material or a pattern. Nothing of it shines brighter than the photo.
 */
export const paintedArea: Recipe = async (brief) => {
  const photo = await brief.photo.at(longest);
  const gain = dimnessOf(photo);
  const copy = brighter(photo, gain);
  return dimmed(await paint(brief, copy, gain), copy, photo, gain);
};
