/*
 * Composes the large frames that lie over a photo, each as one SVG text whose units are the pixels
 * of its size. What is opaque hides the photo, so a frame either leaves openings in a card or lays
 * half-transparent colors over the picture. Flowers, leaves and the sun are made of clay and glued
 * into the text as pictures. Within a text the order is the order of painting: what comes later
 * lies on top.
 */
import type { Size } from '../../../server/art/kit/picture.ts';
import type { Draw } from '../covers/compose.ts';
import { clay } from './clay.ts';
import { card, glued, papers, printed, scattered } from './print.ts';
import { stickerDraws } from './stickers.ts';

/** The shapes of frames; their shorter side has 1800 pixels. */
export const tall: Size = { width: 1800, height: 2400 };
export const wide: Size = { width: 2700, height: 1800 };
export const square: Size = { width: 1800, height: 1800 };
export const instantSize: Size = { width: 1800, height: 2190 };

/**
 * The cast promises that the name exists; a wrong one yields undefined and shows only when the
 * frame is drawn.
 */
const sticker = (name: string) => stickerDraws[name] as Draw;

/**
 * The eight petals are joined into one layer and so form one lump, with the heart as a second one
 * on top. A petal ends at 134 and the heart begins at 118, so its inner end is covered.
 */
const blossom =
  (petal: string, heart: string): Draw =>
  (size) =>
    clay(
      [
        Array.from(
          { length: 8 },
          (_, at) =>
            `<ellipse cx="160" cy="76" rx="33" ry="58" fill="${petal}" transform="rotate(${at * 45} 160 160)"/>`,
        ).join(''),
        `<circle cx="160" cy="160" r="42" fill="${heart}"/>`,
      ],
      size,
    );
/**
 * The vein is flat: it is printed on the leaf and does not rise from it as a ridge of its own.
 */
const leaf: Draw = (size) =>
  clay(
    [
      '<path d="M160 300C70 220 84 90 160 20C236 90 250 220 160 300Z" fill="#5fa862"/>',
      { flat: '<path d="M160 290V60" stroke="#3f7f49" stroke-width="6" opacity=".6"/>' },
    ],
    size,
  );

/** A fine line around the photo, and flowers that grow in from two corners. */
export const garden = printed(tall, async () => {
  // Offsets count from the corner inwards. With side -1 both directions flip and half a turn is
  // added, so the lower right corner is the upper left one turned around: the flower at 130 130
  // lands at 1670 2270, turned by 180.
  const corner = (x: number, y: number, side: 1 | -1) => {
    const at = (dx: number, dy: number, width: number, turn = 0) => ({
      x: x + side * dx,
      y: y + side * dy,
      width,
      turn: turn + (side < 0 ? 180 : 0),
    });
    // Sorted by kind, because one call of glued places one drawing at many spots.
    return {
      leaves: [
        at(60, 560, 300, 166),
        at(330, 330, 300, 130),
        at(620, 60, 320, 104),
        at(200, 470, 260, 150),
        at(480, 190, 260, 118),
      ],
      pink: [at(130, 130, 470), at(610, 110, 230, 20)],
      cream: [at(400, 90, 330, 12), at(70, 620, 210, 8)],
      blue: [at(90, 410, 320, 30), at(330, 300, 220, 10)],
    };
  };
  const corners = [corner(0, 0, 1), corner(1800, 2400, -1)];
  // Brings the same kind from both corners together, ten leaves for instance, so each drawing is
  // glued in a single call.
  const all = (kind: 'leaves' | 'pink' | 'cream' | 'blue') => corners.flatMap((one) => one[kind]);
  // The opening leaves 54 pixels of paper on each side. Leaves come first and the pink flowers
  // last, so that the largest blossoms lie over the others.
  return [
    papers,
    card(tall, '#fffaf2', [[54, 54, 1692, 2292, 36]]),
    '<rect x="84" y="84" width="1632" height="2232" rx="20" fill="none" stroke="#fffaf2" stroke-width="5"/>',
    await glued(leaf, all('leaves')),
    await glued(blossom('#fff3e2', '#ffb52e'), all('cream')),
    await glued(blossom('#8fa4ff', '#ffe08a'), all('blue')),
    await glued(blossom('#ff86ac', '#ffc23d'), all('pink')),
  ].join('');
});

