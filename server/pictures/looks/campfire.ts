import { scale } from '../../art/kit/color.ts';
import { defocus } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { fire } from '../../art/scenes/fire.ts';
import { drifting } from '../../art/scenes/things.ts';
import { afar } from '../places/afar.ts';
import { backdrop } from '../places/backdrop.ts';
import { roomBeside, type Stand, stood } from '../places/beside.ts';
import type { People } from '../places/frame.ts';
import { at, somebodyAt } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';
import { Refusal } from '../refusal.ts';

/** It burns behind the people, where most is seen of it: there its light comes from, too. A shoulder may hide its foot. */
function hearthOf(size: Size, people: People, isMirrored = false): Stand {
  // Behind a print it would burn that.
  if (!people.mask.some((cover) => cover > 0.5)) throw new Refusal('Choose a closer photo that shows the face.');
  const side = isMirrored ? 1 : -1;
  const [lit, other] = [roomBeside(size, people, side, 0.09), roomBeside(size, people, -side as 1 | -1, 0.09)];
  const { x, open } = other.open > lit.open * 1.12 ? other : lit;
  const tall = 0.36 * size.height;
  return { x, tall, foot: Math.min(0.9 * size.height, Math.max(0.62 * size.height, open + 0.2 * tall)) };
}

/** How tall a fire is painted. It's out of focus, so that is enough for every size. */
const painted = 150;

/** Flames out of focus, from white in the middle to a deep orange. */
function flames(size: Size, stand: Stand, time: number): Picture {
  const [wide, high] = [painted * 1.3, painted * 1.5];
  const burning = Picture.paint({ width: wide, height: high }, (x, y) => {
    const [red, green, blue] = fire((0.36 * (x - wide / 2)) / painted, (0.36 * (high * 0.86 - y)) / painted, time);
    return [red, green * 0.72, blue * 0.5];
  });
  return stood(size, defocus(burning, painted * 0.05), stand, { tall: painted, foot: high * 0.86 });
}

const near = ({ x: middle, foot, tall }: Stand, x: number, y: number, reach: number) =>
  Math.exp(-((Math.hypot(x - middle, (foot - tall * 0.25 - y) * 1.15) / (tall * reach)) ** 2));

/** Draws something around the fire, where there are people at it. */
const atHearth =
  (draw: (size: Size, hearth: Stand, isMirrored?: boolean) => Promise<Picture> | Picture): Layer['draw'] =>
  async (size, people, isMirrored) =>
    people ? draw(size, hearthOf(size, people, isMirrored), isMirrored) : new Picture(size.width, size.height);

export const campfire = somebodyAt((turn) => {
  const seed = 2 + turn.turn + 4 * turn.round;
  const season = at(turn, ['summer', 'autumn', 'spring', 'autumn'] as const);
  const woods = afar({ place: 'forest', hour: 'night', season }, seed);
  const litWoods: Layer = {
    draw: atHearth(async (size, hearth, isMirrored) => {
      const lit = (await backdrop(woods, size, isMirrored)).map(([r, g, b]) => [9 * r, 3 * g, 0.5 * b]);
      const cover = new Float32Array(size.width * size.height);
      for (let to = 0; to < cover.length; to++)
        cover[to] = 0.85 * near(hearth, to % size.width, Math.floor(to / size.width), 1.5);
      return lit.mask(cover);
    }),
  };
  const burning: Layer = {
    isLight: true,
    draw: atHearth((size, hearth) => {
      const halo = Picture.paint(size, (x, y) => scale([1, 0.32, 0.06], 0.35 * near(hearth, x, y, 0.9)));
      return halo.add(flames(size, hearth, seed * 0.37), 1.1);
    }),
  };
  const sparks: Layer = {
    isLight: true,
    draw: (size) => drifting(size, { seed, count: 40, colors: ['#ffb04a', '#ff7a2a'], size: 0.01, shape: 'spark' }),
  };
  return {
    ...woods,
    light: {
      key: [1.5, 0.86, 0.46],
      from: [-0.5, 0.15, 0.6],
      around: [0.2, 0.21, 0.3],
      rim: [2.2, 1, 0.4],
      level: 0.84,
    },
    behind: [litWoods, burning, sparks],
    aside: 0.2,
    wrap: 0.3,
    finish: { bloom: 0.5, exposure: 1.1 },
  };
});
