import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { tell } from '../../clips/scene/story.ts';
import { readEdit } from '../../words/edits.ts';
import { read } from '../../words/read.ts';
import { ownColours } from '../base/clean-cut.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { layOver } from '../base/people.ts';
import { drawnMask, fromArt, type Mask, type Photo, resize } from '../base/photo.ts';
import { grow, soften, strokeWidth } from '../base/planes.ts';
import { afar } from '../places/afar.ts';
import { backdrop } from '../places/backdrop.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { comic } from '../techniques/comic.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { ofHex } from '../tools/colours.ts';
import { dyedCloth } from '../tools/dyed-cloth.ts';
import { mostTurned, tallOf, turned } from '../tools/faces/face.ts';
import { lipstick } from '../tools/makeup.ts';
import type { UserPhoto } from '../user-photo.ts';
import { clothColours, fullHair, hairColours } from './colored.ts';
import { withHats } from './hats/hats.ts';
import { hatIn } from './hats/wish.ts';
import { boxOf, facesOf, isFilled, type Style, withAdded } from './painted/added.ts';
import { elsewhereAltogether } from './painted/all-around.ts';
import { brighter, dimmed, dimnessOf } from './painted/dimness.ts';
import { withGlasses } from './painted/glasses.ts';
import { withFlowers } from './painted/in-hair.ts';
import { fallOn } from './painted/laid.ts';
import { findOnce, meantBy, peopleIn } from './painted/meant.ts';
import { type Motif, motifOf } from './painted/motifs.ts';
import { belowHead, dyedHair } from './painted/of-people.ts';
import { aboveWaist, withPrint } from './painted/on-cloth.ts';
import { cssOf, inTurn, lit } from './painted/shades.ts';
import { covered, recoloured } from './painted/surfaces.ts';
import { overAllOfIt } from './painted/whole-surface.ts';
import { type Strength, type Wish, wishOf } from './painted/wish.ts';
import { withoutPainted } from './removal.ts';

const longest = 1280;
/** The template that draws; the others paint as real as they can. */
const drawing = 401;
/** Templates for which the user has chosen a strength. */
const chosen = [401, 402];

/** The share of a photo that a view of another place takes at least, as a picture on a wall. */
const leastView = 0.06;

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
  const names = wish.added.map(({ motif }) => motif);
  const isDark = names.includes(motifOf('sunglasses') as Motif);
  if (!style.isDrawn && (isDark || names.includes(motifOf('glasses') as Motif))) {
    const wearers = faces.filter((face) => {
      const [x, y] = face.points[168] as Point;
      return (stroke[Math.round(y) * photo.width + Math.round(x)] ?? 0) > 0.5 && turned(face) < mostTurned;
    });
    if (wearers.length)
      return withGlasses(photo, wearers, {
        turn: style.turn,
        isDark,
        colour: wish.spoken,
        isGrey: style.isGrey === true,
      });
  }
  const isStrewn = people && !style.isSparse && wish.added.every(({ motif }) => motif.isStrewn);
  const meant = isStrewn ? await meantBy(user, longest, stroke) : undefined;
  const bare = people && !faces.length ? (await partsOf(photo, people, faces)).skin : await facesOf(faces, photo);
  if (meant?.part === 'hair' && faces.length && wish.added.every(({ motif }) => motif === motifOf('flower')))
    return withFlowers(photo, faces, meant.mask, {
      turn: style.turn,
      colour: wish.spoken ? ofHex(wish.spoken) : undefined,
      isGrey: style.isGrey === true,
    });
  if (meant?.part !== 'hair') return withAdded(photo, stroke, faces, wish.added, { ...style, spared: bare });
  // The mesh of a face that turns away lies over its hair.
  const spared = bare.map((value, at) => value * (1 - (meant.mask[at] as number)));
  return withAdded(photo, meant.mask, faces, wish.added, { ...style, spared, isInHair: true });
}

const notPossible = ({ prompt }: Brief) => new Refusal('Not possible yet:', prompt.trim());

/** Whether a stroke lies over somebody's hair or brow, or right above it. */
function isOnHead(stroke: Mask, { width, height }: Size, { left, right, top, bottom }: Face): boolean {
  const tall = bottom - top;
  let painted = 0;
  for (let y = Math.max(0, Math.round(top - tall * 0.9)); y < Math.min(height, top + tall * 0.25); y++)
    for (let x = Math.max(0, Math.round(left)); x < Math.min(width, right); x++)
      painted += stroke[y * width + x] as number;
  return painted > 0.12 * tall * (right - left);
}

