import { color, scale, smooth } from '../../art/kit/color.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { relief } from '../../art/kit/relief.ts';
import { layOver } from '../base/people.ts';
import { fromArt, type Mask, type Photo, resizeMask, toArt } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { backdrop } from '../places/backdrop.ts';
import { clayAlike, clayEdge } from '../techniques/clay-alike.ts';
import { type Ink, ink } from '../techniques/inks.ts';
import { isFull, slabIn, withMargin } from '../techniques/panel.ts';
import { byHand, type Work } from './by-hand.ts';

/** How high the sheet is in which lumps are drawn. */
const tall = 1155;
const lamp = { key: [0.98, 0.92, 0.84], from: [-0.5, -0.62, 0.6], ambient: [0.36, 0.35, 0.4] } as const;

interface Stage {
  name: string;
  wall: string;
  /** Lumps of clay from back to front, in a sheet 1155 high; `wide` is 1 for one that is 866 wide. */
  lumps: (wide: number) => readonly string[];
  /** What stands before people, at the lower edge. */
  front: (wide: number) => readonly string[];
}

const ball = (x: number, y: number, r: number, fill: string) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`;
const cloud = (x: number, y: number, size: number, fill = '#ffffff') =>
  `<path transform="translate(${x} ${y}) scale(${size})" fill="${fill}" d="M10 70a44 44 0 0 1 50 -62a62 62 0 0 1 112 -4a46 46 0 0 1 40 76a40 40 0 0 1 -36 16H40a32 32 0 0 1 -30 -26Z"/>`;
const tree = (x: number, y: number, size: number, crown = '#58a06a') =>
  `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-16 0v-120a16 16 0 0 1 32 0V0Z" fill="#8d5a3f"/><circle cy="-165" r="76" fill="${crown}"/></g>`;
const ground = (wide: number, y: number, sway: number, fill: string) =>
  `<path transform="scale(${wide} 1)" fill="${fill}" d="M-60 1300V${y}C100 ${y - sway} 260 ${y - sway * 0.5} 420 ${y + sway * 0.4}S760 ${y - sway} 930 ${y + sway * 0.3}V1300Z"/>`;
const moon = (x: number) =>
  `<path transform="translate(${x} 0)" d="M0 130a110 110 0 1 0 70 170a130 130 0 0 1 -70 -170Z" fill="#ffe28a"/>`;
const boat = (x: number) =>
  `<g transform="translate(${x} 0)"><path d="M0 700h190l-36 70H40Z" fill="#d8604a"/><path d="M86 690V520l84 160Z" fill="#fff6e6"/></g>`;

/** The same sign many times, in different sizes and colours. */
function scattered(wide: number, count: number, seed: number, sign: string, colours: readonly string[]): string {
  const random = seeded(seed);
  const one = (_: unknown, at: number) => {
    const [x, y, size] = [(60 + ((at * 331) % 760)) * wide, 60 + 620 * random(), 0.45 + 0.6 * random()];
    const fill = colours[Math.floor(random() * colours.length)];
    return `<path transform="translate(${x} ${y}) scale(${size})" fill="${fill}" stroke="${fill}" stroke-width="12" stroke-linejoin="round" d="${sign}"/>`;
  };
  return Array.from({ length: count }, one).join('');
}
const star = 'M0 -40L11 -13L40 -12L17 6L25 34L0 18L-25 34L-17 6L-40 -12L-11 -13Z';
const heart = 'M0 50C-70 0 -62 -52 -28 -52C-10 -52 0 -38 0 -30C0 -38 10 -52 28 -52C62 -52 70 0 0 50Z';

const stages: Stage[] = [
  {
    name: 'hills',
    wall: '#8fc7d8',
    lumps: (wide) => [
      ball(690 * wide, 220, 96, '#ffc640'),
      cloud(70 * wide, 250, 1.15),
      ground(wide, 760, 70, '#f2a58f'),
      tree(110 * wide, 800, 1.15) + tree(780 * wide, 830, 0.9, '#4a8f7a'),
      ground(wide, 900, -50, '#f28f79'),
    ],
    front: (wide) => [
      tree(800 * wide, 1150, 0.72, '#58a06a') +
        ball(30 * wide, 1110, 70, '#4a8f7a') +
        ball(128 * wide, 1140, 50, '#58a06a'),
      ground(wide, 1108, 22, '#8fd08a'),
    ],
  },
  {
    name: 'night',
    wall: '#4a4f9a',
    lumps: (wide) => [
      moon(250 * wide),
      scattered(wide, 9, 4, star, ['#ffd75a']),
      cloud(590 * wide, 360, 1.1, '#8a8fd8'),
      ground(wide, 820, 80, '#5f6fc0'),
      ground(wide, 940, -60, '#3f4a94'),
    ],
    front: (wide) => [
      cloud(-60 * wide, 1040, 1.25, '#c4c8f6') + cloud(690 * wide, 1055, 1.2, '#c4c8f6'),
      `<path transform="translate(${770 * wide} 1062) rotate(12) scale(1.3)" fill="#ffd75a" stroke="#ffd75a" stroke-width="12" stroke-linejoin="round" d="${star}"/>`,
    ],
  },
  {
    name: 'hearts',
    wall: '#f7c3cc',
    lumps: (wide) => [
      scattered(wide, 11, 8, heart, ['#f2607a', '#ffffff', '#f79aa8', '#ffb84a']),
      ground(wide, 880, 60, '#f08aa0'),
    ],
    front: (wide) => [
      cloud(-50 * wide, 1060, 1.2) + cloud(700 * wide, 1050, 1.25),
      `<path transform="translate(${96 * wide} 1066) rotate(-12) scale(1.15)" fill="#f2607a" stroke="#f2607a" stroke-width="12" stroke-linejoin="round" d="${heart}"/><path transform="translate(${778 * wide} 1070) rotate(14) scale(.9)" fill="#ffb84a" stroke="#ffb84a" stroke-width="12" stroke-linejoin="round" d="${heart}"/>`,
    ],
  },
  {
    name: 'sea',
    wall: '#a8e0dc',
    lumps: (wide) => [
      ball(180 * wide, 230, 104, '#ff9a5a'),
      cloud(560 * wide, 180, 1.2),
      boat(620 * wide),
      ground(wide, 770, 36, '#5ab4c8'),
      ground(wide, 880, -36, '#3f94b8'),
      ground(wide, 990, 36, '#f2d59a'),
    ],
    front: (wide) => [
      ball(786 * wide, 1066, 56, '#ff7a5a') + ball(70 * wide, 1098, 34, '#ffd75a'),
      ground(wide, 1104, 24, '#5ac4d4'),
    ],
  },
];

