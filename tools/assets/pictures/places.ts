import { type AssetFile, picture } from '../picture.ts';
import { box, shade } from './kit.ts';

const ground = shade('#34353D', '#232428');
const grey = shade('#8E8F9C', '#5C5D68');
const tile = `<defs>${ground.defs}${grey.defs}<clipPath id="tile">${box(0, 0, 90, 90, 10, '')}</clipPath></defs>
  ${box(0, 0, 90, 90, 10, `fill="${ground.fill}"`)}
  ${box(1.5, 1.5, 87, 87, 8.5, 'fill="none" stroke="#fff" stroke-opacity=".22" stroke-width="1.2" stroke-dasharray="5 4" stroke-linecap="round"')}`;

/** Head and shoulders; the origin is the middle of the head. */
const bust = (x: number, y: number, scale: number, look: string) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" d="M0 -15A13 14.5 0 0 1 13 0C13 6 10.5 11 7 13.500V17.500C7 20 9 21.3 12 22.200C21 24.8 27 30 27 40V60H-27V40C-27 30 -21 24.8 -12 22.200C-9 21.3 -7 20 -7 17.500V13.500C-10.5 11 -13 6 -13 0A13 14.5 0 0 1 0 -15Z" ${look}/>`;

const add = `<circle cx="72" cy="18" r="9.5" fill="#8E77F8"/><path d="M72 13.500v9M67.5 18h9" stroke="#fff" stroke-width="2" stroke-linecap="round"/>`;

const couple = `${tile}<g clip-path="url(#tile)">${bust(57, 42, 0.86, `fill="${grey.fill}" opacity=".55"`)}
  ${bust(33, 47, 0.95, `fill="${grey.fill}" stroke="#2A2B31" stroke-width="3.2"`)}</g>${add}`;

const halfBody = `${tile}<g clip-path="url(#tile)">
  ${bust(45, 34, 1.05, 'fill="#fff" fill-opacity=".06" stroke="#A4A5B2" stroke-width="1.8" stroke-dasharray="4.5 3.5" stroke-linecap="round"')}</g>${add}`;

/** Its corners are drawn as they are, all between 36 and 60 stretches. */
const stretchingBox = box(1, 1, 94, 94, 27, 'fill="#1E1F24" stroke="#3D3E47" stroke-width="2"');

export const placeFiles: AssetFile[] = [
  picture('images/holder_couple.png', { body: couple, viewBox: '0 0 90 90', width: 270, height: 270 }),
  picture('images/holder_half_body.png', { body: halfBody, viewBox: '0 0 90 90', width: 270, height: 270 }),
  picture('images/bg_rect.9.png', { body: stretchingBox, viewBox: '0 0 96 96', width: 96, height: 96 }),
];
