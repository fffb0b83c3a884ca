import { smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { polygon, rings } from '../../base/mesh.ts';
import { layOver } from '../../base/people.ts';
import { drawnMask, type Mask, type Photo, resize } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, seen } from '../../base/seen.ts';
import { fairyLights } from '../../looks/lamplight.ts';
import { setBefore } from '../../places/set-before.ts';
import { Refusal } from '../../refusal.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import { type Cloth, cloths } from '../../tools/cloths.ts';
import { ofHex } from '../../tools/colours.ts';
import { dressed } from '../../tools/dress-up.ts';
import { faceIn, skinOf, tallOf } from '../../tools/faces/face.ts';
import { wearsGlasses } from '../../tools/faces/glasses.ts';
import { dyed, hair } from '../../tools/hair.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { longest } from '../background.ts';
import { type Card, outlined, placed } from './placed.ts';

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

/** Bare arms and shoulders are no clothes: they have the face's colour all over. */
function withoutSkin(clothes: Mask, photo: Photo, face: Face): Mask {
  const [light, red, yellow] = seen(skinOf(photo, face), 0);
  const strength = Math.max(0.02, Math.hypot(red, yellow)) ** 2;
  const skin = clothes.map((cover, at) => {
    if (cover === 0) return 0;
    const [own, a, b] = seen(photo.data, at * 3);
    const share = Math.max(0.01, own / light);
    const [along, aside] = [(a * red + b * yellow) / strength / share, (a * yellow - b * red) / strength / share];
    return along > 0.6 && along < 1.7 && Math.abs(aside) < 0.35 && share > 0.4 ? cover : 0;
  });
  const [near, all] = [skin, clothes].map((mask) => soften(mask, photo.width, photo.height, tallOf(face) / 25)) as [
    Mask,
    Mask,
  ];
  return clothes.map((cover, at) => cover * smooth(0.6, 0.45, (near[at] as number) / ((all[at] as number) + 0.01)));
}

async function wearing(user: UserPhoto, cloth: Cloth): Promise<Photo> {
  const [photo, face, { clothes }] = [
    await user.at(longest),
    await faceIn(user, longest),
    await partsIn(user, longest),
  ];
  return dressed(photo, tallOf(face), withoutSkin(clothes, photo, face), cloth);
}

const silk: Cloth = {
  at: (x, y) => {
    const [light, red, yellow] = ofHex('#f1ece4');
    return [light - 0.05 + 0.035 * Math.sin(x * 7 + 2.4 * Math.sin(y * 3)), red, yellow];
  },
  contrast: 1.5,
  shine: 0.9,
};

/** The same clothes of white silk. */
export const whiteSilk: Card = ({ photo }) => wearing(photo, silk);

/** A hero's mask around the eyes, as it sits on each face. */
async function masked(photo: Photo, faces: Parameters<typeof polygon>[0][]): Promise<Photo> {
  const around = [
    127, 70, 63, 105, 66, 107, 9, 336, 296, 334, 293, 300, 356, 345, 346, 347, 348, 343, 6, 114, 119, 118, 117, 116,
  ];
  const path = (points: string) => `M${points.replaceAll(' ', 'L')}Z`;
  const wider = (face: (typeof faces)[0], ring: readonly number[]) => {
    const own = ring.map((at) => face.points[at] as Point);
    const [x, y] = [0, 1].map((part) => own.reduce((sum, point) => sum + (point[part] as number), 0) / own.length) as [
      number,
      number,
    ];
    return own.map(([u, v]) => `${x + (u - x) * 1.18},${y + (v - y) * 1.6}`).join(' ');
  };
  const drawn = faces.map((face) => {
    const holes = rings.eyes.map((ring) => path(wider(face, ring))).join('');
    return `<path fill-rule="evenodd" stroke-linejoin="round" d="${path(polygon(face, around))}${holes}"/>`;
  });
  const mask = await drawnMask(drawn.join(''), photo);
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = (mask[at] as number) * 0.96;
    if (cover === 0) continue;
    const light = (photo.data[at * 3 + 1] as number) / 255;
    for (const [part, value] of [28, 30, 52].entries())
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + value * (0.5 + 1.5 * light) * cover;
  }
  return { ...photo, data };
}

/** A costume with a mask, among the lights of a convention. */
export const cosplay: Card = async ({ photo: user, size, variant }) => {
  const hero = await outlined(user);
  const dressedUp = await wearing(user, cloths[variant % 2 ? 31205 : 31208] as Cloth);
  const worn = await resize(dressedUp, hero.photo.width, hero.photo.height);
  const { clothes } = await partsIn(user, 1024);
  // On sunglasses a mask would sit twice.
  const hasGlasses = await Promise.all(hero.faces.map((face) => wearsGlasses(hero.photo, face)));
  const bare = hero.faces.filter((_, index) => !hasGlasses[index]);
  const photo = await masked(layOver(hero.photo, worn, clothes), bare);
  const people = await placed({ ...hero, photo }, size, { tall: 0.25, x: 0.5, y: 0.38, isAlone: true });
  return setBefore(people, {
    name: 'convention',
    paint: (hall) => fairyLights(hall, ['#1c1440', '#3a2a80', '#8a3a9a', '#3a2440'], 5),
    soft: 0.004,
    light: { key: [1.1, 1, 0.98], from: [-0.4, -0.45, 0.75], around: [0.42, 0.38, 0.48], rim: [1.6, 0.9, 1.9] },
    finish: { bloom: 0.4, vignette: 0.3 },
  });
};
