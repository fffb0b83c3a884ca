import { blur } from '../../../art/kit/blur.ts';
import { color, smooth } from '../../../art/kit/color.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { noise } from '../../../art/kit/random.ts';
import { isColourless } from '../../base/colourless.ts';
import type { Face, Point } from '../../base/faces.ts';
import { polygon, rings } from '../../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, seen } from '../../base/seen.ts';
import { fairyLights } from '../../looks/lamplight.ts';
import { inMainTone } from '../../places/light.ts';
import { type Layer, setBefore } from '../../places/set-before.ts';
import { Refusal } from '../../refusal.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import { ofHex } from '../../tools/colours.ts';
import { faceIn, isDrawn, mostTurned, tallOf, turned } from '../../tools/faces/face.ts';
import { wearsGlasses } from '../../tools/faces/glasses.ts';
import { dyed, hair } from '../../tools/hair.ts';
import { longest } from '../background.ts';
import { dyedCloth, garmentIn } from '../dyed-cloth.ts';
import { type Card, extentOf, outlined, placed } from './placed.ts';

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
  const [photo, face, { hair: own }] = [
    await user.at(longest),
    await faceIn(user, longest),
    await partsIn(user, longest),
  ];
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

/** The same clothes in white silk. */
export const whiteSilk: Card = async ({ photo: user }) => {
  const [photo, face] = [await user.at(longest), await faceIn(user, longest)];
  return dyedCloth(photo, tallOf(face), await garmentIn(user, longest), ofHex('#fbf9f5'));
};

/** A hero's mask around the eyes, as it sits on each face, below locks and curls. */
async function masked(photo: Photo, faces: readonly Face[], colour: string, hair: Mask): Promise<Photo> {
  const around = [
    127, 70, 63, 105, 66, 107, 9, 336, 296, 334, 293, 300, 356, 345, 346, 347, 348, 343, 6, 114, 119, 118, 117, 116,
  ];
  const path = (points: string) => `M${points.replaceAll(' ', 'L')}Z`;
  const wider = (face: Face, ring: readonly number[]) => {
    const own = ring.map((at) => face.points[at] as Point);
    const [x, y] = [0, 1].map((part) => own.reduce((sum, point) => sum + (point[part] as number), 0) / own.length) as [
      number,
      number,
    ];
    return own.map(([u, v]) => `${x + (u - x) * 1.25},${y + (v - y) * 1.9}`).join(' ');
  };
  const drawn = faces.map((face) => {
    const holes = rings.eyes.map((ring) => path(wider(face, ring))).join('');
    return `<path fill-rule="evenodd" stroke-linejoin="round" d="${path(polygon(face, around))}${holes}"/>`;
  });
  const { width, height } = photo;
  if (!faces.length) return photo;
  const sharp = await drawnMask(drawn.join(''), photo);
  // Cloth has no corners.
  const round = soften(sharp, width, height, Math.max(...faces.map(tallOf)) / 32);
  const mask = round.map((cover, at) => smooth(0.38, 0.62, cover) * smooth(0.7, 0.4, hair[at] as number));
  const shade = soften(
    new Float32Array(mask.length).map((_, at) => photo.data[at * 3 + 1] as number),
    width,
    height,
    Math.max(...faces.map(tallOf)) / 14,
  );
  const paint = [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = (mask[at] as number) * 0.96;
    if (cover === 0) continue;
    const light = 0.45 + 0.9 * ((shade[at] as number) / 255);
    for (const [part, value] of paint.entries())
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + value * light * cover;
  }
  return { ...photo, data };
}

/** A cape that hangs from the shoulders: below them, more and more of it is seen beside the body. */
const cape =
  (colour: string): Layer['draw'] =>
  async ({ width, height }, people) => {
    const plain = color(colour);
    const picture = new Picture(width, height);
    if (!people?.faces.length) return picture;
    const { face, tall } = extentOf(people);
    const middle = (face.left + face.right) / 2;
    for (let y = Math.max(0, Math.round(face.bottom + tall * 0.45)); y < height; y++) {
      const row = people.mask.subarray(y * width, (y + 1) * width);
      // Behind raised elbows it stays as wide as the shoulders are.
      const left = Math.max(
        row.findIndex((cover) => cover > 0.5),
        middle - tall * 1.5,
      );
      const right = Math.min(
        row.findLastIndex((cover) => cover > 0.5),
        middle + tall * 1.5,
      );
      const down = (y - face.bottom) / tall - 0.45;
      const wide = tall * 0.42 * (1 - Math.exp(-1.3 * down));
      for (let x = Math.max(0, Math.floor(left - wide)); x < Math.min(width, right + wide); x++) {
        const off = Math.min(x - left, right - x) / wide;
        const fold = 0.5 + 0.5 * Math.sin(off * 9 + 3 * noise(down * 0.8, off * 2, 2));
        const light = (0.3 + 0.7 * fold) * (0.22 + 0.78 * smooth(0.25, -0.5, off));
        const cover = smooth(-1, -0.9, off);
        const at = (y * width + x) * 4;
        for (let part = 0; part < 3; part++) picture.data[at + part] = (plain[part] as number) * light * cover;
        picture.data[at + 3] = cover;
      }
    }
    return blur(picture, width / 300);
  };

/** The colours of heroes: what they wear, and their capes. */
const heroes = [
  ['#2c4a94', '#b8222c'],
  ['#2c2c36', '#6a2ca8'],
  ['#a02830', '#d09a2c'],
  ['#1f7a5a', '#1c2a4a'],
] as const;

/** A hero with cape and mask, among the lights of a convention. */
export const cosplay: Card = async ({ photo: user, size, variant }) => {
  const hero = await outlined(user);
  const [suit, cloak] = heroes[variant % heroes.length] as (typeof heroes)[number];
  const [{ clothes, hair: locks }, main] = [await partsIn(user, 1024), hero.faces[0] as Face];
  const worn = hero.faces.length > 1 ? clothes : await garmentIn(user, 1024);
  const dressedUp = dyedCloth(hero.photo, tallOf(main), worn, ofHex(suit));
  // On sunglasses a mask would sit twice, and from the side it would hang in the air.
  const isBare = await Promise.all(
    hero.faces.map(async (face) => {
      if (turned(face) >= mostTurned) return false;
      return (await isDrawn(hero.photo, face)) || !(await wearsGlasses(hero.photo, face));
    }),
  );
  const photo = await masked(
    dressedUp,
    hero.faces.filter((_, index) => isBare[index]),
    cloak,
    locks,
  );
  const people = await placed({ ...hero, photo }, size, { tall: 0.25, x: 0.5, y: 0.38, isAlone: true });
  const picture = await setBefore(people, {
    name: 'convention',
    paint: (hall) => fairyLights(hall, ['#1c1440', '#3a2a80', '#8a3a9a', '#3a2440'], 5),
    soft: 0.004,
    light: { key: [1.1, 1, 0.98], from: [-0.4, -0.45, 0.75], around: [0.42, 0.38, 0.48], rim: [1.6, 0.9, 1.9] },
    behind: [{ draw: cape(cloak) }],
    finish: { bloom: 0.4, vignette: 0.3 },
  });
  return isColourless(await user.at()) ? inMainTone(picture, people.mask) : picture;
};
