import { join } from 'node:path';
import sharp from 'sharp';
import type { Size } from './frame.ts';

const font = { font: 'Figtree SemiBold 35', fontfile: join(import.meta.dirname, 'Figtree-SemiBold.ttf') };
const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** White lines, broken where they are full. */
async function lines(text: string, width: number) {
  const markup = `<span foreground="white">${escaped(text)}</span>`;
  const input = { text: { ...font, text: markup, width, rgba: true, spacing: 10, wrap: 'word-char' as const } };
  return sharp(input).png().toBuffer({ resolveWithObject: true });
}

/** Lets as many words stand as fit into the height. */
async function fitted(text: string, width: number, height: number) {
  // Far more than fits; laying out a whole story would take long.
  let shown = text.slice(0, 600);
  for (;;) {
    const drawn = await lines(shown === text ? text : `${shown.trimEnd()} …`, width);
    if (drawn.info.height <= height || shown.length < 10) return drawn;
    const length = Math.floor(shown.length * Math.min(0.95, height / drawn.info.height));
    shown = shown.slice(0, length).replace(/\s\S*$/, '');
  }
}

/** A transparent frame with the sentence in its lower part, on a shade that keeps it readable. */
export async function drawCaption(text: string, { width, height }: Size): Promise<Buffer> {
  const margin = Math.round(width * 0.08);
  const { data, info } = await fitted(text.replaceAll(/\s+/g, ' '), width - 2 * margin, height * 0.16);
  const top = Math.round(height * 0.93) - info.height;
  const from = (top - height * 0.12) / height;
  const shade = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <linearGradient id="shade" x2="0" y2="1">
      <stop offset="${from}" stop-opacity="0"/><stop offset="${top / height}" stop-opacity=".42"/><stop offset="1" stop-opacity=".66"/>
    </linearGradient>
    <rect width="100%" height="100%" fill="url(#shade)"/>
  </svg>`;
  return sharp(Buffer.from(shade))
    .composite([{ input: data, left: margin, top }])
    .png()
    .toBuffer();
}
