import { frame } from '../frame.ts';
import { group, oval } from '../things/svg.ts';
import type { Act, Thing } from '../things/thing.ts';
import type { Role } from './casting.ts';
import { drawLit, joined, type Sprite } from './clay.ts';
import type { Mood, Place } from './setting.ts';
import { type Layer, nearAt, type Spot } from './stage.ts';
import { backOf, bite, carried, hipOf, type Mount, onto } from './with-hero.ts';

/** Drawings of one round of a movement. */
const phases = 14;
const secondsOfRound: Partial<Record<Act, number>> = {
  run: 0.56,
  ride: 0.56,
  walk: 1,
  fly: 0.8,
  dance: 1,
  sleep: 4,
  swim: 1.4,
  jump: 0.9,
  drive: 0.9,
};

/** Room around someone for what they hold, such as an umbrella or a fishing rod. */
const margin = { side: 240, top: 330 };

/** What someone holds, drawn around the place where the hand takes it. */
function drawHeld({ thing, held }: Role, pose: Parameters<Thing['draw']>[0]): string | undefined {
  if (!held) return undefined;
  const { box, tall, stands, grip = [box[0] / 2, box[1]] } = held.thing;
  const size = ((stands === 'table' ? bite : 1) * tall * thing.box[1]) / thing.tall / box[1];
  const inner = held.thing.draw({ ...pose, tint: held.tint });
  return group(`scale(${size}) translate(${-grip[0]} ${-grip[1]})`, inner);
}

async function drawMoves(role: Role, place: Place, mood: Mood, size: number, twin = 0): Promise<Sprite> {
  const { light, season } = mood;
  const { thing, does, tint = thing.kin?.[twin - 1], held, worn, isTurned } = role;
  const holds = held !== undefined || does === 'fish';
  const { side, top } = holds ? margin : { side: 0, top: 0 };
  const [wide, tall] = thing.box;
  const box = [wide + 2 * side, tall + top] as const;
  const pixels = ((thing.tall * box[1]) / tall) * size * frame.height;
  const drawn = Array.from({ length: thing.isStill ? 1 : phases }, (_, at) => {
    const isLow = !role.rides && !place.table;
    const pose = { beat: at / phases, does, tint, worn, twin, light, season, isLow };
    const inner = thing.draw({ ...pose, held: drawHeld(role, pose) });
    const turned = isTurned ? group(`matrix(-1 0 0 1 ${wide} 0)`, inner) : inner;
    return drawLit(holds ? group(`translate(${side} ${top})`, turned) : turned, box, pixels, light);
  });
  return joined(await Promise.all(drawn));
}

const wideOf = ({ box: [across, up], tall, wide }: Thing) => wide ?? (tall * across) / up;
const isAloft = ({ thing, does }: Role) => thing.lives === 'air' || thing.lives === 'sky' || does === 'fly';
/** These share the ground before the camera; all others have places of their own. */
const isBeside = (one: Role, index: number) =>
  !one.rides && !one.isCarried && !isAloft(one) && (index === 0 || !one.thing.stands || one.thing.stands === 'held');
/** Whose company the camera keeps: what stays where it is, passes. */
const comesAlong = ({ thing }: Role) => thing.isAlive || thing.stands === 'under';
const travels = (hero: Role) =>
  ['run', 'walk', 'drive', 'ride', 'surf'].includes(hero.does) ||
  (isAloft(hero) && hero.does === 'fly' && !hero.thing.rises);

/** Where something stands: `lift` above the ground, `sunk` by a share of its height into the water. */
interface Seat {
  across: number;
  down: number;
  lift: number;
  sunk: number;
  order?: number;
}

/** Who sits on something reaches higher. */
const heightOf = (role: Role, index: number, cast: readonly Role[]) => {
  if (role.rides) return role.thing.tall * (1 - hipOf(role)) + backOf(cast[0]?.thing);
  // What an animal has over it.
  if (role.isCarried && role.thing.tall >= 0.3) return (cast[0]?.thing.tall ?? 0) + role.thing.tall * 0.5;
  return isBeside(role, index) ? role.thing.tall : 0;
};

/** How large somebody is; `shared` is the size of all who stand beside each other. */
function scaleOf(role: Role, index: number, place: Place, shared: number): number {
  const { thing, count, rides, isCarried } = role;
  if (rides || isCarried || isBeside(role, index)) return shared;
  if (thing.stands === 'table' && !place.table) return bite;
  if (count > 1) return 0.85;
  return index === 0 ? (role.isFar ? 0.55 : 1) * Math.min(1.5, 0.42 / wideOf(thing), 0.45 / thing.tall) : 1;
}

