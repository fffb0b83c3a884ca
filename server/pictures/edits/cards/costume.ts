import { clamp } from '../../../art/kit/color.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { drawnMask, type Mask, type Photo } from '../../base/photo.ts';
import { lightness, middleOf } from '../../base/planes.ts';
import type { People } from '../../places/frame.ts';
import { cutOut } from '../../places/in-place.ts';
import { Refusal } from '../../refusal.ts';
import { bodyIn } from '../../tools/bodies/body.ts';
import { ofHex } from '../../tools/colours.ts';
import { dyedCloth } from '../../tools/dyed-cloth.ts';
import { mostTurned, turned } from '../../tools/faces/face.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { wholeClothes } from './whole-clothes.ts';

export interface Costume {
  cape: string;
  suit: string;
  emblem: string;
  /** Behind the hero, from the middle outwards. */
  sky: readonly [string, string, string];
}

export const costumes: readonly Costume[] = [
  { cape: '#d99a1c', suit: '#274a63', emblem: '#fff0b8', sky: ['#8af0ff', '#2a7ae0', '#1c1f6a'] },
  { cape: '#1f8f8a', suit: '#7a2f3c', emblem: '#ffe27a', sky: ['#ffd45a', '#f0622e', '#8a1f3a'] },
  { cape: '#e06a2a', suit: '#4d3b78', emblem: '#ffe08a', sky: ['#ffb0c8', '#c0307a', '#3a1560'] },
  { cape: '#7a35b8', suit: '#2c5f4c', emblem: '#e8ff9a', sky: ['#e8ff9a', '#3ab07a', '#0c3a4a'] },
];

/** A spark on a shield, around its middle, 100 high. */
const shield = 'M0-50L43-32V8C43 30 24 43 0 50C-24 43-43 30-43 8V-32Z';
const spark = 'M0-34L8-9L30-2L8 6L0 34L-8 6L-30-2L-8-9Z';

/** Prints an emblem on a chest that is seen from the front, with nothing before it. */
async function withEmblem(user: UserPhoto, photo: Photo, worn: Mask, { cape, emblem }: Costume): Promise<Photo> {
  const { face, photo: seen, middle } = await bodyIn(user, 0);
  if (turned(face) > mostTurned) return photo;
  const scale = photo.width / seen.width;
  const tall = (face.bottom - face.top) * scale;
  const y = face.bottom * scale + tall * 0.96;
  const at = `translate(${middle(y / scale) * scale} ${y}) scale(${(tall * 0.62) / 100})`;
  const [whole, inner] = await Promise.all(
    [shield, spark].map((path) => drawnMask(`<path transform="${at}" d="${path}"/>`, photo)),
  );
  if (!whole || !inner) return photo;
  const places = [...whole.keys()].filter((place) => (whole[place] as number) > 0);
  const covered = places.filter((place) => (worn[place] as number) > 0.8).length;
  // On a sleeve it would be a patch.
  const isChest = [-0.62, 0.62].every((aside) => {
    const x = Math.round(middle(y / scale) * scale + aside * tall);
    return x >= 0 && x < photo.width && (worn[Math.round(y) * photo.width + x] ?? 0) > 0.8;
  });
  if (!isChest || places.length < 200 || covered < places.length * 0.96 || y + tall * 0.32 > photo.height) return photo;
  const lights = places.map((place) => lightness(photo.data, place * 3));
  const usual = Math.max(8, middleOf(lights));
  const [ground, ink] = [cape, emblem].map((hex) =>
    [1, 3, 5].map((from) => Number.parseInt(hex.slice(from, from + 2), 16)),
  );
  const data = photo.data.slice();
  for (const [index, place] of places.entries()) {
    // Folds go on through the print.
    const fold = clamp((lights[index] as number) / usual, 0.55, 1.25);
    const [cover, share] = [whole[place] as number, inner[place] as number];
    for (let part = 0; part < 3; part++) {
      const colour = (ground?.[part] as number) * (1 - share) + (ink?.[part] as number) * share;
      data[place * 3 + part] = (data[place * 3 + part] as number) * (1 - cover) + colour * fold * cover;
    }
  }
  return { ...photo, data };
}

/** How much deeper folds are than in the photo: a comic has few shades, in which sleeves would vanish. */
const drawnFolds = 2.2;

/** Clothes become the suit of a hero. Where nobody can tell what somebody wears, the cape has to do. */
export async function inCostume(user: UserPhoto, hero: People, costume: Costume): Promise<People> {
  if (hero !== (await cutOut(user)) || !hero.faces.length) return hero;
  try {
    let { photo } = hero;
    const garments = await wholeClothes(user, Math.max(photo.width, photo.height));
    for (const { worn, tall } of garments) photo = dyedCloth(photo, tall, worn, ofHex(costume.suit), photo, drawnFolds);
    const [only] = garments;
    return {
      ...hero,
      photo: hero.faces.length === 1 && only ? await withEmblem(user, photo, only.worn, costume) : photo,
    };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return hero;
  }
}

/** One half of a cape with a high collar, around a chin; a face is 100 tall. */
const half =
  'M0 40L24 16C40-2 54-16 76-26C88-6 100 14 126 30C168 24 214 58 268 50C240 92 250 140 306 178C262 214 256 280 300 340H0Z';
const lining = 'M0 40L24 16C40-2 54-16 76-26C74 0 78 24 92 42Z';
const folds = 'M120 40C150 100 190 150 226 340M140 38C190 80 220 120 262 190M100 50C120 130 140 230 150 340';

/** Capes that blow out behind the shoulders of all heroes. */
export function capes({ cape }: Costume, { faces, photo }: People): Promise<Picture> {
  const side = `<path d="${half}" fill="${cape}" stroke="#160a26" stroke-width="5" stroke-linejoin="round"/>
    <path d="${lining}" fill="#000" fill-opacity=".38"/>
    <path d="${folds}" fill="none" stroke="#000" stroke-opacity=".3" stroke-width="9" stroke-linecap="round"/>`;
  const drawn = faces.map(
    ({ left, right, top, bottom }) =>
      `<g transform="translate(${(left + right) / 2} ${bottom}) scale(${(bottom - top) / 100})">${side}<g transform="scale(-1 1)">${side}</g></g>`,
  );
  return Picture.fromSvg(drawn.join(''), photo);
}
