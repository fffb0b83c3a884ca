import sharp from 'sharp';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { diyConfig } from '../../../server/content/tool-options.ts';
import { toArt } from '../../../server/pictures/base/photo.ts';
import { themes } from '../../../server/pictures/lab/themes.ts';
import { setBefore } from '../../../server/pictures/places/set-before.ts';
import { cutOutWoman } from '../../assets/pictures/photos.ts';
import { made } from './by-recipe.ts';
import type { Draw } from './compose.ts';

/** The face that the lab has for a start, so that its cards show what will come. */
const face: Draw = async (size) =>
  Picture.fromFile(
    await (await cutOutWoman(size, { left: 92, top: -50, width: 262 }, '#cfd6e6', '#7d879f')).png().toBuffer(),
  );

/** What the lab makes of the face, as far as it fits a card of any shape. */
const card =
  (style: string, theme: string): Draw =>
  async (size) => {
    const whole = await made({ template: 40000, style, theme }, face)({ width: 864, height: 1152 });
    const height = Math.round(672 * (size.height / size.width) ** 0.6);
    const width = Math.round((height * size.width) / size.height);
    const part = { left: Math.round(432 - width / 2), top: Math.round(606 - height / 2), width, height };
    const cut = await whole.toSharp().removeAlpha().png().toBuffer();
    return Picture.fromFile(await sharp(cut).extract(part).resize(size.width, size.height).png().toBuffer());
  };

/** A place of the lab, in which nobody is yet. */
const empty =
  (theme: string): Draw =>
  async (size) => {
    const scene = themes.get(theme)?.(0);
    if (!scene) throw new Error(`The lab has no ${theme}.`);
    const nobody = { photo: { ...size, data: new Uint8ClampedArray(size.width * size.height * 3) }, faces: [] };
    return toArt(await setBefore({ ...nobody, mask: new Float32Array(size.width * size.height) }, scene));
  };

/** One face in four styles and themes. */
const fourWays: Draw = async ({ width, height }: Size) => {
  const part = { width: width / 2, height: height / 2 };
  const ways = [
    ['clay', 'forest'],
    ['comic', 'space'],
    ['watercolor', 'ocean'],
    ['oil', 'winter'],
  ] as const;
  const parts = [];
  for (const [at, [style, theme]] of ways.entries()) {
    const picture = await card(style, theme)(part);
    const input = await picture.toSharp().removeAlpha().png().toBuffer();
    parts.push({ input, left: (at % 2) * part.width, top: Math.floor(at / 2) * part.height });
  }
  const whole = sharp({ create: { width, height, channels: 3, background: '#000' } });
  return Picture.fromFile(await whole.composite(parts).png().toBuffer());
};

export const labCover: Record<string, Draw> = { 'diy-lab': fourWays };

const { style_list, theme_list } = diyConfig;
export const labOptions: Record<string, Draw> = Object.fromEntries([
  ...style_list.map(({ id }, at) => [`options/diy-style/${id}`, card(id, theme_list[at]?.id ?? '')]),
  ...theme_list.map(({ id }) => [`options/diy-theme/${id}`, empty(id)]),
]);
