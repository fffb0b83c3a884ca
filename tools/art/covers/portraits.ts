import { blurPlane } from '../kit/blur.ts';
import { type Color, clamp, color, gradient, mix, plus, scale, smooth } from '../kit/color.ts';
import { lightness, lights } from '../kit/effects.ts';
import { finish } from '../kit/finish.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { clouds, noise, seeded } from '../kit/random.ts';
import { cast } from '../people/cast.ts';
import { drawFigure, type Person } from '../people/figure.ts';
import { type Lighting, lightFigure, paintPerson } from '../people/person.ts';
import { meadow } from '../scenes/places.ts';
import { drifting, forest } from '../scenes/things.ts';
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
    look: { ...cast.ada, hair: 19, mouth: 'happy03', eyes: 19 },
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
  const misty = [
    forest(size, { seed: 2, foot: 0.38, tall: 0.24, count: 26, color: '#9dbab8' }),
    forest(size, { seed: 3, foot: 0.5, tall: 0.3, count: 20, color: '#6b9494' }),
    forest(size, { seed: 4, foot: 0.66, tall: 0.38, count: 15, color: '#3a666a' }),
    forest(size, { seed: 5, foot: 0.88, tall: 0.46, count: 10, color: '#143a42' }),
  ];
  const woods = Picture.paint(size, (x, y) =>
    mix(color('#f4c9a4'), color('#c8dcd8'), smooth(0.12, 0.5, y / height + 0.1 * clouds(x / 200, y / 90, 2, 3))),
  );
  for (const layer of misty) {
    woods.over(await Picture.fromSvg(layer, size));
    woods.map((at, x, y) => mix(at, color('#dbe6e0'), 0.26 * smooth(0.35, 0.75, clouds(x / 240, y / 70, 6, 4))));
  }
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

