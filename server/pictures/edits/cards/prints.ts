import { clamp, color, mix, scale, smooth } from '../../../art/kit/color.ts';
import { Picture, type Size } from '../../../art/kit/picture.ts';
import { clouds, noise } from '../../../art/kit/random.ts';
import { tell } from '../../../clips/scene/story.ts';
import { layOver } from '../../base/people.ts';
import type { Photo } from '../../base/photo.ts';
import { afar } from '../../places/afar.ts';
import { cutSides, laid, type People } from '../../places/frame.ts';
import { type Scene, setBefore } from '../../places/set-before.ts';
import { inView } from '../../places/views.ts';
import { drawnOver } from '../../techniques/ground.ts';
import { flat } from '../../techniques/inks.ts';
import { paste } from '../../techniques/panel.ts';
import { areInLampLight, wallInLampLight } from '../lamp-light.ts';
import { grey, toned } from '../tones.ts';
import { line } from './letters.ts';
import { before, type Card, headsOf, isAtHome, outlined, placed } from './placed.ts';

/** Calm folds of uneven width, lit by the camera's flash. */
const curtain: Scene = {
  name: 'white-curtain-3',
  paint: ({ width, height }) =>
    Picture.paint({ width, height }, (x, y) => {
      const u = x / height + 0.02 * clouds(x / height, (y / height) * 1.5, 4, 3);
      const wide = Math.sin(u * 21 + 4 * noise(u * 3, 2));
      const fine = Math.sin(u * 44 + 5 * noise(u * 5, 7));
      const aside = Math.hypot(x / width - 0.5, y / height - 0.4);
      return scale([0.95, 0.91, 0.84], 0.84 + 0.1 * wide + 0.05 * fine - 0.3 * aside ** 2);
    }),
  soft: 0.003,
  light: { key: [1.1, 1.02, 0.94], from: [-0.1, -0.25, 0.95], around: [0.42, 0.42, 0.42] },
  finish: {
    ...{ bloom: 0.2, contrast: 1.05, saturation: 0.95, exposure: 1.08, grain: 0.03, vignette: 0.3 },
    ...{ shadows: [0.012, 0.022, 0.032], lights: [1, 0.985, 0.93] },
  },
};

const paper = [246, 243, 235] as const;

/** Everybody of all given photos in one instant photo. */
export const polaroid: Card = async ({ photo, others, size }) => {
  const { width, height } = size;
  const border = Math.round(Math.min(width, height) * 0.052);
  const inner = { width: width - 2 * border, height: height - Math.round(border * 5) };
  const groups = await Promise.all([photo, ...others].map(outlined));
  const gap = Math.round(border / 4);
  const shot = flat(inner, paper);
  // Photos cut people off where others would have to stand, so each has a frame of its own, wider for a group.
  const shares = groups.map(({ faces }) => 1 + 0.4 * Math.max(0, faces.length - 1));
  const all = shares.reduce((sum, share) => sum + share, 0);
  let left = 0;
  for (const [at, people] of groups.entries()) {
    const room = inner.width - gap * (groups.length - 1);
    const width = at < groups.length - 1 ? Math.round((room * (shares[at] as number)) / all) : inner.width - left;
    const frame = { width, height: inner.height };
    const sitters = await placed(people, frame, { tall: 0.3, x: 0.5, y: 0.44 });
    const behind = areInLampLight(sitters) ? wallInLampLight(sitters, '#efe9df') : curtain;
    paste(shot, await before(sitters, behind), left, 0);
    left += width + gap;
  }
  const print = flat(size, paper);
  for (let at = 0; at < print.data.length; at++)
    print.data[at] = (print.data[at] as number) - 5 * noise((at / 3) % width, Math.floor(at / 3 / width), 2);
  paste(print, shot, border, border);
  const edge = await drawnOver(size, ({ w, h }) => {
    const unit = w / width;
    const [x, wide, tall] = [border * unit, inner.width * unit, inner.height * unit];
    return `<rect x="${x}" y="${x}" width="${wide}" height="${tall}" fill="none" stroke="#000" stroke-opacity=".35" stroke-width="3"/>
      <rect x="1" y="1" width="${w - 2}" height="${h - 2}" fill="none" stroke="#b8b2a4" stroke-width="3"/>`;
  });
  return layOver(print, edge.photo, edge.mask);
};

const lamps: [number, number, number][] = [
  [-0.75, -0.4, 0.5],
  [0.75, -0.4, 0.5],
  [-0.4, -0.7, 0.6],
  [0.9, -0.2, 0.4],
];

/** A portrait in black and white, lit from one side, before a dark canvas. */
export const studio: Card = async ({ photo, size, variant }) => {
  const people = await placed(await outlined(photo), size, { tall: 0.26, x: 0.5, y: 0.36 });
  if (isAtHome(people)) return toned(people.photo, grey);
  const from = lamps[variant % lamps.length] as [number, number, number];
  return setBefore(people, {
    ...inView('studio-6'),
    light: { key: [1.3, 1.3, 1.3], from, around: [0.36, 0.36, 0.36], rim: [0.4, 0.4, 0.4] },
    finish: { saturation: 0, contrast: 1.2, exposure: 1.15, grain: 0.02, bloom: 0, vignette: 0.3 },
  });
};

