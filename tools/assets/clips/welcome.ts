import { clamp, smooth } from '../../../server/art/kit/color.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import type { Scene } from '../../art/clips/film.ts';
import { made } from '../../art/covers/by-recipe.ts';
import type { Draw } from '../../art/covers/compose.ts';
import { type AssetFile, encode } from '../picture.ts';
import { cutOutWoman } from '../pictures/photos.ts';
import { clipFiles } from './silent.ts';

const size: Size = { width: 720, height: 1280 };

/** A real photo. The page shows its upper half, so the face is high up. */
const photo: Draw = async (wanted) => {
  const view = { left: 64, top: -74, width: 327 };
  return Picture.fromFile(await (await cutOutWoman(wanted, view, '#d9d4cc', '#8f8a86')).png().toBuffer());
};

/** Looks that leave the face in its place: Moonwalker, Pop Dots, Neon Rain, Stained Glass and Watercolor. */
const looks = [115, 118, 102, 106, 119];
const eachStays = 1.5;
const seconds = eachStays * (looks.length + 1);
const sweep = 0.7;

/** Keeps the eyes where they are while all else comes closer and goes back. */
const [eyesX, eyesY] = [size.width * 0.49, size.height * 0.3];
const closeness = (second: number) => 1.035 - 0.035 * Math.cos((second / seconds) * 2 * Math.PI);

/** A line of light runs over the photo and leaves it in another look, again and again, until it is the photo again. */
const scene: Scene = async ({ width, height }) => {
  const pictures = [await photo(size)];
  for (const template of looks) pictures.push(await made({ template }, photo)(size));
  return (second) => {
    const at = Math.floor(second / eachStays) % pictures.length;
    const from = pictures[at] as Picture;
    const to = pictures[(at + 1) % pictures.length] as Picture;
    const share = smooth(eachStays - sweep, eachStays, second % eachStays);
    const edge = (-0.35 + 1.7 * share) * width;
    const scale = 1 / closeness(second);
    const picture = new Picture(width, height);
    for (let y = 0, target = 0; y < height; y++) {
      const down = eyesY + (y - eyesY) * scale;
      const row = Math.min(height - 2, Math.floor(down));
      const v = down - row;
      const lean = (y / height - 0.5) * width * 0.5;
      for (let x = 0; x < width; x++, target += 4) {
        const far = x + lean - edge;
        const { data } = far < 0 ? to : from;
        const across = eyesX + (x - eyesX) * scale;
        const column = Math.min(width - 2, Math.floor(across));
        const u = across - column;
        const source = (row * width + column) * 4;
        const light = share > 0 && share < 1 ? Math.exp(-Math.abs(far) / 16) : 0;
        for (let part = 0; part < 3; part++) {
          const upper = (data[source + part] as number) * (1 - u) + (data[source + part + 4] as number) * u;
          const below = source + part + width * 4;
          const lower = (data[below] as number) * (1 - u) + (data[below + 4] as number) * u;
          picture.data[target + part] = clamp(upper * (1 - v) + lower * v + light * (glow[part] as number));
        }
        picture.data[target + 3] = 1;
      }
    }
    return picture;
  };
};
const glow = [0.95, 0.7, 1.3];

export const welcomeClipFiles: AssetFile[] = [
  ...clipFiles({ scene, size, seconds, clip: 'videos/welcome.mp4' }),
  {
    path: 'images/img_welcome.webp',
    make: async () => encode('a.webp', (await photo(size)).toSharp().removeAlpha().resize(432), 78),
  },
];