/** Two strings of lamps in the dark. */
export const lamps = printed(tall, () => {
  // Hangs a wire between two points. The sag is four times part times the rest, which is zero at
  // the ends and exactly the sag in the middle: the first string is at 600 across and 195 down
  // there.
  const string = (from: number, to: number, left: number, right: number, sag: number, count: number) => {
    const at = (part: number) => ({
      x: from + (to - from) * part,
      y: left + (right - left) * part + sag * 4 * part * (1 - part),
    });
    // Forty short straight pieces, which look like a curve at this size.
    const wire = Array.from({ length: 41 }, (_, step) => at(step / 40));
    const bulbs = Array.from({ length: count }, (_, place) => {
      // Each bulb hangs in the middle of its share of the wire, so none sits at an end. Of seven
      // the first is at one fourteenth, about 51 from the left.
      const { x, y } = at((place + 0.5) / count);
      const color = ['#ffd27a', '#ff8fa8', '#ffe9b8', '#8fd0ff'][place % 4];
      // An unfinished tag on purpose: the fill and the closing are added where it is used.
      const glass = `<path d="M${x - 13} ${y + 34}C${x - 50} ${y + 70} ${x - 40} ${y + 136} ${x} ${y + 136}S${x + 50} ${y + 70} ${x + 13} ${y + 34}Z"`;
      // The halo goes below socket and glass, and the bright core on top.
      return `<circle cx="${x}" cy="${y + 88}" r="92" fill="${color}" opacity=".5" filter="url(#glow)"/>
        <rect x="${x - 17}" y="${y}" width="34" height="42" rx="7" fill="#231a2c"/>${glass} fill="${color}"/>
        <ellipse cx="${x}" cy="${y + 94}" rx="17" ry="28" fill="#fff" filter="url(#soft)"/>`;
    });
    // The M stands before the first point only; the L between the others draws the lines.
    const path = wire.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L');
    return `<path d="M${path}" stroke="#231a2c" stroke-width="10" fill="none"/>${bulbs.join('')}`;
  };
  // The dark comes from above and below and leaves the photo clear between 34% and 78% of the
  // height. The ends of both strings lie outside the picture, so that no loose wire is seen.
  return `${papers}<linearGradient id="night" x2="0" y2="1"><stop stop-color="#120a33" stop-opacity=".85"/><stop offset=".34" stop-color="#1d0f45" stop-opacity="0"/><stop offset=".78" stop-color="#1d0f45" stop-opacity="0"/><stop offset="1" stop-color="#120a33" stop-opacity=".6"/></linearGradient>
    <rect width="1800" height="2400" fill="url(#night)"/>
    ${string(-40, 1240, 40, -30, 190, 7)}${string(700, 1860, -60, 330, 130, 6)}`;
});

