import sharp, { type Sharp } from 'sharp';
import { drawLit } from '../../../clips/scene/clay.ts';
import type { Light } from '../../../clips/scene/light.ts';
import { ofHex } from '../../tools/colours.ts';
import { grown, type Plant } from './blossoms.ts';
import type { Motif, Tints } from './motifs.ts';

/** A drawing as a file with see-through ground, to be laid many times. */
export interface Sprite {
  address: string;
  /** Its width in heights. */
  wide: number;
}

const filed = async (image: Sharp, [wide, tall]: Motif['box']): Promise<Sprite> => ({
  address: `data:image/png;base64,${(await image.png({ compressionLevel: 1 }).toBuffer()).toString('base64')}`,
  wide: wide / tall,
});

/** Lit from the upper left, as if made of something soft. */
export async function litSprite(motif: Motif, tints: Tints, kind: number, tall: number, light: Light): Promise<Sprite> {
  const { frames, width, height } = await drawLit(motif.draw(tints, kind), motif.box, tall, light);
  const bytes = new Uint8Array((frames[0] as Int32Array).buffer);
  for (let at = 0; at < bytes.length; at += 4) {
    const cover = bytes[at + 3] as number;
    if (cover)
      for (let part = at; part < at + 3; part++) bytes[part] = Math.min(255, ((bytes[part] as number) * 255) / cover);
  }
  return filed(sharp(bytes, { raw: { width, height, channels: 4 } }), motif.box);
}

/** A flower as it grows, or a leaf. */
export function grownSprite(plant: Plant, colour: string, kind: number, tall: number): Promise<Sprite> {
  const pose = { right: Math.sin(kind * 2.4) * 0.4, down: Math.cos(kind * 1.7) * 0.3, spin: kind };
  const { side, data, cover } = grown(plant, ofHex(colour), tall, pose, kind);
  const bytes = new Uint8Array(side * side * 4);
  for (let at = 0; at < cover.length; at++) {
    bytes.set(data.subarray(at * 3, at * 3 + 3), at * 4);
    bytes[at * 4 + 3] = (cover[at] as number) * 255;
  }
  return filed(sharp(bytes, { raw: { width: side, height: side, channels: 4 } }), [1, 1]);
}

/** Flat colours, and ink around each part. */
export function inkedSprite(motif: Motif, tints: Tints, kind: number, tall: number, pen = 0.02): Promise<Sprite> {
  const [wide, high] = motif.box;
  const margin = high * pen * 1.5;
  const filter = `<filter id="pen" x="-20%" y="-20%" width="140%" height="140%"><feMorphology in="SourceAlpha" operator="dilate" radius="${high * pen}" result="line"/><feMerge><feMergeNode in="line"/><feMergeNode in="SourceGraphic"/></feMerge></filter>`;
  const inner = motif.draw(tints, kind).replaceAll(/ filter="url[^"]*"/g, pen ? ' filter="url(#pen)"' : '');
  const view = [-margin, -margin, wide + 2 * margin, high + 2 * margin].join(' ');
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${Math.ceil((tall * wide) / high)}" height="${Math.ceil(tall)}" viewBox="${view}">${filter}${inner}</svg>`;
  return filed(sharp(Buffer.from(svg)), motif.box);
}

/** Lays a sprite: its middle, its height, and how far it is turned, in degrees. */
export function laidSprite(
  { address, wide }: Sprite,
  x: number,
  y: number,
  tall: number,
  turn = 0,
  isMirrored = false,
): string {
  const [w, mirror] = [wide * tall, isMirrored ? ' scale(-1 1)' : ''];
  return `<image href="${address}" x="${(-w / 2).toFixed(1)}" y="${(-tall / 2).toFixed(1)}" width="${w.toFixed(1)}" height="${tall.toFixed(1)}" transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) rotate(${turn.toFixed(0)})${mirror}"/>`;
}
