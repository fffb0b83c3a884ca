/*
 * Paints four covers that imitate layered paper, leaded glass, a block print and a low-resolution
 * game screen. Each function places a drawn person in a scene, then builds its look from masks or
 * pixel by pixel. Pictures are changed in place, so the order of the steps decides what covers
 * what and which parts a later texture reaches. SVG shapes use a drawing space of 640 by 960,
 * while offsets and blurs in the pixel code count output pixels.
 */
import { blurPlane } from '../../../server/art/kit/blur.ts';
import { type Color, clamp, color, mix, plus, scale, smooth } from '../../../server/art/kit/color.ts';
import { colorAt } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise, seeded } from '../../../server/art/kit/random.ts';
import { inflate } from '../../../server/art/kit/volume.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { drawFigure, type Person } from '../../../server/art/people/figure.ts';
import { paintPerson, shifted } from '../../../server/art/people/person.ts';
import { meadow } from '../../../server/art/scenes/places.ts';
import { forest } from '../../../server/art/scenes/things.ts';
import { type Draw, placeIn } from './compose.ts';

/** Lays a sheet of paper over a picture: a shadow on what lies below, fibres, and a bright upper edge. */
function lay(picture: Picture, sheet: Picture, lift: number): void {
  const { width, height } = picture;
  const cover = sheet.coverage();
  // `near` is a tight shadow and `far` a wider one, both moved and blurred copies of the sheet's
  // own coverage. At a lift of 10 the near copy moves by 5 and 8 pixels, the far one by 10 and 20.
  const near = blurPlane(shifted(cover, width, lift * 0.5, lift * 0.8), width, height, lift * 0.5);
  const far = blurPlane(shifted(cover, width, lift, lift * 2), width, height, lift * 1.8);
  const edge = shifted(cover, width, 1.6, 2);
  picture.map((at, x, y) => {
    // The last factor keeps the shadow off pixels that the sheet itself hides, so soft edges don't
    // gain a dark fringe. On bare ground with both shadows at 1, `dark` is 1 - 0.82 = 0.18.
    const pixel = y * width + x;
    const dark =
      1 - clamp(0.42 * (near[pixel] as number) + 0.4 * (far[pixel] as number)) * (1 - (cover[pixel] as number));
    return [at[0] * dark, at[1] * dark * 0.98, at[2] * dark];
  });
  const paper = sheet.copy().map((at, x, y, covered) => {
    const fibre = 0.9 + 0.13 * noise(x / 1.6, y / 5) + 0.07 * clouds(x / 60, y / 60, 3, 3);
    const light = fibre * (1.06 - 0.16 * (y / height));
    // Coverage minus its moved copy is above zero only along the side the copy moved away from;
    // the clamp drops the negative values on the opposite side.
    const bright = 0.22 * clamp(covered - (edge[y * width + x] as number));
    return [at[0] * light + bright, at[1] * light + bright, at[2] * light + bright];
  });
  picture.over(paper);
}

/**
 * Each sheet throws its shadow on whatever is already in the picture, so the calls must run from
 * the farthest layer, the sun, to the nearest frame.
 */
