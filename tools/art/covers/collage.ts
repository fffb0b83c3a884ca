/*
 * Composes banners and sample pictures from covers that already lie on disk. A collage paints its
 * background, lays covers on it as turned cards with shadows, adds light or wear on top and ends
 * with finish. The cards are painted straight into the picture they are given, one after the
 * other, so the order of the calls decides which one lies on top.
 */
import sharp from 'sharp';
import { blur } from '../../../server/art/kit/blur.ts';
import { type Color, color, gradient, mix, plus, scale } from '../../../server/art/kit/color.ts';
import { lights } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds } from '../../../server/art/kit/random.ts';
import type { Draw } from './compose.ts';

/**
 * Found from the place of this module, so it does not matter in which folder the program is
 * started. A cover that has not been made yet makes the collage fail when sharp reads it.
 */
const coverFile = (name: string) => new URL(`../../../server/media/covers/${name}.webp`, import.meta.url).pathname;

interface Card {
  cover: string;
  /** The middle, and the width, in pixels. */
  x: number;
  y: number;
  wide: number;
  /**
   * In degrees, clockwise when positive.
   */
  turn: number;
  /** Width of a white border, as on a print. */
  border?: number;
  /**
   * A factor for the brightness of the card; without it the cover keeps its own.
   */
  light?: number;
}

/** Lays a made cover on a picture as a card with a shadow. */
async function layCard(picture: Picture, card: Card): Promise<void> {
  const { width, height } = picture;
  const { wide, border = 0 } = card;
  const tall = Math.round(wide * 1.42);
  const radius = border ? 3 : wide * 0.07;
  const shape = Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${wide}" height="${tall}"><rect width="${wide}" height="${tall}" rx="${radius}"/></svg>`,
  );
  // Leaves room for one border above and 3.4 below. With a width of 192 and a border of 8 the card
  // is 273 tall and the face 176 by 238; then 8 + 238 + 27 gives 273 again.
  let face = sharp(coverFile(card.cover)).resize(wide - 2 * border, tall - Math.round(4.4 * border), {
    fit: 'cover',
    position: 'top',
  });
  if (border)
    face = face.extend({
      top: border,
      left: border,
      right: border,
      bottom: Math.round(3.4 * border),
      background: '#f6f1e8',
    });
  const flat = await face.png().toBuffer();
  // Cuts the card to its rounded shape by keeping only what the shape covers. It is a pipeline of
  // its own, as is the turn below, because sharp applies the steps of one pipeline in its own
  // order and not in that of the calls.
  const cut = await sharp(flat)
    .resize(wide, tall, { fit: 'fill' })
    .ensureAlpha()
    .composite([{ input: shape, blend: 'dest-in' }])
    .png()
    .toBuffer();
  const turned = await Picture.fromFile(await sharp(cut).rotate(card.turn, { background: '#0000' }).png().toBuffer());
  const layer = new Picture(width, height);
  // Uses the size after the turn, since a turned card needs a larger box; its middle still lands
  // on x and y.
  const left = Math.round(card.x - turned.width / 2);
  const top = Math.round(card.y - turned.height / 2);
  // Skips what lies outside the picture: with top at -30 the copy begins at row 30 of the card,
  // which lands on row 0. Without the limits on x a card over the side would continue at the other
  // side, one row off.
  for (let y = Math.max(0, -top); y < Math.min(turned.height, height - top); y++) {
    for (let x = Math.max(0, -left); x < Math.min(turned.width, width - left); x++) {
      const from = (y * turned.width + x) * 4;
      layer.data.set(turned.data.subarray(from, from + 4), ((top + y) * width + left + x) * 4);
    }
  }
  const shadow = new Picture(width, height);
  // A step down and to the right as one number in the flat list of pixels. For 960 by 640 it is 13
  // rows and 8 columns, 13 * 960 + 8 = 12488.
  const shift = Math.round(height * 0.02) * width + Math.round(width * 0.008);
  // Copies only the cover and leaves the colors at 0, which makes the shadow black. The loop stops
  // early enough for the shifted place to stay inside the picture.
  for (let at = 0; at + shift < width * height; at++)
    shadow.data[(at + shift) * 4 + 3] = layer.data[at * 4 + 3] as number;
  picture.over(blur(shadow, width * 0.018), 0.7).over(layer.map((at) => scale(at, card.light ?? 1)));
}