/** A photo that has just come out of the camera. */
export const instant = printed(instantSize, () => {
  // Drawn around its own middle, so that the turn does not move it from the center of the upper
  // edge.
  const tape = `<g transform="translate(900 66) rotate(-3)" filter="url(#soft0)"><rect x="-260" y="-70" width="520" height="140" fill="#ff9ebc" opacity=".86"/>${Array.from(
    { length: 9 },
    (_, at) =>
      `<path d="M${-250 + at * 60} 70L${-200 + at * 60} -70h24L${-226 + at * 60} 70Z" fill="#fff" opacity=".45"/>`,
  ).join('')}</g>`;
  const pen = (path: string, width = 11) =>
    `<path d="${path}" fill="none" stroke="#34303c" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
  // The opening ends at 1730 and leaves 460 pixels of paper below, where the heart and the
  // scribble go. The card is filled with the gradient by its name, so the gradient has to be in
  // the same text.
  return `${papers}<linearGradient id="paper" x2="1" y2="1"><stop stop-color="#ffffff"/><stop offset="1" stop-color="#f3efe8"/></linearGradient>
    ${card(instantSize, 'url(#paper)', [[104, 120, 1592, 1610, 8]])}
    <rect x="104" y="120" width="1592" height="1610" rx="8" fill="none" stroke="#000" stroke-opacity=".1" stroke-width="4"/>
    <path d="M104 120H1696V420L104 1330Z" fill="#fff" opacity=".05"/>${tape}
    ${pen('M640 1960C690 1880 770 1900 770 1960C770 2010 700 2050 640 2090C580 2050 510 2010 510 1960C510 1900 590 1880 640 1960')}
    ${pen('M870 1990C930 1900 960 2080 1020 1990S1110 2080 1170 1990S1260 2080 1330 1975')}`;
});

/** The photo, and below it three more of it in a row. */
export const booth = printed(tall, () => {
  const ground = '#15121c';
  // The cells are declared further down, so this function must not run while the module loads. It
  // reads them only when the frame is drawn. A missing entry would put its cell at 0 without an
  // error.
  const cells = [0, 1, 2].map((at) => [boothCells[at]?.[0] ?? 0, boothCells[at]?.[1] ?? 0, 528, 596, 26] as const);
  // Three cells of 528 with gaps of 36 fill the width from 72 to 1728. The white line around the
  // large opening is 28 thick and centered on 58, so its inner edge meets the opening exactly at
  // 72.
  return `${papers}<linearGradient id="velvet" x2=".3" y2="1"><stop stop-color="#ff6f91"/><stop offset=".55" stop-color="#ff9671"/><stop offset="1" stop-color="#ffc75f"/></linearGradient>
    ${card(tall, 'url(#velvet)', [[72, 72, 1656, 1560, 40]])}
    ${cells.map(([x, y, w, h, r]) => `<rect x="${x - 14}" y="${y - 14}" width="${w + 28}" height="${h + 28}" rx="${r}" fill="#fff" filter="url(#lifted)"/><rect x="${x}" y="${y}" width="${w}" height="${h}" fill="${ground}"/>`).join('')}
    <rect x="58" y="58" width="1684" height="1588" rx="52" fill="none" stroke="#fff" stroke-width="28"/>`;
});
/** Left and top of the three. */
export const boothCells = [72, 636, 1200].map((left) => [left, 1712] as const);

/** Colors over a copy of the photo. */
export const tinted = (from: string, to: string): Draw =>
  printed(
    { width: 100, height: 100 },
    () =>
      `<linearGradient id="t" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient><rect width="100" height="100" fill="url(#t)" opacity=".42"/>`,
  );

/** The cover of a magazine. */
export const magazine = printed(tall, () => {
  // The texts are placed for the widths of these two fonts. Without them another font is taken,
  // and lines may become longer or shorter.
  const serif = 'font-family="Noto Serif CJK SC" font-weight="700"';
  const sans = 'font-family="Noto Sans CJK SC"';
  // Bars start every 8 units and are 2, 4 or 6 wide, so at least 2 stay free between them. The
  // last ends at 270 at most, within the white field that reaches from -20 to 292.
  const bars = scattered(
    7,
    34,
    (random, at) => `<rect x="${at * 8}" width="${2 + Math.floor(random() * 3) * 2}" height="120"/>`,
  );
  // Darkens the top and the bottom, where the white text stands, and leaves the photo untouched
  // from 30% to 62% of the height.
  return `<linearGradient id="shade" x2="0" y2="1"><stop stop-color="#000" stop-opacity=".42"/><stop offset=".3" stop-color="#000" stop-opacity="0"/><stop offset=".62" stop-color="#000" stop-opacity="0"/><stop offset="1" stop-color="#000" stop-opacity=".55"/></linearGradient>
    <rect width="1800" height="2400" fill="url(#shade)"/>
    <g fill="#fff">
      <text ${serif} font-size="390" text-anchor="middle" transform="translate(900 530) scale(1.340 1.380)">MUSE</text>
      <g ${sans} font-size="40" font-weight="600" letter-spacing="9"><text x="96" y="92">THE YOU ISSUE</text><text x="1704" y="92" text-anchor="end">No 27</text></g>
      <text x="96" y="1690" ${serif} font-size="128" font-style="italic">Simply</text>
      <text x="96" y="1816" ${serif} font-size="128" font-style="italic">iconic</text>
      <rect x="100" y="1862" width="150" height="8"/>
      <g ${sans} font-size="44" letter-spacing="3"><text x="96" y="1940">The face everyone</text><text x="96" y="1998">is talking about</text></g>
      <g ${sans} font-size="44" letter-spacing="3" text-anchor="end"><text x="1704" y="1760" font-size="56" font-weight="600">COLOUR &amp; LIGHT</text><text x="1704" y="1826">24 looks to love now</text></g>
    </g>
    <g transform="translate(1400 2170)"><rect x="-20" y="-20" width="312" height="176" fill="#fff"/>${bars.join('')}</g>`;
});

/** A letter from far away. */
export const airMail = printed(wide, async () => {
  // Stripes lean by 45 degrees, red and blue in turn. At the lower edge a stripe is 1800 further
  // left than at the top, so the lower right corner is reached only by number 26 or 27. That is
  // why there are thirty, though sixteen would fill the upper edge.
  const stripe = (at: number) => {
    const color = at % 2 ? '#2f62c9' : '#e2394a';
    return `<path d="M${at * 170 - 1900} 1900L${at * 170} 0h88L${at * 170 - 1812} 1900Z" fill="${color}"/>`;
  };
  // One hole every 36 units, the first after 18. Sides of 396 and 468 hold exactly 11 and 13, so
  // the holes end 18 before the next corner. Other sizes should be multiples of 36 too.
  const teeth = (length: number) => Array.from({ length: Math.round(length / 36) }, (_, at) => 18 + at * 36);
  const [w, h] = [396, 468];
  // Without a fill the circles are black, and black in a mask cuts away: they bite the teeth out
  // of the stamp.
  const holes = [
    ...teeth(w).flatMap((x) => [`<circle cx="${x}" cy="0" r="10"/>`, `<circle cx="${x}" cy="${h}" r="10"/>`]),
    ...teeth(h).flatMap((y) => [`<circle cx="0" cy="${y}" r="10"/>`, `<circle cx="${w}" cy="${y}" r="10"/>`]),
  ].join('');
  const ring = (r: number, width: number) => `<circle r="${r}" fill="none" stroke="#22304f" stroke-width="${width}"/>`;
  // The t repeats the arc mirrored, so each line goes up and down in turn.
  const waves = [0, 1, 2, 3, 4].map(
    (at) => `<path d="M118 ${at * 40 - 80}q45 -32 90 0t90 0t90 0t90 0" fill="none" stroke="#22304f" stroke-width="9"/>`,
  );
  // The stripes are masked to a rim of 96, while the opening begins at 128, which leaves 32 of
  // plain paper between stripes and photo. The sun shares the turn of the stamp but is glued on
  // its own, so the two have to be moved together. The postmark comes last and runs over both.
  return `${papers}<defs><mask id="rim"><path fill-rule="evenodd" fill="#fff" d="M0 0H2700V1800H0ZM96 96V1704H2604V96Z"/></mask><mask id="teeth"><rect width="${w}" height="${h}" fill="#fff"/>${holes}</mask></defs>
    ${card(wide, '#fffdf7', [[128, 128, 2444, 1544, 10]])}
    <g mask="url(#rim)"><rect width="2700" height="1800" fill="#fffdf7"/>${Array.from({ length: 30 }, (_, at) => stripe(at)).join('')}</g>
    <g transform="translate(2150 84) rotate(4)" filter="url(#lifted)"><g mask="url(#teeth)"><rect width="${w}" height="${h}" fill="#fffdf7"/><rect x="32" y="32" width="${w - 64}" height="${h - 64}" fill="#8fd3e8"/></g></g>
    ${await glued(sticker('sun'), [{ x: 2330, y: 318, width: 320, turn: 4 }])}
    <g transform="translate(2060 330) rotate(-12) scale(.8)" opacity=".8">${ring(150, 10)}${ring(112, 6)}${waves.join('')}<g fill="#22304f" font-family="Noto Sans CJK SC" font-weight="600" text-anchor="middle"><text y="-22" font-size="44">WITH</text><text y="58" font-size="70">LOVE</text></g></g>`;
});

/** One picture of a film, with the edges of its neighbours. */
export const filmStrip = printed(wide, () => {
  // Twelve holes, the last from 2568 to 2672, so the row fits the width of 2700.
  const holes = Array.from({ length: 12 }, (_, at) => 60 + at * 228);
  const row = (y: number) =>
    holes.map((x) => `<rect x="${x}" y="${y}" width="104" height="78" rx="20" fill="#f6efe2"/>`).join('');
  const print = (x: number, y: number, text: string) => `<text x="${x}" y="${y}">${text}</text>`;
  // The neighbours are openings that stick out over the edge: of their 112 pixels 52 are seen. On
  // both sides a bar of 44 parts them from the picture in the middle.
  return `${papers}${card(wide, '#14100f', [
    [96, 190, 2508, 1420, 30],
    [-60, 190, 112, 1420, 30],
    [2648, 190, 112, 1420, 30],
  ])}${row(28)}${row(1694)}
    <g fill="#ff9a3c" font-family="Noto Sans CJK SC" font-weight="700" font-size="54" letter-spacing="6">
      ${print(210, 168, '24')}${print(1040, 168, 'GOLD 400')}${print(2130, 168, '24A')}
      ${print(330, 1672, '▸ 24')}${print(1290, 1672, 'SAFETY FILM')}${print(2290, 1672, '▸ 24A')}
    </g>`;
});

/** One panel of a comic. */
export const comic = printed(square, () => {
  // Halftone dots that shrink with the distance from a corner. Odd rows are shifted by half a
  // step, so the dots interlock.
  const dots = (color: string, cx: number, cy: number, reach: number) => {
    const found: string[] = [];
    for (let row = 0; row < 64; row++) {
      for (let column = 0; column < 64; column++) {
        const [x, y] = [column * 30 + (row % 2) * 15, row * 28];
        // The radius is 15 in the middle and falls evenly: with a reach of 760 it is 7.5 at 380.
        // Beyond the reach it turns negative.
        const r = 15 * (1 - Math.hypot(x - cx, y - cy) / reach);
        // Drops specks and negative radii alike; at a reach of 760 the dots stop about 659 from
        // the middle.
        if (r > 2) found.push(`<circle cx="${x}" cy="${y}" r="${r.toFixed(1)}"/>`);
      }
    }
    return `<g fill="${color}">${found.join('')}</g>`;
  };
  // The white paper is laid over the dots and cuts them off at the slightly crooked panel. The
  // black line repeats the same four corners, so both paths have to be changed together.
  return `${papers}${dots('#ff3d7f', 60, 1740, 760)}${dots('#19b5ff', 1740, 60, 760)}
    <path fill-rule="evenodd" d="M0 0H1800V1800H0ZM66 58L1738 70L1730 1738L58 1728Z" fill="#fff"/>
    <path d="M66 58L1738 70L1730 1738L58 1728Z" fill="none" stroke="#16121c" stroke-width="18" stroke-linejoin="round"/>`;
});

/** A window on a cold morning. */
export const firstSnow = printed(square, () => {
  // One arm is drawn upwards with two pairs of twigs and then turned in steps of 60 degrees. Its
  // measures are shares of r, except that the line is never thinner than 5, which matters for an r
  // below 67.
  const flake = (x: number, y: number, r: number, turn: number) => {
    const arm = `<path d="M0 0V${-r}M0 ${-r * 0.45}L${-r * 0.24} ${-r * 0.68}M0 ${-r * 0.45}L${r * 0.24} ${-r * 0.68}M0 ${-r * 0.72}L${-r * 0.17} ${-r * 0.9}M0 ${-r * 0.72}L${r * 0.17} ${-r * 0.9}"/>`;
    const arms = [0, 60, 120, 180, 240, 300].map((angle) => `<g transform="rotate(${angle})">${arm}</g>`).join('');
    return `<g transform="translate(${x} ${y}) rotate(${turn})" stroke="#fff" stroke-width="${Math.max(5, r * 0.075)}" stroke-linecap="round" fill="none">${arms}</g>`;
  };
  /** More of it the nearer to the edge. */
  const specks = scattered(5, 420, (random) => {
    // Seven is a little more than a full turn of 6.28, so the ring closes. The distance runs from
    // 0.74 to 1.44 of half the width, where 1 is the middle of a side and 1.41 a corner. The power
    // pushes it outwards: a random 0.5 gives 1.17.
    const [angle, far] = [random() * 7, 0.74 + random() ** 0.7 * 0.7];
    const [x, y] = [900 + Math.cos(angle) * 900 * far, 900 + Math.sin(angle) * 900 * far];
    // The cube keeps most specks small: 0.5 gives a radius of 5.5, and only values near 1 come
    // close to 23.
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${(3 + random() ** 3 * 20).toFixed(1)}" opacity="${(0.5 + random() * 0.5).toFixed(2)}"/>`;
  });
  // The frost begins about 800 pixels from the middle and is nearly white in the corners, so the
  // photo stays clear inside. The large flakes are drawn last, over frost and specks.
  return `${papers}<defs><radialGradient id="cold" r=".72"><stop offset=".62" stop-color="#eaf5ff" stop-opacity="0"/><stop offset=".84" stop-color="#eaf5ff" stop-opacity=".5"/><stop offset="1" stop-color="#fff" stop-opacity=".98"/></radialGradient></defs>
    <rect width="1800" height="1800" fill="url(#cold)"/><g fill="#fff">${specks.join('')}</g>
    <g filter="url(#edge)">${flake(190, 200, 170, 8)}${flake(430, 110, 84, 20)}${flake(110, 470, 70, 2)}${flake(1620, 1600, 180, 14)}${flake(1370, 1700, 86, 4)}${flake(1700, 1330, 76, 25)}${flake(1660, 170, 96, 12)}${flake(150, 1650, 104, 3)}</g>`;
});
