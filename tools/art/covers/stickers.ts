/*
 * Draws the stickers, frames and lights of the editor from small SVG shapes and sorts them into
 * packs. Most go through lumps, which gives each layer a relief of its own and stacks them from
 * the back. The sparkles skip the relief and get a halo instead, and the lamps have both. A pack
 * stores only the functions and the rectangles they belong in, so loading the module paints
 * nothing.
 */
import { blur } from '../../../server/art/kit/blur.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { type ReliefLight, relief } from '../../../server/art/kit/relief.ts';
import type { Draw } from './compose.ts';

/**
 * One light for whatever goes through lumps, so that the pieces of a pack look lit from the same
 * side.
 */
const light: ReliefLight = { key: [1.02, 0.96, 0.88], from: [-0.5, -0.6, 0.6], ambient: [0.5, 0.48, 0.54] };
/**
 * The middle is at 160 160, the point around which rays and petals turn.
 */
const view = '0 0 320 320';

/**
 * Twelve give steps of 30 degrees from 0 to 330. The full turn is left out, as it would cover the
 * first one again.
 */
const around = (count: number, draw: (turn: number, at: number) => string) =>
  Array.from({ length: count }, (_, at) => draw((at / count) * 360, at)).join('');

/**
 * The cloud moves this face by replacing text: it looks for 158 and for the exact path of the
 * mouth. If the numbers change here and not there, the replacement finds nothing and the face
 * stays where it is, without an error.
 */
const face =
  '<circle cx="134" cy="158" r="8" fill="#4a2a2a"/><circle cx="186" cy="158" r="8" fill="#4a2a2a"/><path d="M144 178Q160 194 176 178" stroke="#4a2a2a" stroke-width="6" fill="none" stroke-linecap="round"/>';
/**
 * With the usual reach a petal goes from 12 to 124 on the vertical axis. A middle with a radius of
 * 44 begins at 116, so it hides the inner ends; a larger reach would open a gap.
 */
const petal = (turn: number, fill: string, reach = 92) =>
  `<ellipse cx="160" cy="${160 - reach}" rx="36" ry="56" fill="${fill}" transform="rotate(${turn} 160 160)"/>`;
/**
 * The moon uses it too, at 0.3 of the scale.
 */
export const starPath =
  'M160 34Q172 34 178 50L200 108L262 112Q282 116 268 134L220 174L236 234Q238 256 218 246L160 212L102 246Q82 256 84 234L100 174L52 134Q38 116 58 112L120 108L142 50Q148 34 160 34Z';

/** Each as layers from the back; every layer is a lump of its own. */
const drawings: Record<string, string[]> = {
  sun: [
    around(
      12,
      (turn) =>
        `<rect x="148" y="26" width="24" height="62" rx="12" fill="#ff9f2e" transform="rotate(${turn} 160 160)"/>`,
    ),
    '<circle cx="160" cy="160" r="78" fill="#ffcf3a"/>',
    face,
  ],
  heart: [
    '<path d="M160 270C60 200 36 150 50 108C66 62 128 58 160 104C192 58 254 62 270 108C284 150 260 200 160 270Z" fill="#f2445e"/>',
  ],
  star: [`<path d="${starPath}" fill="#ffc52e"/>`, face],
  cloud: [
    '<path d="M84 232C40 232 30 176 74 166C70 112 132 96 156 130C182 86 252 104 246 160C292 166 288 232 242 232Z" fill="#ffffff"/>',
    face.replaceAll('158', '176').replace('M144 178Q160 194 176 178', 'M146 194Q160 206 174 194'),
  ],
  flower: [around(7, (turn) => petal(turn, '#ff8fb8')), '<circle cx="160" cy="160" r="44" fill="#ffcf3a"/>'],
  moon: [
    '<path d="M206 44C120 52 74 120 90 190C106 258 190 292 262 240C206 240 168 206 162 156C156 110 172 70 206 44Z" fill="#f4e6a8"/>',
    `<path d="${starPath}" fill="#ffc52e" transform="translate(180 60) scale(.3)"/>`,
  ],
};

