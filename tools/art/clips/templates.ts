/*
 * Holds short films, each made in two stages. A scene first does the slow work once for a size:
 * the background, the actor with its light, the random places of bubbles or stars. It then gives
 * back a function that composes one frame from the second alone, so frames need no memory of each
 * other. A frame usually starts from the background, embeds the figure, lays moving things behind
 * or before it, and goes through finish last. The table at the end gives the films their names.
 */
import { blur, blurPlane } from '../../../server/art/kit/blur.ts';
import { type Color, color, mix, plus, scale, smooth } from '../../../server/art/kit/color.ts';
import { colorAt, embed } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, seeded } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Lighting, Person } from '../../../server/art/people/person.ts';
import { cloudBank } from '../../../server/art/scenes/cumulus.ts';
import { caustic, water } from '../../../server/art/scenes/deep.ts';
import { mirrored } from '../../../server/art/scenes/land.ts';
import { makeSky } from '../../../server/art/scenes/sky.ts';
import { drifting, forest } from '../../../server/art/scenes/things.ts';
import { viewed } from '../../../server/pictures/places/views.ts';
import { placeIn } from '../covers/compose.ts';
import { actor, blinks } from './actor.ts';
import type { Film } from './film.ts';
import { textToVideo } from './rooftops.ts';

const quiet = { grain: 0.007 };
/**
 * SVG parts that use this box are drawn in units of 640 by 960, whatever the size of the picture
 * in pixels.
 */
const view = '0 0 640 960';
/** Goes round once in so many seconds, from -1 to 1. */
const wave = (second: number, round: number, from = 0) => Math.sin(((second + from) / round) * 2 * Math.PI);

const warm: Lighting = {
  key: { color: [0.95, 0.66, 0.44], from: [0.72, -0.3, 0.5] },
  sky: [0.48, 0.36, 0.42],
  ground: [0.34, 0.24, 0.18],
  rim: { color: [3, 1.8, 0.9], from: [0.85, -0.5, 0], width: 12 },
};

/** A print on a table from which a woman leans out. */
const livingPhoto: Film = {
  seconds: 4,
  mood: { chord: [146.8, 185, 220, 293.7], air: 0.05, bells: 1 },
  scene: async (size) => {
    const { width, height } = size;
    const table = Picture.paint(size, (x, y) => {
      const grain = clouds(x / 260, y / 12, 3, 5);
      // The light is strongest, 1.1, up on the left. The far corner is about 1.03 away, which
      // leaves 1.1 - 0.92 = 0.18, so the factor does not fall below zero.
      const spot = 1.1 - 0.9 * Math.hypot(x / width - 0.3, y / height - 0.25);
      return scale(mix(color('#5a3440'), color('#b07a66'), grain), 0.62 * spot);
    });
    const frame = await Picture.fromSvg(
      '<rect x="70" y="212" width="500" height="620" rx="6" fill="#f8f3ea"/>',
      size,
      view,
    );
    const shadow = blur(
      await Picture.fromSvg('<rect x="82" y="232" width="508" height="628" rx="8" fill="#000"/>', size, view),
      width * 0.035,
    );
    table.over(shadow, 0.75).over(frame.map((at, x, y) => scale(at, 0.78 + 0.1 * clouds(x / 90, y / 90, 2, 3))));
    const inner = await Picture.fromSvg('<rect x="94" y="236" width="452" height="500" fill="#fff"/>', size, view);
    const hole = inner.coverage();
    const back = await viewed({ view: 'meadow-dusk-2-near' }, size, false);
    const person: Person = {
      look: { ...cast.mia, hair: 33, hairColor: '#7a3a1e', mouth: 'happy05' },
      outfit: 'shirt',
      colors: ['#5f93ad'],
      lean: 2,
      build: 0.86,
    };
    const play = actor(person, size, placeIn(size, { x: 0.48, y: 0.42, head: 0.44 }), warm);
    // Her head may leave the print, her shoulders stay in it.
    const free = await Picture.fromSvg('<path d="M0 0H640V520H546V736H94V520H0Z" fill="#fff"/>', size, view);
    // The shape has the full width down to 520, then only 94 to 546, which is the inside of the
    // print, and stops at 736, where the lower white border begins. The slight blur softens the
    // cut.
    const open = blurPlane(free.coverage(), width, height, 1.5);
    // From here on the table is the finished background; a frame must work on a copy, or its
    // figure and petals would stay for the next one.
    table.over(back.copy().mask(hole));
    return async (second) => {
      const picture = table.copy();
      const figure = (await play({ sway: 3 * wave(second, 4), isBlinking: blinks(second, 0.9, 2.7) }))
        .copy()
        .mask(open);
      const shade = blurPlane(figure.coverage(), width, height, 9);
      // Reads the blurred cover 12 rows higher and 8 columns to the left, so the shadow falls down
      // and to the right and takes away up to 35% of the light. The index is held at 0 for the
      // first rows. This has to come before embed, or the shadow would darken the figure itself.
      picture.map((at, x, y) => scale(at, 1 - 0.35 * (shade[Math.max(0, (y - 12) * width + x - 8)] ?? 0)));
      embed(picture, figure, 0.25);
      picture.over(
        await drifting(size, {
          seed: 14,
          count: 46,
          colors: ['#ffe9b8', '#ffd08a', '#fff6e0'],
          size: 0.045,
          shape: 'petal',
          time: second,
          wind: [0.125, -0.125],
        }),
      );
      return finish(picture, { bloom: 0.4, ...quiet });
    };
  },
};

