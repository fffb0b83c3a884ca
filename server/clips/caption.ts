import { join } from 'node:path';
import sharp from 'sharp';
import { frame } from './frame.ts';

const { width, height } = frame;
const margin = Math.round(width * 0.08);
const font = { font: 'Figtree SemiBold 35', fontfile: join(import.meta.dirname, 'Figtree-SemiBold.ttf') };
/** Text for markup, without halves of letters that a cut has left. */
const escaped = (text: string) =>
  text
    .replaceAll(/\p{Cs}/gu, '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;');

/** White lines, broken where they are full. */
function drawLines(text: string) {
  const markup = `<span foreground="white">${escaped(text)}</span>`;
  const layout = { width: width - 2 * margin, spacing: 10, wrap: 'word-char' as const, rgba: true };
  return sharp({ text: { ...font, ...layout, text: markup } })
    .png()
    .toBuffer({ resolveWithObject: true });
}

/** Lets as many words stand as fit. */
async function drawFitting(text: string) {
  const most = height * 0.16;
  // Far more than fits; laying out a whole story would take long.
  let shown = text.slice(0, 600);
  for (;;) {
    const drawn = await drawLines(shown === text ? text : `${shown.trimEnd()} …`);
    if (drawn.info.height <= most || shown.length < 10) return drawn;
    const length = Math.floor(shown.length * Math.min(0.95, most / drawn.info.height));
    shown = shown.slice(0, length).replace(/\s\S*$/, '');
  }
}

/** The sentence as a picture for the foot of the frame, on a shade that keeps it readable. */
export async function drawCaption(sentence: string): Promise<Buffer> {
  const text = sentence.replaceAll(/[\s\p{Cc}\p{Extended_Pictographic}]+/gu, ' ').trim();
  if (!/[\p{L}\p{N}\p{P}\p{S}]/u.test(text)) return drawFoot(2, '').png().toBuffer();
  const { data, info } = await drawFitting(text);
  const above = Math.round(height * 0.12);
  // Players have their controls below it.
  const foot = above + info.height + Math.round(height * 0.2);
  const shade = drawFoot(
    foot,
    `<linearGradient id="shade" x2="0" y2="1">
      <stop stop-opacity="0"/>
      <stop offset="${above / foot}" stop-opacity=".42"/>
      <stop offset="1" stop-opacity=".66"/>
    </linearGradient>
    <rect width="100%" height="100%" fill="url(#shade)"/>`,
  );
  return shade
    .composite([{ input: data, left: margin, top: above }])
    .png()
    .toBuffer();
}

const drawFoot = (tall: number, content: string) =>
  sharp(Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${tall}">${content}</svg>`));
