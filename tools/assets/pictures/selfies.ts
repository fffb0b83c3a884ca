import sharp from 'sharp';
import { Picture } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { portraitSets } from '../../../server/pictures/portraits/sets.ts';
import { type AssetFile, encode, svgPage } from '../picture.ts';
import { type Example, exampleFile, phone } from './guides.ts';
import { print, shadow } from './kit.ts';
import { photoOf } from './samples.ts';

/** Selfies that a face profile can be made of, and others. */

const size = { width: 240, height: 315 };
const near = { x: 0.48, y: 0.46, head: 0.44 };

const good: Example['draw'][] = [
  () => photoOf(size, 'room', [['mia', near]]),
  () => photoOf(size, 'garden', [['kai', near]]),
  () => photoOf(size, 'street', [['noor', near]]),
  () => photoOf(size, 'garden', [['sam', near]]),
  () => photoOf(size, 'street', [['yuki', near]]),
  () => photoOf(size, 'room', [['leo', near]]),
  () => photoOf(size, 'garden', [['ada', near]]),
  () => photoOf(size, 'room', [['rosa', near]]),
];

const line = 'stroke="#2b1a20" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"';
/** A cat from the front. */
const cat = `<radialGradient id="fur" cx=".36" cy=".28" r=".8"><stop stop-color="#F6B56E"/><stop offset="1" stop-color="#B9652B"/></radialGradient>
  <path d="M58 330C50 250 80 208 120 208C160 208 190 250 182 330Z" fill="url(#fur)" ${line}/>
  <path d="M92 330C90 270 100 238 120 238C140 238 150 270 148 330Z" fill="#FBE9D2"/>
  <path d="M46 72L60 126C50 150 52 186 78 204C104 220 136 220 162 204C188 186 190 150 180 126L194 72L148 98C130 92 110 92 92 98Z" fill="url(#fur)" ${line}/>
  <path d="M57 92L65 118L82 106ZM183 92L175 118L158 106Z" fill="#F2A59A"/>
  <path d="M120 100V124M106 102L108 120M134 102L132 120" fill="none" stroke="#8A431A" stroke-width="6" stroke-linecap="round"/>
  <path d="M120 172C104 168 92 178 94 190C100 206 140 206 146 190C148 178 136 168 120 172Z" fill="#FBE9D2"/>
  <g fill="#2b1a20"><ellipse cx="90" cy="150" rx="9" ry="12"/><ellipse cx="150" cy="150" rx="9" ry="12"/></g>
  <g fill="#fff"><circle cx="87" cy="145" r="3.4"/><circle cx="147" cy="145" r="3.4"/></g>
  <path d="M113 170H127L120 178Z" fill="#D9636A" stroke="#2b1a20" stroke-width="3" stroke-linejoin="round"/>
  <path d="M120 178V184M120 184C116 191 108 191 105 187M120 184C124 191 132 191 135 187M72 176L44 170M72 186L46 190M168 176L196 170M168 186L194 190" fill="none" stroke="#2b1a20" stroke-width="3" stroke-linecap="round"/>`;

const bad: Example[] = [
  {
    draw: () =>
      photoOf(size, 'garden', [
        ['tom', { x: 0.28, y: 0.36, head: 0.27 }],
        ['noor', { x: 0.72, y: 0.38, head: 0.27 }, { mirrored: true }],
        ['ada', { x: 0.5, y: 0.58, head: 0.28 }],
      ]),
  },
  { draw: async () => (await photoOf(size, 'room', [])).over(await Picture.fromSvg(cat, size)) },
  {
    draw: () =>
      photoOf(size, 'street', [
        ['rosa', near, { look: { hair: 1, hairColor: '#a8401f', skin: '#f2bb97', isProfile: true } }],
      ]),
  },
  { draw: () => photoOf(size, 'room', [['yuki', near, { look: { ...cast.yuki, eyes: 19 } }]]) },
  { draw: () => photoOf(size, 'garden', [['kai', { x: 0.5, y: 0.62, head: 0.11 }, { outfit: 'standing' }]]) },
  {
    draw: () => photoOf(size, 'room', [['mia', near]]),
    over: `<g transform="translate(126 158) rotate(-6) scale(.74)">${phone()}</g>`,
  },
  { draw: () => photoOf(size, 'street', [['leo', near]]), blur: 6 },
  {
    draw: () => photoOf(size, 'garden', [['sam', near, { hat: 'fedora', hatColors: ['#c9a46a', '#6b3a24'] }]]),
  },
];

const media = new URL('../../../server/media/', import.meta.url).pathname;
const served = (name: string) => Picture.fromFile(`${media}${name}.webp`);

/** A few selfies, fanned out. */
async function fan(): Promise<Buffer> {
  const [front, left, right] = (await Promise.all([0, 1, 2].map((mood) => served(`people/lia-${mood}`)))) as [
    Picture,
    Picture,
    Picture,
  ];
  const body = `<defs>${shadow('drop', 8, 10, 0.45)}</defs>
    ${await print(left, { x: 44, y: 96, width: 260, height: 260, turn: -11 })}
    ${await print(right, { x: 336, y: 96, width: 260, height: 260, turn: 11 })}
    ${await print(front, { x: 170, y: 52, width: 300, height: 300, turn: 0 })}`;
  return encode('a.webp', sharp(Buffer.from(svgPage({ body, viewBox: '0 0 640 430', width: 640, height: 430 }))), 84);
}

/** What comes of them: a whole set. */
async function portraits(): Promise<Buffer> {
  const { templates } = portraitSets.at(-1) ?? { templates: [] };
  const [width, height, gap] = [186, 279, 12];
  const round = Buffer.from(
    `<svg width="${width}" height="${height}"><rect width="100%" height="100%" rx="16"/></svg>`,
  );
  const tiles = templates.slice(0, 10).map(async ({ id }, place) => ({
    input: await sharp(`${media}covers/portraits/${id}.webp`)
      .resize(width, height)
      .composite([{ input: round, blend: 'dest-in' }])
      .png()
      .toBuffer(),
    left: (place % 5) * (width + gap),
    top: Math.floor(place / 5) * (height + gap),
  }));
  const size = { width: 5 * width + 4 * gap, height: 2 * height + gap };
  const sheet = sharp({ create: { ...size, channels: 4, background: '#0000' } }).composite(await Promise.all(tiles));
  return encode('a.webp', sheet, 84);
}

const file = (name: string, example: Example): AssetFile => ({
  path: `images/${name}.webp`,
  make: () => exampleFile(`${name}.webp`, example),
});

export const selfieFiles: AssetFile[] = [
  { path: 'images/img_ai_profile_guide_sefies.webp', make: fan },
  { path: 'images/img_ai_profile_guide_result.webp', make: portraits },
  ...good.map((draw, at) => file(`img_ai_profile_good_sample_${at}`, { draw, isGood: true })),
  ...bad.map((example, at) => file(`img_ai_profile_bad_sample_${at}`, example)),
];
