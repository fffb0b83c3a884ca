import { clamp, scale } from '../../art/kit/color.ts';
import { embed } from '../../art/kit/effects.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { cutSides, framed, laid, type People } from '../places/frame.ts';
import { outOfFocus } from '../places/lens.ts';
import { edgeOf, type Light, relit } from '../places/light.ts';
import { flopped, mirrored } from '../places/mirrored.ts';
import { pinned } from '../places/print.ts';
import { isBetterMirrored, setBefore } from '../places/set-before.ts';
import { withStrands } from '../places/strands.ts';
import { enriched, inView, viewed } from '../places/views.ts';
import { profileOf } from './profile.ts';
import { shineInto } from './shine.ts';
import { cutBeside, hasHandBeside, isFree, withLocks, withShoulder } from './shoulder.ts';
import { type Hat, looksOf, type Sitter } from './sitter.ts';
import { softEdged } from './soft-edged.ts';
import { stickOn } from './sticker.ts';
import { keepWisps } from './wisps.ts';

export interface AtPlace {
  name: string;
  view: string;
  /** How far down the horizon lies beside a face, as a share of the height. */
  horizon?: number;
  /** All as in a mirror, so that the place isn't on one side in all pictures of a set. */
  isTurned?: true;
  /** Where beside a face a low sun is seen, in shares of the picture; the face is on the left. */
  sun?: readonly [number, number];
  /** The view shows more of itself the other way round. */
  isSeenMirrored?: true;
  /** With the face in the middle, if no hair ends with the selfie. */
  isInMiddle?: true;
  /** How much nearer than the selfie. */
  zoom?: number;
  /** As an instant picture, if the place is seen around the head. */
  isInstant?: true;
  film?: Finish;
}

const wide: Size = { width: 1248, height: 832 };

/** Light that already falls on film, as a part of a picture, grows softer; nobody's face may burn in it. */
const white = 0.95;

/** A photo's own, hardly changed. */
const plainLight: Light = { key: [0.6, 0.6, 0.6], from: [0.2, -0.4, 0.8], around: [0.6, 0.6, 0.6], level: 1.05 };

const usualFilm: Finish = { bloom: 0, vignette: 0.15, grain: 0.012, saturation: 1 };

const each = async ({ whole, cut }: Sitter, change: (people: People) => People | Promise<People>): Promise<Sitter> => {
  const [one, other] = await Promise.all([change(whole), change(cut)]);
  return { whole: one, cut: other };
};

/** Lays somebody before a place in its light; `wrap` is how much of what is beside them runs around their edges. */
async function layOver(place: Picture, { whole, cut }: Sitter, light: Light, wrap = 0): Promise<Picture> {
  const own = await withStrands(softEdged(cut));
  keepWisps(place, { ...whole, mask: softEdged(whole).mask });
  // So close to a face, a bright edge would be a line drawn around it.
  const lit = relit(own, { ...light, rim: undefined }, white, wrap ? place : undefined);
  return embed(place, lit, wrap, edgeOf(own));
}

/** Light that comes from the place beside a face leaves the other cheek in the shade. */
function fromBeside({ key, around, level = 1 }: Light): Light {
  return { key: scale(key, 1.2), from: [0.8, -0.25, 0.5], around: scale(around, 0.75), level: Math.max(0.93, level) };
}

/** Whether the place belongs on the left: where less hair is cut off, where somebody looks, or where their light comes from. */
function isLeftBetter(people: People, { view }: AtPlace): boolean {
  const [atLeft, atRight] = [cutBeside(people, 'left'), cutBeside(people, 'right')];
  if (atLeft !== atRight) return atLeft < atRight;
  const looks = looksOf(people.faces[0] as Face);
  return Math.abs(looks) > 0.2 ? looks < 0 : isBetterMirrored(people, inView(view).light);
}

/** Lets what ends with the selfie, from one column to another, go on into the place. */
function goneOn(people: People, from: number, to: number): People {
  const room = wide.height * 0.22;
  const sitting = withShoulder(people, to, room);
  return from > 0 ? mirrored(withShoulder(mirrored(sitting), wide.width - from, room)) : sitting;
}

/** A wide picture of a place, with its horizon so far down. */
async function stripOf(view: string, isMirrored: boolean, horizon: number): Promise<Picture> {
  const { width, height } = wide;
  const { data } = await viewed({ view }, { width, height: width }, isMirrored);
  const above = Math.round(width / 2 - height * horizon);
  return new Picture(width, height, data.slice(above * width * 4, (above + height) * width * 4));
}

