/*
 * Paints portrait covers by building a background first and handing it to portrait together with a
 * person, a pose and the light. The two studio covers share one function and differ in person,
 * paper and rim color. The beach and the meadow have functions of their own, because one reworks
 * the pixels after the portrait is done and the other puts flowers both behind and before the
 * person. The record at the end gives each its name.
 */
import { type Color, color, mix, plus, scale, smooth } from '../../../server/art/kit/color.ts';
import { lights } from '../../../server/art/kit/effects.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Person } from '../../../server/art/people/figure.ts';
import { meadow } from '../../../server/art/scenes/places.ts';
import { drifting } from '../../../server/art/scenes/things.ts';
import { flowerBed } from '../../../server/pictures/looks/worn.ts';
import { type Draw, portrait } from './compose.ts';

/** A face before a sheet of colored paper, in soft light from one side. */
function studio(person: Person, back: string, rim: Color): Draw {
  // Width and height come in only here, so one studio serves covers of different sizes.
  return (size) => {
    const { width, height } = size;
    const tint = color(back);
    const sheet = Picture.paint(size, (x, y) => {
      // A soft round spot with its middle at 66% of the width and 36% of the height, to one side
      // of the head at 0.47. There the sheet has 1.37 times its tint; at 11% of the width on the
      // same height the spot is down to 0.37 and the sheet to 0.64. Far away it never falls below
      // 0.22.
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
  // Drawn in units of 640 by 960 whatever the size asked for. The order is sky, sea, sand, car,
  // palm. The sea reaches down to 600, below the wavy upper edge of the sand, so that no sky shows
  // between them.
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
      lean: 7,
      build: 0.84,
    },
    pose: { x: 0.34, y: 0.57, head: 0.3 },
    others: [
      {
        person: {
          look: { ...cast.kai, glasses: 2, mouth: 'happy05' },
          outfit: 'shirt',
          colors: ['#3f98a4'],
          lean: -5,
          mirrored: true,
        },
        pose: { x: 0.68, y: 0.5, head: 0.31 },
      },
    ],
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
    // The light comes in from the left edge and, at 0.7 of the strength, from the right. Both
    // noises depend on y alone, which makes the border of the leak waver down the print without
    // spots across it.
    const leak =
      smooth(0.3, -0.02, x / width - 0.14 * clouds(y / 190, 2, 3, 3)) +
      0.7 * smooth(0.12, 0, 1 - x / width + 0.1 * noise(y / 130, 5));
    // Added and not mixed, so the leak only brightens. On the left it gives up to 0.42 of the
    // orange, on the right about 0.29.
    const lit = plus(at, scale([0.95, 0.3, 0.07], leak * 0.42));
    // Each distance is a share of its own side, so the paper border is wider above and below: 4%
    // is 26 pixels of a width of 640, but 38 of a height of 960.
    const [fx, fy] = [Math.min(x, width - x) / width, Math.min(y, height - y) / width];
    const frame = smooth(0.038, 0.042, Math.min(fx, fy));
    // The border comes last, otherwise the leak would color the paper too.
    return mix([0.86, 0.82, 0.72], lit, frame);
  });
  return picture;
}

/**
 * Built from the back: meadow, lights, a bed of flowers, the person, then a second bed with sparks
 * before her.
 */
async function wildflower(size: Size): Promise<Picture> {
  const pose = { x: 0.47, y: 0.5, head: 0.4 };
  const back = meadow(size, { horizon: 0.42, sun: { across: -0.24, up: 0.24, size: 0.04 }, seed: 6 });
  back.add(
    lights(size, 7, 90, [color('#ff9ac0', 0.7), color('#fff2b0', 0.8), color('#9ab8ff', 0.6)], 0.05, [0.45, 1]),
    0.8,
  );
  // Laid over the lights after they are added, so that the flowers cover them. In the other order
  // the lights would shine through the petals.
  back.over(await flowerBed(size, 46, 0.42));
  // Key light and rim both come from the negative side here, while in the studio they face each
  // other.
  return portrait(size, back, {
    person: {
      look: { ...cast.rosa, hair: 33, hairColor: '#8a4a24', freckles: true, mouth: 'happy01' },
      outfit: 'tee',
      colors: ['#3f7a9a'],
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
    // A function, since portrait decides when and at which size the foreground is drawn. The
    // sparks lie over the flowers.
    front: async (s) =>
      (await flowerBed(s, 9)).over(
        await drifting(s, { seed: 5, count: 34, colors: ['#fff3c4', '#ffe08a'], size: 0.022, shape: 'spark' }),
      ),
    finish: { bloom: 0.5 },
  });
}

/**
 * The rim of each studio cover repeats the hue of its paper, warm before orange and cool before
 * teal, as if the sheet threw light back. Values above 1 are brighter than white.
 */
export const portraitCovers: Record<string, Draw> = {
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
};