/** On a copy of the photo that is so many times as bright. */
async function paint(brief: Brief, photo: Photo, gain: number): Promise<Photo> {
  const { photo: user, prompt, variant: turn, template } = brief;
  const painted = await paintedIn(brief, photo);
  const isDrawn = template === drawing;
  const hat = readEdit(prompt).edits.includes('without') ? undefined : hatIn(prompt, turn);
  if (hat) {
    const faces = (await user.faces(longest)).filter((face) => isOnHead(painted, photo, face));
    const mask = await user.people(longest);
    if (!faces.length || !mask) throw notPossible(brief);
    return (await withHats({ photo, mask, faces }, hat)).photo;
  }
  const wish = wishOf(prompt, turn, isDrawn);
  if (!wish) throw prompt.trim() ? notPossible(brief) : new Refusal('Say what should change.');
  // Rendered things and animals are toys among real ones. In a drawing they belong.
  if (!isDrawn && wish.hasThings && wish.added.some(({ motif }) => !motif.isStrewn && !motif.worn))
    throw notPossible(brief);
  const isWhole = total(painted) > painted.length * 0.9;
  const outline = await peopleIn(user, longest);
  const asked = strengthFor(brief, wish);
  // Outlines have a thin rim of the old ground.
  const people = outline && grow(outline, photo.width, photo.height, -Math.max(photo.width, photo.height) / 400);
  const wornIn = (area: Mask) =>
    people ? total(area.map((value, at) => value * (people[at] as number))) / total(area) : 0;
  // Flowers on clothes or all over somebody are printed on the cloth: strewn over it, they were stickers.
  const isSmall = asked === 'Free' && !isWhole && wish.added.every(({ motif }) => motif.isStrewn && !motif.worn);
  const isPrint =
    isSmall &&
    people !== undefined &&
    (total(painted) * wornIn(painted) > total(people) * 0.9 ||
      (wornIn(painted) > 0.5 && (await meantBy(user, longest, painted)).part === 'clothes'));
  const strength = isPrint ? 'Balanced' : asked;
  const isSurface = !isWhole && (isPrint || asked === 'Control' || (asked === 'Balanced' && wish.stuff !== undefined));
  const stroke = isSurface ? await overAllOfIt(user, longest, painted, outline) : painted;
  const size = total(stroke);
  const beside = people ? stroke.map((value, at) => value * (1 - (people[at] as number))) : stroke;
  const worn = wornIn(stroke);
  const clean = people && worn < 0.4 ? withoutRim(photo, people, stroke) : photo;

  // "Snow" is what a jacket is made of, but weather around somebody.
  const isGround = people ? worn < 0.4 || isWhole : !wish.stuff;
  if (wish.isElsewhere && isGround && !wish.hasThings && strength !== 'Control' && size > stroke.length * leastView) {
    const soft = soften(beside, photo.width, photo.height, photo.width / 300);
    const open = beside.map((value, at) => value * smooth(0.3, 0.9, soft[at] as number));
    const view = await elsewhere(clean, open, prompt, turn, isDrawn);
    if (strength === 'Balanced' || !wish.stuff) return view;
    return withAdded(view, open, [], wish.added, { isDrawn, turn, isSparse: true });
  }
  if (wish.isElsewhere && !wish.hasThings && !wish.stuff && !wish.spoken) throw notPossible(brief);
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
      ? brighter(await findOnce(user, 'without-5', stroke, () => withoutPainted(user, stroke, longest)), gain)
      : photo;
    const isGrey = isColourless(photo) && !wish.spoken;
    const style = { isDrawn, turn, isSparse: isWhole, isGrey };
    const made = await strewnOver(user, ground, {
      stroke: isWhole && worn < 0.8 ? beside : stroke,
      people,
      wish,
      style,
    });
    // What lies about around people is behind them.
    const isBehind = people && worn < 0.4 && !isLarge;
    return isBehind ? layOver(made, photo, people) : made;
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
    return dyedHair(
      user,
      photo,
      fullHair(own, await user.faces(longest), photo.width),
      cssOf(inTurn(usual ?? wish.colour, turn)),
    );
  }
  if (strength === 'Control' && part === 'clothes' && !wish.stuff) {
    const tall = face ? tallOf(face) : Math.sqrt(total(people ?? own)) / 2.5;
    const colour = inTurn((wish.only && clothColours[wish.only]) ?? wish.colour, turn);
    const shirts = await aboveWaist(user, photo, own);
    // Black jeans become dark green ones.
    const { middle } = fallOn(photo, shirts, false);
    return dyedCloth(photo, tall, shirts, lit(colour, (middle - colour[0]) * 0.4));
  }
  if (strength === 'Balanced' && part === 'hair' && !wish.stuff) {
    // Nobody has hair with a print on it.
    const isFlowers = wish.added.every(({ motif }) => motif === motifOf('flower'));
    if (!isFlowers || !face) throw notPossible(brief);
    const style = { isDrawn, turn, isGrey: isColourless(photo) && !wish.spoken };
    return strewnOver(user, photo, { stroke, people, wish, style });
  }
  if (strength === 'Balanced' && part === 'clothes' && !wish.stuff) {
    const tall = face ? tallOf(face) : Math.sqrt(total(people ?? own)) / 2.5;
    const isAlone = (await user.faces(longest)).length < 2;
    return withPrint(clean, await aboveWaist(user, photo, own), wish, turn, tall, isAlone);
  }
  const area = strength === 'Control' && !isDrawn && !isWhole ? fadedIn(own, stroke, photo) : own;
  const fall = fallOn(photo, area, isDrawn);
  return strength === 'Control' ? recoloured(clean, area, fall, wish, turn) : covered(clean, area, fall, wish, turn);
}

/** Glasses are put on, and balloons added, however far the photo may change: only small things make a pattern. */
const strengthFor = ({ template, paintMode }: Brief, wish: Wish): Strength =>
  chosen.includes(template) && !(wish.hasThings && wish.added.every(({ motif }) => !motif.isStrewn))
    ? ((paintMode as Strength | undefined) ?? 'Balanced')
    : wish.strength;

async function allAround(brief: Brief, photo: Photo): Promise<Photo | undefined> {
  const wish = brief.template === drawing ? undefined : wishOf(brief.prompt, brief.variant, false);
  return wish && elsewhereAltogether(brief, photo, await paintedIn(brief, photo), wish, strengthFor(brief, wish));
}

/**
 * Turns a painted area towards words. How far it goes is up to the user, or to the words: a colour alone recolours, a thing is
 * added, all else is a material or a pattern. Nothing of it shines brighter than the photo.
 */
export const paintedArea: Recipe = async (brief) => {
  const photo = await brief.photo.at(longest);
  const elsewhere = await allAround(brief, photo);
  if (elsewhere) return elsewhere;
  const gain = dimnessOf(photo);
  const copy = brighter(photo, gain);
  return dimmed(await paint(brief, copy, gain), copy, photo, gain);
};