/** As in a film: the face on one side or in the middle, the place beside it. */
async function beside(sitter: Sitter, portrait: AtPlace): Promise<Photo> {
  const { view, horizon = 0.46, sun, isTurned = false, isSeenMirrored = false, film } = portrait;
  const isLeft = isLeftBetter(sitter.cut, portrait);
  const { width, height } = wide;
  const isInMiddle = portrait.isInMiddle && isFree(sitter.cut, 'left') && isFree(sitter.cut, 'right');
  const { zoom = 1 } = portrait;
  const { photo, faces } = sitter.cut;
  const scale = (height / photo.height) * zoom;
  const across = photo.width * scale;
  const [{ top, bottom }] = faces as [Face];
  const x = Math.round(isInMiddle ? (width - across) / 2 : (across / zoom - across) / 2);
  const y = clamp(height / 2 - ((top + bottom) / 2) * scale, height - photo.height * scale, 0);
  const there = await each(sitter, (people) => laid(isLeft ? mirrored(people) : people, wide, { scale, x, y }));
  const strip = await stripOf(view, isSeenMirrored, horizon);
  // Far behind a face so close; sharp, it would be a wall with somebody pasted on it.
  const place = enriched(outOfFocus(strip, width * 0.008));
  const edge = Math.round(x + across);
  // What was around a shoulder moves with it, or its old edge would stay as a line.
  const sitting = isFree(there.cut, 'right', edge)
    ? await each(there, (people) => goneOn(people, x, edge))
    : { ...there, cut: withLocks(there.cut, edge) };
  const made = await layOver(place, sitting, fromBeside(inView(view).light), 0.12);
  if (sun) shineInto(made, sitting.cut.mask, sun, 0.32);
  const picture = await fromArt(finish(made, { ...usualFilm, ...film }));
  return isLeft !== isTurned ? flopped(picture) : picture;
}

/** From so near that the place is only seen around the head. */
const onCard = ({ name, view }: AtPlace, sitter: Sitter, size?: Size): Promise<Photo> =>
  profileOf(
    { name, ground: { view, soft: 0.01 }, format: 'card', light: fromBeside(inView(view).light) },
    sitter,
    size,
  );

/** How much of a selfie somebody fills. */
const fullness = ({ mask }: People): number => mask.reduce((sum, cover) => sum + cover, 0) / mask.length;

/**
 * A picture of the place with a sticker or a print on it: all that the selfie cuts off ends there, and a large head hides nothing of the
 * place.
 */
async function souvenir(portrait: AtPlace, { whole, cut }: Sitter, hat: Hat): Promise<Photo> {
  const { view, isTurned = false, isSeenMirrored = false, isInMiddle, horizon = 0.55, film } = portrait;
  const picture = enriched(await stripOf(view, isSeenMirrored !== isTurned, horizon));
  const across = isTurned ? 0.69 : 0.31;
  // Whoever fills the selfie has no outline, and the brim of a hat is an odd one.
  const isPrint = hat === 'torn' || fullness(cut) > 0.85 || (hat ? !isInMiddle : isTurned);
  if (!isPrint) await stickOn(picture, cut, plainLight, across);
  const place = await fromArt(finish(picture, { ...usualFilm, ...film }));
  return isPrint ? pinned(place, whole.photo, wide.height * 0.78, horizon > 0.5 ? 3 : -3, across) : place;
}

/**
 * Somebody and a place in one picture. A selfie ends close to the face, so it always ends with the picture too, but for the sides
 * where the place begins.
 */
export async function atPlace(portrait: AtPlace, sitter: Sitter, hat: Hat, size?: Size): Promise<Photo> {
  const { cut } = sitter;
  if (hat) return souvenir(portrait, sitter, hat);
  // A selfie with all of a head needs no art.
  const [{ top, bottom }] = cut.faces as [Face];
  if (!cutSides(cut.mask, cut.photo).top && bottom - top < 0.45 * cut.photo.height) {
    const there = await framed(cut, size ?? { width: 960, height: 1200 }, { zoom: 1 });
    return setBefore(there, { ...inView(portrait.view), isSharp: true, finish: { ...usualFilm, ...portrait.film } });
  }
  const isCramped = !isFree(cut, 'left') && !isFree(cut, 'right');
  if (portrait.isInstant && fullness(cut) < 0.72) return onCard(portrait, sitter, size);
  return isCramped && (await hasHandBeside(cut)) ? souvenir(portrait, sitter, hat) : beside(sitter, portrait);
}