/** A place that comes closer. */
function nearer(place: Picture, by: number): Picture {
  // Each pixel reads from a point nearer to the middle. With a width of 640 and by = 2, column 0
  // reads column 320 - 320 / 2 = 160. Below 1 it would read outside the place, so callers start at
  // 1.02.
  const { width, height } = place;
  const [x, y] = [width / 2, height / 2];
  return Picture.paint(place, (column, row) => colorAt(place, x + (column - x) / by, y + (row - y) / by));
}

/** Clouds that pass close by. */
const nearClouds = (size: Size) =>
  blur(
    cloudBank(size, {
      seed: 77,
      top: 0.78,
      heap: 0.3,
      lit: color('#fff4ea', 1.08),
      shade: color('#7a66aa', 0.62),
      sun: [0.55, -0.55, 0.35],
    }),
    size.width * 0.05,
  );

const cloudFlight: Film = {
  seconds: 4,
  mood: { chord: [110, 164.8, 220, 329.6], air: 0.2 },
  scene: async (size) => {
    const person: Person = {
      look: { ...cast.kai, hair: 20, mouth: 'happy05' },
      outfit: 'coat',
      colors: ['#c4472e', '#f0e2c8'],
      hat: 'band',
      hatColors: ['#3a2a2a'],
      lean: 8,
    };
    const light: Lighting = {
      key: { color: [0.98, 0.66, 0.54], from: [0.7, -0.4, 0.5] },
      sky: [0.44, 0.4, 0.6],
      ground: [0.5, 0.42, 0.54],
      rim: { color: [3, 1.8, 1.2], from: [0.85, -0.5, 0], width: 12 },
    };
    const play = actor(person, size, placeIn(size, { x: 0.46, y: 0.45, head: 0.33 }), light);
    const soft = nearClouds(size);
    const sky = await viewed({ view: 'clouds-dusk-1-near' }, size, false);
    const { width, height } = size;
    return async (second) => {
      const picture = nearer(sky, 1.02 + 0.006 * second);
      // Rounded to whole rows, since the shift below is done by moving a block of numbers. At a
      // height of 960 the figure goes up and down by at most 12 rows.
      const rise = Math.round(wave(second, 4) * height * 0.012);
      const figure = await play({ sway: 2 * wave(second, 2), isBlinking: blinks(second, 1.9) });
      const lifted = new Picture(width, height);
      // Four numbers to a pixel, so this is the shift in the flat data. A positive one writes the
      // figure further down and drops its last rows; a negative one skips its first rows and
      // writes from the start. Without the cut at the end, set would throw because the data no
      // longer fits.
      const by = rise * width * 4;
      lifted.data.set(
        by >= 0 ? figure.data.subarray(0, figure.data.length - by) : figure.data.subarray(-by),
        Math.max(0, by),
      );
      embed(picture, lifted, 0.5);
      const wind = Array.from({ length: 16 }, (_, at) => {
        // A streak runs left from 900 to -500 and then starts again. Both ends lie outside the 640
        // units of the view, even for the longest streak of 206, so the jump is not seen. Streak 0
        // is at 900 - 700 = 200 after one second.
        const x = 900 - ((second * 700 + at * 137) % 1400);
        const y = 70 + ((at * 197) % 800);
        return `<path d="M${x} ${y}h${70 + (at % 5) * 34}" stroke="#fff" stroke-opacity="${0.2 + 0.06 * (at % 4)}" stroke-width="${1.6 + (at % 3)}" stroke-linecap="round"/>`;
      }).join('');
      const veil = new Picture(width, height);
      const shift = Math.round(((second * 0.25) % 1) * width);
      for (let y = 0; y < height; y++) {
        for (let x = 0; x < width; x++) {
          const from = (y * width + ((x + shift) % width)) * 4;
          // The veil slides sideways and wraps round once in 4 seconds. The left and right edges
          // of the cloud picture do not match, so it fades to nothing at both, and no hard line
          // crosses the frame where they meet.
          const seam = smooth(0, 0.16, ((x + shift) % width) / width) * smooth(1, 0.84, ((x + shift) % width) / width);
          for (let part = 0; part < 4; part++)
            veil.data[(y * width + x) * 4 + part] = (soft.data[from + part] as number) * seam;
        }
      }
      picture.over(veil, 0.92).over(await Picture.fromSvg(wind, size, view));
      return finish(picture, { bloom: 0.5, ...quiet });
    };
  },
};

