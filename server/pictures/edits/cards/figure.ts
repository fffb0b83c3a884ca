import { layOver } from '../../base/people.ts';
import { toArt } from '../../base/photo.ts';
import { freshen } from '../../base/tone.ts';
import type { People } from '../../places/frame.ts';
import { dots, rays } from '../../techniques/comic-grounds.ts';
import { drawnOver, ground, type Sheet } from '../../techniques/ground.ts';
import { flat } from '../../techniques/inks.ts';
import { likenessOf } from '../../techniques/likeness.ts';
import { paste } from '../../techniques/panel.ts';
import { line } from './letters.ts';
import { before, type Card, isAtHome, outlined, placed } from './placed.ts';

/** The card of a box, the ground in its window, and the colour of what is printed. */
const boxes = [
  ['#e4472f', '#ffd46a', '#ffe9b0'],
  ['#1f6fd0', '#9fe0ff', '#dff5ff'],
  ['#6a3fc0', '#ffb0e0', '#ffe0f4'],
  ['#12806a', '#c8f0a0', '#eefad8'],
] as const;

/** The window, in shares of the picture. */
const pane = { left: 0.07, top: 0.17, width: 0.64, height: 0.7 };

/** What comes with a figure, each drawn around the middle of a square of 100. */
const extras = [
  // A camera, a cup, headphones.
  '<rect x="-36" y="-20" width="72" height="48" rx="9" fill="#2b2f38"/><path d="M-14-20l6-11h16l6 11Z" fill="#2b2f38"/><circle cy="4" r="18" fill="#8b96a6"/><circle cy="4" r="12" fill="#1a2a44"/><circle cx="-4" r="4" fill="#cfe4ff"/><circle cx="27" cy="-11" r="4" fill="#ffcf5a"/>',
  '<path d="M-24-24H24L17 36H-17Z" fill="#fbf8f0"/><path d="M-21-2H21L18 20H-18Z" fill="#a8683c"/><rect x="-28" y="-33" width="56" height="11" rx="5" fill="#3a2a22"/>',
  '<path d="M-28 10V-4a28 28 0 0 1 56 0V10" fill="none" stroke="#2b2f38" stroke-width="8"/><rect x="-37" y="2" width="18" height="30" rx="8" fill="#e8503a"/><rect x="19" y="2" width="18" height="30" rx="8" fill="#e8503a"/>',
];

const backing =
  ([, plain, light]: (typeof boxes)[number]) =>
  ({ w, h }: Sheet) =>
    `<rect width="${w}" height="${h}" fill="${plain}"/>${rays(w / 2, h * 0.45, 16, light)}${dots({ w, h }, 20, '#ffffff55', (_, v) => 0.7 * v)}`;

/** All of the box around the window, and what its clear film reflects. */
const front =
  ([card, , print]: (typeof boxes)[number]) =>
  ({ w, h }: Sheet) => {
    const [x, y, wide, tall] = [pane.left * w, pane.top * h, pane.width * w, pane.height * h];
    const round = Math.min(w, h) * 0.035;
    const hole = `M${x + round} ${y}h${wide - 2 * round}q${round} 0 ${round} ${round}v${tall - 2 * round}q0 ${round}-${round} ${round}h-${wide - 2 * round}q-${round} 0-${round}-${round}v-${tall - 2 * round}q0-${round} ${round}-${round}Z`;
    const right = (pane.left + pane.width + 1) / 2;
    const cell = Math.min((1 - pane.left - pane.width) * w * 0.78, tall * 0.29);
    const bubbles = extras.map((extra, at) => {
      const middle = y + tall * (0.16 + 0.34 * at);
      return `<g transform="translate(${right * w} ${middle}) scale(${cell / 100})">
        <rect x="-50" y="-50" width="100" height="100" rx="16" fill="${print}"/><g transform="translate(4 5)" opacity=".25">${extra.replaceAll(/#\w{6}/g, '#000000')}</g>${extra}
        <rect x="-50" y="-50" width="100" height="100" rx="16" fill="url(#f)" stroke="#fff" stroke-opacity=".7" stroke-width="2.5"/></g>`;
    });
    const title = Math.min(h * 0.085, w * 0.088);
    return `<defs><linearGradient id="f" x2="1" y2="1"><stop stop-color="#fff" stop-opacity=".45"/><stop offset=".35" stop-color="#fff" stop-opacity="0"/></linearGradient>
      <linearGradient id="c" x2=".6" y2="1"><stop stop-color="#fff" stop-opacity=".16"/><stop offset="1" stop-color="#000" stop-opacity=".22"/></linearGradient></defs>
      <path fill-rule="evenodd" d="M0 0H${w}V${h}H0Z${hole}" fill="${card}"/><path fill-rule="evenodd" d="M0 0H${w}V${h}H0Z${hole}" fill="url(#c)"/>
      <path d="${hole}" fill="none" stroke="#000" stroke-opacity=".28" stroke-width="${round * 0.7}"/><path d="${hole}" fill="none" stroke="#fff" stroke-opacity=".85" stroke-width="4"/>
      <path d="M${x + wide * 0.03} ${y + tall * 0.3}L${x + wide * 0.2} ${y + 8}H${x + wide * 0.27}L${x + wide * 0.03} ${y + tall * 0.42}Z" fill="#fff" fill-opacity=".28"/>
      ${line('ONE OF A KIND', x, h * 0.075 + title * 0.45, title, { fill: print, weight: 900, anchor: 'start' })}
      ${line('COLLECTOR’S FIGURE', x, h * 0.94, title * 0.42, { fill: print, weight: 700, spacing: 2, anchor: 'start' })}
      ${line('1/7', right * w, h * 0.945, title * 0.62, { fill: print, weight: 900 })}
      ${bubbles.join('')}`;
  };

/** As smooth as painted plastic, with somebody's own face. In a group, small faces would be blurred. */
async function cast(hero: People): Promise<People> {
  const { photo } = await likenessOf(hero, { range: 30, rounds: 4, planes: 0.9 });
  return { ...hero, photo: freshen(photo, 0, 1.15) };
}

/** Somebody as a figure for collectors, behind the window of its box. */
export const figure: Card = async ({ photo, size, variant }) => {
  const box = boxes[variant % boxes.length] as (typeof boxes)[number];
  const window = { width: Math.round(pane.width * size.width), height: Math.round(pane.height * size.height) };
  const hero = await placed(await outlined(photo), window, { tall: 0.3, x: 0.5, y: 0.4 });
  const made = await before(isAtHome(hero) || hero.faces.length > 1 ? hero : await cast(hero), {
    name: `figure-box-${variant % boxes.length}`,
    paint: async (area) => toArt(await ground(area, backing(box))),
    light: { key: [1.15, 1.12, 1.08], from: [-0.4, -0.6, 0.7], around: [0.5, 0.5, 0.5], rim: [1.2, 1.2, 1.2] },
    finish: { saturation: 1.12, contrast: 1.06, vignette: 0.1, bloom: 0.15 },
  });
  const page = flat(size, [0, 0, 0]);
  paste(page, made, Math.round(pane.left * size.width), Math.round(pane.top * size.height));
  const card = await drawnOver(size, front(box));
  return layOver(page, card.photo, card.mask);
};