const films = [
  { title: 'CITY OF RAIN', says: 'SOMEBODY KNOWS YOUR NAME', scene: 'a city at night', tint: '#9fe4ff' },
  { title: 'THE LAST PASS', says: 'EVERY SUMMIT KEEPS A SECRET', scene: 'snowy mountains at dusk', tint: '#ffd9a0' },
  { title: 'SEA OF DUST', says: 'NO ROAD. NO MAP. NO WAY BACK.', scene: 'a desert at sunset', tint: '#ffe2a8' },
  { title: 'DEEP WINTER', says: 'THE FOREST REMEMBERS', scene: 'a forest in winter at night', tint: '#dff0ff' },
] as const;

/** Dark above for the title, and black below, where the small print stands and whoever is seen ends. */
function darker(photo: Photo, { width, height }: Size, chin: number, isBlackAt: number): Photo {
  const data = new Uint8ClampedArray(width * height * 3);
  const end = Math.min(photo.height, height * isBlackAt);
  // It begins slowly, but hardly on a chin.
  const slowly = Math.min(clamp(chin, 0.62, 0.8) * height, end - height * 0.12);
  const from = Math.max(slowly, Math.min((chin - 0.02) * height, end - height * 0.075));
  for (let at = 0; at < photo.data.length; at++) {
    const y = Math.floor(at / 3 / width);
    const isOver = photo.height < height ? 1 : 0.9;
    data[at] = (photo.data[at] as number) * (1 - isOver * smooth(from, end, y) - 0.45 * smooth(0.28, 0, y / height));
  }
  return { width, height, data };
}

/** How high above the lower edge the small print begins, as a share of the picture. */
const smallPrint = 0.87;
/** Titles that were made smaller than this say little. */
const sizes = [1, 0.8, 0.62];

/**
 * Room for a title on nobody's head: above all of them, who may be moved down for it, or else below all chins. Nothing where there
 * is none.
 */
function roomFor(people: People, widest: number, { height }: Size) {
  const heads = headsOf(people);
  const crown = Math.min(height, ...heads.map(({ top }) => top));
  const chin = Math.max(0, ...heads.map(({ bottom }) => bottom));
  const isCut = cutSides(people.mask, people.photo).top;
  for (const size of sizes) {
    const tall = widest * size;
    const foot = height * 0.04 + tall;
    const lower = Math.max(0, foot + tall * 0.2 - crown);
    if (!lower || (!isCut && chin + lower < height * (smallPrint - 0.05))) return { tall, foot, lower };
  }
  for (const size of sizes) {
    const tall = widest * size;
    if (chin + tall * 1.3 < height * smallPrint) return { tall, foot: height * smallPrint - tall * 0.25, lower: 0 };
  }
  return undefined;
}

/** A film poster: the title, the hero in the middle, small print below. */
export const poster: Card = async ({ photo, size, variant }) => {
  const all = await outlined(photo);
  // Coloured lamps shine by night: in the first film, and in the last one.
  const turn = areInLampLight(all) ? (variant % 2) * (films.length - 1) : variant % films.length;
  const { title, says, scene, tint } = films[turn] as (typeof films)[number];
  const stand = { tall: 0.23, x: 0.5, y: 0.46 };
  const lowest = ({ faces }: People) => Math.max(...faces.map(({ bottom }) => bottom)) / size.height;
  const usual = await placed(all, size, stand);
  // Faces that would be among the small print are lifted above it.
  const lifted =
    lowest(usual) < 0.78 ? usual : await placed(all, { ...size, height: Math.round(size.height * 0.86) }, stand);
  const widest = Math.min(size.height * 0.13, (size.width * 0.92) / (title.length * 0.74));
  const room = roomFor(lifted, widest, size);
  const hero = room?.lower ? await laid(lifted, lifted.photo, { scale: 1, x: 0, y: room.lower }) : lifted;
  const place = afar(tell(scene), variant);
  const rim = mix(color(tint), [1, 1, 1], 0.3);
  const shot = await before(hero, {
    ...place,
    light: { ...place.light, rim: scale(rim, 1.3) },
    finish: { ...place.finish, contrast: 1.12, vignette: 0.35 },
  });
  const text = await drawnOver(size, ({ w, h }) => {
    const small = Math.min(h * 0.026, (w * 0.8) / (says.length * 0.82));
    const unit = size.height / h;
    const credits = 'A FILM MADE OF ONE PHOTO  ·  STARRING YOU  ·  MUSIC BY THE WIND';
    const print = (w * 0.86) / (credits.length * 0.66);
    return [
      room ? line(title, w / 2, room.foot / unit, room.tall / unit, { fill: tint, weight: 800 }) : '',
      line(says, w / 2, h * 0.9, small, { weight: 500, spacing: 3 }),
      line(credits, w / 2, h * 0.945, print, { fill: '#c8ccd4' }),
      line('COMING SOON', w / 2, h * 0.975, print * 1.1, { fill: tint, weight: 700 }),
    ].join('');
  });
  const end = room && room.foot > size.height / 2 ? (room.foot - room.tall) / size.height : 0.95;
  return layOver(darker(shot, size, lowest(hero), end), text.photo, text.mask);
};