async function paperCut(size: Size): Promise<Picture> {
  const sheet = (content: string) => Picture.fromSvg(content, size, '0 0 640 960');
  const picture = Picture.paint(size, () => color('#fbe3c0'));
  const ring = (r: number, fill: string) => {
    let hole = '';
    for (let step = 0; step <= 60; step++) {
      const turn = (step / 60) * 2 * Math.PI;
      // The waves run a whole 3 and 5 times per turn, so step 60 lands on step 0 and the outline
      // closes without a notch. The phases depend on `r`, which gives each frame its own wobble.
      const reach = r * (1 + 0.07 * Math.sin(turn * 3 + r / 40) + 0.05 * Math.sin(turn * 5 + r / 17));
      hole += `${step === 0 ? 'M' : 'L'}${(320 + Math.cos(turn) * reach).toFixed(1)} ${(400 + Math.sin(turn) * reach * 1.25).toFixed(1)}`;
    }
    // The even-odd rule turns the inner outline into a hole in the large rectangle, whichever way
    // round it is drawn.
    return `<path fill-rule="evenodd" fill="${fill}" d="M-50 -50H700V1020H-50Z${hole}Z"/>`;
  };
  lay(picture, await sheet('<circle cx="430" cy="270" r="88" fill="#f0603a"/>'), 7);
  lay(
    picture,
    await sheet(
      '<path d="M60 330C70 290 130 290 145 315C170 280 230 290 230 330C260 330 262 362 236 364H70C40 362 36 332 60 330Z" fill="#fff6e6"/>',
    ),
    7,
  );
  const hill = (y: number, sway: number, fill: string) =>
    `<path d="M-20 ${y}C120 ${y - sway} 220 ${y + sway} 360 ${y - sway * 0.6}S560 ${y + sway * 0.4} 680 ${y - sway}V1000H-20Z" fill="${fill}"/>`;
  lay(picture, await sheet(hill(520, 70, '#f2a65a')), 8);
  // Hill and trees share one sheet and one color, so they read as a single cut-out with a common
  // shadow. Laid separately, the trees would cast a shadow on their own hill.
  lay(
    picture,
    await sheet(
      hill(600, 50, '#e0763f') +
        forest({ width: 640, height: 960 }, { seed: 5, foot: 0.63, tall: 0.1, count: 13, color: '#e0763f' }),
    ),
    8,
  );
  const person: Person = {
    look: { ...cast.mia, hair: 33, hairColor: '#273a63', skin: '#f6c9a4', blush: 0 },
    outfit: 'sweater',
    colors: ['#1f8a8c'],
    lean: -3,
    build: 0.86,
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.48, y: 0.52, head: 0.36 }));
  // Narrowing the soft mask to the range 0.4 to 0.6 gives a crisp scissor edge. The copy matters
  // because all three pieces are cut from the same `figure.flat`.
  const piece = (mask: Float32Array) => figure.flat.copy().mask(mask.map((value) => smooth(0.4, 0.6, value)));
  // The whole figure goes down first, then cloth and hair again as sheets of their own, so that
  // each casts a shadow on the body below.
  lay(picture, piece(figure.whole), 9);
  lay(picture, piece(figure.cloth), 5);
  lay(picture, piece(figure.hair), 6);
  // The holes grow from 352 to 470 while the sheets come nearer, so a band of each earlier color
  // stays visible. In the reverse order the sheet with the smallest hole would hide most of the
  // others.
  lay(picture, await sheet(ring(352, '#7d3b5e')), 10);
  lay(picture, await sheet(ring(410, '#4a2a5e')), 12);
  lay(picture, await sheet(ring(470, '#2a1f4a')), 14);
  return finish(picture, { bloom: 0, vignette: 0.2, exposure: 1.25, grain: 0.015 });
}

