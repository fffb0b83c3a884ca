import { join } from 'node:path';
import sharp, { type Sharp } from 'sharp';
import type { Size } from '../../../server/art/kit/picture.ts';
import { convert } from '../clips/convert.ts';

const media = new URL('../../../server/media/', import.meta.url).pathname;

/** Three times as large as they are shown. */
export const interestSize: Size = { width: 196, height: 270 };

/** A part of a served cover, in shares of the cover's width. */
export interface Part {
  /** Without its ending: a clip has its still beside it. */
  from: string;
  left: number;
  top: number;
  width: number;
}

/** Only the upper half of an interest's cover is seen, so the faces are high up. */
export const interestParts: Record<string, Part> = {
  'neon-walk': { from: 'covers/neon-rain', left: 0.04, top: 0.32, width: 0.85 },
  alive: { from: 'clips/living-photo', left: 0.1, top: 0.24, width: 0.82 },
  'new-hair': { from: 'options/hair/rose', left: 0.14, top: 0, width: 0.72 },
  'toy-figure': { from: 'covers/toy-world', left: 0.03, top: 0.21, width: 0.92 },
  'two-closer': { from: 'clips/closer', left: 0.02, top: 0.27, width: 0.88 },
  mended: { from: 'tools/restore', left: 0.14, top: 0, width: 0.72 },
};

export async function interestStill({ from, left, top, width }: Part): Promise<Sharp> {
  const cover = sharp(join(media, `${from}.webp`));
  const { width: full = 0, height: down = 0 } = await cover.metadata();
  const [x, y, across] = [left, top, width].map((share) => Math.round(share * full)) as [number, number, number];
  const height = Math.min(down - y, Math.round((across * interestSize.height) / interestSize.width));
  return cover.extract({ left: x, top: y, width: across, height }).resize(interestSize);
}

export async function interestClip({ from, left, top, width }: Part, target: string): Promise<void> {
  const { width: across, height: down } = interestSize;
  const crop = `crop=iw*${width}:iw*${(width * down) / across}:iw*${left}:iw*${top},scale=${across}:${down}`;
  const video = '-an -c:v libx264 -preset veryslow -crf 25 -pix_fmt yuv420p -movflags +faststart';
  await convert(join(media, `${from}.mp4`), target, `-vf ${crop} ${video}`);
}
