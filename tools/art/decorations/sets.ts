/*
 * Makes the ornaments that packs place around a photo: lights, stars, hearts, confetti, pen
 * doodles and comic shouts. Flat ones are SVG strings on a square of 320 units, handed to printed;
 * shaded ones go through clay, and glued sets such pictures into a flat drawing. Whatever uses
 * glued must put papers into the same SVG, because the glued groups refer to its lifted filter.
 * Functions that take a side mirror their layout for the opposite corner.
 */
import { blur } from '../../../server/art/kit/blur.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture } from '../../../server/art/kit/picture.ts';
import type { Draw } from '../covers/compose.ts';
import { clay } from './clay.ts';
import { glued, papers, printed, scattered } from './print.ts';
import { stickerDraws } from './stickers.ts';

const box = { width: 320, height: 320 };
/**
 * The cast hides a missing entry from the type checker, so the name has to be a key of
 * stickerDraws.
 */
const sticker = (name: string) => stickerDraws[name] as Draw;

/**
 * Four points reach 100 units from the origin before scaling, so a scale of 0.52 gives a spark 52
 * units long each way from its centre.
 */
const spark = (x: number, y: number, s: number, fill: string) =>
  `<path d="M0 -100C6 -24 24 -6 100 0C24 6 6 24 0 100C-6 24 -24 6 -100 0C-24 -6 -6 -24 0 -100Z" transform="translate(${x} ${y}) scale(${s})" fill="${fill}"/>`;

/** Small lights that twinkle. */
const lights =
  (svg: string): Draw =>
  async (size) => {
    const flat = await Picture.fromSvg(svg, size, '0 0 320 320');
    // Both blurs grow with the width, so the glow keeps its proportions at any size: at 320 pixels
    // they are 16 and 3.84.
    const glow = blur(flat, size.width * 0.05).over(blur(flat, size.width * 0.012));
    return finish(glow.over(flat), { bloom: 0, vignette: 0, grain: 0, exposure: 2.2 });
  };
export const glints = lights(
  spark(196, 124, 1, '#fffaf0') +
    spark(84, 196, 0.52, '#ffe6b8') +
    spark(238, 254, 0.42, '#fff6e4') +
    spark(92, 82, 0.26, '#fff') +
    '<circle cx="150" cy="246" r="6" fill="#fff"/><circle cx="282" cy="196" r="5" fill="#ffe6b8"/><circle cx="136" cy="44" r="5" fill="#fff"/>',
);
/**
 * Sparks are combined with two glued stars rendered at the same size. plainStar is declared
 * further down, which works because it is read only when this function runs, after the module has
 * loaded.
 */
export const stardust: Draw = async (size) =>
  (
    await lights(spark(70, 90, 0.5, '#fff3d0') + spark(262, 236, 0.44, '#fff3d0') + spark(244, 50, 0.24, '#fff'))(size)
  ).over(
    await printed(
      box,
      async () =>
        papers +
        (await glued(plainStar, [
          { x: 168, y: 150, width: 190, turn: -14 },
          { x: 92, y: 244, width: 92, turn: 16 },
        ])),
    )(size),
  );
/**
 * The outline of the star in stickers.ts without its face; a change of shape has to be made in
 * both places.
 */
const plainStar: Draw = (size) =>
  clay(
    [
      '<path d="M160 34Q172 34 178 50L200 108L262 112Q282 116 268 134L220 174L236 234Q238 256 218 246L160 212L102 246Q82 256 84 234L100 174L52 134Q38 116 58 112L120 108L142 50Q148 34 160 34Z" fill="#ffb01c"/>',
    ],
    size,
  );

/**
 * Repeats the heart outline of stickers.ts so that the colour can vary.
 */
const heartOf =
  (fill: string): Draw =>
  (size) =>
    clay(
      [
        `<path d="M160 272C60 202 34 152 48 108C64 62 128 56 160 104C192 56 256 62 272 108C286 152 260 202 160 272Z" fill="${fill}"/>`,
        { flat: '<ellipse rx="26" ry="13" transform="translate(98 112) rotate(-35)" fill="#fff" opacity=".6"/>' },
      ],
      size,
    );
/** Hearts that fly up from a corner. */
export const hearts = (side: 1 | -1): Draw =>
  printed(box, async () => {
    // Mirrors about the middle of the box: 214 becomes 106 on the other side. Turns change sign as
    // well, while heights stay.
    const x = (value: number) => (side > 0 ? value : 320 - value);
    // One call for each colour, since glued renders its picture once, at the largest width, and
    // reuses it for all the spots.
    const of = (color: string, ...spots: [number, number, number, number][]) =>
      glued(
        heartOf(color),
        spots.map(([left, y, width, turn]) => ({ x: x(left), y, width, turn: turn * side })),
      );
    // Later groups cover earlier ones, so the palest hearts lie at the back and the deep red ones
    // in front.
    return [
      papers,
      await of('#ffb3cb', [214, 108, 84, 18], [48, 92, 60, -20]),
      await of('#ff6f9c', [132, 118, 120, -10], [264, 204, 84, 22]),
      await of('#ff2f55', [104, 222, 180, -14], [216, 40, 46, 10], [208, 274, 70, 12]),
    ].join('');
  });