/** Cells of colored glass whose joints follow the drawing. */
async function stainedGlass(size: Size): Promise<Picture> {
  const { width, height } = size;
  const place = placeIn(size, { x: 0.48, y: 0.44, head: 0.34 });
  const person: Person = {
    look: { ...cast.noor, hair: 35, hairColor: '#7a2f16', skin: '#f2bd92', lips: '#b0202c' },
    outfit: 'kimono',
    colors: ['#1d4fae', '#e0a21c', '#a8202e'],
    lean: -5,
    line: '#0b0a10',
  };
  const figure = await drawFigure(person, size, place);
  const random = seeded(14);
  const cell = width / 11;
  const [columns, rows] = [Math.ceil(width / cell) + 2, Math.ceil(height / cell) + 2];
  // One site per grid square, moved at random by up to 0.9 of a cell. The extra two columns and
  // rows keep sites available beyond the right and lower borders.
  const sites = Array.from({ length: columns * rows }, (_, at) => [
    ((at % columns) - 0.5 + random() * 0.9) * cell,
    (Math.floor(at / columns) - 0.5 + random() * 0.9) * cell,
  ]);
  const [cx, cy] = [place.x, place.y - place.head * 0.05];
  const rays = ['#f2b21d', '#e2672a', '#d8433a', '#f5cf5a'].map((hex) => color(hex, 1.25));
  const sky = ['#1c5fb8', '#2f8fc9', '#174a94', '#58b5d6', '#2a3f96'].map((hex) => color(hex, 0.95));
  // Sorts a pixel into 0 background, 1 hair, 2 cloth or 3 the rest of the figure. Hair is tested
  // before cloth, so it wins where both masks are set.
  const kindOf = (at: number) =>
    (figure.whole[at] as number) < 0.5
      ? 0
      : (figure.hair[at] as number) > 0.5
        ? 1
        : (figure.cloth[at] as number) > 0.5
          ? 2
          : 3;
  // Rings the head with a halo, measured in head heights: 18 wedges numbered from 100 inside 0.93,
  // then a rim of 30 pieces numbered from 200 up to 1.02, and 0 outside. The remainder folds an
  // angle of exactly pi, which would give piece 18, back to piece 0.
  const zone = (x: number, y: number) => {
    const far = Math.hypot(x - cx, (y - cy) * 0.95) / place.head;
    if (far < 0.93) return 100 + (Math.floor(((Math.atan2(y - cy, x - cx) + Math.PI) / (2 * Math.PI)) * 18) % 18);
    return far < 1.02 ? 200 + (Math.floor(((Math.atan2(y - cy, x - cx) + Math.PI) / (2 * Math.PI)) * 30) % 30) : 0;
  };
  const ids = new Int32Array(width * height);
  const glass = Picture.paint(size, (x, y) => {
    const at = y * width + x;
    const kind = kindOf(at);
    const round = kind === 0 ? zone(x, y) : 0;
    let [best, found] = [Number.POSITIVE_INFINITY, 0];
    // Column `c` holds sites from c - 0.5 to c + 0.4 cells, hence the added half. With a cell of
    // 40, x = 100 gives column 3, whose sites lie between 2.5 and 3.4 cells. The search around it
    // clamps at the border, where repeated sites do no harm.
    const [column, row] = [Math.floor(x / cell + 0.5), Math.floor(y / cell + 0.5)];
    for (let dy = -1; dy <= 2; dy++) {
      for (let dx = -1; dx <= 2; dx++) {
        const index = clamp(row + dy, 0, rows - 1) * columns + clamp(column + dx, 0, columns - 1);
        const [sx, sy] = sites[index] as [number, number];
        const far = (sx - x) ** 2 + (sy - y) ** 2;
        if (far < best) [best, found] = [far, index];
      }
    }
    // The ids must not collide, since a joint appears only where they differ. The offset of 300
    // clears the halo numbers and the thousands separate the kinds, which holds while there are
    // fewer than 1000 sites. All of kind 3 shares 5000, so no joint crosses the face.
    const id = kind === 3 ? 5000 : round > 0 ? round : found + kind * 1000 + 300;
    ids[at] = id;
    // The noise depends on the id alone, so a whole pane gets one shade.
    const chance = noise(id * 1.37, id * 0.71, 4);
    if (kind === 0) {
      const set = round >= 100 && round < 200 ? rays : sky;
      return scale(round >= 200 ? color('#c23a2e', 1.1) : (set[id % set.length] as Color), 0.7 + 0.7 * chance);
    }
    const flat = figure.flat.data;
    const own: Color = [flat[at * 4] as number, flat[at * 4 + 1] as number, flat[at * 4 + 2] as number];
    return scale(own, kind === 3 ? 0.6 : 0.5 + 0.9 * chance);
  });
  // Reads the ids that painting the glass has just filled in, so it must come after. Stopping one
  // pixel short of the border keeps the right and lower neighbors inside the picture.
  const lead = new Float32Array(width * height);
  for (let y = 1; y < height - 1; y++) {
    for (let x = 1; x < width - 1; x++) {
      const at = y * width + x;
      if (ids[at] !== ids[at + 1] || ids[at] !== ids[at + width]) lead[at] = 1;
    }
  }
  // Blurring spreads the one-pixel joints into faint wide bands, and the low thresholds turn these
  // into solid strips of lead.
  const wide = blurPlane(lead, width, height, 3.4);
  const strips = wide.map((value) => smooth(0.07, 0.13, value));
  const metal = inflate(strips, width, height, 1);
  glass.map((at, x, y) => {
    const pixel = y * width + x;
    const wavy = 0.82 + 0.42 * clouds(x / 34, y / 34, 2, 4) + 0.12 * noise(x / 4, y / 13, 6);
    // Light from behind is strongest at the halo's center: 1.25 there, and 0.85 at half the
    // picture's height away.
    const behind = 1.25 - 0.8 * (Math.hypot(x - cx, y - cy) / height);
    const lit = scale(at, wavy * behind);
    const cover = strips[pixel] as number;
    const shine = 0.05 + 0.16 * Math.max(0, -(metal.y[pixel] as number) - (metal.x[pixel] as number) * 0.5);
    return mix(lit, [shine, shine, shine * 1.15], cover);
  });
  return finish(glass, { bloom: 0.35, saturation: 1.15, exposure: 1, vignette: 0.35, grain: 0.012 });
}

