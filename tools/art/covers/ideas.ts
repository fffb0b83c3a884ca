import { color, mix, scale, smooth } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise } from '../../../server/art/kit/random.ts';
import { type ReliefLight, relief } from '../../../server/art/kit/relief.ts';
import { paintCity } from '../../../server/art/scenes/city.ts';
import { paintLand } from '../../../server/art/scenes/land.ts';
import { moon } from '../../../server/art/scenes/places.ts';
import { makeSky } from '../../../server/art/scenes/sky.ts';
import { rooftops } from '../clips/rooftops.ts';
import type { Draw } from './compose.ts';

const view = '0 0 640 960';
const sunlight: ReliefLight = { key: [1.3, 1.22, 1.08], from: [-0.7, -0.5, 0.5], ambient: [0.16, 0.18, 0.26] };

/** A deck chair under a parasol, with the earth for a sun. */
const moonHoliday: Draw = async (size) => {
  const picture = moon(size, { horizon: 0.6, sun: { across: 0.13, up: 0.37, size: 0.14 }, seed: 9 });
  const shadow =
    '<path d="M250 800C330 776 560 770 640 790V830C540 840 330 836 250 800Z" fill="#000" fill-opacity=".72"/>';
  const pole = '<path d="M214 480L262 806" stroke="#e8e4da" stroke-width="11" stroke-linecap="round"/>';
  const sails = ['#e2493a', '#fff4e2', '#e2493a', '#fff4e2', '#e2493a']
    .map((fill, at) => {
      const [from, to] = [34 + at * 68, 34 + (at + 1) * 68];
      return `<path d="M200 452L${from} ${566 - 10 * Math.sin(at)}Q${(from + to) / 2} ${546} ${to} ${566 - 10 * Math.sin(at + 1)}Z" fill="${fill}"/>`;
    })
    .join('');
  const chair = `<path d="M300 806L420 690M520 806L350 700M300 700L372 812" stroke="#b98a5a" stroke-width="12" stroke-linecap="round"/>
    <path d="M286 640C330 690 350 720 392 742C440 760 490 756 548 742L556 764C490 784 430 784 380 764C334 742 306 706 264 656Z" fill="#3a9ad0"/><path d="M300 662C340 706 360 730 398 750L390 766C346 744 316 710 278 670Z" fill="#fff4e2"/>`;
  const drink =
    '<path d="M586 776L594 828H626L634 776Z" fill="#ffb43a"/><path d="M612 780L630 738" stroke="#e2493a" stroke-width="6" stroke-linecap="round"/>';
  picture
    .over(await Picture.fromSvg(shadow, size, view))
    .over(await relief(pole + chair + drink, size, sunlight, { viewBox: view, depth: 0.9 }))
    .over(await relief(sails, size, sunlight, { viewBox: view, depth: 1.2 }));
  return finish(picture, { bloom: 0.35 });
};

const street: Draw = async (size) => {
  const picture = paintCity(size, {
    seed: 21,
    signs: ['#ff3d6a', '#ff9a3d', '#b05bff', '#3de0ff'],
    haze: color('#5a2a5a', 0.8),
    sky: [
      [0, color('#7a3a6a', 0.8)],
      [0.8, color('#0a081c')],
    ],
    horizon: 0.5,
  });
  const cat = `<path d="M300 900C280 830 286 780 316 752C300 720 300 690 306 664L334 690C346 686 362 686 374 690L402 664C408 690 408 720 394 750C424 782 430 836 414 900Z" fill="#15101e"/>
    <path d="M410 890C470 896 500 850 486 800C480 776 500 770 508 788C530 850 490 920 420 908Z" fill="#15101e"/><ellipse cx="336" cy="718" rx="8" ry="10" fill="#ffe27a"/><ellipse cx="372" cy="718" rx="8" ry="10" fill="#ffe27a"/>`;
  const lit = await relief(
    cat,
    size,
    { key: [0.9, 0.3, 0.7], from: [0.8, -0.3, 0.3], ambient: [0.5, 0.4, 0.8], rim: [1.9, 0.6, 1.3] },
    { viewBox: view },
  );
  return finish(picture.over(lit), { bloom: 0.6 });
};