const streamers = ['#ff4f7e', '#ffba2b', '#4fb4ff', '#7a5cff', '#4fd0a4'];
/** Paper that falls from above, denser towards the upper corner. */
export const confetti = (side: 1 | -1): Draw =>
  printed(box, () =>
    scattered(side + 11, 46, (random, at) => {
      // The power pulls values below 1 towards zero, and so towards the corner: 0.25 becomes
      // 0.125, which puts x at 47.5 on the left side or 272.5 on the right. The order of the
      // random calls matters, as one more call would move all the later pieces.
      const [u, v] = [random() ** 1.5, random() ** 1.5];
      const x = side > 0 ? 10 + u * 300 : 310 - u * 300;
      const place = `transform="translate(${x.toFixed(0)} ${(10 + v * 300).toFixed(0)}) rotate(${(random() * 360).toFixed(0)})"`;
      const color = streamers[at % streamers.length];
      // Dots are chosen before curls, so 0 and 28, which divide by both 4 and 7, become dots. Of
      // 46 pieces, 12 are dots, 5 are curls and 29 are strips.
      if (at % 4 === 0) return `<circle r="6" ${place} fill="${color}"/>`;
      if (at % 7 === 0)
        return `<path d="M-24 0q8 -14 16 0t16 0t16 0" ${place} fill="none" stroke="${color}" stroke-width="5" stroke-linecap="round"/>`;
      return `<rect x="-8" y="-4.500" width="16" height="9" rx="1.500" ${place} fill="${color}"/>`;
    }).join(''),
  );
export const bunch = sticker('balloons');
export const present = sticker('gift');
export const cake = sticker('cupcake');

/**
 * The dark shadow keeps white lines visible on a pale photo.
 */
const chalk = (paths: string, width = 9): Draw =>
  printed(
    box,
    () =>
      `<filter id="c" x="-20%" y="-20%" width="140%" height="140%"><feDropShadow dx="0" dy="2" stdDeviation="4" flood-color="#000" flood-opacity=".45"/></filter><g filter="url(#c)" fill="none" stroke="#fff" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round">${paths}</g>`,
  );
/** What one draws on a photo with a white pen. */
export const doodles = {
  crown: chalk(
    '<path d="M42 226C36 180 30 138 26 96C54 122 76 142 104 162C122 122 142 84 162 48C180 86 198 124 218 162C244 142 268 120 296 94C290 140 284 182 276 228C200 240 118 240 42 226ZM46 252C120 264 200 264 272 252"/><path d="M162 20v6M18 68v6M304 66v6"/>',
  ),
  heart: chalk(
    '<path d="M160 250C96 204 46 164 54 112C62 68 128 62 158 116C184 58 252 62 264 108C276 160 222 204 152 258"/><path d="M120 282C176 250 232 208 270 160"/>',
  ),
  star: chalk(
    '<path d="M58 262C92 190 124 116 158 44C190 116 218 190 248 266C184 222 112 178 40 130C118 126 204 126 284 124C206 172 132 218 58 262"/>',
  ),
  rays: chalk(
    '<path d="M44 150C70 146 96 142 122 142M66 66C88 82 108 98 126 116M150 28C154 54 158 78 162 102M242 56C226 76 212 94 198 114"/>',
    11,
  ),
  scribble: chalk(
    '<path d="M24 220C70 130 96 130 92 190C90 246 60 236 84 190C112 128 150 126 148 188C146 246 114 236 138 188C166 126 206 126 204 186C202 244 170 236 194 188C222 130 262 124 296 168"/>',
  ),
};

/** Something loud that someone says. */
export const wow = printed(box, () => {
  const points = Array.from({ length: 28 }, (_, at) => {
    // Odd points sit at 100 and even ones stick out unevenly, between 146 and 158: point 2 gets
    // 146 + 74 % 14 = 150. With 28 points this makes 14 spikes.
    const r = at % 2 ? 100 : 146 + ((at * 37) % 14);
    const angle = (at / 28) * 2 * Math.PI;
    return `${(160 + r * Math.cos(angle)).toFixed(0)} ${(160 + r * 0.82 * Math.sin(angle)).toFixed(0)}`;
  });
  // Called twice with the same place and slant, so the red letters land exactly on their thick
  // dark outline. The pair of translates makes the narrowing work from the middle, x = 160,
  // instead of from the left edge.
  const text = (attributes: string) =>
    `<text x="160" y="192" text-anchor="middle" font-family="Noto Sans CJK SC" font-weight="700" font-style="italic" font-size="92" transform="rotate(-9 160 160) translate(160) scale(.8 1) translate(-160)" ${attributes}>WOW!</text>`;
  return `<path d="M${points.join('L')}Z" fill="#16121c" transform="translate(7 9)"/><path d="M${points.join('L')}Z" fill="#ffd91f" stroke="#16121c" stroke-width="8" stroke-linejoin="round"/>
    ${text('fill="#16121c" stroke="#16121c" stroke-width="16" stroke-linejoin="round"')}${text('fill="#ff2f4f" stroke="#fff" stroke-width="2"')}`;
});
export const bubble = printed(
  box,
  () =>
    `<path d="M160 52C246 52 294 92 294 146C294 200 246 238 172 240C150 262 116 284 82 288C98 268 104 250 102 232C54 218 26 186 26 146C26 92 74 52 160 52Z" fill="#fff" stroke="#16121c" stroke-width="9" stroke-linejoin="round"/>
   <path d="M160 206C112 172 98 148 104 126C112 104 144 100 160 126C176 100 208 104 216 126C222 148 208 172 160 206Z" fill="#ff2f4f" stroke="#16121c" stroke-width="7" stroke-linejoin="round"/>`,
);