/** A print from carved blocks: flat inks, soft bands of color, waves of arcs. */
async function woodblock(size: Size): Promise<Picture> {
  // Each crest is a stack of discs drawn from the largest to the smallest; any other order would
  // hide inner rings. The row starts left of the sheet and runs past it, so a shifted row still
  // fills the width.
  const wave = (y: number, shift: number, r: number) => {
    let row = '';
    for (let x = -r; x < 640 + 2 * r; x += r * 2) {
      for (const [share, fill] of [
        [1, '#1d3557'],
        [0.92, '#f4ead2'],
        [0.76, '#2f5d86'],
        [0.6, '#f4ead2'],
        [0.46, '#5f93ad'],
        [0.28, '#f4ead2'],
        [0.18, '#1d3557'],
      ] as const) {
        row += `<circle cx="${x + shift}" cy="${y}" r="${r * share}" fill="${fill}"/>`;
      }
    }
    return row;
  };
  // The steps back of 0.2, 0.5 and 0.3 add up to the full width, and two arcs down match two up,
  // so the outline ends where it began.
  const cloudBand = (x: number, y: number, w: number) =>
    `<path d="M${x} ${y}h${w}a13 13 0 0 1 0 26h-${w * 0.2}a13 13 0 0 0 0 26h-${w * 0.5}a13 13 0 0 1 0 -26h-${w * 0.3}a13 13 0 0 1 0 -26Z" fill="#f7efdb"/>`;
  const back = `<defs><linearGradient id="a" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#27496d"/><stop offset=".16" stop-color="#7aa3ad"/><stop offset=".42" stop-color="#f1ddb4"/><stop offset="1" stop-color="#eec48f"/></linearGradient>
    <linearGradient id="m" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#35506e"/><stop offset="1" stop-color="#8fa9a6"/></linearGradient></defs>
    <rect width="640" height="960" fill="url(#a)"/><circle cx="452" cy="232" r="112" fill="#d1432f"/>
    <path d="M-40 640C90 560 170 420 236 372C262 354 290 354 312 372C390 440 470 570 690 650V1000H-40Z" fill="url(#m)" stroke="#1f2f45" stroke-width="3"/>
    <path d="M236 372C262 354 290 354 312 372L352 412L332 440L310 418L296 462L272 424L250 456L236 420L200 440L196 414Z" fill="#f7f0de"/>
    ${cloudBand(40, 210, 190)}${cloudBand(420, 372, 240)}`;
  // The middle row is shifted by one radius, half the spacing, and each row covers the lower part
  // of the one before, leaving staggered arcs.
  const front = wave(900, 0, 62) + wave(934, 62, 62) + wave(968, 0, 62);
  const picture = await Picture.fromSvg(back, size, '0 0 640 960');
  const person: Person = {
    look: {
      ...cast.yuki,
      hair: 26,
      hairColor: '#1c1d26',
      skin: '#f3d3ae',
      lips: '#b8322a',
      eyes: 8,
      mouth: 'happy03',
      blush: 0,
    },
    outfit: 'kimono',
    colors: ['#b8402f', '#f0dfba', '#1d3557'],
    lean: 4,
    build: 0.88,
    line: '#1a1c28',
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.46, y: 0.5, head: 0.38 }));
  const { width } = size;
  const robe = figure.flat.copy().map((at, x, y) => {
    const part = y * width + x;
    // Dots go only on solid cloth that is strongly red with little green, which spares the other
    // robe colors and the dark lines.
    if ((figure.cloth[part] as number) < 0.9 || at[0] < 0.3 || at[1] > 0.2) return at;
    const [u, v] = [x / 30, y / 30];
    // Every other row moves by half a step of 30 pixels: dots sit at x = 30, y = 15 and at x = 15,
    // y = 45, each about 4 pixels in radius.
    const odd = Math.floor(v) % 2 === 0 ? 0.5 : 0;
    const far = Math.hypot(u + odd - Math.floor(u + odd) - 0.5, v - Math.floor(v) - 0.5);
    return far < 0.13 ? color('#f0dfba') : at;
  });
  // The waves go over the figure, so she rises out of them. The grain follows last and runs
  // through all layers alike.
  picture.over(robe).over(await Picture.fromSvg(front, size, '0 0 640 960'));
  picture.map((at, x, y) => {
    // Ink sinks into the paper unevenly and shows the grain of the block.
    const grain = noise(x / 140 + 0.7 * noise(x / 90, y / 60), y / 2.6, 3);
    const fleck = smooth(0.76, 0.9, noise(x / 2.2, y / 2.2, 8)) * 0.2;
    return mix(scale(at, 0.9 + 0.16 * grain), color('#f4ead2'), fleck + 0.05 * grain);
  });
  return finish(picture, { bloom: 0, vignette: 0.12, exposure: 1.5, grain: 0.02, saturation: 0.98 });
}