/** She rides through a street at night; lamps pass her. */
const nightDrive: Film = {
  seconds: 3.5,
  mood: { chord: [82.4, 123.5, 196, 246.9], air: 0.14 },
  scene: async (size) => {
    const person: Person = {
      look: { ...cast.yuki, hair: 13, hairColor: '#2a1c2c', mouth: 'happy02', lips: '#c02a4a' },
      outfit: 'coat',
      colors: ['#3a2a3a', '#e8c9a0'],
      hat: 'phones',
      hatColors: ['#e8e2da', '#e8e2da', '#d8502f'],
      lean: -3,
      build: 0.88,
    };
    const at = placeIn(size, { x: 0.47, y: 0.46, head: 0.36 });
    const plain: Lighting = {
      key: { color: [0.5, 0.44, 0.6], from: [0, -0.4, 0.9] },
      sky: [0.22, 0.2, 0.34],
      ground: [0.16, 0.12, 0.22],
    };
    // An actor gets its light when it is made, so a change of light takes two actors. They share
    // the person, the place and later the same moment, which lets the two drawings be mixed pixel
    // by pixel.
    const pink = actor(person, size, at, {
      ...plain,
      key: { color: [1.1, 0.24, 0.6], from: [-0.85, -0.2, 0.45] },
      rim: { color: [2.6, 0.6, 1.5], from: [-0.9, -0.3, 0], width: 10 },
    });
    const blue = actor(person, size, at, {
      ...plain,
      key: { color: [0.1, 0.62, 0.95], from: [0.85, -0.2, 0.45] },
      rim: { color: [0.4, 1.9, 2.7], from: [0.9, -0.3, 0], width: 10 },
    });
    const street = await viewed({ view: 'neon-5-near' }, size, false);
    return async (second) => {
      const picture = nearer(street, 1.02 + 0.07 * second);
      const moment = { sway: 1.5 * wave(second, 3.5), isBlinking: blinks(second, 1.4) };
      // Two rounds in the film: at 0.44 seconds the share is 1 and only the pink light is left, at
      // 1.31 seconds it is 0 and only the blue one.
      const share = 0.5 + 0.5 * wave(second, 1.75);
      const figure = (await pink(moment)).copy();
      const other = await blue(moment);
      for (let part = 0; part < figure.data.length; part++)
        figure.data[part] = (figure.data[part] as number) * share + (other.data[part] as number) * (1 - share);
      embed(picture, figure, 0.3);
      return finish(picture, { bloom: 0.6, exposure: 1.1, ...quiet });
    };
  },
};