/** Gives everybody a place and a way to move. `speed` is how fast the camera goes along. */
export async function act(
  cast: readonly Role[],
  place: Place,
  mood: Mood,
): Promise<{ layers: Layer[]; speed: number }> {
  const [hero] = cast;
  if (!hero) return { layers: [], speed: 0 };
  const goes = travels(hero) && place.is === undefined;
  // Whoever passes a castle stays near it for a while.
  const pace = (place.pace ?? 1) * (cast.some(({ thing }) => thing.stands === 'behind') ? 0.3 : 1);
  const speed = goes ? (hero.does === 'walk' ? 0.22 : isAloft(hero) ? 0.3 : 0.5) * pace : 0;
  const row = cast.filter(isBeside).flatMap((one) => Array.from({ length: one.count }, () => one.thing));
  // Many stand closer together.
  const space = hero.does === 'hug' ? 0.6 : row.length > 2 ? 0.68 : 0.86;
  const total = row.reduce((sum, thing) => sum + wideOf(thing), 0) * space;
  const riders = cast.filter(({ rides }) => rides).length;
  const share = hero.isFar ? 0.5 : 1;
  const size =
    share *
    Math.min(
      row.length > 1 || riders > 1 ? 1.05 : 1.4,
      0.48 / total,
      0.58 / Math.max(0.1, ...cast.map((role, index) => heightOf(role, index, cast))),
    );
  const scale = isAloft(hero) ? scaleOf(hero, 0, place, size) : size;
  const tallest = Math.max(0, ...cast.map((role, index) => heightOf(role, index, cast) * scale));
  const shadow = await drawLit(oval(100, 20, 88, 11, '#0a0c1888'), [200, 40], 50, mood.light, 4);
  const layers: Layer[] = [];
  let [used, seats] = [0, 0];
  let mount: Mount | undefined;
  for (const [index, role] of cast.entries()) {
    const { thing } = role;
    const shares = isBeside(role, index);
    // Whoever flies past a castle is seen above it.
    const far = index > 0 && thing.stands === 'behind' && isAloft(hero) ? 0.66 : 1;
    const grown = far * (role.rides && mount ? mount.size : scaleOf(role, index, place, size));
    const kinds = Math.min(role.count, 1 + (thing.kin?.length ?? 0));
    const sprites = await Promise.all(
      Array.from({ length: kinds }, (_, twin) => drawMoves(role, place, mood, grown, (role.twin ?? 0) + twin)),
    );
    const sprite = sprites[0] as Sprite;
    if (role.rides && mount) {
      layers.push(onto(mount, sprite, role, index, riders));
      continue;
    }
    if (role.isCarried && mount) {
      layers.push(carried(mount, sprite, role, grown));
      continue;
    }
    for (let twin = 0; twin < (thing.deck ? archesOfBridge : role.count); twin++) {
      const seat = shares
        ? onGround(role, place, cast)
        : isAloft(role)
          ? inAir(role, index, twin, Math.max(index ? 0 : tallest, thing.tall * grown), tallest, place)
          : apart(role, index, twin, place);
      if (shares) {
        const wide = wideOf(thing) * space;
        seat.across = (used + wide / 2 - total / 2) * size;
        seat.down += (seats++ % 2) * (row.length > 2 ? 0.05 : 0.02);
        used += wide;
      }
      const near = nearAt(seat.down) + (thing.stands === 'under' ? -0.004 : isAloft(role) ? 0.03 : 0);
      const at = move(seat, role, twin, goes && (index === 0 || shares || comesAlong(role)) ? speed * near : 0);
      mount ??= { at, near, role, size: grown };
      if (seat.lift === 0 && place.is !== 'water' && thing.lives !== 'sky')
        layers.push({
          sprite: shadow,
          near: near - 0.001,
          order: seat.order,
          at: (second) => ({
            across: at(second).across,
            down: seat.down + 0.012,
            size: (wideOf(thing) * grown * frame.height * 0.9) / 250,
          }),
        });
      layers.push({ sprite: sprites[twin % kinds] as Sprite, near, order: seat.order, at });
    }
  }
  return { layers, speed };
}

/** A bridge goes on for as long as the camera does. */
const archesOfBridge = 11;

/** Behind who stands there is water. */
const isShore = (place: Place) => place.is === undefined && place.stand > 0.33;