/**
 * The scene is reduced to these inks. The hearts and the star are stamped afterwards and may use
 * others, as the red of the hearts does.
 */
const palette = [
  '#1a1c2c',
  '#5d275d',
  '#b13e53',
  '#ef7d57',
  '#ffcd75',
  '#a7f070',
  '#38b764',
  '#257179',
  '#29366f',
  '#3b5dc9',
  '#41a6f6',
  '#73eff7',
  '#f4f4f4',
  '#94b0c2',
  '#566c86',
  '#333c57',
  '#8a4836',
  '#f7c79c',
  '#e0a074',
  '#b5694a',
  '#7a4530',
  '#ffe6a8',
  '#f2a65a',
];

/** A hero as an old game would show one. */
async function pixelQuest(size: Size): Promise<Picture> {
  // The detailed size must be a whole multiple of the small one: here 3, so each game pixel
  // averages 9 painted ones.
  const small = { width: 128, height: 192 };
  const detailed = { width: 384, height: 576 };
  const picture = meadow(detailed, { horizon: 0.6, sun: { across: 0.2, up: 0.24, size: 0.07 } });
  const place = placeIn(detailed, { x: 0.5, y: 0.36, head: 0.2 });
  picture.over(
    await paintPerson(
      {
        look: { ...cast.leo, hair: 20, hairColor: '#d98a2f', mouth: 'happy05' },
        outfit: 'standing',
        colors: ['#3b5dc9', '#b13e53', '#ffcd75'],
        lean: -3,
        line: '#1a1c2c',
      },
      detailed,
      place,
      {
        key: { color: [1.1, 0.95, 0.75], from: [0.6, -0.5, 0.6] },
        sky: [0.4, 0.38, 0.5],
        ground: [0.3, 0.22, 0.26],
        hard: true,
      },
    ),
  );
  finish(picture, { bloom: 0.2, grain: 0, vignette: 0, exposure: 1.1 });
  const inks = palette.map((hex) => color(hex));
  const dither = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5];
  const step = detailed.width / small.width;
  const pixels = Picture.paint(small, (x, y) => {
    let sum: Color = [0, 0, 0];
    for (let v = 0; v < step; v++)
      for (let u = 0; u < step; u++) sum = plus(sum, colorAt(picture, x * step + u, y * step + v));
    // A repeating 4 by 4 pattern nudges the brightness before matching, so smooth gradients break
    // into a checker of two inks instead of hard bands. After both factors the nudge runs from
    // -0.021 to about 0.018.
    const threshold = ((dither[(y & 3) * 4 + (x & 3)] as number) / 16 - 0.5) * 0.07;
    const at = scale(sum, 1 / step ** 2).map((value) => Math.sqrt(value) + threshold * 0.6);
    let [best, found] = [Number.POSITIVE_INFINITY, inks[0] as Color];
    for (const ink of inks) {
      // Distances are taken between square roots, which brings dark tones closer to how the eye
      // spaces them, and green counts most.
      const far = ink.reduce(
        (total, value, part) =>
          total + (Math.sqrt(value) - (at[part] as number)) ** 2 * ([1, 1.6, 0.8][part] as number),
        0,
      );
      if (far < best) [best, found] = [far, ink];
    }
    return found;
  });
  const heart = ['.11.11.', '1221221', '1222221', '.12221.', '..121..', '...1...'];
  // Keys without an ink, such as the dot, leave the scene visible. Nothing checks the borders, so
  // a sprite must fit: the star at 115 ends at column 121 of 128.
  const draw = (rows: string[], left: number, top: number, inksOf: Record<string, string>) => {
    for (const [y, row] of rows.entries()) {
      for (const [x, key] of [...row].entries()) {
        const ink = inksOf[key];
        if (ink) pixels.data.set([...color(ink), 1], ((top + y) * small.width + left + x) * 4);
      }
    }
  };
  for (let life = 0; life < 4; life++)
    draw(heart, 5 + life * 9, 5, { 1: '#1a1c2c', 2: life < 3 ? '#e43b44' : '#566c86' });
  const star = ['...1...', '..121..', '1112111', '1222221', '.12221.', '.12121.', '.11.11.'];
  draw(star, 115, 5, { 1: '#1a1c2c', 2: '#ffcd75' });
  const out = new Picture(size.width, size.height);
  const scaleBy = size.width / small.width;
  for (let y = 0; y < size.height; y++) {
    for (let x = 0; x < size.width; x++) {
      // Enlarges by repeating the nearest pixel; `edge` darkens the first row and column of each
      // block into a fine grid. One factor serves both directions, so the output may be at most
      // 1.5 times as high as wide.
      const from = (Math.floor(y / scaleBy) * small.width + Math.floor(x / scaleBy)) * 4;
      const edge = x % scaleBy < 1 || y % scaleBy < 1 ? 0.9 : 1;
      out.data.set(
        [
          (pixels.data[from] as number) * edge,
          (pixels.data[from + 1] as number) * edge,
          (pixels.data[from + 2] as number) * edge,
          1,
        ],
        (y * size.width + x) * 4,
      );
    }
  }
  return out;
}

/**
 * The entries are the functions themselves, so nothing is painted until one is called with a size.
 */
export const craftCovers: Record<string, Draw> = {
  'paper-cut': paperCut,
  'stained-glass': stainedGlass,
  woodblock,
  'pixel-quest': pixelQuest,
};