/** Terraces in the morning fog, and one red umbrella. */
const teaGarden: Draw = async (size) => {
  const { height } = size;
  const sun = { across: 0.1, up: 0.2, color: color('#fff0c8', 1.2), size: 0.045, halo: 0.4 };
  const sky = makeSky({
    colors: [
      [0, color('#f2d9a8', 0.9)],
      [0.2, color('#cfe0cc', 0.85)],
      [0.6, color('#8fb8c0', 0.7)],
    ],
    sun,
    clouds: [{ amount: 0.4, lit: color('#fffaf0', 1), shade: color('#c8d4cc', 0.8), seed: 5, streaks: true }],
  });
  const rise = (x: number, z: number) => clouds(x * 0.2 + 4, z * 0.16, 3, 3) * 5 * smooth(1, 9, z) - 1.7 + 0.07 * z;
  const steps = (x: number, z: number) => {
    const level = rise(x, z) * 6;
    const share = level - Math.floor(level);
    return (Math.floor(level) + smooth(0.5, 0.9, share)) / 6;
  };
  const picture = paintLand(size, {
    sky,
    height: (x, z) => {
      const level = rise(x, z) * 6;
      const bush = Math.max(0, Math.sin((level - Math.floor(level)) * Math.PI * 2));
      return steps(x, z) + bush * (0.07 + 0.04 * noise(x * 14, z * 14)) * smooth(0, 3, z + 1);
    },
    ground: (x, z) => mix(color('#2f6a2c'), color('#9cc24a'), 0.25 + 0.7 * noise(x * 14, z * 14)),
    sun: { color: color('#ffe7a8', 2), from: [0.4, 0.5, 0.55] },
    ambient: [0.16, 0.22, 0.24],
    haze: { color: color('#f2ead0', 1), distance: 24 },
    camera: { y: 0.62, horizon: 0.44 },
  });
  const umbrella = `<path d="M404 650V720" stroke="#5a3a2a" stroke-width="5"/><path d="M352 656C356 610 452 610 456 656C440 646 424 648 404 654C384 648 368 646 352 656Z" fill="#e0342a"/><path d="M392 676C392 664 416 664 416 676L422 730H386Z" fill="#f4ead8"/>`;
  picture.over(
    await relief(
      umbrella,
      size,
      { key: [1.1, 1, 0.8], from: [0.4, -0.7, 0.5], ambient: [0.35, 0.36, 0.36] },
      { viewBox: view },
    ),
  );
  picture.map((at, x, y) => {
    const fog =
      smooth(0.42, 0.75, clouds(x / 210, y / 60, 8, 4)) * smooth(0.85, 0.5, y / height) * smooth(0.36, 0.5, y / height);
    return mix(at, [1, 0.96, 0.84], fog * 0.4);
  });
  return finish(picture, { bloom: 0.35 });
};

/** Sailing ships in a bay of silver dust. */
const moonHarbor: Draw = async (size) => {
  const picture = moon(size, { horizon: 0.56, sun: { across: -0.08, up: 0.26, size: 0.2 }, seed: 2, flooded: true });
  const ship = (x: number, y: number, s: number) => `<g transform="translate(${x} ${y}) scale(${s})">
    <path d="M-120 0C-60 16 70 16 136 -14L104 46C60 62 -50 62 -92 44Z" fill="#7a4a34"/><path d="M-118 2C-60 18 70 18 134 -12L130 -2C70 28 -60 28 -114 12Z" fill="#e8c98a"/>
    <path d="M-44 6V-210M34 4V-244M92 -4V-170" stroke="#5a3a2c" stroke-width="7"/>
    <path d="M-90 -196C-30 -186 -10 -186 0 -196L6 -120C-24 -104 -64 -104 -96 -116ZM-98 -106C-60 -94 -20 -94 8 -108L12 -26C-30 -10 -70 -12 -106 -24Z" fill="#f4f0e8"/>
    <path d="M-8 -230C24 -220 56 -220 80 -232L86 -140C50 -124 20 -126 -12 -138ZM-14 -126C20 -114 54 -114 90 -130L94 -34C56 -18 20 -18 -18 -32Z" fill="#fffaf0"/>
    <path d="M62 -156C86 -150 104 -150 122 -158L128 -60C104 -50 84 -50 60 -58Z" fill="#ece6dc"/><path d="M34 -244L70 -254L34 -262Z" fill="#e0483a"/></g>`;
  const [far, near] = [ship(470, 560, 0.5), ship(230, 690, 1.05)];
  const fleet = await relief(far + near, size, sunlight, { viewBox: view, depth: 0.9 });
  const below = await relief(
    `<g transform="translate(0 1186) scale(1 -1)">${far}</g><g transform="translate(0 1484) scale(1 -1)">${near}</g>`,
    size,
    sunlight,
    { viewBox: view },
  );
  // Their reflections tremble.
  const broken = new Picture(size.width, size.height);
  for (let y = 0; y < size.height; y++) {
    const shift = Math.round(7 * (noise(y / 5, 3) - 0.5));
    for (let x = 8; x < size.width - 8; x++) {
      const from = (y * size.width + x + shift) * 4;
      broken.data.set(below.data.subarray(from, from + 4), (y * size.width + x) * 4);
    }
  }
  picture.over(broken, 0.5).over(fleet);
  return finish(picture, { bloom: 0.35 });
};

/** The whale above the roofs, cut to a wide picture. */
const oneLineFilm: Draw = async (size) => {
  const tall = { width: size.width, height: Math.round(size.width * 1.5) };
  const scene = await (await rooftops(tall))(1);
  const from = Math.round(tall.height * 0.305) * tall.width * 4;
  const wide = new Picture(size.width, size.height, scene.data.slice(from, from + size.width * size.height * 4));
  return finish(wide, { bloom: 0.45, exposure: 1.1 });
};

const fromTheFuture = (size: Size) =>
  finish(
    paintCity(size, {
      seed: 40,
      signs: ['#3dffd0', '#3de0ff', '#ffffff'],
      haze: color('#2a6a7a', 0.8),
      sky: [
        [0, color('#4a9aa0', 0.8)],
        [0.8, scale(color('#0a2030'), 1)],
      ],
    }),
    { bloom: 0.6 },
  );

export const ideas: Record<string, Draw> = {
  'inspiration/moon-holiday': moonHoliday,
  'inspiration/street': street,
  'samples/tea-garden': teaGarden,
  'samples/moon-harbor': moonHarbor,
  'banners/one-line-film': oneLineFilm,
  'banners/from-the-future': fromTheFuture,
};