function onGround({ thing, does, isFar }: Role, place: Place, cast: readonly Role[]): Seat {
  const seat: Seat = { across: 0, down: isFar && !isShore(place) ? place.stand * 0.7 : place.stand, lift: 0, sunk: 0 };
  if (place.is === 'weightless') return { ...seat, lift: 0.1 };
  if (place.is === 'water')
    return {
      ...seat,
      sunk: thing.lives === 'water' && does !== 'swim' ? 0.05 : does === 'surf' || !thing.isAlive ? 0 : 0.34,
    };
  if (thing.lives === 'deep') return { ...seat, lift: cast[0]?.thing.lives === 'land' ? 0 : 0.2 };
  if (place.table && thing.tall < 0.36) return { ...seat, down: place.table, order: 1 };
  if (thing.stands === 'behind')
    return { ...seat, down: thing.foot ?? (thing.tall > 0.5 && !isShore(place) ? 0.1 : place.stand - 0.06) };
  const bridge = cast.find((other) => other.thing.deck && other.thing !== thing)?.thing;
  if (bridge) return { ...seat, lift: bridge.tall * (bridge.deck ?? 0) };
  // Who plays stands behind the instrument.
  if (thing.tall < 0.4 && cast.some((other) => other.thing.stands === 'before' && other.thing !== thing))
    seat.lift = 0.13;
  return seat;
}

function inAir({ thing, count }: Role, index: number, twin: number, own: number, tallest: number, place: Place): Seat {
  if (thing.lives === 'sky') return { across: 0, down: -0.08, lift: 0, sunk: 0, order: 0.24 };
  const highest = place.horizon + place.stand - own - 0.05;
  // Whoever flies is seen before the sky.
  const least = index || thing.rises ? 0.2 : 0.38;
  const lift = Math.min(highest, Math.max(least, tallest - 0.04)) + (twin % 2) * 0.09;
  const shift = index ? 0.07 : tallest ? -0.05 : 0;
  return { across: (twin - (count - 1) / 2) * 0.17 + shift, down: place.stand, lift, sunk: 0 };
}

function apart({ thing, count }: Role, index: number, twin: number, place: Place): Seat {
  const side = (index % 2 ? -1 : 1) * (1 - 2 * (twin % 2));
  const seat: Seat = { across: 0, down: place.stand, lift: 0, sunk: 0 };
  if (thing.deck) return { ...seat, across: (twin - 2) * wideOf(thing) * 0.99, down: seat.down - 0.001 };
  if (thing.stands === 'behind') {
    const away = count > 1 || index > 1 ? 0.16 + 0.1 * Math.floor(twin / 2) : 0.07;
    return {
      ...seat,
      across: side * away,
      down: thing.foot ?? (isShore(place) ? place.stand - 0.05 : place.is === 'water' ? 0.13 : 0.09 + 0.015 * twin),
    };
  }
  if (thing.stands === 'before') return { ...seat, down: seat.down + 0.035 };
  if (thing.stands === 'under') return { ...seat, down: seat.down + 0.018 };
  return place.table
    ? { ...seat, across: 0.1 * index, down: place.table, order: 1 }
    : { ...seat, across: index > 1 ? 0 : 0.14, down: seat.down + 0.06 };
}

/** Out of the water, and back into it. */
function leap(across: number, down: number, twin: number): (second: number) => Spot {
  return (second) => {
    const share = (second / 2.4 + 0.3 + twin * 0.4) % 1;
    const up = Math.sin(share * Math.PI);
    const turn = (share - 0.5) * 1.5;
    return { across: across + (share - 0.5) * 0.2, down, round: second / 1.4, turn, sunk: 1.15 - 1.75 * up };
  };
}

function move(
  { across, down, lift, sunk }: Seat,
  { does, thing }: Role,
  twin: number,
  speed: number,
): (second: number) => Spot {
  const length = secondsOfRound[does] ?? 2;
  const floats =
    thing.stands !== 'behind' &&
    (lift > 0.09 || ['deep', 'water'].includes(thing.lives) || does === 'surf' || thing.stands === 'under');
  if (does === 'jump' && sunk > 0.1) return leap(across, down, twin);
  const leans = does === 'surf' || (thing.lives === 'water' && !thing.stands);
  return (second) => {
    const round = second / length + twin * 0.37;
    const swing = Math.sin(round * Math.PI * 2);
    const hop = does === 'jump' ? 0.05 * Math.abs(swing) : does === 'dance' ? 0.016 * Math.abs(swing) : 0;
    const sways = floats ? 0.01 * Math.sin(second * 1.7 + twin) : 0;
    const rise = thing.rises ? (second - 1.5) * (does === 'fly' ? 0.06 : 0.02) : 0;
    // It gets a little ahead of the camera, but never out of sight.
    const ahead = speed || does === 'swim' ? 0.035 * Math.tanh((second - 2) / 2) : 0;
    const turn = does === 'dance' ? 0.07 * swing : leans ? 0.035 * Math.sin(second * 1.5) : 0;
    return { across: across + speed * second + ahead, down: down - lift - hop - rise + sways, round, turn, sunk };
  };
}
