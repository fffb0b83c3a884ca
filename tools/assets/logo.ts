import { type AssetFile, picture } from './picture.ts';

const petals =
  'M11 18C7 17 4.5 20 5 24C9.5 52 25.5 76 46.8 92Q50 94.2 53.2 92C74.5 76 90.5 52 95 24C95.5 20 93 17 89 18C71 23 56.5 44 50 73C43.5 44 29 23 11 18Z';

/** The four-pointed star of the mark; loading animations and pictures use the same. */
export function spark(x: number, y: number, rx: number, ry = rx): string {
  const corner = (sx: number, sy: number) => [
    x + sx * rx * 0.08,
    y + sy * ry * 0.42,
    x + sx * rx * 0.42,
    y + sy * ry * 0.08,
  ];
  const [a, b, c, d] = [corner(1, -1), corner(1, 1), corner(-1, 1), corner(-1, -1)];
  const back = ([x1, y1, x2, y2]: number[]) => [x2, y2, x1, y1];
  return `M${x} ${y - ry}C${a} ${x + rx} ${y}C${back(b)} ${x} ${y + ry}C${c} ${x - rx} ${y}C${back(d)} ${x} ${y - ry}Z`;
}

/** The mark in a box of 100 x 100: a V of two petals that holds a spark. */
export function mark(petalFill: string, sparkFill: string): string {
  return `<path d="${petals}" fill="${petalFill}"/><path d="${spark(50, 26, 17.5, 21.5)}" fill="${sparkFill}"/>`;
}

export const brandGradients = `
  <linearGradient id="brand" x1="14" y1="12" x2="80" y2="88" gradientUnits="userSpaceOnUse">
    <stop offset=".05" stop-color="#DD40FF"/><stop offset=".85" stop-color="#4800FF"/>
  </linearGradient>
  <linearGradient id="glint" x1="40" y1="5" x2="60" y2="47" gradientUnits="userSpaceOnUse">
    <stop offset=".1" stop-color="#FFDCFF"/><stop offset="1" stop-color="#F07DFF"/>
  </linearGradient>`;

/**
 * The app's name, 418 wide, capitals from 0 to 80: one line throughout, and the last A is the V turned over, with a spark
 * for its bar.
 */
export function wordmark(colour: string): string {
  const letters = [
    'M7 7 33 73 59 7',
    'M76.5 51H119A21.5 21.5 0 1 0 113 66',
    'M140 30.5 176 73M176 30.5 140 73',
    'M243 30V73M243 51.5a21.5 21.5 0 1 1-43 0 21.5 21.5 0 1 1 43 0Z',
    'M296 73 322 7 348 73',
    'M376 7V73',
  ];
  return `<path d="${letters.join('')}" fill="none" stroke="${colour}" stroke-width="13" stroke-linecap="round"
    stroke-linejoin="round"/><path d="${spark(322, 56, 11, 14)}" fill="${colour}"/>`;
}

/** Full-bleed: the mark stays inside the circle that every launcher leaves. */
const appIcon = `<defs>${brandGradients}
  <radialGradient id="light" cx="22" cy="10" r="70" gradientUnits="userSpaceOnUse">
    <stop stop-color="#FF8DFF" stop-opacity=".55"/><stop offset="1" stop-color="#FF8DFF" stop-opacity="0"/>
  </radialGradient></defs>
  <rect width="100" height="100" fill="url(#brand)"/><rect width="100" height="100" fill="url(#light)"/>
  <g transform="translate(50 50) scale(.58) translate(-50 -49.5)">${mark('#fff', '#fff')}</g>`;

const whiteLogo = `${mark('#fff', '#fff')}<g transform="translate(114 25) scale(.66)">${wordmark('#fff')}</g>`;

/** Keeps what is laid on finished pictures readable, on light and dark ones. */
const edge = `<filter id="edge" x="-10%" y="-30%" width="120%" height="160%">
    <feDropShadow dx="0" dy="1.5" stdDeviation="3" flood-opacity=".5"/></filter>`;

/** Laid on finished pictures. */
const watermark = `${edge}
  <g filter="url(#edge)" opacity=".94">${whiteLogo}</g>`;

/** Says that a machine has drawn a picture. As wide as the mark on the other side, and mostly empty. */
const machineMade = `${edge}
  <g filter="url(#edge)" opacity=".94" fill="none" stroke="#fff" stroke-linecap="round" stroke-linejoin="round">
    <rect x="4" y="30" width="92" height="62" rx="20" stroke-width="7"/>
    <path d="M27 76 42 44 57 76M33 66H51M73 44V76" stroke-width="9"/></g>`;

export const logoFiles: AssetFile[] = [
  picture('images/ic_flash_logo.webp', {
    body: `<defs>${brandGradients}</defs>${mark('url(#brand)', 'url(#glint)')}`,
    viewBox: '0 0 100 100',
    width: 480,
    height: 480,
  }),
  picture('images/brand_logo_large.png', { body: wordmark('#fff'), viewBox: '0 0 383 80', width: 585, height: 122 }),
  picture('images/ic_logo_vexa.webp', {
    body: `<defs>${brandGradients}</defs>${mark('url(#brand)', 'url(#glint)')}
      <g transform="translate(114 25) scale(.66)">${wordmark('#fff')}</g>`,
    viewBox: '0 0 370 100',
    width: 355,
    height: 96,
  }),
  picture('images/img_logo_2.png', { body: whiteLogo, viewBox: '0 0 370 100', width: 336, height: 91 }),
  picture('images/watermark_new.png', { body: watermark, viewBox: '-8 4 386 102', width: 640, height: 169 }),
  picture('images/watermark_ai.png', { body: machineMade, viewBox: '-8 4 386 102', width: 640, height: 169 }),
  ...[192, 512].map((side) =>
    picture(`images/app_icon_${side}.png`, { body: appIcon, viewBox: '0 0 100 100', width: side, height: side }),
  ),
];
