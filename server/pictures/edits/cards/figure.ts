import { smooth } from '../../../art/kit/color.ts';
import { layOver } from '../../base/people.ts';
import { type Photo, resize } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { clayAlike } from '../../techniques/clay-alike.ts';
import { drawnOver, ground, type Sheet } from '../../techniques/ground.ts';
import { paste } from '../../techniques/panel.ts';
import { grey, toned } from '../tones.ts';
import { line } from './letters.ts';
import { type Card, freed, placed } from './placed.ts';

/** The screen and the window of the box, in shares of the picture. */
const screen = { left: 0.05, top: 0.1, width: 0.46, height: 0.42 };
const pane = { left: 0.7, top: 0.3, width: 0.24, height: 0.36 };

const desk = ({ w, h }: Sheet) => {
  const box = (area: typeof screen, wide: number, fill: string, more = '') =>
    `<rect x="${area.left * w - wide}" y="${area.top * h - wide}" width="${area.width * w + 2 * wide}" height="${area.height * h + 2 * wide}" rx="12" fill="${fill}" ${more}/>`;
  const foot = (screen.left + screen.width / 2) * w;
  return `<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#55606e"/><stop offset="1" stop-color="#a6a6a0"/></linearGradient>
    <linearGradient id="b" x2="0" y2="1"><stop stop-color="#a8764a"/><stop offset="1" stop-color="#d8a878"/></linearGradient></defs>
    <rect width="${w}" height="${h}" fill="url(#a)"/><rect y="${h * 0.66}" width="${w}" height="${h}" fill="url(#b)"/>
    <path d="M${foot - 40} ${h * 0.5}h80l14 ${h * 0.18}h-108Z" fill="#2c3038"/><ellipse cx="${foot}" cy="${h * 0.69}" rx="120" ry="14" fill="#22262c"/>
    ${box(screen, 16, '#181b20')}
    <rect x="${(pane.left - 0.035) * w}" y="${h * 0.2}" width="${(pane.width + 0.07) * w}" height="${h * 0.56}" rx="6" fill="#e8503a"/>
    <rect x="${(pane.left - 0.035) * w}" y="${h * 0.2}" width="16" height="${h * 0.56}" fill="#a83324"/>
    ${line('FIGURE', (pane.left + pane.width / 2) * w, h * 0.265, Math.min(52, w * 0.052), { weight: 900 })}
    ${line('1/7 SCALE', (pane.left + pane.width / 2) * w, h * 0.72, Math.min(30, w * 0.03), { weight: 700 })}`;
};

/** A round foot of clear acrylic. */
const base = ({ w, h }: Sheet) => {
  const [x, y, r] = [w * 0.5, h * 0.9, Math.min(w * 0.34, h * 0.3)];
  return `<ellipse cx="${x}" cy="${y + 22}" rx="${r * 1.04}" ry="${r * 0.2}" fill="#3a2414" fill-opacity=".4"/>
    <path d="M${x - r} ${y}v16a${r} ${r * 0.19} 0 0 0 ${2 * r} 0v-16Z" fill="#b8d4e0" fill-opacity=".75"/>
    <ellipse cx="${x}" cy="${y}" rx="${r}" ry="${r * 0.19}" fill="#e6f4fa" fill-opacity=".85" stroke="#fff" stroke-width="3"/>`;
};

/** Somebody as a figure on a desk, with its box, and its model on the screen. */
export const figure: Card = async ({ photo, size }) => {
  const { width: w, height: h } = size;
  const hero = await freed(photo);
  const people = await placed(hero, { width: w, height: Math.round(h * 0.9) }, { tall: 0.17, x: 0.5, y: 0.5 });
  const made = await clayAlike(people, { coarse: 0.8 });
  const room = await resize(await ground(size, desk), w, h);

  const put = async (picture: Photo, { left, top, width, height }: typeof screen) =>
    paste(room, await resize(picture, width * w, height * h, 'cover'), Math.round(left * w), Math.round(top * h));
  const dark = { ...made, data: new Uint8ClampedArray(made.data.length).fill(52) };
  await put(layOver(dark, toned(made, grey), people.mask), screen);
  await put(await photo.at(), pane);
  const blurred = { ...room, data: room.data.slice() };
  for (let part = 0; part < 3; part++) {
    const plane = new Float32Array(w * h).map((_, at) => room.data[at * 3 + part] as number);
    for (const [at, value] of soften(plane, w, h, w / 380).entries()) blurred.data[at * 3 + part] = value;
  }
  const foot = await drawnOver(size, base);
  const page = layOver(blurred, foot.photo, foot.mask);

  // It ends in a round edge on its foot.
  const reach = Math.min(w * 0.3, h * 0.26);
  const [mask, figure] = [new Float32Array(w * h), { ...page, data: new Uint8ClampedArray(w * h * 3) }];
  figure.data.set(made.data);
  for (let at = 0; at < people.mask.length; at++) {
    const [x, y] = [((at % w) - w / 2) / reach, Math.floor(at / w)];
    const end = h * 0.885 + h * 0.03 * Math.sqrt(Math.max(0, 1 - x * x)) - h * 0.02;
    const wider = 0.9 * Math.max(0, (h * 0.89 - y) / (h * 0.3)) ** 0.5;
    const side = smooth(1.02, 0.98, Math.abs(x) - wider);
    mask[at] = (people.mask[at] as number) * smooth(end + 1, end - 1, y) * side;
  }
  return layOver(page, figure, mask);
};