/**
 * Layers must not be joined into one string, because their shapes would then rise as a single
 * lump. They are awaited one by one, since the order in which they are laid decides what covers
 * what.
 */
async function lumps(layers: readonly string[], size: Size, viewBox: string): Promise<Picture> {
  const picture = new Picture(size.width, size.height);
  for (const layer of layers) picture.over(await relief(layer, size, light, { viewBox, depth: 1.4 }));
  return finish(picture, { bloom: 0, vignette: 0, grain: 0, saturation: 1.1 });
}

/**
 * Each function keeps its own layers, and the relief is worked out anew at the size it is called
 * with.
 */
export const stickerDraws: Record<string, Draw> = Object.fromEntries(
  Object.entries(drawings).map(([name, layers]) => [name, (size: Size) => lumps(layers, size, view)]),
);

/**
 * Four points around 0 0 that reach 100 units. The scale works before the shift, so x and y are
 * the middle in units of the view: 0.95 at 200 120 spans 105 to 295 across and 25 to 215 down.
 */
const spark = (x: number, y: number, s: number, fill = '#fff6d8') =>
  `<path d="M0 -100C8 -22 22 -8 100 0C22 8 8 22 0 100C-8 22 -22 8 -100 0C-22 -8 -8 -22 0 -100Z" transform="translate(${x} ${y}) scale(${s})" fill="${fill}"/>`;

/** Small lights that twinkle in a corner. */
const sparkles: Draw = async (size) => {
  const svg =
    spark(200, 120, 0.95) + spark(88, 214, 0.5, '#ffd0f4') + spark(250, 250, 0.36, '#cfe0ff') + spark(96, 84, 0.24);
  const flat = await Picture.fromSvg(svg, size, view);
  // The blurred copy lies below the sharp one as a halo. Its radius follows the width, about 6
  // pixels at 210, so the glow keeps its proportion.
  return finish(blur(flat, size.width * 0.03).over(flat), { bloom: 0, vignette: 0, grain: 0, exposure: 1.8 });
};

/**
 * Read the transforms from the right: the middle of the flower goes to the origin, is scaled there
 * and then set down. That makes x and y the middle of the flower at any scale.
 */
const bloom = (x: number, y: number, s: number, fill: string) =>
  `<g transform="translate(${x} ${y}) scale(${s}) translate(-160 -160)">${around(7, (turn) => petal(turn, fill))}<circle cx="160" cy="160" r="42" fill="#ffcf3a"/></g>`;
/**
 * The foot is at the origin and the tip 170 above it, so a turn swings the leaf around its foot.
 * At 200 degrees it hangs down, as the leaves at the upper edge need.
 */
const leaf = (x: number, y: number, turn: number, s = 1) =>
  `<path d="M0 0C46 -30 56 -100 0 -170C-56 -100 -46 -30 0 0Z" transform="translate(${x} ${y}) rotate(${turn}) scale(${s})" fill="#5fa064"/>`;

/** A border of paper and flowers with a window for the photo. */
const gardenFrame: Draw = (size) => {
  // The even-odd rule cuts the inner shape out as the window. It leaves 64 units of paper on three
  // sides and 120 below.
  const border =
    '<path fill-rule="evenodd" d="M0 0H900V1200H0ZM64 104A40 40 0 0 1 104 64H796A40 40 0 0 1 836 104V1040A40 40 0 0 1 796 1080H104A40 40 0 0 1 64 1040Z" fill="#fff6ea"/>';
  const leaves =
    leaf(70, 1150, 20) +
    leaf(210, 1160, 60) +
    leaf(60, 1010, -12, 0.8) +
    leaf(830, 60, 200) +
    leaf(700, 40, 240) +
    leaf(850, 200, 172, 0.8) +
    leaf(820, 1150, -50, 0.8);
  const flowers =
    bloom(120, 1090, 0.86, '#ff8fb8') +
    bloom(270, 1130, 0.52, '#8fa8f2') +
    bloom(60, 950, 0.44, '#ffb45a') +
    bloom(790, 96, 0.8, '#ffb45a') +
    bloom(850, 236, 0.46, '#ff8fb8') +
    bloom(650, 56, 0.42, '#8fa8f2') +
    bloom(810, 1120, 0.5, '#ff8fb8');
  // The leaves together are one lump and the flowers another, which lies over them.
  return lumps([border, leaves, flowers], size, '0 0 900 1200');
};

