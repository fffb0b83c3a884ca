import { smooth } from '../../../art/kit/color.ts';
import { layOver } from '../../base/people.ts';
import { type Mask, type Photo, resize } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { laid, type People } from '../../places/frame.ts';
import { drawnOver, ground, type Sheet } from '../../techniques/ground.ts';
import { paste } from '../../techniques/panel.ts';
import { grey, toned } from '../tones.ts';
import { line } from './letters.ts';
import { type Card, extentOf, freed } from './placed.ts';

/** The screen and the window of the box, in shares of the picture. */
const screen = { left: 0.05, top: 0.1, width: 0.46, height: 0.42 };
const pane = { left: 0.7, top: 0.3, width: 0.24, height: 0.36 };
/** How far down the figure stands, and how much of the picture it fills at most. */
const [foot, widest, tallest] = [0.89, 0.66, 0.66];

const desk = ({ w, h }: Sheet) => {
  const box = (area: typeof screen, wide: number, fill: string, more = '') =>
    `<rect x="${area.left * w - wide}" y="${area.top * h - wide}" width="${area.width * w + 2 * wide}" height="${area.height * h + 2 * wide}" rx="12" fill="${fill}" ${more}/>`;
  const stand = (screen.left + screen.width / 2) * w;
  return `<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#55606e"/><stop offset="1" stop-color="#a6a6a0"/></linearGradient>
    <linearGradient id="b" x2="0" y2="1"><stop stop-color="#a8764a"/><stop offset="1" stop-color="#d8a878"/></linearGradient></defs>
    <rect width="${w}" height="${h}" fill="url(#a)"/><rect y="${h * 0.66}" width="${w}" height="${h}" fill="url(#b)"/>
    <path d="M${stand - 40} ${h * 0.5}h80l14 ${h * 0.18}h-108Z" fill="#2c3038"/><ellipse cx="${stand}" cy="${h * 0.69}" rx="120" ry="14" fill="#22262c"/>
    ${box(screen, 16, '#181b20')}
    <rect x="${(pane.left - 0.035) * w}" y="${h * 0.2}" width="${(pane.width + 0.07) * w}" height="${h * 0.56}" rx="6" fill="#e8503a"/>
    <rect x="${(pane.left - 0.035) * w}" y="${h * 0.2}" width="16" height="${h * 0.56}" fill="#a83324"/>
    ${line('FIGURE', (pane.left + pane.width / 2) * w, h * 0.265, Math.min(52, w * 0.052), { weight: 900 })}
    ${line('1/7 SCALE', (pane.left + pane.width / 2) * w, h * 0.72, Math.min(30, w * 0.03), { weight: 700 })}`;
};

/** A round foot of clear acrylic, as wide as what stands on it, in shares of the picture's width. */
const base =
  (wide: number) =>
  ({ w, h }: Sheet) => {
    const [x, y, r] = [w * 0.5, h * foot, w * Math.min(0.47, wide / 2 + 0.07)];
    return `<ellipse cx="${x}" cy="${y + 22}" rx="${r * 1.04}" ry="${r * 0.2}" fill="#3a2414" fill-opacity=".4"/>
    <path d="M${x - r} ${y}v16a${r} ${r * 0.17} 0 0 0 ${2 * r} 0v-16Z" fill="#b8d4e0" fill-opacity=".75"/>
    <ellipse cx="${x}" cy="${y}" rx="${r}" ry="${r * 0.17}" fill="#e6f4fa" fill-opacity=".85" stroke="#fff" stroke-width="3"/>`;
  };

/** Stands people in the middle, as large as there is room for. */
function stood(people: People, { width, height }: { width: number; height: number }): Promise<People> {
  const { left, right, bottom } = extentOf(people);
  const top = Math.floor(people.mask.findIndex((cover) => cover > 0.5) / people.photo.width);
  const scale = Math.min((width * widest) / (right - left), (height * tallest) / (bottom - top));
  return laid(
    people,
    { width, height },
    {
      scale,
      x: width / 2 - ((left + right) / 2) * scale,
      y: height * foot - bottom * scale,
    },
  );
}

/** The clear sheet in which somebody is printed: it goes on a little around them, in one calm line. */
function sheetAround({ mask, photo: { width, height } }: People): Mask {
  const wide = Math.max(width, height) / 45;
  return soften(mask, width, height, wide).map((near) => smooth(0.1, 0.14, near));
}

/** A little, so that what is written on the box can still be read. */
function outOfFocus(photo: Photo): Photo {
  const { width, height } = photo;
  const data = photo.data.slice();
  for (let part = 0; part < 3; part++) {
    const plane = new Float32Array(width * height).map((_, at) => photo.data[at * 3 + part] as number);
    for (const [at, value] of soften(plane, width, height, width / 330).entries()) data[at * 3 + part] = value;
  }
  return { ...photo, data };
}

/** Somebody as a figure of acrylic on a desk, with its box, and its model on the screen. */
export const figure: Card = async ({ photo, size }) => {
  const { width: w, height: h } = size;
  const people = await stood(await freed(photo), size);
  const room = await resize(await ground(size, desk), w, h);
  const put = async (picture: Photo, { left, top, width, height }: typeof screen) =>
    paste(room, await resize(picture, width * w, height * h, 'cover'), Math.round(left * w), Math.round(top * h));
  const dark = { ...room, data: new Uint8ClampedArray(room.data.length).fill(52) };
  await put(layOver(dark, toned(people.photo, grey), people.mask), screen);
  await put(await photo.at(), pane);

  const { left, right } = extentOf(people);
  const stand = await drawnOver(size, base((right - left) / w));
  const page = layOver(outOfFocus(room), stand.photo, stand.mask);
  const sheet = sheetAround(people);
  const shade = soften(sheet, w, h, w / 50);
  const data = page.data.slice();
  const [end, aside] = [Math.round(h * foot), Math.round(w / 90)];
  for (let at = 0; at < sheet.length; at++) {
    const y = Math.floor(at / w);
    const dim = 1 - 0.35 * (shade[at - (at % w >= aside ? aside : 0)] as number) * smooth(end + aside, end, y);
    const clear = (sheet[at] as number) * smooth(end + 1, end - 1, y);
    // Light gathers in its edge.
    const rim = clear * smooth(1, 0.5, sheet[at + aside / 4] ?? 0);
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (data[part] as number) * dim * (1 - 0.62 * clear) + 255 * (0.6 * clear + 0.3 * rim);
  }
  const mask = people.mask.map((cover, at) => cover * smooth(end + 1, end - 1, Math.floor(at / w)));
  return layOver({ ...page, data }, people.photo, mask);
};
