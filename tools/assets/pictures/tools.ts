import { spark } from '../logo.ts';
import { type AssetFile, picture } from '../picture.ts';
import { shade } from './kit.ts';

/** Signs of the tools, on a grid of 36 units: a pale body with a darker part that says what the tool does. */
const body = shade('#F1E8FF', '#A98CFF');
const deep = shade('#7C4DFF', '#4A21D8');
const sign = (content: string) => `<defs>${body.defs}${deep.defs}</defs>${content}`;

const chat = sign(`
  <path d="M8.5 4h19A5.5 5.5 0 0 1 33 9.5v11a5.5 5.5 0 0 1-5.5 5.5H18l-6.3 5.6A1.3 1.3 0 0 1 9.5 30.6V26h-1A5.5 5.5 0 0 1 3 20.5v-11A5.5 5.5 0 0 1 8.5 4Z" fill="${body.fill}"/>
  <path d="${spark(16.5, 15.5, 7)}" fill="${deep.fill}"/><path d="${spark(25.5, 10, 3.3)}" fill="${deep.fill}"/>`);

const enhancer = sign(`
  <rect x="3" y="5" width="30" height="26" rx="6" fill="${body.fill}"/>
  <path d="M7 21h4v-4h4v-3h3v13H9a2 2 0 0 1-2-2Z" fill="${deep.fill}" opacity=".6"/>
  <path d="M18 14c2.5-2.5 4.5-2.3 6.5 0l4.5 5.5V25a2 2 0 0 1-2 2h-9Z" fill="${deep.fill}"/>
  <path d="M18 2.5v31" stroke="#fff" stroke-width="2.2" stroke-linecap="round"/><circle cx="18" cy="18" r="3.4" fill="#fff"/>`);

const restoration = sign(`
  <g transform="rotate(-6 18 18)"><path d="M10 8.5h16a4 4 0 0 1 4 4v11a4 4 0 0 1-4 4H10a4 4 0 0 1-4-4v-11a4 4 0 0 1 4-4Z" fill="${body.fill}"/>
  <path d="M9.5 23.5l5-6a1.8 1.8 0 0 1 2.8 0l2.7 3.2 1.5-1.6a1.8 1.8 0 0 1 2.6 0l2.4 2.7v1.2a1 1 0 0 1-1 1H10a.6.6 0 0 1-.5-.5Z" fill="${deep.fill}"/>
  <circle cx="23.5" cy="14" r="2" fill="${deep.fill}"/></g>
  <path d="M4.5 9A16 16 0 0 1 31 8M31.5 27A16 16 0 0 1 5 28" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round"/>
  <path d="M32 3v5.5h-5.5M4 33v-5.5h5.5" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/>`);

export const shirt =
  'M12.6 5.2c1.2 2 3.2 3 5.4 3s4.2-1 5.4-3l7.3 3.6a3 3 0 0 1 1.5 3.7l-1.5 4.2a2 2 0 0 1-2.4 1.3L26.5 17.5V28a3.5 3.5 0 0 1-3.5 3.5H13A3.5 3.5 0 0 1 9.5 28V17.5l-1.8.5a2 2 0 0 1-2.4-1.3L3.8 12.5a3 3 0 0 1 1.5-3.7Z';
const dressUp = sign(`
  <path d="${shirt}" fill="${body.fill}"/>
  <path d="${spark(18, 19.5, 6.2)}" fill="${deep.fill}"/>`);

const removal = sign(`
  <g transform="rotate(45 18 16)"><rect x="10.5" y="2.5" width="15" height="26" rx="4.5" fill="${body.fill}"/>
  <path d="M10.5 17h15v7a4.5 4.5 0 0 1-4.5 4.5h-6a4.5 4.5 0 0 1-4.5-4.5Z" fill="${deep.fill}"/></g>
  <path d="M17.5 32.5h14" stroke="#fff" stroke-width="2.4" stroke-linecap="round"/>`);

const background = sign(`
  <clipPath id="frame"><rect x="3" y="4" width="30" height="28" rx="6.5"/></clipPath>
  <g clip-path="url(#frame)"><rect x="3" y="4" width="30" height="28" fill="${deep.fill}"/>
  <path d="M-2 22L22-2M2 30L32 0M10 34L38 6M22 34l16-16" stroke="#A98CFF" stroke-width="2.6" opacity=".6"/>
  <circle cx="18" cy="15.5" r="5.6" fill="${body.fill}"/><path d="M7 33c0-6.5 5-10 11-10s11 3.5 11 10Z" fill="${body.fill}"/></g>`);

const makeup = sign(`
  <path d="M13 13.5V8.3c0-.8.4-1.5 1.1-1.9l6.2-3.8A1.8 1.8 0 0 1 23 4.1v9.4Z" fill="${deep.fill}"/>
  <rect x="11.3" y="13.5" width="13.4" height="6" rx="1.5" fill="#fff"/>
  <rect x="9" y="19" width="18" height="14" rx="3.5" fill="${body.fill}"/>
  <path d="${spark(30.5, 8.5, 3.6)}" fill="#fff"/>`);

