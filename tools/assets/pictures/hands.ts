import { type AssetFile, picture } from '../picture.ts';
import { pointingHand, shadow } from './kit.ts';

/** Hands of the guides; each touches what lies above it. */

const drop = `<defs>${shadow('drop', 3, 4, 0.45)}</defs>`;
const tapping = (x: number, y: number, scale: number, turn: number) =>
  `${drop}<g filter="url(#drop)">${pointingHand(x, y, scale, turn)}</g>`;

const ripple = `<circle cx="26" cy="26" r="20" fill="#fff" fill-opacity=".22" stroke="#fff" stroke-opacity=".85" stroke-width="2"/>`;

/** The tool that it points at stands at the screen's right edge, so it comes from the left. */
const fromTheLeft = `${drop}<g transform="matrix(-1 0 0 1 100 0)" filter="url(#drop)">${pointingHand(27, 9, 0.53, -14)}</g>`;

export const handFiles: AssetFile[] = [
  picture('images/ic_prepare_guide_handle_normal.png', {
    body: tapping(26, 29, 0.41, -20),
    viewBox: '0 0 90 120',
    width: 270,
    height: 360,
  }),
  picture('images/ic_prepare_guide_handle_pressed.png', {
    body: ripple + tapping(26, 26, 0.38, -20),
    viewBox: '0 0 90 120',
    width: 270,
    height: 360,
  }),
  picture('images/ic_guide_finger.png', { body: fromTheLeft, viewBox: '0 0 100 128', width: 105, height: 134 }),
  picture('images/ic_guide_finger_90.png', {
    body: tapping(34, 9, 0.58, 0),
    viewBox: '0 0 100 128',
    width: 105,
    height: 134,
  }),
];
