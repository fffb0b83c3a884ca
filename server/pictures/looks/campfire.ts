import { clamp, scale, smooth } from '../../art/kit/color.ts';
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

/** Where it burns: on the ground behind people, all of it in the picture and seen beside them. Behind wide groups it only glows. */
function hearthOf(size: Size, people: People, isMirrored = false): Stand & { isHidden: boolean } {
  // Behind a print it would burn that.
  if (!people.mask.some((cover) => cover > 0.5))
    throw new Refusal('Choose a close photo that shows the face from the front.');
  const side = isMirrored ? 1 : -1;
  const [lit, other] = [roomBeside(size, people, side, 0.09), roomBeside(size, people, -side as 1 | -1, 0.09)];
  const { x, open } = other.open > lit.open * 1.12 ? other : lit;
  const foot = clamp(open / size.height - 0.02, 0.66, 0.8);
  // What is nearer is larger, and stands lower.
  const tall = 1.05 * (foot - 0.5) * size.height;
  const half = 0.6 * tall;
  const stand = { x: clamp(x, half, size.width - half), foot: foot * size.height, tall };
  let [covered, all] = [0, 0];
  for (let row = Math.round(stand.foot - 0.8 * tall); row < stand.foot; row += 4)
    for (let column = Math.round(stand.x - 0.4 * tall); column < stand.x + 0.4 * tall; column += 4, all++)
      covered += people.mask[row * size.width + column] as number;
  return { ...stand, isHidden: covered > all * 0.12 };
}

/** How tall a fire is painted. It's out of focus, so that is enough for every size. */
const painted = 150;

const log = (x: number, y: number, turn: number) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})"><rect x="-46" y="-7" width="92" height="14" rx="6" fill="#2c150a"/><rect x="-44" y="-7" width="88" height="5" rx="2.5" fill="#c4581c"/><ellipse cx="46" rx="4" ry="7" fill="#8a5430"/></g>`;

/** Logs and flames a little out of focus, from white in the middle to a deep orange. */
async function flames(size: Size, stand: Stand, time: number): Promise<Picture> {
  const [width, height] = [painted * 1.3, painted * 1.5];
  const [middle, ground] = [width / 2, height * 0.86];
  const burning = new Picture(width, height);
  burning.add(
    Picture.paint(burning, (x, y) => {
      const [red, green, blue] = fire((0.36 * (x - middle)) / painted, (0.36 * (ground - y)) / painted, time);
      const above = 0.62 * smooth(ground + 8, ground, y);
      return [red * above, green * 0.65 * above, blue * 0.5 * above];
    }),
  );
  const wood = [log(middle - 10, ground - 1, 16), log(middle + 10, ground - 1, -16), log(middle, ground + 8, 2)];
  burning.over(await Picture.fromSvg(wood.join(''), burning));
  return stood(size, defocus(burning, painted * 0.016), stand, { tall: painted, foot: ground });
}

const near = ({ x: middle, foot, tall }: Stand, x: number, y: number, reach: number) =>
  Math.exp(-((Math.hypot(x - middle, (foot - tall * 0.25 - y) * 1.15) / (tall * reach)) ** 2));

/** Draws something around the fire, where there are people at it. */
const atHearth =
  (draw: (size: Size, hearth: ReturnType<typeof hearthOf>, isMirrored?: boolean) => Promise<Picture>): Layer['draw'] =>
  async (size, people, isMirrored) =>
    people ? draw(size, hearthOf(size, people, isMirrored), isMirrored) : new Picture(size.width, size.height);

export const campfire = somebodyAt((turn) => {
  const seed = 2 + turn.turn + 4 * turn.round;
  const season = at(turn, ['summer', 'autumn', 'spring', 'autumn'] as const);
  const woods = afar({ place: 'forest', hour: 'night', season }, seed);
  const litWoods: Layer = {
    draw: atHearth(async (size, hearth, isMirrored) => {
      const lit = (await backdrop(woods, size, isMirrored)).map(([r, g, b]) => [5 * r, 2 * g, 0.5 * b]);
      const cover = new Float32Array(size.width * size.height);
      for (let to = 0; to < cover.length; to++)
        cover[to] = 0.85 * near(hearth, to % size.width, Math.floor(to / size.width), 2.2);
      return lit.mask(cover);
    }),
  };
  const halo: Layer = {
    isLight: true,
    draw: atHearth(async (size, hearth) =>
      Picture.paint(size, (x, y) => scale([1, 0.32, 0.06], 0.2 * near(hearth, x, y, 1.3))),
    ),
  };
  const burning: Layer = {
    draw: atHearth(async (size, hearth) =>
      hearth.isHidden ? new Picture(size.width, size.height) : flames(size, hearth, seed * 0.37),
    ),
  };
  const sparks: Layer = {
    isLight: true,
    draw: (size) => drifting(size, { seed, count: 70, colors: ['#ffb04a', '#ff7a2a'], size: 0.012, shape: 'spark' }),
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
    behind: [litWoods, halo, burning, sparks],
    wrap: 0.3,
    finish: { bloom: 0.5, exposure: 1.1 },
  };
});