/** A striped sun over a grid that runs to the horizon. */
async function retroWave(size: Size): Promise<Picture> {
  const { width, height } = size;
  const horizon = 0.64;
  const picture = Picture.paint(size, (x, y) => {
    const [u, v] = [x / width - 0.5, y / height];
    if (v > horizon) {
      const depth = 1 / (v - horizon + 0.012);
      const line = (value: number, wide: number) => smooth(wide, 0, Math.abs(value - Math.round(value)));
      const grid = Math.max(line(u * depth * 0.55, 0.006 * depth ** 0.75), line(depth * 0.34, 0.0045 * depth ** 1.15));
      return plus(
        mix(color('#2a0a4a'), color('#0c0420'), (v - horizon) * 3),
        scale(color('#ff3dd0'), grid * 2.2 * smooth(70, 8, depth)),
      );
    }
    let found = gradient(
      [
        [0, color('#0d0630')],
        [0.35, color('#3a0f6a')],
        [0.55, color('#b02a8a')],
        [0.64, color('#ff7a6a')],
      ],
      v,
    );
    const [sx, sy] = [u * width, (v - 0.4) * height];
    const far = Math.hypot(sx, sy) / (width * 0.4);
    const band = (v - 0.36) / 0.27;
    const gap = band > 0 && (band * 7) % 1 < 0.12 + 0.42 * band;
    if (far < 1 && !gap)
      found = scale(
        gradient(
          [
            [0.14, color('#fff07a')],
            [0.42, color('#ff9a3d')],
            [0.62, color('#ff2f8a')],
          ],
          v,
        ),
        1.35 * smooth(1, 0.985, far) + 0.2,
      );
    else found = plus(found, scale(color('#ff5aa0'), 0.4 * Math.exp(-Math.max(0, far - 1) * 5)));
    const ridge = horizon - 0.1 * clouds(u * 9 + 4, 1, 3, 4) * smooth(0.12, 0.5, Math.abs(u)) * 1.7;
    if (v > ridge)
      found = mix(
        color('#1a0838'),
        color('#4a1a8a'),
        smooth(0, 0.012, 0.012 - (v - ridge)) + 0.3 * ((v - ridge) / 0.1),
      );
    const star = noise(Math.floor(x / 3), Math.floor(y / 3), 9);
    return star > 0.994 && v < 0.4 ? plus(found, [0.8, 0.8, 1]) : found;
  });
  return portrait(size, picture, {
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

/** The net of light that waves throw on what is under water. */
export function caustic(x: number, y: number, time = 0): number {
  const [u, v] = [x / 46 + 1.5 * noise(x / 70 + time, y / 70, 3), y / 46 + 1.5 * noise(x / 70, y / 70 + time, 4)];
  return smooth(0.1, 0, Math.abs(noise(u, v, 5) - 0.5)) * 0.8;
}

/** The color of the sea at a place, in shares of the picture, with shafts of light. */
export function water(u: number, v: number, time = 0, aspect = 1.5): Color {
  const base = gradient(
    [
      [0, color('#5fe0e0', 0.95)],
      [0.22, color('#1f9cc0', 0.8)],
      [0.6, color('#0b4a8a', 0.6)],
      [1, color('#05183e', 0.6)],
    ],
    v,
  );
  const turn = Math.atan2(u - 0.62, (v + 0.35) * aspect);
  const shaft = noise(turn * 15 + time * 0.5, time * 0.4, 2) * noise(turn * 34 - time * 0.35, 1 + time * 0.3, 3);
  const surface = smooth(0.12, 0, v) * smooth(0.4, 0.7, clouds(u * 8, v * 40 + time, 4 + time * 0.5, 4));
  return plus(
    plus(base, scale(color('#9ff5f0'), 1.5 * shaft * smooth(0.95, 0, v) ** 1.4)),
    scale([0.8, 1, 1], surface * 0.8),
  );
}

/** A face before a sheet of colored paper, in soft light from one side. */
function studio(person: Person, back: string, rim: Color): Draw {
  return (size) => {
    const { width, height } = size;
    const tint = color(back);
    const sheet = Picture.paint(size, (x, y) => {
      const spot = Math.exp(-(((x / width - 0.66) / 0.55) ** 2 + ((y / height - 0.36) / 0.42) ** 2));
      return scale(tint, 0.22 + 1.15 * spot);
    });
    return portrait(size, sheet, {
      person,
      pose: { x: 0.47, y: 0.47, head: 0.44 },
      soft: 0,
      wrap: 0.2,
      light: {
        key: { color: [1.06, 0.98, 0.9], from: [-0.62, -0.5, 0.6] },
        sky: [0.32, 0.32, 0.37],
        ground: [0.22, 0.19, 0.2],
        rim: { color: rim, from: [0.9, -0.3, 0], width: 11 },
      },
      finish: { bloom: 0.2, vignette: 0.3 },
    });
  };
}

/** A faded print with a light leak. */
async function summer77(size: Size): Promise<Picture> {
  const { width, height } = size;
  const beach = `<defs><linearGradient id="a" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#6fb7c4"/><stop offset=".5" stop-color="#f2dcae"/></linearGradient></defs>
    <rect width="640" height="960" fill="url(#a)"/><rect y="470" width="640" height="130" fill="#3f98a4"/><path d="M0 560C160 540 320 590 640 556V960H0Z" fill="#e9c88c"/>
    <g transform="translate(360 330)"><path d="M0 90Q4 20 60 14H230Q262 16 268 80L272 200H0Z" fill="#e2733c"/><path d="M0 108H272V200H0Z" fill="#f6ead2"/><path d="M24 36H92V92H16Q18 50 24 36ZM106 36H172V92H106ZM186 36H240Q252 50 254 92H186Z" fill="#38535c"/><circle cx="58" cy="204" r="31" fill="#2c2a2a"/><circle cx="214" cy="204" r="31" fill="#2c2a2a"/><circle cx="58" cy="204" r="13" fill="#ddd"/><circle cx="214" cy="204" r="13" fill="#ddd"/></g>
    <path d="M70 470C74 330 66 240 60 190" stroke="#7a5636" stroke-width="15" fill="none"/><path d="M60 190C0 150 -40 190 -60 240C-20 190 20 190 60 190C20 110 -20 100 -60 110C0 120 30 150 60 190C90 110 150 90 190 120C130 120 90 150 60 190C120 160 170 190 190 250C150 200 110 190 60 190Z" fill="#4d7d4a"/>`;
  const picture = await portrait(size, await Picture.fromSvg(beach, size, '0 0 640 960'), {
    person: {
      look: { ...cast.mia, hair: 21, hairColor: '#b06a2c', glasses: 1, mouth: 'happy05', freckles: true },
      outfit: 'shirt',
      colors: ['#e9a13b'],
      hat: 'band',
      hatColors: ['#c9482f'],
      lean: 5,
      build: 0.88,
    },
    pose: { x: 0.44, y: 0.49, head: 0.4 },
    soft: 0.007,
    light: {
      key: { color: [1.15, 0.95, 0.7], from: [-0.5, -0.6, 0.6] },
      sky: [0.38, 0.38, 0.4],
      ground: [0.36, 0.28, 0.2],
      rim: { color: [2, 1.5, 0.9], from: [0.8, -0.55, 0], width: 9 },
    },
    finish: {
      bloom: 0.3,
      saturation: 0.86,
      contrast: 0.9,
      shadows: color('#4a2a2a', 0.9),
      lights: [1, 0.95, 0.8],
      grain: 0.05,
      vignette: 0.2,
    },
  });
  picture.map((at, x, y) => {
    const leak =
      smooth(0.3, -0.02, x / width - 0.14 * clouds(y / 190, 2, 3, 3)) +
      0.7 * smooth(0.12, 0, 1 - x / width + 0.1 * noise(y / 130, 5));
    const lit = plus(at, scale([0.95, 0.3, 0.07], leak * 0.42));
    const [fx, fy] = [Math.min(x, width - x) / width, Math.min(y, height - y) / width];
    const frame = smooth(0.038, 0.042, Math.min(fx, fy));
    return mix([0.86, 0.82, 0.72], lit, frame);
  });
  return picture;
}

/** A crown of flowers for a head at the given place. */
export const wreath = (size: Size, at: { x: number; y: number; head: number }, lean: number) => {
  const random = seeded(17);
  let out = '';
  for (let k = 0; k < 54; k++) {
    const turn = Math.PI * (1.04 + 0.92 * (k / 53));
    const [x, y] = [488 + Math.cos(turn) * 282, 330 + Math.sin(turn) * 150 + (random() - 0.5) * 40];
    const r = 20 + random() * 26;
    if (k % 3 === 0) {
      out += `<path d="M0 0C26 -18 30 -60 0 -92C-30 -60 -26 -18 0 0Z" transform="translate(${x} ${y}) rotate(${random() * 360})" fill="${['#5f8f4e', '#7faa5c', '#3f6f4a'][k % 2]}"/>`;
      continue;
    }
    const fill = ['#ffffff', '#f7c64a', '#ef7f9a', '#8fa8ee', '#f2955a'][Math.floor(random() * 5)];
    for (let leaf = 0; leaf < 7; leaf++) {
      out += `<ellipse cx="${x}" cy="${y - r * 0.72}" rx="${r * 0.36}" ry="${r * 0.68}" transform="rotate(${(leaf * 360) / 7 + k * 9} ${x} ${y})" fill="${fill}" stroke="#00000030" stroke-width="2"/>`;
    }
    out += `<circle cx="${x}" cy="${y}" r="${r * 0.34}" fill="#e2a21f"/>`;
  }
  const place = placeIn(size, at);
  const unit = place.head / 570;
  return Picture.fromSvg(
    `<g transform="translate(${place.x} ${place.y}) scale(${unit}) translate(-490 -470) rotate(${lean} 485 800)">${out}</g>`,
    size,
  );
};

async function wildflower(size: Size): Promise<Picture> {
  const pose = { x: 0.47, y: 0.5, head: 0.4 };
  const back = meadow(size, { horizon: 0.42, sun: { across: -0.24, up: 0.24, size: 0.04 }, seed: 6 });
  back.add(
    lights(size, 7, 90, [color('#ff9ac0', 0.7), color('#fff2b0', 0.8), color('#9ab8ff', 0.6)], 0.05, [0.45, 1]),
    0.8,
  );
  return portrait(size, back, {
    person: {
      look: { ...cast.rosa, hair: 33, hairColor: '#8a4a24', freckles: true, mouth: 'happy01' },
      outfit: 'dress',
      colors: ['#fff6e6'],
      lean: 3,
      build: 0.86,
    },
    pose,
    soft: 0.014,
    wrap: 0.55,
    light: {
      key: { color: [0.95, 0.74, 0.52], from: [-0.65, -0.5, 0.55] },
      sky: [0.44, 0.4, 0.42],
      ground: [0.36, 0.32, 0.22],
      rim: { color: [3, 2, 1.1], from: [-0.85, -0.5, 0], width: 12 },
    },
    front: async (s) => {
      const crown = await wreath(s, pose, 3);
      const shade = blurPlane(crown.coverage(), s.width, s.height, 5);
      const soft = new Picture(s.width, s.height);
      for (let at = 0; at < shade.length; at++)
        soft.data[at * 4 + 3] = 0.35 * (shade[Math.max(0, at - s.width * 7)] as number);
      crown.map((at, _x, y) => scale(at, 0.55 + 0.4 * smooth(0.5, 0.2, y / s.height)));
      return soft
        .over(crown)
        .over(await drifting(s, { seed: 5, count: 34, colors: ['#fff3c4', '#ffe08a'], size: 0.022, shape: 'spark' }));
    },
    finish: { bloom: 0.5 },
  });
}

async function candlelight(size: Size): Promise<Picture> {
  const { width, height } = size;
  const flames = [
    [0.13, 0.86, 1],
    [0.86, 0.8, 1.15],
    [0.97, 0.9, 0.8],
    [0.02, 0.78, 0.6],
  ] as const;
  const dark = Picture.paint(size, (x, y) =>
    scale(color('#3a1a12'), 0.2 + 0.5 * clouds(x / 200, y / 200, 2, 4) * smooth(0, 1, y / height)),
  );
  dark.add(
    lights(size, 21, 46, [color('#ffb45a', 1), color('#ff8a3a', 0.9), color('#ffdc9a', 0.8)], 0.055, [0.02, 0.62]),
    0.85,
  );
  return portrait(size, dark, {
    person: {
      look: { ...cast.noor, hair: 15, hairColor: '#2a1a16', mouth: 'happy01', earrings: 3 },
      outfit: 'sweater',
      colors: ['#7a2a2c'],
      lean: -5,
      build: 0.88,
    },
    pose: { x: 0.49, y: 0.42, head: 0.4 },
    soft: 0.004,
    light: {
      key: { color: [1.05, 0.62, 0.34], from: [0.5, 0.3, 0.75] },
      fill: { color: [0.36, 0.18, 0.09], from: [-0.7, 0.3, 0.5] },
      sky: [0.09, 0.05, 0.07],
      ground: [0.5, 0.24, 0.1],
      rim: { color: [1.4, 0.7, 0.3], from: [0.8, -0.4, 0], width: 9 },
    },
    front: async (s) => {
      const sticks = flames
        .map(
          ([x, y, k]) =>
            `<rect x="${x * 640 - 24 * k}" y="${y * 960}" width="${48 * k}" height="400" rx="7" fill="#f0cfa0"/><rect x="${x * 640 + 4 * k}" y="${y * 960}" width="${20 * k}" height="400" rx="7" fill="#a86a3c"/><ellipse cx="${x * 640}" cy="${y * 960 + 3}" rx="${24 * k}" ry="${8 * k}" fill="#ffe7ba"/>`,
        )
        .join('');
      const front = await Picture.fromSvg(sticks, s, '0 0 640 960');
      for (let y = 0; y < height; y++) {
        for (let x = 0; x < width; x++) {
          let glow = 0;
          let core = 0;
          for (const [fx, fy, k] of flames) {
            const [u, v] = [(x / width - fx) * 640, (fy - 0.002 - y / height) * 960];
            const tall = 74 * k;
            const wide = 13 * k * Math.sin(Math.PI * clamp(v / tall) ** 0.62);
            if (v > 0 && v < tall) core += smooth(wide, wide * 0.4, Math.abs(u));
            glow += k * Math.exp(-Math.hypot(u, v - tall * 0.4) / (52 * k));
          }
          const at = (y * width + x) * 4;
          front.data[at] = (front.data[at] as number) + 3.4 * core + 1.1 * glow;
          front.data[at + 1] = (front.data[at + 1] as number) + 2.3 * core + 0.5 * glow;
          front.data[at + 2] = (front.data[at + 2] as number) + 0.9 * core + 0.13 * glow;
        }
      }
      return front;
    },
    finish: { bloom: 0.7, exposure: 1.1, grain: 0.03 },
  });
}

export const portraitCovers: Record<string, Draw> = {
  'film-noir': filmNoir,
  'double-exposure': doubleExposure,
  'double-exposure-before': (size) =>
    snapshot(
      size,
      {
        look: { ...cast.ada, hair: 19, mouth: 'happy03', eyes: 4 },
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
  'studio-light': studio(
    {
      look: { ...cast.mia, hair: 15, mouth: 'happy03', lips: '#b03a40', earrings: 2 },
      outfit: 'suit',
      colors: ['#23283c', '#f4efe8', '#f4efe8'],
      lean: -4,
      build: 0.86,
    },
    '#e8694a',
    [2.4, 1.1, 0.7],
  ),
  'studio-light-man': studio(
    { look: { ...cast.sam, mouth: 'happy02' }, outfit: 'sweater', colors: ['#e7ddcd'], lean: 3, mirrored: true },
    '#2f7f8a',
    [0.7, 1.9, 2.1],
  ),
  'summer-of-77': summer77,
  wildflower,
  candlelight,
};
