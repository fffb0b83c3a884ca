import { clamp, scale, smooth } from '../../art/kit/color.ts';
import { embed } from '../../art/kit/effects.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { cutSides, framed, laid, type People } from '../places/frame.ts';
import { outOfFocus } from '../places/lens.ts';
import { edgeOf, type Light, relit } from '../places/light.ts';
import { flopped, mirrored } from '../places/mirrored.ts';
import { isBetterMirrored, setBefore } from '../places/set-before.ts';
import { withStrands } from '../places/strands.ts';
import { enriched, inView, viewed } from '../places/views.ts';
import { shineInto } from './shine.ts';
import { cutBeside, hasHandBeside, isFree, withLocks, withShoulder } from './shoulder.ts';
import { looksOf, type Sitter } from './sitter.ts';
import { softEdged } from './soft-edged.ts';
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
}

const sizes = {
  beside: { width: 1248, height: 832 },
  close: { width: 960, height: 1200 },
} satisfies Record<string, Size>;

/** Light that already falls on film, as a part of a picture, grows softer; nobody's face may burn in it. */
const white = 0.95;

const film = { bloom: 0, vignette: 0.15, grain: 0.012, saturation: 1 };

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
function fromBeside({ key, around, level }: Light): Light {
  return { key: scale(key, 1.45), from: [0.9, -0.25, 0.35], around: scale(around, 0.55), level };
}

/** Whether the place belongs on the left: where less hair is cut off, where somebody looks, or where their light comes from. */
function isLeftBetter(people: People, { view }: AtPlace): boolean {
  const [atLeft, atRight] = [cutBeside(people, 'left'), cutBeside(people, 'right')];
  if (atLeft !== atRight) return atLeft < atRight;
  const looks = looksOf(people.faces[0] as Face);
  return Math.abs(looks) > 0.2 ? looks < 0 : isBetterMirrored(people, inView(view).light);
}

/** As in a film: the face on one side, the place on the other. */
async function beside(sitter: Sitter, portrait: AtPlace): Promise<Photo> {
  const { view, horizon = 0.46, sun, isTurned = false, isSeenMirrored = false } = portrait;
  const isLeft = isLeftBetter(sitter.cut, portrait);
  const { width, height } = sizes.beside;
  const scale = height / sitter.cut.photo.height;
  const edge = Math.round(sitter.cut.photo.width * scale);
  const { whole, cut } = await each(sitter, (people) =>
    laid(isLeft ? mirrored(people) : people, sizes.beside, { scale, x: 0, y: 0 }),
  );
  const square = await viewed({ view }, { width, height: width }, isSeenMirrored);
  const top = Math.round(width / 2 - height * horizon);
  const strip = new Picture(width, height, square.data.slice(top * width * 4, (top + height) * width * 4));
  // Far behind a face so close; sharp, it would be a wall with somebody pasted on it.
  const place = enriched(outOfFocus(strip, width * 0.008));
  const sitting = isFree(cut, 'right', edge) ? withShoulder(cut, edge, height * 0.22) : withLocks(cut, edge);
  const made = await layOver(place, { whole, cut: sitting }, fromBeside(inView(view).light), 0.12);
  if (sun) shineInto(made, sitting.mask, sun, 0.32);
  const photo = await fromArt(finish(made, film));
  return isLeft !== isTurned ? flopped(photo) : photo;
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
  const made = await layOver(soft, there, inView(view).light);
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

/**
 * Somebody and a place in one picture. A selfie ends close to the face, so it always ends with the picture too, but for one side,
 * where the place begins.
 */
export async function atPlace(portrait: AtPlace, sitter: Sitter, size?: Size): Promise<Photo> {
  const { cut } = sitter;
  // A selfie with all of a head needs no art.
  const [{ top, bottom }] = cut.faces as [Face];
  if (!cutSides(cut.mask, cut.photo).top && bottom - top < 0.45 * cut.photo.height) {
    const there = await framed(cut, size ?? sizes.close, { zoom: 1 });
    return setBefore(there, { ...inView(portrait.view), isSharp: true, finish: film });
  }
  const isCramped = !isFree(cut, 'left') && !isFree(cut, 'right');
  return isCramped && (await hasHandBeside(cut)) ? close(sitter, portrait) : beside(sitter, portrait);
}
