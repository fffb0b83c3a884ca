import { type Color, clamp, color, mix, plus, scale, smooth } from '../../../server/art/kit/color.ts';
import { lightness } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, seeded } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { drawFigure, type Person } from '../../../server/art/people/figure.ts';
import { type Lighting, lightFigure, paintPerson } from '../../../server/art/people/person.ts';
import { caustic, water } from '../../../server/art/scenes/deep.ts';
import { gridSunset } from '../../../server/art/scenes/retro.ts';
import { mistyWoods } from '../../../server/art/scenes/woods.ts';
import { type Draw, placeIn, portrait, snapshot } from './compose.ts';

/** Light through a blind, smoke, and a hat. */
async function filmNoir(size: Size): Promise<Picture> {
  const { width, height } = size;
  const slats = (x: number, y: number) => {
    const along = (y + x * 0.24) / height;
    const pane = smooth(0.04, 0.07, x / width - 0.02 * Math.sin(y / 200)) * smooth(1, 0.93, x / width);
    return (
      pane *
      smooth(0.34, 0.52, Math.abs(((along * 15) % 1) - 0.5) * 2) *
      smooth(0.02, 0.1, along) *
      smooth(1.05, 0.7, along)
    );
  };
  const picture = Picture.paint(size, (x, y) => {
    const smoke = clouds(x / 170, y / 120, 3, 5);
    const lit = 0.035 + 0.62 * slats(x, y) * (0.6 + 0.4 * smoke) + 0.05 * smoke;
    return [lit, lit, lit];
  });
  const person: Person = {
    look: { ...cast.tom, glasses: 0, mouth: 'sad09', hair: 1, skin: '#d9b49a', eyes: 8, blush: 0 },
    outfit: 'coat',
    colors: ['#6f675c', '#e6e2da', '#222222'],
    hat: 'fedora',
    mirrored: true,
    hatColors: ['#5c554d', '#171412'],
    lean: -4,
    build: 1,
  };
  const figure = await paintPerson(person, size, placeIn(size, { x: 0.46, y: 0.47, head: 0.37 }), {
    key: { color: [1.25, 1.25, 1.25], from: [-0.85, -0.25, 0.42] },
    sky: [0.06, 0.06, 0.06],
    ground: [0.035, 0.035, 0.035],
    rim: { color: [1.6, 1.6, 1.6], from: [0.9, -0.35, 0], width: 9 },
  });
  figure.map((at, x, y) => {
    const light = 0.22 + 1.0 * slats(x + 40, y + 60);
    const grey = lightness(at) * light;
    return [grey, grey, grey];
  });
  picture.over(figure);
  picture.map((at, x, y) => {
    const haze = 0.09 * smooth(0.45, 0.8, clouds(x / 130, y / 210, 9, 5)) * (0.3 + slats(x, y));
    return plus(at, [haze, haze, haze]);
  });
  return finish(picture, {
    bloom: 0.5,
    exposure: 1.35,
    contrast: 1.12,
    saturation: 0,
    grain: 0.05,
    vignette: 0.5,
    lights: [1, 0.985, 0.95],
  });
}

/** A face and a forest on one piece of film. */
async function doubleExposure(size: Size): Promise<Picture> {
  const { width, height } = size;
  const person: Person = {
    look: { ...cast.ada, isProfile: true },
    outfit: 'sweater',
    colors: ['#7d8b8e'],
    lean: -4,
    build: 0.88,
    line: '#101c20',
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.47, y: 0.44, head: 0.44 }));
  const lit = lightFigure(figure, {
    key: { color: [1.2, 1.2, 1.2], from: [-0.7, -0.4, 0.55] },
    sky: [0.36, 0.4, 0.42],
    ground: [0.16, 0.2, 0.2],
  });
  const woods = await mistyWoods(size);
  const birds = Array.from({ length: 9 }, (_, k) => {
    const [x, y, s] = [400 + ((k * 73) % 190), 90 + ((k * 47) % 170), 7 + (k % 4) * 4];
    return `<path d="M${x - s * 2} ${y - s * 0.5}Q${x - s} ${y - s * 1.3} ${x} ${y}Q${x + s} ${y - s * 1.4} ${x + s * 2} ${y - s * 0.7}" stroke="#20383c" stroke-width="${s / 4}" fill="none" stroke-linecap="round"/>`;
  }).join('');
  const out = Picture.paint(size, (x, y) => {
    const at = y * width + x;
    const paper = mix(color('#f3ede2'), color('#dfe3de'), y / height);
    const cover = figure.whole[at] as number;
    if (cover < 0.01) return paper;
    const face =
      lightness([lit.data[at * 4] as number, lit.data[at * 4 + 1] as number, lit.data[at * 4 + 2] as number]) / cover;
    const trees: Color = [
      woods.data[at * 4] as number,
      woods.data[at * 4 + 1] as number,
      woods.data[at * 4 + 2] as number,
    ];
    const isHair = (figure.hair[at] as number) > 0.5;
    const onFace = smooth(0.62, 0.5, y / height) * (isHair ? 0.25 : 0.72);
    const light = clamp(isHair ? 0.34 + face * 1.5 : face * 1.25, 0, 1.15);
    const portrayed = scale(mix(trees, color('#f0d9c4'), onFace * 0.66), 0.14 + light);
    const dissolve = smooth(1.02, 0.84, y / height + 0.08 * clouds(x / 60, y / 60, 4, 3));
    return mix(paper, portrayed, cover * dissolve);
  });
  out.over(await Picture.fromSvg(birds, size, '0 0 640 960'));
  return finish(out, { bloom: 0.15, exposure: 1.45, vignette: 0.12, saturation: 1.1, shadows: color('#0c2430', 0.6) });
}