/** Lays lumps on a picture, from back to front, each with its shadow. `box` is the part of the sheet that the picture shows. */
async function pile(picture: Picture, lumps: readonly string[], box: string, unit: number): Promise<void> {
  const size = { width: picture.width, height: picture.height };
  for (const lump of lumps) {
    const solid = await relief(lump, size, lamp, { viewBox: box, depth: 1.1 });
    const shadow = soften(solid.coverage(), size.width, size.height, 30 * unit);
    const [dx, dy] = [Math.round(17 * unit), Math.round(28 * unit)];
    picture.map((at, x, y) =>
      scale(at, 1 - 0.34 * (shadow[Math.max(0, y - dy) * size.width + Math.max(0, x - dx)] as number)),
    );
    picture.over(solid);
  }
}

async function build({ wall, lumps }: Stage, size: Size): Promise<Picture> {
  const { width, height } = size;
  const picture = Picture.paint(size, (x, y) =>
    scale(color(wall), 1.15 - 0.6 * Math.hypot(x / width - 0.42, (y / height - 0.34) * 1.1)),
  );
  const across = (tall * width) / height;
  await pile(picture, lumps(across / 866), `0 0 ${across} ${tall}`, width / 1000);
  return finish(picture, { bloom: 0.15, saturation: 1.12, vignette: 0.15, grain: 0, exposure: 1.25 });
}

/** Some toys before people, so that they stand in this world. */
async function withFront(page: Photo, { front }: Stage): Promise<Photo> {
  const { width, height } = page;
  const top = Math.round(height * 0.76);
  const from = top * width * 3;
  const strip = toArt({ width, height: height - top, data: page.data.slice(from) });
  const across = (tall * width) / height;
  const box = `0 ${(tall * top) / height} ${across} ${tall * (1 - top / height)}`;
  await pile(strip, front(across / 866), box, width / 1000);
  const data = page.data.slice();
  data.set((await fromArt(strip)).data, from);
  return { width, height, data };
}

/** The light of the wall reaches round people's edges. */
function wrapped(figure: Photo, mask: Mask, wall: Ink): void {
  const { data, width: w, height: h } = figure;
  const inside = soften(mask, w, h, w / 110);
  for (let at = 0; at < mask.length; at++) {
    const share = 0.3 * smooth(0.9, 0.5, inside[at] as number);
    for (let part = 0; part < 3 && share > 0; part++)
      data[at * 3 + part] = (data[at * 3 + part] as number) * (1 - share) + (wall[part] as number) * share;
  }
}

async function made({ people, isAway, finer, coarse, turn }: Work): Promise<Photo> {
  const isCut = isAway && !isFull(people.mask);
  const shown = isCut ? people : await withMargin(people, 0.84);
  const outline = isCut ? people.mask : await slabIn(people.photo, 0.83);
  const figure = await clayAlike({ ...shown, mask: outline }, { finer, coarse, round: isCut ? 1 : 0.45 });
  const stage = stages[turn] as Stage;
  const built = { name: `modelled-${stage.name}`, paint: (size: Size) => build(stage, size), soft: 0.003 };
  const place = await fromArt(await backdrop(built, figure));
  const { width: w, height: h } = figure;
  const cover = finer === 1 ? outline : await resizeMask(outline, people.photo, w, h);
  const mask = clayEdge(cover, figure);
  const shadow = soften(mask, w, h, w / 30);
  const [dx, dy] = [Math.round(w / 44), Math.round(w / 30)];
  for (let y = 0, to = 0; y < h; y++)
    for (let x = 0; x < w; x++, to++) {
      const dark = 1 - 0.4 * (shadow[Math.max(0, y - dy) * w + Math.max(0, x - dx)] as number);
      for (let part = to * 3; part < to * 3 + 3; part++) place.data[part] = (place.data[part] as number) * dark;
    }
  if (!isCut) return layOver(place, figure, mask);
  wrapped(figure, mask, ink(stage.wall));
  const page = layOver(place, figure, mask);
  return people.faces.some(({ bottom }) => bottom > people.photo.height * 0.74) ? page : withFront(page, stage);
}

const plain = ({ people, finer, coarse }: Work) => {
  const all = new Float32Array(people.mask.length).fill(1);
  return clayAlike({ ...people, mask: all }, { finer, coarse, round: 0.45 });
};

export const toyWorld = byHand(plain, made, { isInked: true });