const hair = sign(`
  <path d="M18 2.5c8 0 12.5 5.5 12.5 13 0 6 1.5 9 3 12.5-2.5 2.5-6.5 4-10.5 4H13c-4 0-8-1.5-10.5-4 1.5-3.5 3-6.5 3-12.5 0-7.5 4.5-13 12.5-13Z" fill="${deep.fill}"/>
  <path d="M10 15c4.5-.3 8.5-2 11.2-5.2 1 2.4 2.6 4.2 4.8 5.2v3.5c0 5.5-3.5 10-8 10s-8-4.5-8-10Z" fill="${body.fill}"/>
  <path d="M15 22.5c1.7 1.7 4.3 1.7 6 0" stroke="#4A21D8" stroke-width="1.8" stroke-linecap="round" fill="none"/>`);

const muscle = sign(`
  <g transform="rotate(-35 18 18)"><rect x="9" y="15.8" width="18" height="4.4" fill="#fff"/>
  <rect x="6.5" y="8" width="6" height="20" rx="2.6" fill="${body.fill}"/><rect x="23.5" y="8" width="6" height="20" rx="2.6" fill="${body.fill}"/>
  <rect x="1.8" y="11.5" width="5" height="13" rx="2.2" fill="${deep.fill}"/><rect x="29.2" y="11.5" width="5" height="13" rx="2.2" fill="${deep.fill}"/></g>`);

const expression = sign(`
  <circle cx="17.5" cy="18.5" r="14.5" fill="${body.fill}"/>
  <circle cx="12.5" cy="15.5" r="2.1" fill="${deep.fill}"/><circle cx="22.5" cy="15.5" r="2.1" fill="${deep.fill}"/>
  <path d="M10 21.5h15a7.5 7.5 0 0 1-15 0Z" fill="${deep.fill}"/><path d="${spark(31, 6, 4.6)}" fill="#fff"/>`);

const contour = sign(`
  <circle cx="18" cy="5.8" r="4.3" fill="${body.fill}"/>
  <path d="M13.5 11.5h9a4.2 4.2 0 0 1 4.1 5c-.5 2.2-2.4 3.6-2.4 5.7 0 2.8 3.8 5.5 3.8 10.8a1.5 1.5 0 0 1-1.5 1.5h-17a1.5 1.5 0 0 1-1.5-1.5c0-5.3 3.8-8 3.8-10.8 0-2.1-1.9-3.5-2.4-5.7a4.2 4.2 0 0 1 4.1-5Z" fill="${body.fill}"/>
  <path d="M11.8 21.2c4 1.6 8.4 1.6 12.4 0 .1 1.8.9 3.4 1.8 5-5 2-11 2-16 0 .9-1.6 1.7-3.2 1.8-5Z" fill="${deep.fill}"/>
  <path d="M1.5 21.5h5M4 18.2l3.3 3.3L4 24.8M34.5 21.5h-5M32 18.2l-3.3 3.3 3.3 3.3" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/>`);

const inpaint = sign(`
  <rect x="3" y="7" width="26" height="25" rx="6" fill="${body.fill}"/>
  <path d="M8.5 25.5c-.5-4 2-7.5 6-7.5 3.5 0 5.5 2.5 4.5 5-1.2 3-5.5 1-7 3.5-.8 1.3-3.3 1-3.5-1Z" fill="${deep.fill}"/>
  <path d="M19 19.5L29.8 5.3a2.6 2.6 0 0 1 4 3.3L22 22Z" fill="#fff" stroke="#7C5CE0" stroke-width="1.2" stroke-linejoin="round"/>`);

const magic = sign(`
  <g transform="rotate(45 18 18)"><rect x="15.2" y="9" width="5.6" height="27" rx="2.8" fill="${deep.fill}"/>
  <rect x="15.2" y="9" width="5.6" height="8" rx="2.8" fill="#fff"/></g>
  <path d="${spark(26, 9.5, 8.5)}" fill="${body.fill}"/><path d="${spark(11, 8, 4.4)}" fill="${body.fill}"/><path d="${spark(30, 24, 4)}" fill="#fff"/>`);

const more = sign(`
  <rect x="3" y="3" width="13.5" height="13.5" rx="4.2" fill="${body.fill}"/><rect x="3" y="19.5" width="13.5" height="13.5" rx="4.2" fill="${deep.fill}"/>
  <rect x="19.5" y="19.5" width="13.5" height="13.5" rx="4.2" fill="${body.fill}"/><path d="${spark(26.3, 9.8, 8)}" fill="#fff"/>`);

const signFile = (file: string, content: string) =>
  picture(`images/${file}.png`, { body: content, viewBox: '0 0 36 36', width: 108, height: 108 });

export const toolFiles: AssetFile[] = [
  signFile('ic_main_edit', chat),
  signFile('ic_main_enhancer', enhancer),
  signFile('ic_main_restoration', restoration),
  signFile('ic_dress_up', dressUp),
  signFile('ic_enhancer', enhancer),
  signFile('ic_removal', removal),
  signFile('ic_chat_edit', chat),
  signFile('ic_background', background),
  signFile('ic_makeup', makeup),
  signFile('ic_ai_hair', hair),
  signFile('ic_ai_muscle', muscle),
  signFile('ic_expression', expression),
  signFile('ic_body_contour', contour),
  signFile('ic_inpaint', inpaint),
  picture('images/img_ai_profile_guide_magic.png', { body: magic, viewBox: '0 0 36 36', width: 240, height: 240 }),
  picture('images/img_interest_last.webp', { body: more, viewBox: '-3 -3 42 42', width: 195, height: 195 }),
];