const firstSnow: Film = {
  seconds: 4,
  mood: { chord: [164.8, 207.7, 246.9, 329.6], air: 0.05, bells: 3 },
  scene: async (size) => {
    const { width, height } = size;
    const stage = await viewed({ view: 'city-night-winter-1-near' }, size, false);
    const play = actor(
      {
        look: { ...cast.nia, mouth: 'happy05' },
        outfit: 'sweater',
        colors: ['#b83a34'],
        hat: 'beanie',
        hatColors: ['#f0e6d8', '#d8c8b4'],
        lean: -6,
        build: 0.7,
      },
      size,
      placeIn(size, { x: 0.42, y: 0.6, head: 0.3 }),
      {
        key: { color: [0.82, 0.84, 0.95], from: [-0.4, -0.75, 0.5] },
        sky: [0.42, 0.48, 0.62],
        ground: [0.4, 0.42, 0.5],
        rim: { color: [2, 1.5, 1.1], from: [0.8, -0.5, 0], width: 10 },
      },
    );
    return async (second) => {
      const picture = stage.copy();
      embed(picture, await play({ sway: 2 * wave(second, 4), isBlinking: blinks(second, 1.2, 3.1) }), 0.35);
      // One breath takes 2 seconds and this runs from 0 to 1 within it.
      const breath = (second % 2) / 2;
      picture.map((at, x, y) => {
        // The puff starts at 0.58 across and 0.69 down, then drifts to the right and slightly up
        // while it widens. Half way it is centered at 0.68 and 0.665. The sine below is 0 at both
        // ends of a breath, so the jump back to the start does not show.
        const [u, v] = [x / width - 0.58 - 0.2 * breath, y / height - 0.69 + 0.05 * breath];
        const puff =
          Math.exp(-((u / (0.05 + 0.16 * breath)) ** 2 + (v / (0.02 + 0.06 * breath)) ** 2)) *
          Math.sin(Math.PI * breath);
        return mix(at, [0.95, 0.97, 1], puff * 0.5 * smooth(0.2, 0.7, clouds(x / 40 - second, y / 40, 3, 4)));
      });
      picture.over(
        await drifting(size, {
          seed: 2,
          count: 240,
          colors: ['#ffffff'],
          size: 0.045,
          shape: 'snow',
          time: second,
          wind: [0.045, 0.17],
        }),
      );
      return finish(picture, { bloom: 0.4, ...quiet });
    };
  },
};

const petalStorm: Film = {
  seconds: 4,
  mood: { chord: [146.8, 196, 246.9, 293.7], air: 0.09, bells: 2 },
  scene: async (size) => {
    const stage = await viewed({ view: 'petals-dusk-1-near' }, size, false);
    const play = actor(
      {
        look: cast.olga,
        outfit: 'shirt',
        colors: ['#e2587e'],
        lean: 4,
        build: 0.86,
      },
      size,
      placeIn(size, { x: 0.47, y: 0.48, head: 0.37 }),
      {
        key: { color: [0.98, 0.78, 0.72], from: [-0.5, -0.65, 0.55] },
        sky: [0.46, 0.36, 0.42],
        ground: [0.4, 0.28, 0.34],
        rim: { color: [2.2, 1.3, 1.4], from: [0.75, -0.65, 0], width: 11 },
      },
    );
    return async (second) => {
      const picture = stage.copy();
      // These smaller petals go behind the figure; the larger ones, laid on after embed, blow past
      // in front with a stronger wind, which gives depth.
      picture.over(
        await drifting(size, {
          seed: 3,
          count: 110,
          colors: ['#ffc4d6', '#ff9fbf'],
          size: 0.04,
          shape: 'petal',
          time: second,
          wind: [0.3, 0.1],
        }),
      );
      embed(picture, await play({ sway: 3 * wave(second, 4), isBlinking: second > 1.2 && second < 2.2 }), 0.35);
      picture.over(
        await drifting(size, {
          seed: 12,
          count: 90,
          colors: ['#ffd3e0', '#ffb3cd', '#ff94b8'],
          size: 0.07,
          shape: 'petal',
          time: second,
          wind: [0.42, 0.16],
        }),
      );
      return finish(picture, { bloom: 0.4, ...quiet });
    };
  },
};

export const sunlitWater = (size: Size, second: number) =>
  Picture.paint(size, (x, y) => water(x / size.width, y / size.height, second * 0.5, size.height / size.width));

