/*
 * Draws single pictures for ideas, samples and banners, mostly by reusing scenes made elsewhere: a
 * view with objects set before it, one moment of a clip, or a painted city. The objects are SVG
 * drawings given form by `relief` and laid over the view before `finish` treats everything
 * together. The table at the end maps each path-like key to its function.
 */
import { color, scale } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { type ReliefLight, relief } from '../../../server/art/kit/relief.ts';
import { paintCity } from '../../../server/art/scenes/city.ts';
import { viewed } from '../../../server/pictures/places/views.ts';
import { moonHarbor } from '../clips/moon-harbor.ts';
import { rooftops } from '../clips/rooftops.ts';
import { teaGarden } from '../clips/tea-garden.ts';
import type { Draw } from './compose.ts';

/**
 * Shared by the flat and the relief drawings, so that the shadow and the objects standing in it
 * line up at any size of the same proportions.
 */
const view = '0 0 640 960';
const sunlight: ReliefLight = { key: [1.3, 1.22, 1.08], from: [-0.7, -0.5, 0.5], ambient: [0.16, 0.18, 0.26] };

/** A deck chair under a parasol, with the earth for a sun. */
const moonHoliday: Draw = async (size) => {
  const picture = await viewed({ view: 'moon-day-1' }, size, true);
  const shadow =
    '<path d="M250 800C330 776 560 770 640 790V830C540 840 330 836 250 800Z" fill="#000" fill-opacity=".72"/>';
  const pole = '<path d="M214 480L262 806" stroke="#e8e4da" stroke-width="11" stroke-linecap="round"/>';
  const sails = ['#e2493a', '#fff4e2', '#e2493a', '#fff4e2', '#e2493a']
    .map((fill, at) => {
      // Five panels of 68 units fan out from one tip, spanning 34 to 374. Each right corner uses
      // the same sine as the next left one, so the seams meet: panels 0 and 1 share the point at x
      // = 102, y about 557.6.
      const [from, to] = [34 + at * 68, 34 + (at + 1) * 68];
      return `<path d="M200 452L${from} ${566 - 10 * Math.sin(at)}Q${(from + to) / 2} ${546} ${to} ${566 - 10 * Math.sin(at + 1)}Z" fill="${fill}"/>`;
    })
    .join('');
  const chair = `<path d="M300 806L420 690M520 806L350 700M300 700L372 812" stroke="#b98a5a" stroke-width="12" stroke-linecap="round"/>
    <path d="M286 640C330 690 350 720 392 742C440 760 490 756 548 742L556 764C490 784 430 784 380 764C334 742 306 706 264 656Z" fill="#3a9ad0"/><path d="M300 662C340 706 360 730 398 750L390 766C346 744 316 710 278 670Z" fill="#fff4e2"/>`;
  const drink =
    '<path d="M586 776L594 828H626L634 776Z" fill="#ffb43a"/><path d="M612 780L630 738" stroke="#e2493a" stroke-width="6" stroke-linecap="round"/>';
  // The shadow lies flat on the ground below everything. The sails come last because they must
  // hide the top of the pole.
  picture
    .over(await Picture.fromSvg(shadow, size, view))
    .over(await relief(pole + chair + drink, size, sunlight, { viewBox: view, depth: 0.9 }))
    .over(await relief(sails, size, sunlight, { viewBox: view, depth: 1.2 }));
  return finish(picture, { bloom: 0.35 });
};

const street: Draw = async (size) => {
  const picture = await viewed({ view: 'neon-5' }, size, false);
  const cat = `<path d="M300 900C280 830 286 780 316 752C300 720 300 690 306 664L334 690C346 686 362 686 374 690L402 664C408 690 408 720 394 750C424 782 430 836 414 900Z" fill="#15101e"/>
    <path d="M410 890C470 896 500 850 486 800C480 776 500 770 508 788C530 850 490 920 420 908Z" fill="#15101e"/><ellipse cx="336" cy="718" rx="8" ry="10" fill="#ffe27a"/><ellipse cx="372" cy="718" rx="8" ry="10" fill="#ffe27a"/>`;
  // The cat is almost black, so the colored lights, above all the bright rim, have to set it off
  // from the street.
  const lit = await relief(
    cat,
    size,
    { key: [0.9, 0.3, 0.7], from: [0.8, -0.3, 0.3], ambient: [0.5, 0.4, 0.8], rim: [1.9, 0.6, 1.3] },
    { viewBox: view },
  );
  return finish(picture.over(lit), { bloom: 0.6 });
};

/** The whale above the roofs, cut to a wide picture. */
const oneLineFilm: Draw = async (size) => {
  // The clip is rendered at its upright 2 to 3 proportions in the banner's width, then a strip is
  // cut out without scaling.
  const tall = { width: size.width, height: Math.round(size.width * 1.5) };
  const scene = await (await rooftops(tall))(1);
  // Rounding to a whole row before multiplying keeps the cut at the left border; otherwise the
  // picture would shift sideways. At a width of 1200 the frame is 1800 high and the strip starts
  // at row 549, which leaves 1251 rows as the greatest banner height.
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

/**
 * A clip's `scene` first prepares for a size and then yields a function of time; the samples take
 * its value at 0.
 */
export const ideas: Record<string, Draw> = {
  'inspiration/moon-holiday': moonHoliday,
  'inspiration/street': street,
  'samples/tea-garden': async (size) => (await teaGarden.scene(size))(0),
  'samples/moon-harbor': async (size) => (await moonHarbor.scene(size))(0),
  'banners/one-line-film': oneLineFilm,
  'banners/from-the-future': fromTheFuture,
};
