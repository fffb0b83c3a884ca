/*
 * Draws the placeholders where a photo, a person or clothes are still to come, and two parts of
 * controls. Most are put together from a dashed tile, one bust path at several scales and a violet
 * plus badge. The two gradients are made once and shared, so each drawing that paints with one has
 * to carry its `defs` as well. The strings are built on loading, and the list gives each its
 * viewBox and pixel size.
 */
import { type AssetFile, picture } from '../picture.ts';
import { box, shade } from './kit.ts';
import { shirt } from './tools.ts';

const ground = shade('#34353D', '#232428');
const grey = shade('#8E8F9C', '#5C5D68');
/**
 * Brings both gradients and the clip `tile` along, so whatever is drawn on it can use them without
 * defining them again.
 */
const tile = `<defs>${ground.defs}${grey.defs}<clipPath id="tile">${box(0, 0, 90, 90, 10, '')}</clipPath></defs>
  ${box(0, 0, 90, 90, 10, `fill="${ground.fill}"`)}
  ${box(1.5, 1.5, 87, 87, 8.5, 'fill="none" stroke="#fff" stroke-opacity=".22" stroke-width="1.2" stroke-dasharray="5 4" stroke-linecap="round"')}`;

/** Head and shoulders; the origin is the middle of the head. */
const bust = (x: number, y: number, scale: number, look: string) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" d="M0 -15A13 14.5 0 0 1 13 0C13 6 10.5 11 7 13.500V17.500C7 20 9 21.3 12 22.200C21 24.8 27 30 27 40V60H-27V40C-27 30 -21 24.8 -12 22.200C-9 21.3 -7 20 -7 17.500V13.500C-10.5 11 -13 6 -13 0A13 14.5 0 0 1 0 -15Z" ${look}/>`;

/**
 * Sits in the upper right corner, outside the clipped group, so it lies over the busts.
 */
const add = `<circle cx="72" cy="18" r="9.5" fill="#8E77F8"/><path d="M72 13.500v9M67.5 18h9" stroke="#fff" stroke-width="2" stroke-linecap="round"/>`;

/**
 * The paler person is drawn first and stands behind. The dark stroke round the front one separates
 * the two where they overlap, as both have the same grey.
 */
const couple = `${tile}<g clip-path="url(#tile)">${bust(57, 42, 0.86, `fill="${grey.fill}" opacity=".55"`)}
  ${bust(33, 47, 0.95, `fill="${grey.fill}" stroke="#2A2B31" stroke-width="3.2"`)}</g>${add}`;

/**
 * The bust ends at 34 + 60 x 1.05 = 97, below the tile's 90. The clip cuts that off, so no dashed
 * line closes the figure at the bottom.
 */
const halfBody = `${tile}<g clip-path="url(#tile)">
  ${bust(45, 34, 1.05, 'fill="#fff" fill-opacity=".06" stroke="#A4A5B2" stroke-width="1.8" stroke-dasharray="4.5 3.5" stroke-linecap="round"')}</g>${add}`;

/** The first card of clothes, for those of the user's own. */
const ownClothes = `<defs>${ground.defs}</defs><rect width="90" height="120" fill="${ground.fill}"/>
  <path transform="translate(14.4 26) scale(1.7)" d="${shirt}" fill="#fff" fill-opacity=".08" stroke="#C9BBFF" stroke-width="1.1" stroke-dasharray="2.6 2.1" stroke-linecap="round"/>
  <circle cx="45" cy="62" r="12" fill="#8E77F8"/><path d="M45 56.5v11M39.5 62h11" stroke="#fff" stroke-width="2.4" stroke-linecap="round"/>`;

/** Stands in the middle of an empty frame. */
const person = `<defs>${ground.defs}${grey.defs}<clipPath id="disc"><circle cx="65" cy="65" r="56"/></clipPath></defs>
  <circle cx="65" cy="65" r="56" fill="${ground.fill}"/>
  <g clip-path="url(#disc)">${bust(65, 54, 1.45, `fill="${grey.fill}"`)}</g>
  <circle cx="106" cy="104" r="17" fill="#8E77F8" stroke="#1A1B1D" stroke-width="4"/>
  <path d="M106 96.5v15M98.5 104h15" stroke="#fff" stroke-width="3" stroke-linecap="round"/>`;

/** Lies under the slider of opacity: less and less of the chequers is seen. */
const chequers = Array.from({ length: 40 }, (_, at) => `M${at * 7} ${at % 2 ? 0 : 7}h7v7h-7Z`).join('');
/**
 * The 40 squares of 7 fill 280 x 14 exactly, one to a column, with the odd columns in the upper
 * row. Over them the violet runs from clear at the left to solid at the right, and the clip rounds
 * the ends of all layers together.
 */
const seeThrough = `<clipPath id="track">${box(0, 0, 280, 14, 7, '')}</clipPath>
  <linearGradient id="more"><stop stop-color="#8E77F8" stop-opacity="0"/><stop offset="1" stop-color="#8E77F8"/></linearGradient>
  <g clip-path="url(#track)"><rect width="280" height="14" fill="#fff"/><path d="${chequers}" fill="#D3D3DC"/>
  <rect width="280" height="14" fill="url(#more)"/></g>`;

/**
 * The tile and a larger plus in its middle, without the badge.
 */
const onePhotoMore = `${tile}<path d="M45 32v26M32 45h26" stroke="#fff" stroke-width="4" stroke-linecap="round"/>`;

/** From the head to the hips, as wide as the picture; the second lies over a photo and shows where to put the person. */
const [empty, outline] = [
  `<defs>${grey.defs}</defs>${bust(71, 42, 2.55, `fill="${grey.fill}" opacity=".7"`)}`,
  bust(71, 42, 2.55, 'fill="none" stroke="#fff" stroke-width="1.1" stroke-dasharray="3.2 2.6" stroke-linecap="round"'),
];

/** Its corners are drawn as they are, all between 36 and 60 stretches. */
const stretchingBox = box(1, 1, 94, 94, 27, 'fill="#1E1F24" stroke="#3D3E47" stroke-width="2"');

/**
 * Most are drawn at three pixels to a unit, the chat's tile at two and the stretching box at one.
 * The empty and the outlined person share position, scale and viewBox, so one fits exactly over
 * the other. At scale 2.55 the shoulders span about 2 to 140 of 142, and the body runs to 195,
 * past the 180 shown, so the picture's edge cuts it.
 */
export const placeFiles: AssetFile[] = [
  picture('images/holder_couple.png', { body: couple, viewBox: '0 0 90 90', width: 270, height: 270 }),
  picture('images/holder_half_body.png', { body: halfBody, viewBox: '0 0 90 90', width: 270, height: 270 }),
  picture('images/pl_couple_add_photo.webp', { body: person, viewBox: '0 0 130 130', width: 390, height: 390 }),
  picture('images/img_dress_up_custom.webp', { body: ownClothes, viewBox: '0 0 90 120', width: 270, height: 360 }),
  picture('images/img_chat_add.png', { body: onePhotoMore, viewBox: '0 0 90 90', width: 180, height: 180 }),
  picture('images/img_people_empty.webp', { body: empty, viewBox: '0 0 142 180', width: 426, height: 540 }),
  picture('images/img_people_outline.webp', { body: outline, viewBox: '0 0 142 180', width: 426, height: 540 }),
  picture('images/ic_slider_trans.png', { body: seeThrough, viewBox: '0 0 280 14', width: 840, height: 42 }),
  picture('images/bg_rect.9.png', { body: stretchingBox, viewBox: '0 0 96 96', width: 96, height: 96 }),
];
