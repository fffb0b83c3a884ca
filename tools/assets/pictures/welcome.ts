import { join } from 'node:path';
import sharp from 'sharp';
import { spark } from '../logo.ts';
import { type AssetFile, encode, svgPage } from '../picture.ts';
import { box, embedded, shade, shadow } from './kit.ts';
import { photoOf } from './samples.ts';

/** Grounds of the first pages; a shade and texts lie over their lower half. */

const covers = join(import.meta.dirname, '../../../server/media/covers');
const wall = [
  ['golden-hour', 'woodblock', 'moonwalker', 'wildflower'],
  ['northern-lights', 'pop-dots', 'petal-season', 'film-noir'],
  ['neon-rain', 'watercolor', 'above-the-clouds', 'comic-hero'],
  ['stained-glass', 'dune-sea', 'paper-cut', 'moonlit-lake'],
];

/** A leaning wall of finished looks. */
async function coverWall(): Promise<Buffer> {
  const [width, height] = [824, 1280];
  const [across, down, gap] = [236, 354, 16];
  const cards = await Promise.all(
    wall.flatMap((column, x) =>
      column.map(async (name, y) => {
        const file = await sharp(join(covers, `${name}.webp`))
          .resize(across, down)
          .png()
          .toBuffer();
        const [left, top] = [x * (across + gap), y * (down + gap) - (x % 2 ? 150 : 40)];
        return `<clipPath id="c${x}${y}">${box(left, top, across, down, 20, '')}</clipPath>
          <image x="${left}" y="${top}" width="${across}" height="${down}" clip-path="url(#c${x}${y})" href="data:image/png;base64,${file.toString('base64')}"/>`;
      }),
    ),
  );
  const body = `<rect width="${width}" height="${height}" fill="#0B0912"/>
    <g transform="translate(-96 10) rotate(-6 412 640)">${cards.join('')}</g>
    <linearGradient id="title" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#0B0912" stop-opacity=".78"/>
      <stop offset=".3" stop-color="#0B0912" stop-opacity="0"/></linearGradient>
    <rect width="${width}" height="${height}" fill="url(#title)"/>`;
  return encode(
    'a.webp',
    sharp(Buffer.from(svgPage({ body, viewBox: `0 0 ${width} ${height}`, width, height }))).removeAlpha(),
    72,
  );
}

/** A photo behind a shield. */
async function guardedPhoto(): Promise<Buffer> {
  const [width, height] = [824, 1120];
  const photo = await photoOf({ width: 400, height: 500 }, 'garden', [['yuki', { x: 0.48, y: 0.44, head: 0.42 }]]);
  const [light, dark] = [shade('#C9B3FF', '#5B35E0', '#8E6BFF'), shade('#FFFFFF', '#D9C9FF')];
  const guard =
    'M0 -118C34 -92 70 -80 108 -78V-6C108 62 62 106 0 132C-62 106 -108 62 -108 -6V-78C-70 -80 -34 -92 0 -118Z';
  const body = `<defs>${light.defs}${dark.defs}${shadow('drop', 14, 20, 0.55)}
      <radialGradient id="glow" cx=".5" cy=".4" r=".62"><stop stop-color="#6A48D0"/><stop offset=".55" stop-color="#2A1A5E"/>
        <stop offset="1" stop-color="#000"/></radialGradient>
      <clipPath id="photo">${box(212, 240, 400, 500, 26, '')}</clipPath></defs>
    <rect width="${width}" height="${height}" fill="url(#glow)"/>
    <g fill="none" stroke="#B79BFF" stroke-width="2"><circle cx="412" cy="480" r="330" opacity=".22"/><circle cx="412" cy="480" r="400" opacity=".12"/></g>
    <g transform="rotate(-5 412 490)"><g filter="url(#drop)">${box(198, 226, 428, 528, 38, 'fill="#fff"')}</g>
      ${await embedded(photo, 212, 240, 400, 'clip-path="url(#photo)"')}</g>
    <g transform="translate(588 706)" filter="url(#drop)"><path d="${guard}" fill="${light.fill}" stroke="#fff" stroke-width="12" stroke-linejoin="round"/>
      <path d="M-46 6l32 32 62-68" fill="none" stroke="${dark.fill}" stroke-width="22" stroke-linecap="round" stroke-linejoin="round"/></g>
    <path d="${spark(128, 262, 30)}" fill="#E9C8FF"/><path d="${spark(680, 250, 22)}" fill="#B79BFF"/><path d="${spark(150, 640, 16)}" fill="#B79BFF"/>
    <linearGradient id="foot" x1="0" y1="0" x2="0" y2="1"><stop offset=".72" stop-opacity="0"/><stop offset="1"/></linearGradient>
    <rect width="${width}" height="${height}" fill="url(#foot)"/>`;
  return encode(
    'a.webp',
    sharp(Buffer.from(svgPage({ body, viewBox: `0 0 ${width} ${height}`, width, height }))).removeAlpha(),
    82,
  );
}

export const welcomeFiles: AssetFile[] = [
  { path: 'images/bg_review.webp', make: coverWall },
  { path: 'images/img_front_privacy.webp', make: guardedPhoto },
];