/** A string of small lamps. */
const lamps: Draw = async (size) => {
  // Follows the wire below by a curve of its own. In the middle, at x 450, both are at 110; near
  // the ends they are a few units apart. Whoever bends one has to bend the other.
  const bulb = (at: number) => {
    const x = 50 + at * 100;
    const y = 40 + 70 * Math.sin((x / 900) * Math.PI);
    return { x, y, tint: ['#ffd23a', '#ff6a9a', '#5fc8ff', '#a8f07a'][at % 4] as string };
  };
  const bulbs = Array.from({ length: 9 }, (_, at) => bulb(at));
  const wire = '<path d="M0 30Q450 190 900 30" stroke="#2a2030" stroke-width="6" fill="none"/>';
  // The glass ends 96 below the wire, at 206 for the lowest lamp, so it still fits the view of
  // 220.
  const glass = bulbs
    .map(
      ({ x, y, tint }) =>
        `<path d="M${x - 8} ${y + 14}h16v14C${x + 34} ${y + 50} ${x + 20} ${y + 96} ${x} ${y + 96}S${x - 34} ${y + 50} ${x - 8} ${y + 28}Z" fill="${tint}"/>`,
    )
    .join('');
  // Made of the glass alone, so that the wire does not glow.
  const glow = blur(await Picture.fromSvg(glass, size, '0 0 900 220'), size.width * 0.02);
  // The lamps have been through finish once inside lumps; this second pass brightens them together
  // with their glow.
  return finish(glow.over(await lumps([wire, glass], size, '0 0 900 220')), {
    bloom: 0,
    vignette: 0,
    grain: 0,
    exposure: 1.7,
  });
};

/**
 * The rectangle is in the units of the pack that holds the piece.
 */
interface Piece {
  draw: Draw;
  rect: [left: number, top: number, width: number, height: number];
  isFrame?: true;
}

export interface Pack {
  width: number;
  height: number;
  pieces: Record<string, Piece>;
}

/**
 * The cast hides a missing name from the type checker: if star or moon is renamed in the drawings,
 * this is undefined and fails only when it is drawn.
 */
const star = stickerDraws.star as Draw;
const moon = stickerDraws.moon as Draw;

/** The editor's packs by code; 10000 and 10001 are what a new picture starts with, wide and tall. */
export const packs: Record<string, Pack> = {
  '10000': {
    width: 1200,
    height: 900,
    pieces: {
      sparkles: { draw: sparkles, rect: [960, 30, 210, 210] },
      glints: { draw: sparkles, rect: [30, 700, 160, 160] },
    },
  },
  '10001': {
    width: 900,
    height: 1200,
    pieces: {
      sparkles: { draw: sparkles, rect: [670, 30, 200, 200] },
      glints: { draw: sparkles, rect: [26, 1010, 160, 160] },
    },
  },
  '20001': {
    width: 900,
    height: 1200,
    pieces: { garden: { draw: gardenFrame, rect: [0, 0, 900, 1200], isFrame: true } },
  },
  '20002': {
    width: 900,
    height: 1200,
    pieces: {
      lamps: { draw: lamps, rect: [0, 0, 900, 220] },
      moon: { draw: moon, rect: [650, 220, 200, 200] },
      star: { draw: star, rect: [50, 960, 180, 180] },
    },
  },
};
