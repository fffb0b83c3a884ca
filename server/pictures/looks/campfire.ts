import { scale } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { drifting } from '../../art/scenes/things.ts';
import { roomBeside, type Stand, stood } from '../places/beside.ts';
import type { People } from '../places/frame.ts';
import { at, cutOut, somebodyAt } from '../places/in-place.ts';
import { withOwnTable } from '../places/own-table.ts';
import type { Layer } from '../places/set-before.ts';
import { horizonOf, inView, viewed } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { needCloseness } from './company.ts';

/**
 * Where it burns: some steps behind people, on the ground beside their necks, so that nobody stands before it. Where a group
 * leaves no room for it, their shoulders hide its foot.
 */
function hearthOf(size: Size, people: People, isMirrored = false): Stand {
  // Behind a print it would burn that.
  if (!people.mask.some((cover) => cover > 0.5))
    throw new Refusal('Choose a close photo that shows the face from the front.');
  const side = isMirrored ? 1 : -1;
  const [lit, other] = [roomBeside(size, people, side, 0.06), roomBeside(size, people, -side as 1 | -1, 0.06)];
  const { x, open } = other.open > lit.open * 1.1 ? other : lit;
  // The farther away, the smaller it is, and the nearer to the horizon.
  const horizon = horizonOf(people);
  const foot = Math.min(0.9, (0.98 * open) / size.height);
  const tall = foot - horizon;
  return tall > 0.12
    ? { x, foot: foot * size.height, tall: tall * size.height }
    : { x, foot: (horizon + 0.25) * size.height, tall: size.height * 0.55 };
}

/** A fire's picture is small: it's out of focus. Its foot and the tips of its flames are there, as shares. */
const painted = 320;
const flames = { foot: 0.95, tall: 0.78 };

/** Draws something around the fire, where there are people at it. */
const atHearth =
  (draw: (size: Size, hearth: Stand, isMirrored?: boolean) => Promise<Picture>): Layer['draw'] =>
  async (size, people, isMirrored) =>
    people ? draw(size, hearthOf(size, people, isMirrored), isMirrored) : new Picture(size.width, size.height);

const around = ({ x: middle, foot, tall }: Stand, x: number, y: number, reach: number) =>
  Math.exp(-((Math.hypot(x - middle, foot - tall * 0.4 - y) / (tall * reach)) ** 2));

const atFire = somebodyAt((turn) => {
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
      const name = `fire-${at(turn, [1, 2, 3, 4])}-near`;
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
        count: 260,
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
      key: [1.42, 0.94, 0.6],
      from: [-0.65, 0.15, 0.7],
      around: [0.32, 0.29, 0.28],
      rim: [1.9, 1, 0.45],
      level: 0.9,
    },
    behind: [halo, burning, sparks],
    finish: { bloom: 0.4 },
  };
});

/** People at a fire in the woods. */
export const campfire: Recipe = async (brief) => {
  const people = await cutOut(brief.photo);
  if (people && !(await withOwnTable(brief.photo, people))) needCloseness(people.faces);
  return atFire(brief);
};