const stageLight = (size: Size, low: string, high: string) =>
  Picture.paint(size, (x, y) => {
    const [u, v] = [x / size.width - 0.5, y / size.height];
    // Is 1 at the middle, a little above half height, and falls off softly. There the high color
    // is scaled by 1.4; far away the low one is left with 0.35.
    const spot = Math.exp(-((u / 0.42) ** 2 + ((v - 0.45) / 0.6) ** 2));
    return scale(mix(color(low), color(high), spot), 0.35 + 1.05 * spot);
  });

/** Popular looks, fanned out like cards. */
const trendingNow: Draw = async (size) => {
  const picture = stageLight(size, '#1a0a4a', '#a03af0');
  picture.add(lights(size, 4, 40, [color('#ff7ae0', 1), color('#7aa0ff', 0.9)], 0.035, [0, 1]), 0.5);
  // Goes from the outer cards to the middle one, so the middle card is laid last and covers its
  // neighbors. Its turn of 0 also makes it wider than the others.
  const fan = [
    ['moonwalker', 0.14, 0.6, -17, 0.66],
    ['pop-dots', 0.86, 0.6, 17, 0.66],
    ['toy-world', 0.31, 0.535, -9, 0.84],
    ['retro-wave', 0.69, 0.535, 9, 0.84],
    ['neon-rain', 0.5, 0.51, 0, 1.05],
  ] as const;
  for (const [cover, x, y, turn, light] of fan) {
    await layCard(picture, {
      cover,
      x: x * size.width,
      y: y * size.height,
      wide: Math.round(size.width * (turn === 0 ? 0.29 : 0.25)),
      turn,
      light,
    });
  }
  return finish(picture, { bloom: 0.25, exposure: 1.45, vignette: 0.3, grain: 0.012 });
};

/** Prints on strings, small lamps between them. */
const yourWorks: Draw = async (size) => {
  const { width, height } = size;
  const picture = Picture.paint(size, (x, y) => {
    const plaster = 0.86 + 0.2 * clouds(x / 90, y / 90, 4, 5);
    const spot = Math.exp(-(((x / width - 0.42) / 0.6) ** 2 + ((y / height - 0.4) / 0.6) ** 2));
    return scale(color('#7a5a78'), plaster * (0.2 + 0.75 * spot));
  });
  const line = (y: number) =>
    `<path d="M-10 ${y}Q480 ${y + 70} 970 ${y - 10}" stroke="#2a1a2a" stroke-width="3" fill="none"/>`;
  picture.over(await Picture.fromSvg(line(96), size, '0 0 960 640'));
  const prints = [
    ['woodblock', 0.1, 0.52, -4],
    ['golden-hour', 0.3, 0.57, 3],
    ['watercolor', 0.5, 0.59, -2],
    ['comic-hero', 0.7, 0.57, 4],
    ['candlelight', 0.9, 0.52, -3],
  ] as const;
  for (const [cover, x, y, turn] of prints) {
    await layCard(picture, {
      cover,
      x: x * width,
      y: y * height,
      wide: Math.round(width * 0.2),
      turn,
      border: Math.round(width * 0.008),
      light: 0.92,
    });
  }
  // Painted after the prints so that the pegs grip them. At 960 by 640 a print reaches about 136
  // above its middle and a peg goes from 160 to 126 above it, right across the edge.
  const pegs = prints
    .map(([, x, y]) => `<rect x="${x * 960 - 5}" y="${y * 640 - 160}" width="10" height="34" rx="3" fill="#d9a566"/>`)
    .join('');
  picture.over(await Picture.fromSvg(pegs, size, '0 0 960 640'));
  const bulbs = Array.from({ length: 12 }, (_, at) => {
    const x = 30 + at * 82;
    return `<circle cx="${x}" cy="${58 + 46 * Math.sin((x / 960) * Math.PI)}" r="7" fill="#ffdf9a"/>`;
  }).join('');
  const glow = await Picture.fromSvg(bulbs, size, '0 0 960 640');
  // Added rather than laid over, so the lamps brighten what is behind them: once sharp, once
  // blurred as a halo.
  picture.add(glow, 3).add(blur(glow, width * 0.02), 6);
  return finish(picture, { bloom: 0.4, exposure: 1.3, vignette: 0.35, grain: 0.012 });
};

