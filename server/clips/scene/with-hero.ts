import { frame } from '../frame.ts';
import type { Thing } from '../things/thing.ts';
import type { Role } from './casting.ts';
import type { Sprite } from './clay.ts';
import type { Layer } from './stage.ts';

/** The first of the cast, with whom others and things go along. */
export interface Mount {
  at: Layer['at'];
  near: number;
  role: Role;
  size: number;
}

/** How high the seat of something is. */
export const backOf = (thing?: Thing) => (thing ? thing.tall * (thing.saddle ?? 0.5) : 0);

const hips: Partial<Record<Role['does'], number>> = { ride: 0.31, drive: 0.27, fish: 0.34 };
/** How far someone's seat is above their feet, as a share of their height. */
export const hipOf = ({ thing, does }: Role) => (thing.isPerson ? (hips[does] ?? 0.23) : 0.04);

/** Two sit one behind the other. Whoever sits in something is seen above its edge. */
export function onto(
  { at, near, role: { thing, does }, size }: Mount,
  sprite: Sprite,
  role: Role,
  index: number,
  riders: number,
): Layer {
  const below = role.thing.tall * hipOf(role) * size;
  const up = backOf(thing) * size - (thing.isHull ? 0 : below);
  const sunk = thing.isHull ? (below * frame.height) / sprite.height : 0;
  // On a sofa they sit side by side.
  const isWide = thing.stands === 'behind' && riders > 1;
  const aside = isWide ? (index - 1.5) * 0.23 * size : ((thing.seat ?? -0.01) - (index - 1) * 0.11) * size;
  return {
    sprite,
    near: near + (thing.isHull ? -0.0005 : 0.0005) - index * 0.0001,
    at: (second) => {
      const { across, down, round = 0 } = at(second);
      const bob = does === 'run' ? 0.008 * Math.abs(Math.sin(round * 2 * Math.PI)) : 0;
      return { across: across + aside, down: down - up - bob, round: second / 2, sunk };
    },
  };
}

/** Whoever eats has something smaller before them than what lies on a table. */
export const bite = 0.6;

/** Where something is that nobody has in a hand: an animal's umbrella, a guitar, a pizza at the mouth. */
function placeOf({ tall, stands, isLoud }: Thing, { thing: owner, does }: Role) {
  if (isLoud) return { aside: -0.04, up: owner.tall * (owner.isPerson ? 0.36 : 0.1), size: 1, turn: 0.9 };
  if (stands === 'table' || does === 'eat')
    return { aside: 0.1, up: Math.max(0, owner.tall * 0.52 - tall * bite), size: bite, turn: 0 };
  // What is too low to stand over its owner, stands beside.
  if (tall < 0.3) return { aside: -0.1, up: 0, size: 1, turn: 0 };
  return { aside: 0.03, up: Math.max(0, owner.tall - tall * 0.5), size: 1, turn: 0, isBehind: true };
}

/** What the hero has along, drawn at the size of both. */
export function carried({ at, near, role }: Mount, sprite: Sprite, { thing }: Role, scale: number): Layer {
  const { aside, up, size, turn, isBehind } = placeOf(thing, role);
  return {
    sprite,
    near: near + (isBehind ? -0.0005 : 0.0005),
    at: (second) => {
      const { across, down, round = 0 } = at(second);
      const sway = 0.03 * Math.sin(second * (thing.isLoud ? 6 : 2));
      return { across: across + aside * scale, down: down - up * scale, turn: turn + sway, round, size };
    },
  };
}
