import { smooth } from '../../../art/kit/color.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { isColourless } from '../../base/colourless.ts';
import type { Face } from '../../base/faces.ts';
import { layOver } from '../../base/people.ts';
import { fromArt, type Mask, type Photo, resize, toArt } from '../../base/photo.ts';
import { grow, lightness, soften } from '../../base/planes.ts';
import { apart, seen } from '../../base/seen.ts';
import { cutSides, type People } from '../../places/frame.ts';
import { Refusal } from '../../refusal.ts';
import { comic } from '../../techniques/comic.ts';
import { dots, rays } from '../../techniques/comic-grounds.ts';
import { ground, type Sheet } from '../../techniques/ground.ts';
import { flat, ink } from '../../techniques/inks.ts';
import { garmentsOf } from '../../tools/bodies/garment-of.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import { ofHex } from '../../tools/colours.ts';
import { dyedCloth } from '../../tools/dyed-cloth.ts';
import { dyed } from '../../tools/dyed-hair.ts';
import { faceIn } from '../../tools/faces/face.ts';
import { hair } from '../../tools/hair.ts';
import { longest } from '../background.ts';
import { fullHair, unclearClothes, unclearHair } from '../colored.ts';
import { type Card, extentOf, isAtHome, outlined, placed } from './placed.ts';

const purple = { colour: '#8a4fc4', ends: '#b884e8', shine: 0.9 };

/** Whether hair has grown on one side of a face only, as a lone lock. */
function isLopsided(grown: Mask, own: Mask, { left, right }: Face, width: number): boolean {
  const sides: [number, number] = [0, 0];
  for (const [at, cover] of grown.entries())
    sides[at % width < (left + right) / 2 ? 0 : 1] += Math.max(0, cover - (own[at] as number));
  return Math.min(...sides) < Math.max(...sides) * 0.4;
}

/** Long purple hair: first it grows, then it's dyed. */
export const purpleHair: Card = async (brief) => {
  const { photo: user } = brief;
  if (isColourless(await user.at())) throw new Refusal('Choose a photo in color.');
  const [photo, face, worn] = [
    await user.at(longest),
    await faceIn(user, longest).catch(unclearHair),
    await partsIn(user, longest),
  ];
  const own = fullHair(worn.hair, await user.faces(longest), photo.width);
  const grown = await hair({ ...brief, template: 31008 }).catch((error) => {
    // Short hair can't grow everywhere; its colour still changes.
    if (error instanceof Refusal) return photo;
    throw error;
  });
  const long = own.map((cover, at) =>
    Math.max(cover, smooth(0.02, 0.08, apart(seen(photo.data, at * 3), seen(grown.data, at * 3)))),
  );
  return isLopsided(long, own, face, photo.width) ? dyed(photo, face, own, purple) : dyed(grown, face, long, purple);
};

/** How much cloth may differ from what is around it before it has a print: that would be stains on silk. */
const mostPrinted = 0.08;

/** Light that runs along the folds of cloth, as on silk. */
function glossy(photo: Photo, worn: Mask, tall: number): Photo | undefined {
  const { width, height } = photo;
  const light = new Float32Array(worn.length).map((_, at) => lightness(photo.data, at * 3) / 255);
  const [folds, form] = [soften(light, width, height, tall / 24), soften(light, width, height, tall / 5)];
  const inner = soften(worn, width, height, tall / 5);
  const data = photo.data.slice();
  let [printed, all] = [0, 1];
  for (let at = 0; at < worn.length; at++) {
    const around = form[at] as number;
    if ((inner[at] as number) > 0.9) {
      printed += Math.abs((light[at] as number) - around);
      all++;
    }
    const shine = 26 * Math.tanh(12 * ((folds[at] as number) - around)) * (worn[at] as number);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (photo.data[part] as number) + shine;
  }
  if (printed > all * mostPrinted) return undefined;
  return { ...photo, data };
}

/** The same clothes in white silk. */
export const whiteSilk: Card = async ({ photo: user }) => {
  const photo = await user.at(longest);
  const white = ofHex('#fbf9f5');
  return (await garmentsOf(user, longest).catch(unclearClothes)).reduce((made, { worn, tall }) => {
    const plain = glossy(dyedCloth(made, tall, worn, white), worn, tall);
    // A print becomes the pattern of a white damask.
    return plain ?? dyedCloth(made, tall, worn, white, made, 0.4);
  }, photo);
};