const neonLight: Lighting = {
  key: { color: [0.95, 0.2, 0.72], from: [-0.85, -0.2, 0.4] },
  fill: { color: [0.05, 0.42, 0.75], from: [0.85, -0.1, 0.42] },
  sky: [0.26, 0.14, 0.42],
  ground: [0.4, 0.08, 0.42],
  rim: { color: [3, 0.9, 2.4], from: [-0.2, -0.95, 0], width: 10 },
};

async function retroWave(size: Size): Promise<Picture> {
  return portrait(size, gridSunset(size), {
    person: {
      look: { ...cast.kai, hair: 8, glasses: 2, hairColor: '#2a1a3a', mouth: 'happy02' },
      outfit: 'suit',
      colors: ['#f4f0ff', '#ff5ab8', '#ff5ab8'],
      lean: -4,
    },
    pose: { x: 0.48, y: 0.45, head: 0.33 },
    light: neonLight,
    soft: 0.002,
    wrap: 0.5,
    finish: { bloom: 0.75, saturation: 1.12 },
  });
}

/** Under water, with light that falls in shafts. */
async function deepBlue(size: Size): Promise<Picture> {
  const { width, height } = size;
  const picture = Picture.paint(size, (x, y) => water(x / width, y / height, 0, height / width));
  const fish = (x: number, y: number, s: number, fill: string, turn = 0) =>
    `<path d="M0 0C14 -12 40 -12 54 0C40 12 14 12 0 0ZM2 0L-16 -11L-11 0L-16 11Z" transform="translate(${x} ${y}) rotate(${turn}) scale(${s})" fill="${fill}"/>`;
  const school = Array.from({ length: 22 }, (_, k) =>
    fish(360 + ((k * 61) % 250), 110 + ((k * 37) % 190), 0.4 + (k % 4) * 0.14, '#8fe0ee', -12),
  ).join('');
  picture.over(await Picture.fromSvg(`<g opacity=".6">${school}</g>`, size, '0 0 640 960'));
  const figure = await paintPerson(
    {
      look: { ...cast.noor, hair: 35, hairColor: '#1f2f3f', eyes: 19, mouth: 'happy03' },
      outfit: 'dress',
      colors: ['#ffcf7a'],
      lean: -9,
      build: 0.86,
    },
    size,
    placeIn(size, { x: 0.46, y: 0.5, head: 0.36 }),
    {
      key: { color: [0.85, 0.98, 0.95], from: [-0.2, -0.6, 0.75] },
      sky: [0.34, 0.5, 0.6],
      ground: [0.05, 0.16, 0.34],
      rim: { color: [0.7, 2, 2.2], from: [0.2, -0.95, 0], width: 10 },
    },
  );
  figure.map((at, x, y, cover) => plus(at, scale(at, caustic(x, y) * 0.22 * cover * smooth(1, 0.3, y / height))));
  picture.over(figure);
  const random = seeded(3);
  const bubbles = Array.from({ length: 46 }, () => {
    const [x, y, r] = [random() * 640, random() * 960, 2 + random() ** 3 * 17];
    return `<circle cx="${x}" cy="${y}" r="${r}" fill="#bff4ff" fill-opacity=".14" stroke="#e6fdff" stroke-opacity=".75" stroke-width="${0.6 + r / 12}"/><circle cx="${x - r * 0.35}" cy="${y - r * 0.35}" r="${r * 0.2}" fill="#fff"/>`;
  }).join('');
  picture.over(await Picture.fromSvg(bubbles, size, '0 0 640 960'));
  return finish(picture, { bloom: 0.5, exposure: 1.15, saturation: 1.1 });
}

export const worldCovers: Record<string, Draw> = {
  'film-noir': filmNoir,
  'double-exposure': doubleExposure,
  'double-exposure-before': (size) =>
    snapshot(
      size,
      {
        look: { ...cast.ada, isProfile: true },
        outfit: 'sweater',
        colors: ['#b59a7c'],
        lean: -4,
        build: 0.88,
      },
      { x: 0.47, y: 0.44, head: 0.44 },
      'garden',
    ),
  'retro-wave': retroWave,
  'deep-blue': deepBlue,
};
