import { mediaPath } from './media.ts';

const pack = (code: string, name: string) => ({
  code,
  name,
  resource_url: mediaPath(`packs/${code}.zip`),
  cover_image_url: mediaPath(`packs/${code}.webp`),
});

/** Decorations for the picture editor. 10000 and 10001 are also built into the app, for wide and for tall pictures. */
export const editorPacks = [
  pack('10001', 'Sparkle'),
  pack('10000', 'Stardust'),
  pack('20003', 'Instant'),
  pack('20005', 'Cover Star'),
  pack('20004', 'Photo Booth'),
  pack('20001', 'Garden Party'),
  pack('20011', 'Sweethearts'),
  pack('20006', 'On Film'),
  pack('20012', 'White Pen'),
  pack('20008', 'Comic'),
  pack('20010', 'Birthday'),
  pack('20002', 'Night Out'),
  pack('20007', 'Air Mail'),
  pack('20009', 'First Snow'),
];

const sticker = (name: string, left: number, top: number, side = 330) => ({
  code: name,
  name,
  sticker_image_url: mediaPath(`stickers/${name}.webp`),
  rect: [left, top, side, side],
});

/** Where a sticker lands on a phone: left and top on its screen, width and height 2.75 times as large. */
export const stickers = [
  sticker('heart', 200, 40),
  sticker('sunglasses', 126, 130, 440),
  sticker('crown', 136, 10, 385),
  sticker('ears', 126, 10, 440),
  sticker('star', 30, 40),
  sticker('flower', 30, 300),
  sticker('bow', 200, 60),
  sticker('butterfly', 40, 70),
  sticker('balloons', 180, 30, 440),
  sticker('rainbow', 110, 20, 495),
  sticker('flame', 200, 300),
  sticker('lightning', 40, 60),
  sticker('cherries', 200, 280),
  sticker('strawberry', 40, 280),
  sticker('icecream', 200, 240, 385),
  sticker('cupcake', 40, 270, 385),
  sticker('donut', 200, 280),
  sticker('gift', 200, 280, 385),
  sticker('sun', 200, 20),
  sticker('moon', 200, 30),
  sticker('cloud', 40, 30),
  sticker('bee', 50, 90),
  sticker('ghost', 200, 240),
  sticker('mushroom', 40, 290),
];
