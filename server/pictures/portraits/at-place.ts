import { blur } from '../../art/kit/blur.ts';
import { clamp, smooth } from '../../art/kit/color.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { coloured } from '../places/coloured.ts';
import { withoutFlash } from '../places/flash.ts';
import { cutSides, framed, laid, type People } from '../places/frame.ts';
import { cutOut } from '../places/in-place.ts';
import { relit } from '../places/light.ts';
import { isBetterMirrored, setBefore } from '../places/set-before.ts';
import { inView, viewed } from '../places/views.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { flopped, mirrored } from './mirrored.ts';
import { cutBeside, hasHandBeside, isFree, withLocks, withShoulder } from './shoulder.ts';
import { keepWisps } from './wisps.ts';

/**
 * How a face and a place share a picture. A selfie ends close to the face, so it always ends with the picture too, but for one side,
 * where the place begins.
 */
export type Composition = 'before' | 'beside' | 'close';

export interface AtPlace {
  name: string;
  view: string;
  composition: Composition;
  /** How far down the horizon lies beside a face, as a share of the height. */
  horizon?: number;
  /** The place lies on the other side than usual, unless somebody looks that way. */
  isTurned?: true;
  /** How much closer than the selfie. */
  zoom?: number;
  isColourless?: true;
}

const sizes: Readonly<Record<Composition, Size>> = {
  before: { width: 1024, height: 1024 },
  beside: { width: 1248, height: 832 },
  close: { width: 960, height: 1200 },
};

/** Light that already falls on film, as a part of a picture, grows softer; nobody's face may burn in it. */
const white = 0.95;

const film = { bloom: 0, vignette: 0.15, grain: 0.012, saturation: 1 };

/** What a selfie shows, and who is cut out of it. */
interface Sitter {
  whole: People;
  cut: People;
}

const each = async ({ whole, cut }: Sitter, change: (people: People) => People | Promise<People>): Promise<Sitter> => {
  const [one, other] = await Promise.all([change(whole), change(cut)]);
  return { whole: one, cut: other };
};

/** Lays somebody before a place in its light. */
function layOver(place: Picture, { whole, cut }: Sitter, view: string): Picture {
  keepWisps(place, whole);
  // So close to a face, a bright edge would be a line drawn around it.
  const { rim: _, ...light } = inView(view).light;
  return place.over(relit(cut, light, white));
}

/** Whether the place belongs on the left: where less hair is cut off, where somebody looks, or where their light comes from. */
function isLeftBetter(people: People, { view, isTurned }: AtPlace): boolean {
  const [atLeft, atRight] = [cutBeside(people, 'left'), cutBeside(people, 'right')];
  if (atLeft !== atRight) return atLeft < atRight;
  const [{ points, left, right }] = people.faces as [Face];
  const looks = (2 * (points[1] as Point)[0] - left - right) / (right - left);
  return Math.abs(looks) > 0.2 ? looks < 0 : isBetterMirrored(people, inView(view)) !== Boolean(isTurned);
}

/** As in a passport: the place is a ground, out of focus. */
async function before(sitter: Sitter, { view, zoom = 1, isColourless }: AtPlace): Promise<Photo> {
  const { width } = sizes.before;
  const scale = (width / sitter.cut.photo.width) * zoom;
  const [{ left, right }] = sitter.cut.faces as [Face];
  const x = clamp(width / 2 - ((left + right) / 2) * scale, width * (1 - zoom), 0);
  const there = await each(sitter, (people) => laid(people, sizes.before, { scale, x, y: (width * (1 - zoom)) / 2 }));
  const isMirrored = isBetterMirrored(there.cut, inView(view));
  const made = layOver(await viewed({ view: `${view}-near` }, sizes.before, isMirrored), there, view);
  return fromArt(finish(made, isColourless ? { ...film, saturation: 0, contrast: 1.1 } : film));
}

