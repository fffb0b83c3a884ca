import { clamp } from '../../art/kit/color.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import type { Picture, Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { laid, type People } from '../places/frame.ts';
import { outOfFocus } from '../places/lens.ts';
import { type Light, relit } from '../places/light.ts';
import { mirrored } from '../places/mirrored.ts';
import { pinned } from '../places/print.ts';
import { isBetterMirrored } from '../places/set-before.ts';
import { withStrands } from '../places/strands.ts';
import { enriched, viewed } from '../places/views.ts';
import { asBanknote } from './banknote.ts';
import { type FallenLight, fallOn } from './fallen-light.ts';
import { before, litWhole } from './own-edges.ts';
import { inOwnRoom, type Room } from './own-room.ts';
import { leakInto, shineInto } from './shine.ts';
import { looksOf, type Sitter } from './sitter.ts';
import { softEdged } from './soft-edged.ts';
import { rays, stickOn } from './sticker.ts';
import { inTwoInks } from './two-inks.ts';
import { type Wall, wallBehind } from './wall.ts';

/** A sitting of its own: another ground, another light, another crop. */
export interface Profile {
  name: string;
  ground: Wall | { view: string; soft: number } | Room | { sticker: string };
  format: keyof typeof sizes;
  zoom?: number;
  /** As in a mirror: faces look different, as their owners know. */
  isMirrored?: true;
  light: Light;
  /** Falls on somebody and what is behind them. */
  falls?: FallenLight;
  /** The camera lets light in at a side. */
  hasLeak?: true;
  film?: Finish;
  /** The sun beside somebody shines into the lens. */
  hasSun?: true;
  /** Coloured lamps leave nothing of a face's own colours. */
  isInColour?: true;
  printed?: 'poster' | 'banknote';
}

const sizes = {
  square: { width: 1080, height: 1080 },
  tall: { width: 960, height: 1200 },
  /** What comes out of an instant camera. */
  card: { width: 1080, height: 1290 },
} satisfies Record<string, Size>;

const usualFilm: Finish = { bloom: 0, vignette: 0.1, grain: 0.012, saturation: 1 };

function colourless(people: People): People {
  const data = people.photo.data.slice();
  for (let at = 0; at < data.length; at += 3)
    data.fill(0.4 * (data[at] as number) + 0.5 * (data[at + 1] as number) + 0.1 * (data[at + 2] as number), at, at + 3);
  return { ...people, photo: { ...people.photo, data } };
}

/** How much of a card is white at its sides and above, and below, in widths. */
const [side, foot] = [0.05, 0.2];

const withinCard = ({ width, height }: Size): Size => ({
  width: Math.round(width * (1 - 2 * side)),
  height: Math.round(height - width * (side + foot)),
});

function onCard(photo: Photo, { width, height }: Size): Photo {
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < data.length; at += 3) data.set([246, 244, 238], at);
  const edge = Math.round(width * side);
  for (let y = 0; y < photo.height; y++)
    data.set(photo.data.subarray(y * photo.width * 3, (y + 1) * photo.width * 3), ((y + edge) * width + edge) * 3);
  return { width, height, data };
}

/** Lays the selfie over all of a picture, with the face in its middle. */
async function seated(people: People, size: Size, zoom: number): Promise<People> {
  const { photo, faces } = people;
  const [{ left, right, top, bottom }] = faces as [Face];
  const scale = Math.max(size.width / photo.width, size.height / photo.height) * zoom;
  const x = clamp(size.width / 2 - ((left + right) / 2) * scale, size.width - photo.width * scale, 0);
  const y = clamp(size.height / 2 - (top * 0.55 + bottom * 0.45) * scale, size.height - photo.height * scale, 0);
  return laid(people, size, { scale, x, y });
}

/** Somebody before their ground, as the light falls on both. */
async function taken(
  { ground, isInColour }: Profile,
  light: Light,
  sitter: Sitter,
  { whole, cut }: Sitter,
  size: Size,
  isTurned: boolean,
): Promise<Picture> {
  if ('sticker' in ground) {
    const picture = rays(ground.sticker, size);
    await stickOn(picture, sitter.cut, light);
    return picture;
  }
  const lit = litWhole(isInColour ? { whole: colourless(whole), cut: colourless(cut) } : { whole, cut }, light);
  if ('room' in ground) return inOwnRoom(lit, ground);
  const lamp = Math.sign(light.from[0]);
  const place =
    'view' in ground
      ? enriched(outOfFocus(await viewed(ground, size, isTurned), size.width * ground.soft))
      : await wallBehind(ground, size, cut.mask, lamp);
  return lit.isBusy ? place.over(relit(await withStrands(softEdged(cut)), light, 0.97)) : before(place, lit);
}

export const isAtWall = (profile: Profile): profile is Profile & { ground: Wall } =>
  'wall' in profile.ground && !profile.printed;

/** All that a selfie shows, as a print on the wall that somebody who can't be cut out would stand at. */
export async function hungOn(wall: Wall, { whole }: Sitter, size: Size): Promise<Photo> {
  const picture = await wallBehind(wall, size, new Float32Array(size.width * size.height), 1);
  const place = await fromArt(finish(picture, usualFilm));
  return pinned(place, whole.photo, size.height * 0.78, wall.shade ? 3 : -3);
}

/** Somebody as at another photographer's. */
export async function profileOf(profile: Profile, sitter: Sitter, wanted?: Size): Promise<Photo> {
  const { format, zoom = 1, isMirrored, film, hasSun, falls, hasLeak, printed } = profile;
  const full = wanted ?? sizes[format];
  const size = format === 'card' ? withinCard(full) : full;
  const [whole, cut] = (await Promise.all(
    [sitter.whole, sitter.cut].map((people) => seated(isMirrored ? mirrored(people) : people, size, zoom)),
  )) as [People, People];
  const [across, down, ahead] = profile.light.from;
  // Whoever looks away from the light has their face in the shade.
  const looks = looksOf(cut.faces[0] as Face);
  const isTurned = Math.abs(looks) > 0.2 ? looks * across < 0 : isBetterMirrored(cut, profile.light);
  const light: Light = { ...profile.light, from: [isTurned ? -across : across, down, ahead] };
  const lamp = Math.sign(light.from[0]);
  const picture = await taken(profile, light, sitter, { whole, cut }, size, isTurned);
  if (falls) fallOn(picture, cut, falls, lamp);
  if (hasSun) shineInto(picture, cut.mask, [0.5 + 0.52 * lamp, 0.1]);
  if (hasLeak) leakInto(picture, lamp);
  const photo = await fromArt(finish(picture, { ...usualFilm, ...film }));
  if (printed) return printed === 'poster' ? inTwoInks(photo) : asBanknote(photo, cut);
  return format === 'card' ? onCard(photo, full) : photo;
}