const tidalLight: Film = {
  seconds: 4,
  mood: { chord: [98, 146.8, 220, 293.7], air: 0.16, bells: 1 },
  scene: async (size) => {
    const { height } = size;
    const play = actor(
      {
        look: { ...cast.ada, hair: 33, hairColor: '#2a2a3a', eyes: 19, mouth: 'happy03' },
        outfit: 'dress',
        colors: ['#ff9a6a'],
        lean: -8,
        mirrored: true,
        build: 0.86,
      },
      size,
      placeIn(size, { x: 0.53, y: 0.5, head: 0.36 }),
      {
        key: { color: [0.85, 0.98, 0.95], from: [-0.2, -0.6, 0.75] },
        sky: [0.34, 0.5, 0.6],
        ground: [0.06, 0.18, 0.34],
        rim: { color: [0.7, 2, 2.2], from: [0.2, -0.95, 0], width: 10 },
      },
    );
    const random = seeded(8);
    // Drawn once for all frames, so a bubble keeps its place, size and speed. The cube makes small
    // ones common: a random number of 0.5 gives a radius of 2 + 0.125 * 15 = 3.9, while the
    // largest come close to 17.
    const bubbles = Array.from(
      { length: 40 },
      () => [random() * 640, random() * 1000, 2 + random() ** 3 * 15, 1 + Math.floor(random() * 2)] as const,
    );
    return async (second) => {
      const picture = sunlitWater(size, second);
      const figure = (await play({ sway: 3 * wave(second, 4) })).copy();
      // Adds ripples of light to the figure only, as they are weighted with its cover, and lets
      // them fade towards the bottom. The map changes the figure in place, hence the copy above.
      figure.map((at, x, y, cover) =>
        plus(at, scale(at, caustic(x * 1.3, y * 1.3, second * 0.3) * 0.6 * cover * smooth(1, 0.3, y / height))),
      );
      embed(picture, figure, 0.3);
      const rising = bubbles
        .map(([x, y, r, speed]) => {
          // The remainder is taken twice because % keeps the minus sign. From y = 100 at second 2
          // with speed 1 it is -400, then 600, then 580 after the 20 are taken off. The range from
          // -20 to 980 hides even the largest bubble when it jumps from top to bottom.
          const up = ((((y - second * 250 * speed) % 1000) + 1000) % 1000) - 20;
          const aside = x + 8 * Math.sin(second * 3.14 + x);
          return `<circle cx="${aside}" cy="${up}" r="${r}" fill="#bff4ff" fill-opacity=".14" stroke="#e6fdff" stroke-opacity=".75" stroke-width="${0.6 + r / 12}"/>`;
        })
        .join('');
      picture.over(await Picture.fromSvg(rising, size, view));
      return finish(picture, { bloom: 0.5, exposure: 1.15, saturation: 1.1, ...quiet });
    };
  },
};

