/*
 * Makes the pictures that invite the user to the chat and wish tools. For the chat, one photo is
 * drawn plain or run through made() with a prompt, framed by print(), set into an SVG with a drawn
 * input bar, and rasterised. The wish is painted as a Picture instead, with only its star coming
 * from SVG. The drawing functions run when `make` is called, while the ground for the texts is a
 * plain string built on loading.
 */
import sharp from 'sharp';
import { color, times } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { cloudSea } from '../../../server/art/scenes/places.ts';
import { made } from '../../art/covers/by-recipe.ts';
import type { Draw } from '../../art/covers/compose.ts';
import { spark } from '../logo.ts';
import { type AssetFile, encode, picture, svgPage } from '../picture.ts';
import { box, print, shade, shadow } from './kit.ts';
import { photoOf } from './samples.ts';

/** Pictures that show at a glance what a tool is for. */

/** A few words, as bars that need no language. */
const words = (x: number, y: number, widths: number[], look: string) =>
  widths
    .map((width, at) => box(x + widths.slice(0, at).reduce((sum, each) => sum + each + 14, 0), y, width, 16, 8, look))
    .join('');

const chatEdit = 30009;
/**
 * A Draw does nothing until it gets a size, so the same photo can be shown bare and also serve as
 * the input of each wish.
 */
const photoOfMia: Draw = (size) => photoOf(size, 'garden', [['mia', { x: 0.48, y: 0.46, head: 0.38 }]]);
/** What chat edit makes of the photo. */
const wished = (prompt: string) => made({ template: chatEdit, prompt }, photoOfMia);

/** A photo, a wish, and the photo as it was wished. */
async function chatGuide(): Promise<Buffer> {
  // Twice the 290 x 348 of the prints. The proportions must match, because embedded() takes the
  // height from the photo and not from the print's frame.
  const size = { width: 580, height: 696 };
  const before = await photoOfMia(size);
  const after = await wished('in space')(size);
  // The third colour is the middle stop, not the end: the ground runs from the first over the
  // third to the second.
  const ground = shade('#5B3FA6', '#1B1630', '#34246B');
  const button = shade('#DD40FF', '#4800FF');
  // print() refers to a filter named `drop`, so the shadow has to be defined here. It also names
  // its clip after `x`, so two prints in one drawing need different `x`. The word bars start at
  // 294, 400, 462 and 596 and end at 666, short of the button, which begins at 678.
  const body = `<defs>${ground.defs}${button.defs}${shadow('drop', 8, 12, 0.45)}</defs>
    <rect width="1002" height="444" fill="${ground.fill}"/>
    <path d="${spark(500, 92, 34)}" fill="#E9C8FF"/><path d="${spark(548, 46, 14)}" fill="#B79BFF"/>
    ${await print(before, { x: 118, y: 30, width: 290, height: 348, turn: -5 })}
    ${await print(after, { x: 594, y: 30, width: 290, height: 348, turn: 5 })}
    <g filter="url(#drop)">${box(252, 322, 498, 84, 42, 'fill="#fff"')}</g>
    ${words(294, 356, [92, 48, 120, 70], 'fill="#2A2140"')}
    <circle cx="708" cy="364" r="30" fill="${button.fill}"/>
    <path d="M708 379V350M696 361l12-12 12 12" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`;
  // The ground covers the whole picture, so dropping the alpha channel loses nothing. The name
  // given here is not the path of the file; that stands in the list at the end.
  return encode(
    'a.webp',
    sharp(Buffer.from(svgPage({ body, viewBox: '0 0 1002 444', width: 1002, height: 444 }))).removeAlpha(),
    84,
  );
}

const sheet: Size = { width: 1179, height: 1237 };
const onSheet = (body: string, quality: number) =>
  encode(
    'a.webp',
    sharp(Buffer.from(svgPage({ body, viewBox: `0 0 ${sheet.width} ${sheet.height}`, ...sheet }))).removeAlpha(),
    quality,
  );

