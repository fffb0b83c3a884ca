import sharp from 'sharp';
import { type Photo, toSharp } from '../base/photo.ts';
import { type Scene, setBefore } from './set-before.ts';

/** A photo as a print before a place, `high` with its border, turned by some degrees; `across` is where its middle lies. */
export async function pinned(place: Photo, photo: Photo, high: number, degrees: number, across = 0.5): Promise<Photo> {
  const { width, height } = place;
  const border = Math.round(Math.min(width, height) * 0.03);
  const tall = high - 3.6 * border;
  const card = await toSharp(photo)
    .resize(Math.round((photo.width * tall) / photo.height), Math.round(tall))
    .extend({ top: border, left: border, right: border, bottom: Math.round(border * 2.6), background: '#f8f5ee' })
    .png()
    .toBuffer();
  const turned = await sharp(card).rotate(degrees, { background: '#0000' }).png().toBuffer();
  const { width: w = 0, height: h = 0 } = await sharp(turned).metadata();
  const pad = border * 2;
  const shadow = await sharp(turned)
    .extend({ top: pad, left: pad, right: pad, bottom: pad, background: '#0000' })
    .linear([0, 0, 0, 0.5], [0, 0, 0, 0])
    .blur(Math.max(1, border * 0.7))
    .png()
    .toBuffer();
  const [left, top] = [Math.round(width * across - w / 2), Math.round((height - h) / 2)];
  const { data } = await toSharp(place)
    .composite([
      { input: shadow, left: left - pad + Math.round(border / 3), top: top - pad + Math.round(border / 2) },
      { input: turned, left, top },
    ])
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  return { width, height, data: new Uint8ClampedArray(data) };
}

/** A photo with nobody and nothing to cut out, as a print that hangs before the place. */
export async function asPrint(photo: Photo, scene: Scene, turn: number): Promise<Photo> {
  const { width, height } = photo;
  const place = await setBefore({ photo, mask: new Float32Array(width * height), faces: [] }, scene);
  const border = Math.round(Math.min(width, height) * 0.03);
  const share = Math.min(0.7, 0.74 - (2.6 * border) / height);
  return pinned(place, photo, height * share + 3.6 * border, [-3, 2.5, 3.5, -2][turn % 4] as number);
}
