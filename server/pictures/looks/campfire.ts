import { clamp, scale } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { drifting } from '../../art/scenes/things.ts';
import { roomBeside, type Stand, stood } from '../places/beside.ts';
import type { People } from '../places/frame.ts';
import { at, somebodyAt } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';
import { inView, viewed } from '../places/views.ts';
import { Refusal } from '../refusal.ts';

type Hearth = Stand & { isClose: boolean };

/** Where it burns: on the ground behind people, on the side that it lights. Behind close faces it blazes up beside them. */
function hearthOf(size: Size, people: People, isMirrored = false): Hearth {
  // Behind a print it would burn that.
  if (!people.mask.some((cover) => cover > 0.5))
    throw new Refusal('Choose a close photo that shows the face from the front.');
  const side = isMirrored ? 1 : -1;
  const [lit, other] = [roomBeside(size, people, side, 0.09), roomBeside(size, people, -side as 1 | -1, 0.09)];
  const { x } = other.open > lit.open * 1.3 ? other : lit;
  const face = Math.max(0.1, ...people.faces.map(({ top, bottom }) => (bottom - top) / size.height));
  // What is nearer is larger, and stands lower.
  const foot = clamp(0.5 + 3.3 * face, 0.8, 0.97);
  return { x, foot: foot * size.height, tall: 1.25 * (foot - 0.5) * size.height, isClose: face > 0.15 };
}

/** A fire's picture is small: it's out of focus. Its foot and the tips of its flames are there, as shares. */
const painted = 320;
const flames = { foot: 0.95, tall: 0.78 };

/** Draws something around the fire, where there are people at it. */
const atHearth =
  (draw: (size: Size, hearth: Hearth, isMirrored?: boolean) => Promise<Picture>): Layer['draw'] =>
  async (size, people, isMirrored) =>
    people ? draw(size, hearthOf(size, people, isMirrored), isMirrored) : new Picture(size.width, size.height);

const around = ({ x: middle, foot, tall }: Stand, x: number, y: number, reach: number) =>
  Math.exp(-((Math.hypot(x - middle, foot - tall * 0.4 - y) / (tall * reach)) ** 2));

export const campfire = somebodyAt((turn) => {
  const seed = 2 + turn.turn + 4 * turn.round;
  const halo: Layer = {
    isLight: true,
    draw: atHearth(async (size, hearth) =>
      Picture.paint(size, (x, y) => scale([1, 0.36, 0.08], 0.16 * around(hearth, x, y, 1.1))),
    ),
  };
  const burning: Layer = {
    isLight: true,
    draw: atHearth(async (size, hearth, isMirrored = false) => {
      const name = `fire-${at(turn, [1, 2, 3, 4])}${hearth.isClose ? '-near' : ''}`;
      const fire = await viewed({ view: name }, { width: painted, height: painted }, isMirrored);
      const warm = fire.map((colour) => [0.62 * colour[0], 0.43 * colour[1], 0.28 * colour[2]]);
      return stood(size, warm, hearth, { tall: flames.tall * painted, foot: flames.foot * painted });
    }),
  };
  const sparks: Layer = {
    isLight: true,
    draw: atHearth(async (size, hearth) => {
      const all = await drifting(size, {
        seed,
        count: 160,
        colors: ['#ffb04a', '#ff7a2a'],
        size: 0.009,
        shape: 'spark',
      });
      const above = { ...hearth, foot: hearth.foot - 0.7 * hearth.tall };
      return all.map((colour, x, y) => scale(colour, 2 * around(above, x, y, 0.7)));
    }),
  };
  return {
    ...inView(`forest-fire-${1 + (turn.turn % 2)}`),
    light: {
      key: [1.7, 0.9, 0.44],
      from: [-0.85, 0.1, 0.45],
      around: [0.2, 0.21, 0.3],
      rim: [2.2, 1, 0.4],
      level: 0.84,
    },
    behind: [halo, burning, sparks],
    wrap: 0.2,
    finish: { bloom: 0.4 },
  };
});
