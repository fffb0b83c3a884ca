import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { layOver } from '../../base/people.ts';
import { fromArt, type Mask, type Photo, resize, toArt } from '../../base/photo.ts';
import { grow } from '../../base/planes.ts';
import { seen } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { comic } from '../../techniques/comic.ts';
import { dots, rays } from '../../techniques/comic-grounds.ts';
import { ground, type Sheet } from '../../techniques/ground.ts';
import { flat, ink } from '../../techniques/inks.ts';
import { garmentsOf } from '../../tools/bodies/garment-of.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import { brightest, ofHex } from '../../tools/colours.ts';
import { dressedIn } from '../../tools/dress-up.ts';
import { withHair } from '../../tools/hair.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { unclearClothes, unclearHair } from '../colored.ts';
import { type Costume, capes, costumes, inCostume } from './costume.ts';
import { type Card, isAtHome, outlined, placed } from './placed.ts';
import { wholeClothes } from './whole-clothes.ts';

/** The size at which clothes are looked at. */
const viewed = 1024;

const purple = { colour: '#8a4fc4', ends: '#9d62d6' };

/** Whether curls hang before an eye: between them, so much colour would lie on the skin as well. */
async function isBeforeEyes(user: UserPhoto): Promise<boolean> {
  const [{ width }, faces, { hair }] = [await user.at(viewed), await user.faces(viewed), await partsIn(user, viewed)];
  const coverOf = ({ points }: Face, ring: readonly number[]) =>
    ring.reduce((sum, point) => {
      const [x, y] = points[point] as Point;
      return sum + (hair[Math.floor(y) * width + Math.floor(x)] ?? 0);
    }, 0) / ring.length;
  const [face] = faces;
  return face !== undefined && rings.eyes.some((ring) => coverOf(face, ring) > 0.85);
}

/** Purple hair, as long as it is: what grew had steps, and ends in the old colour. */
export const purpleHair: Card = async ({ photo }) => {
  if (await isBeforeEyes(photo)) throw new Refusal('Choose a photo that shows both eyes open.');
  return withHair(photo, purple).catch(unclearHair);
};

/** Whether most of a garment is white, in whatever light. */
function isWhite({ data }: Photo, worn: Mask): boolean {
  let [white, all] = [0, 1];
  for (let at = 0; at < worn.length; at += 11) {
    if ((worn[at] as number) < 0.9) continue;
    const [light, red, yellow] = seen(data, at * 3);
    // Cream is white as well, pale blue isn't.
    white += Number(light > 0.72 && Math.hypot(red, yellow) < (yellow > 0 ? 0.055 : 0.03));
    all++;
  }
  return white > all * 0.6;
}

/** Where the lights of a photo are darker, white clothes would be grey. */
const leastLight = 0.73;

/** The same clothes in white, or in a rosy colour where they are white already. */
export const whiteClothes: Card = async ({ photo: user }) => {
  const photo = await user.at(viewed);
  const garments = await garmentsOf(user, viewed).catch(unclearClothes);
  const isRosy = garments.every(({ worn }) => isWhite(photo, worn));
  if (!isRosy && brightest(photo) < leastLight) throw new Refusal('Choose a photo with more light on the clothes.');
  return dressedIn(user, ofHex(isRosy ? '#d9a296' : '#f6f2ea'), wholeClothes);
};

/** A city of flat towers below a burst of light, as on the cover of a comic. */
const heroicCity =
  ({ sky: [near, plain, deep] }: Costume) =>
  ({ w, h }: Sheet) => {
    const towers = Array.from({ length: 15 }, (_, at) => {
      const tall = h * (0.22 + 0.2 * (0.5 + 0.5 * Math.sin(at * 2.4)) + 0.12 * Math.abs(at / 7 - 1));
      return `<rect x="${(at / 15) * w}" y="${h - tall}" width="${w / 15 + 1}" height="${tall}"/>`;
    });
    return `<defs><radialGradient id="s" cy=".42" r=".75"><stop stop-color="${near}"/><stop offset=".45" stop-color="${plain}"/><stop offset="1" stop-color="${deep}"/></radialGradient></defs>
      <rect width="${w}" height="${h}" fill="url(#s)"/><g opacity=".3">${rays(w / 2, h * 0.42, 20, near)}</g>
      ${dots({ w, h }, 17, deep, (u, v) => 0.75 * Math.max(0, Math.hypot(u - 0.5, v - 0.42) - 0.25))}<g fill="${deep}">${towers.join('')}</g>`;
  };

/** A hero in costume, on the cover of a comic: before drawn towers a photo would look pasted in. */
export const cosplay: Card = async ({ photo, size, variant }) => {
  const hero = await outlined(photo);
  if (isAtHome(hero)) throw new Refusal('Choose a close photo that shows the face from the front.');
  const costume = costumes[variant % costumes.length] as Costume;
  const people = await placed(await inCostume(photo, hero, costume), size, { tall: 0.22, x: 0.5, y: 0.4 });
  const page = toArt(await resize(await ground(size, heroicCity(costume)), size.width, size.height));
  page.over(await capes(costume, people));
  const edge = grow(people.mask, size.width, size.height, Math.max(size.width, size.height) / 260);
  const inked = layOver(await fromArt(page), flat(size, ink('#160a26')), edge);
  return layOver(inked, await comic(people), people.mask);
};