/** An album page: grey on one side, its colors back on the other. */
const album: Draw = async (size) => {
  const { width, height } = size;
  const picture = Picture.paint(size, (x, y) => scale(color('#4a3026'), 0.5 + 0.5 * clouds(x / 30, y / 30, 3, 4)));
  await layCard(picture, {
    cover: 'old-master-before',
    x: width * 0.5,
    y: height * 0.47,
    wide: Math.round(width * 0.8),
    turn: -3,
    border: Math.round(width * 0.03),
  });
  picture.map((at, x, y) => {
    // Zero on a slanted line that crosses the top at 0.57 of the width and the bottom at 0.43. The
    // right side keeps its colors, the left one turns old, and a narrow strip just left of the
    // line shines. It runs after the card is laid, so table and print change together.
    const edge = x / width + 0.14 * (y / height) - 0.57;
    if (edge > 0) return scale(at, 1.08);
    const grey = (at[0] * 0.3 + at[1] * 0.6 + at[2] * 0.1) * 0.8 + 0.05;
    const spot = clouds(x / 40, y / 40, 7, 4) > 0.66 ? 0.16 : 0;
    // The sine comes near zero about every 62 pixels across, and the clouds make these lines
    // wander on the way down. A scratch is less than half a pixel wide, so it hits a pixel only
    // here and there and looks broken.
    const scratch = Math.abs(Math.sin(x * 0.051 + 2 * clouds(y / 300, 1, 3, 2))) < 0.012 ? 0.3 : 0;
    const old: Color = [grey * 1.1 + spot + scratch, grey * 0.94 + spot + scratch, grey * 0.72 + spot * 0.8 + scratch];
    return edge > -0.008 ? [1.6, 1.5, 1.3] : old;
  });
  return finish(picture, { bloom: 0.3, exposure: 1.35, grain: 0.03 });
};

/** A face that steps out of its round frame. */
const profile: Draw = async (size) => {
  const { width, height } = size;
  const picture = Picture.paint(size, (x, y) =>
    gradient(
      [
        [0, color('#2a1150')],
        [1, color('#0f0a24')],
      ],
      y / height + 0.1 * clouds(x / 200, y / 200, 2, 3),
    ),
  );
  const [cx, cy, r] = [width * 0.5, height * 0.46, width * 0.4];
  // Loaded at the size of the whole picture, so one index fits both when the pixels are copied
  // below.
  const face = await Picture.fromFile(coverFile('studio-light'), size);
  picture.map((at, x, y) => {
    const far = Math.hypot(x - cx, y - cy) / r;
    const turn = (Math.atan2(y - cy, x - cx) / Math.PI + 1) / 2;
    if (far < 0.94)
      return [
        face.data[(y * width + x) * 4] as number,
        face.data[(y * width + x) * 4 + 1] as number,
        face.data[(y * width + x) * 4 + 2] as number,
      ];
    const ring = far < 1.03 && far > 0.975 ? 1 : 0;
    // The angle jumps from 1 to 0 at the left of the circle. Folding it gives 1 on both sides of
    // that jump and 0 at the right, so the two colors flow into each other without a seam.
    const tint = mix(color('#dd40ff', 1.5), color('#4800ff', 1.7), Math.abs(turn * 2 - 1));
    return plus(mix(at, tint, ring), scale(tint, 0.35 * Math.exp(-Math.abs(far - 1) * 9)));
  });
  // The turn follows from the place: the left card gets (0.2 - 0.5) * 20 = -6 degrees, the middle
  // one 0 and the right one 6.
  for (const [cover, x, y] of [
    ['charcoal', 0.2, 0.86],
    ['toy-world', 0.5, 0.9],
    ['stained-glass', 0.8, 0.86],
  ] as const) {
    await layCard(picture, {
      cover,
      x: x * width,
      y: y * height,
      wide: Math.round(width * 0.23),
      turn: (x - 0.5) * 20,
      border: 5,
    });
  }
  return finish(picture, { bloom: 0.3, exposure: 1.35, grain: 0.012 });
};

/** Pictures made of other covers; those must be there first. */
export const collages: Record<string, Draw> = {
  'banners/trending-now': trendingNow,
  'banners/your-works': yourWorks,
  'inspiration/album': album,
  'inspiration/profile': profile,
};
