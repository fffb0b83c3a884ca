import { mediaPath } from './media.ts';

const pack = (code: string, name: string) => ({
  code,
  name,
  resource_url: mediaPath(`packs/${code}.zip`),
  cover_image_url: mediaPath(`packs/${code}.webp`),
});

/** Decorations for the picture editor. The first two are also built into the app, for wide and for tall pictures. */
export const editorPacks = [
  pack('10000', 'Sparkle'),
  pack('10001', 'Sparkle Tall'),
  pack('20001', 'Garden Party'),
  pack('20002', 'Night Out'),
];

const sticker = (name: string, rect: number[]) => ({
  code: name,
  name,
  sticker_image_url: mediaPath(`stickers/${name}.webp`),
  rect,
});

/** Where a sticker lands: left, top, width and height, on a picture 1000 wide. */
export const stickers = [
  sticker('sun', [640, 80, 260, 260]),
  sticker('heart', [380, 380, 240, 240]),
  sticker('star', [120, 100, 220, 220]),
  sticker('cloud', [120, 120, 320, 220]),
  sticker('flower', [660, 640, 240, 240]),
  sticker('moon', [680, 90, 220, 220]),
];