/** A cape that blows out behind both shoulders. */
const cape = async (colour: string, people: People): Promise<Picture> => {
  const { face, tall } = extentOf(people);
  const [x, y] = [(face.left + face.right) / 2, face.bottom + tall * 0.32];
  // Drawn around the neck, a face is 100 tall.
  const half = 'M0-8C40-4 86 6 118 34C150 62 176 110 226 132C206 164 216 214 262 262C200 300 80 330 0 330Z';
  const folds =
    'M60 4C100 60 140 130 176 300M96 20C140 80 180 140 236 200M30 0C60 80 90 180 100 330M112 40C150 100 190 150 226 176';
  const side = `<path d="${half}" fill="${colour}"/><path d="${half}" fill="url(#k)"/>
      <g fill="none" stroke-linecap="round" clip-path="url(#h)"><path d="${folds}" stroke="#000" stroke-opacity=".3" stroke-width="15"/><path transform="translate(-11 5)" d="${folds}" stroke="#fff" stroke-opacity=".2" stroke-width="8"/></g>`;
  const drawn = await Picture.fromSvg(
    `<defs><clipPath id="h"><path d="${half}"/></clipPath><linearGradient id="k"><stop stop-opacity=".6"/><stop offset=".6" stop-opacity=".1"/><stop offset="1" stop-color="#fff" stop-opacity=".12"/></linearGradient></defs>
      <g transform="translate(${x} ${y}) scale(${tall / 100})">${side}<g transform="scale(-1 1)">${side}</g></g>`,
    people.photo,
  );
  return drawn;
};

/** The capes of heroes, and the sky behind them, from the middle outwards. */
const heroes = [
  ['#c8202c', '#8af0ff', '#2a7ae0', '#1c1f6a'],
  ['#2848c0', '#ffd45a', '#f0622e', '#8a1f3a'],
  ['#e0a020', '#ffb0c8', '#c0307a', '#3a1560'],
  ['#6a28b0', '#e8ff9a', '#3ab07a', '#0c3a4a'],
] as const;

/** A city of flat towers below a burst of light, as on the cover of a comic. */
const heroicCity =
  ([, near, plain, deep]: (typeof heroes)[number]) =>
  ({ w, h }: Sheet) => {
    const towers = Array.from({ length: 15 }, (_, at) => {
      const tall = h * (0.22 + 0.2 * (0.5 + 0.5 * Math.sin(at * 2.4)) + 0.12 * Math.abs(at / 7 - 1));
      return `<rect x="${(at / 15) * w}" y="${h - tall}" width="${w / 15 + 1}" height="${tall}"/>`;
    });
    return `<defs><radialGradient id="s" cy=".42" r=".75"><stop stop-color="${near}"/><stop offset=".45" stop-color="${plain}"/><stop offset="1" stop-color="${deep}"/></radialGradient></defs>
      <rect width="${w}" height="${h}" fill="url(#s)"/><g opacity=".3">${rays(w / 2, h * 0.42, 20, near)}</g>
      ${dots({ w, h }, 17, deep, (u, v) => 0.75 * Math.max(0, Math.hypot(u - 0.5, v - 0.42) - 0.25))}<g fill="${deep}">${towers.join('')}</g>`;
  };

/** A hero with a cape, on the cover of a comic: before drawn towers a photo would look pasted in. */
export const cosplay: Card = async ({ photo, size, variant }) => {
  const hero = await outlined(photo);
  if (isAtHome(hero)) throw new Refusal('Choose a close photo that shows the face from the front.');
  const look = heroes[variant % heroes.length] as (typeof heroes)[number];
  const people = await placed(hero, size, { tall: 0.22, x: 0.5, y: 0.4 });
  const { left, right } = cutSides(hero.mask, hero.photo);
  const page = toArt(await resize(await ground(size, heroicCity(look)), size.width, size.height));
  if (hero.faces.length === 1 && !left && !right) page.over(await cape(look[0], people));
  const edge = grow(people.mask, size.width, size.height, Math.max(size.width, size.height) / 260);
  const inked = layOver(await fromArt(page), flat(size, ink('#160a26')), edge);
  return layOver(inked, await comic(people), people.mask);
};