/** A lake below falling stars. */
export async function starryLake(size: Size): Promise<(second: number) => Promise<Picture>> {
  const { width, height } = size;
  const horizon = 0.7;
  const band = (across: number, up: number, found: Color): Color => {
    // The distance from the middle of a slanted band of light, in units of its width. The middle
    // is at across 0 for up = 0.35 and at about -0.15 for up = 0.7; the clouds bend it so that the
    // edge is not straight.
    const far = Math.abs((across + 0.42 * (up - 0.35)) / 0.17 + (clouds(across * 5, up * 5, 3, 4) - 0.5) * 1.6);
    const dust = clouds(across * 9 + 3, up * 9, 8, 5);
    const milk = Math.exp(-far * far) * (0.25 + 0.9 * dust) * smooth(0.02, 0.16, up);
    return plus(plus(found, scale(color('#8a7ae0'), milk * 0.55)), scale(color('#ffb0a0'), milk * milk * 0.5));
  };
  const sky = makeSky({
    colors: [
      [0, color('#3a5a9a', 0.55)],
      [0.16, color('#1c2a66', 0.5)],
      [0.7, color('#070a24', 0.5)],
    ],
    stars: 1,
    extra: band,
  });
  // Both directions are measured in picture heights, so the sky is not stretched in a wide or
  // narrow picture. Below the horizon up is held at 0; the lake covers that part later.
  const base = Picture.paint(size, (x, y) => sky((x - width / 2) / height, Math.max(0, horizon - y / height)));
  base.over(
    await Picture.fromSvg(forest(size, { seed: 15, foot: horizon, tall: 0.13, count: 34, color: '#0a1230' }), size),
  );
  // Marks the water with 1 from the first whole row at the horizon down to the end; at a height of
  // 960 that is row 672. Above it the mask stays 0.
  const wet = new Float32Array(width * height).fill(1, Math.ceil(horizon * height) * width);
  const random = seeded(6);
  const falls = Array.from(
    { length: 13 },
    (_, at) => [0.1 + random() * 1, random() * 0.36, (at / 13) * 4, 0.14 + 0.2 * random()] as const,
  );
  return async (second) => {
    const dry = base.copy();
    const streaks = falls
      .map(([x, y, start, long]) => {
        // A star falls for 0.75 seconds out of every 4, and the starts are spread evenly over the
        // 4 seconds. Adding 4 keeps the remainder from going negative before the first start. A
        // star that starts at 2 has the age 0.5 at second 2.375.
        const age = ((second - start + 4) % 4) / 0.75;
        if (age > 1) return '';
        // The tail stays at the start until the trail is 0.7 long and then follows the head: at
        // age 0.5 they are at 0 and 0.7, at age 1 at 0.7 and 1.4.
        const [head, tail] = [age * 1.4, Math.max(0, age * 1.4 - 0.7)];
        const at = (share: number, aside = 0) =>
          `${(x - share * long) * 640 + aside} ${(y + share * long * 0.5) * 960 + aside}`;
        const shine = Math.sin(Math.PI * age);
        // Thin and faint where it comes from.
        return [0, 0.25, 0.5, 0.75]
          .map((from) => {
            // The four wedges begin at different points but all end at the head, so they overlap
            // there and the trail grows brighter towards it.
            const begin = tail + (head - tail) * from;
            return `<path d="M${at(begin)}L${at(head, 1.2)}L${at(head, -1.2)}Z" fill="#dfe8ff" fill-opacity="${0.4 * shine}"/>`;
          })
          .join('');
      })
      .join('');
    const lit = await Picture.fromSvg(streaks, size, view);
    // The stars are added before the lake is mirrored, so they show in the water as well. The
    // blurred copy gives them a glow.
    dry.add(lit, 2).add(blur(lit, width * 0.01), 2.4);
    return mirrored(dry, wet, horizon * height, { time: second * 0.4, ripples: 0.5 });
  };
}

const starfall: Film = {
  seconds: 4,
  still: 1,
  mood: { chord: [130.8, 155.6, 196, 261.6], air: 0.04, bells: 3 },
  scene: async (size) => {
    const lake = await starryLake(size);
    const play = actor(
      {
        look: { ...cast.leo, hair: 4, hairColor: '#a8702f', mouth: 'happy01', eyes: 21 },
        outfit: 'hoodie',
        colors: ['#3f5fae', '#2f4a8e', '#f0ece4'],
        lean: -9,
      },
      size,
      placeIn(size, { x: 0.36, y: 0.72, head: 0.25 }),
      {
        key: { color: [0.5, 0.56, 0.95], from: [0.5, -0.75, 0.4] },
        sky: [0.24, 0.26, 0.5],
        ground: [0.1, 0.12, 0.28],
        rim: { color: [1.3, 1.5, 2.8], from: [0.6, -0.8, 0], width: 12 },
      },
    );
    return async (second) => {
      // The lake comes back without finish, so that is done here once for lake and figure
      // together. The figure is embedded after the mirroring and has no reflection.
      const picture = await lake(second);
      embed(picture, await play({ sway: 1.5 * wave(second, 4), isBlinking: blinks(second, 2.3) }), 0.3);
      return finish(picture, { bloom: 0.5, exposure: 1.2, ...quiet });
    };
  },
};

export const templateFilms: Record<string, Film> = {
  'text-to-video': textToVideo,
  'living-photo': livingPhoto,
  'cloud-flight': cloudFlight,
  'night-drive': nightDrive,
  'first-snow': firstSnow,
  'petal-storm': petalStorm,
  'tidal-light': tidalLight,
  starfall,
};
