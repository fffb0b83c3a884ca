import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { smooth } from '../../../server/art/kit/color.ts';
import { Picture } from '../../../server/art/kit/picture.ts';
import { inPassingFolder } from '../../art/clips/convert.ts';
import type { Scene } from '../../art/clips/film.ts';
import { interestClip, interestParts, interestSize, interestStill, type Part } from '../../art/covers/interests.ts';
import { type AssetFile, encode } from '../picture.ts';
import { clipFiles } from './silent.ts';

/** Covers of the interests that the app names by itself, of what the backend serves. */

const media = join(import.meta.dirname, '../../../server/media');
/** Parts of covers, by the numbers in the files' names. */
const stills = {
  1: { from: 'covers/watercolor', left: 0.06, top: 0.3, width: 0.84 },
  3: { from: 'covers/comic-hero', left: 0.06, top: 0.26, width: 0.88 },
  4: { from: 'options/dress-up/burgundy', left: 0.14, top: 0, width: 0.72 },
  8: { from: 'covers/toy-world', left: 0.03, top: 0.21, width: 0.92 },
};

/** Hair is painted over, and flowers grow there. */
const brush: Scene = async (wanted) => {
  const [before, after] = await Promise.all([
    Picture.fromFile(join(media, 'tools/magic-brush-before.webp'), wanted),
    Picture.fromFile(join(media, 'tools/magic-brush.webp'), wanted),
  ]);
  return async (second) => {
    const [painted, grown] = [smooth(0.4, 1.4, second), smooth(1.6, 2.2, second)];
    const stroke = `<path d="M10 34Q32 2 57 30" fill="none" stroke="#8e5bff" stroke-opacity=".8" stroke-width="11"
      stroke-linecap="round" stroke-dasharray="${painted * 62} 99"/>`;
    const picture = before.copy();
    if (painted > 0) picture.over(await Picture.fromSvg(stroke, wanted, '0 0 65 90'), 1 - grown);
    return picture.over(after, grown);
  };
};

const closer = () =>
  inPassingFolder(async (folder) => {
    const clip = join(folder, 'closer.mp4');
    await interestClip(interestParts['two-closer'] as Part, clip);
    return readFile(clip);
  });

export const interestFiles: AssetFile[] = [
  ...Object.entries(stills).map(([number, part]) => ({
    path: `images/interest_model_${number}.webp`,
    make: async () => encode('a.webp', await interestStill(part), 80),
  })),
  ...clipFiles({ scene: brush, size: interestSize, seconds: 3.5, clip: 'videos/interest_brush.mp4' }),
  { path: 'videos/interest_kiss.mp4', make: closer },
];