/** One photo and three wishes that came true. */
async function chatIntro(): Promise<Buffer> {
  // The same 1 to 1.3 as the prints of 340 x 442 and 400 x 520, so the photos fill their frames
  // exactly.
  const size = { width: 600, height: 780 };
  const left = await wished('in a forest in the snow')(size);
  const middle = await wished('in space')(size);
  const right = await wished('under water')(size);
  const ground = shade('#6A48C0', '#120D22', '#2E1F62');
  const button = shade('#DD40FF', '#4800FF');
  // The middle print comes last because it overlaps both neighbours: it spans 390 to 790, while
  // the left one reaches 424 unturned and the right one starts at 755.
  return onSheet(
    `<defs>${ground.defs}${button.defs}${shadow('drop', 12, 18, 0.5)}</defs>
    <rect width="1179" height="1237" fill="${ground.fill}"/>
    ${await print(left, { x: 84, y: 106, width: 340, height: 442, turn: -10 })}
    ${await print(right, { x: 755, y: 106, width: 340, height: 442, turn: 10 })}
    ${await print(middle, { x: 390, y: 62, width: 400, height: 520, turn: 0 })}
    <g filter="url(#drop)">${box(250, 530, 680, 112, 56, 'fill="#fff"')}</g>
    ${words(310, 578, [128, 66, 164, 96], 'fill="#2A2140"')}
    <circle cx="874" cy="586" r="40" fill="${button.fill}"/>
    <path d="M874 606V567M858 582l16-16 16 16" fill="none" stroke="#fff" stroke-width="6.5" stroke-linecap="round" stroke-linejoin="round"/>
    <path d="${spark(112, 62, 26)}" fill="#E9C8FF"/><path d="${spark(1066, 60, 30)}" fill="#E9C8FF"/><path d="${spark(1010, 604, 18)}" fill="#B79BFF"/>`,
    82,
  );
}

/** A star falls into a sea of clouds. */
async function wish(): Promise<Buffer> {
  // Two thirds of the sheet; the finished painting is enlarged 1.5 times at the end.
  const small = { width: 786, height: 825 };
  // Needs the gradient `halo` from the drawing it is put into. The gradient fits itself to each
  // circle, so one definition serves every star size.
  const glow = (x: number, y: number, r: number) => `
    <circle cx="${x}" cy="${y}" r="${r * 2.6}" fill="url(#halo)"/><path d="${spark(x, y, r, r * 1.2)}" fill="#fff"/>`;
  // The tail fades in from the upper right and is white where it meets the star at 306, 280. The
  // star is drawn after it and covers its blunt end.
  const star = `<radialGradient id="halo"><stop stop-color="#F3C6FF" stop-opacity=".75"/><stop offset=".3" stop-color="#C77BFF" stop-opacity=".3"/>
      <stop offset="1" stop-color="#8A3DFF" stop-opacity="0"/></radialGradient>
    <linearGradient id="tail" x1="1" y1="0" x2="0" y2="1"><stop stop-color="#C77BFF" stop-opacity="0"/><stop offset="1" stop-color="#fff"/></linearGradient>
    <path d="M700 40L306 262L322 288Z" fill="url(#tail)" opacity=".8"/>${glow(306, 280, 58)}${glow(150, 150, 16)}${glow(560, 236, 13)}${glow(470, 84, 10)}`;
  const sky = cloudSea(small, { horizon: 0.44, seed: 3, sun: { across: -0.11, up: 0.14, size: 0.001 } });
  // The tint comes before the star, so that only the sky is darkened towards violet. The result is
  // not kept and finish() takes `sky` itself, so this step relies on map() and add() changing the
  // picture in place.
  sky.map((own) => times(own, [0.42, 0.34, 0.78])).add(await Picture.fromSvg(star, small), 1.1);
  const drawn = finish(sky, { bloom: 0.5, grain: 0.012, shadows: color('#2a1060', 0.5) });
  // 825 x 1.5 is 1237.5, half a pixel more than the sheet; resize() covers the sheet and crops the
  // rest.
  return encode('a.webp', drawn.toSharp().removeAlpha().resize(sheet), 80);
}

/** Lies under the texts of both sheets. */
const textGround = `<linearGradient id="foot" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#120D22" stop-opacity="0"/>
    <stop offset=".16" stop-color="#120D22" stop-opacity=".8"/><stop offset=".36" stop-color="#120D22"/></linearGradient>
  <rect width="1179" height="600" fill="url(#foot)"/>`;

export const invitationFiles: AssetFile[] = [
  { path: 'images/img_chat_guide.webp', make: chatGuide },
  { path: 'images/img_chat_nano.webp', make: chatIntro },
  { path: 'images/img_make_wish.webp', make: wish },
  picture('images/img_chat_nano_bg.webp', { body: textGround, viewBox: '0 0 1179 600', width: 1179, height: 600 }),
];