/** As in a film: the face on one side, the place on the other. */
async function beside(sitter: Sitter, portrait: AtPlace): Promise<Photo> {
  const { view, horizon = 0.46 } = portrait;
  const isLeft = isLeftBetter(sitter.cut, portrait);
  const { width, height } = sizes.beside;
  const scale = height / sitter.cut.photo.height;
  const edge = Math.round(sitter.cut.photo.width * scale);
  const { whole, cut } = await each(sitter, (people) =>
    laid(isLeft ? mirrored(people) : people, sizes.beside, { scale, x: 0, y: 0 }),
  );
  const square = await viewed({ view }, { width, height: width }, false);
  const top = Math.round(width / 2 - height * horizon);
  const place = blur(
    new Picture(width, height, square.data.slice(top * width * 4, (top + height) * width * 4)),
    width / 300,
  );
  const sitting = isFree(cut, 'right', edge) ? withShoulder(cut, edge, height * 0.22) : withLocks(cut, edge);
  const made = layOver(place, { whole, cut: sitting }, view);
  const photo = await fromArt(finish(made, film));
  return isLeft ? flopped(photo) : photo;
}

/** From so near that the place is only seen as its light, which also lies in hair and clothes. */
async function close(sitter: Sitter, { view }: AtPlace): Promise<Photo> {
  const { width, height } = sizes.close;
  const [face] = sitter.cut.faces as [Face];
  const scale = height / sitter.cut.photo.height;
  const room = width - sitter.cut.photo.width * scale;
  const aside = clamp(width / 2 - ((face.left + face.right) / 2) * scale, room, 0);
  const there = await each(sitter, (people) => laid(people, sizes.close, { scale, x: aside, y: 0 }));
  const [sharp, soft] = await Promise.all([
    viewed({ view }, sizes.close, false),
    viewed({ view: `${view}-near` }, sizes.close, false),
  ]);
  const made = layOver(soft, there, view);
  const [{ left, right, top, bottom }] = there.cut.faces as [Face];
  const [cx, cy, wide, tall] = [(left + right) / 2, (top + bottom) / 2, (right - left) * 0.62, (bottom - top) * 0.62];
  const { data } = made;
  for (let at = 0; at < width * height; at++) {
    const x = at % width;
    const y = Math.floor(at / width);
    const outside = smooth(0.5, 1, Math.max(Math.abs((2 * x) / width - 1), Math.abs((2 * y) / height - 1)));
    const open = outside * smooth(0.85, 1.5, Math.hypot((x - cx) / wide, (y - cy) / tall));
    if (open === 0) continue;
    const to = at * 4;
    const light = clamp(((data[to] as number) + 2 * (data[to + 1] as number) + (data[to + 2] as number)) / 4);
    const share = 0.9 * open * (1 - 0.8 * light);
    for (let part = to; part < to + 3; part++)
      data[part] = (data[part] as number) * (1 - 0.35 * open) + (sharp.data[part] as number) * share;
  }
  return fromArt(finish(made, film));
}

const compositions = { before, beside, close };

/** Somebody and a place in one picture. */
export async function atPlace(portrait: AtPlace, selfie: UserPhoto, size?: Size): Promise<Photo> {
  const people = await cutOut(selfie);
  if (!people?.faces.length) throw new Refusal('Choose a close photo that shows the face from the front.');
  const whole = { ...people, photo: await selfie.at() };
  const cut = withoutFlash(await coloured(people));
  const { view, composition, isColourless } = portrait;
  // A selfie with all of a head needs no art.
  const [{ top, bottom }] = cut.faces as [Face];
  if (!cutSides(cut.mask, cut.photo).top && bottom - top < 0.45 * cut.photo.height) {
    const look = isColourless ? { ...film, saturation: 0, contrast: 1.1 } : film;
    return setBefore(await framed(people, size ?? sizes.close, { zoom: 1 }), {
      ...inView(view),
      isSharp: composition !== 'before',
      finish: look,
    });
  }
  const isCramped = composition === 'beside' && !isFree(cut, 'left') && !isFree(cut, 'right');
  const chosen = isCramped && (await hasHandBeside(cut)) ? 'close' : composition;
  return compositions[chosen]({ whole, cut }, portrait);
}
