import { colorOf } from '../../words/colors.ts';
import type { Reading } from '../../words/read.ts';
import { type Action, hatNames, type Place, type ThingName } from '../../words/table.ts';
import { extras } from '../things/extras.ts';
import { isWorn, type Worn } from '../things/hats.ts';
import { steeds } from '../things/steeds.ts';
import type { Act, Thing } from '../things/thing.ts';
import { things } from '../things/things.ts';
import { vehicles } from '../things/vehicles.ts';

/** One role: which thing, what it does, and how many of it. */
export interface Role {
  thing: Thing;
  does: Act;
  count: number;
  tint?: string | undefined;
  /** What it has in its hand. */
  held?: Role | undefined;
  worn?: readonly Worn[] | undefined;
  /** Sits on the first of the cast. */
  rides?: boolean;
  /** How many of its kind sit before it. */
  twin?: number;
  /** An animal has it with it, without a hand to hold it. */
  isCarried?: boolean;
  /** Only enlivens a place, from afar. */
  isFar?: boolean;
  /** Looks to the left. */
  isTurned?: boolean;
}

/** What stands in a place anyway. */
const furniture: Partial<Record<ThingName, readonly Place[]>> = {
  flower: ['flowers', 'garden'],
  tree: ['forest', 'jungle', 'garden'],
  palm: ['jungle'],
  house: ['village'],
};

/** Who is also called something more exact, is there only once: a couple at their wedding, a sports car. */
const exact: Partial<Record<ThingName, ThingName>> = { woman: 'bride', man: 'groom', car: 'sportsCar' };

const mostRoles = 4;

/** Gives the things of a sentence their roles: the living come first. */
export function castOf(reading: Reading): Role[] {
  const { things: said, places, action, pairs } = reading;
  // Who flies a kite stays on the ground.
  const flown = action === 'fly' && said.some(({ name }) => things[name]?.does === 'fly' && !things[name].isAlive);
  // Many sit and read, or sit and fish: what is done with the hands tells more.
  const deeds = said.map(({ does }) => does).filter((one) => one === 'read' || one === 'fish');
  const reads = action === 'read' || deeds.includes('read');
  const known = said.flatMap(({ name, count, color, does: own = action }) => {
    const does = own === 'sit' ? (deeds[0] ?? own) : own;
    const thing = things[name];
    if (!thing) return [];
    const tint = thing.isItsColor ? undefined : color && colorOf[color];
    return [
      {
        name,
        thing,
        // Beside many dolphins a mermaid would be tiny.
        count: thing.isSwarm
          ? 1
          : said.length > 1 && (thing.tall * thing.box[0]) / thing.box[1] > 0.35
            ? Math.min(2, count)
            : count,
        tint,
        does: actOf(thing, flown ? undefined : does, said.length === 1),
      },
    ];
  });
  const hasPeople = known.some(({ thing }) => thing.isPerson);
  const dressed = pairs.flatMap(([one, other]) => {
    const [animal, dress] = things[one]?.isDressy ? [one, other] : [other, one];
    return things[animal]?.isDressy && things[dress]?.isPerson && isWorn(dress) ? [{ animal, dress }] : [];
  });
  const others = (name: ThingName) => known.filter((one) => one.name !== name && one.thing.isAlive);
  const isNeeded = (name: ThingName) => {
    // Who dances need not be a dancer, and who reads has a book in hand.
    if (name === 'dancer' || (name === 'book' && reads && hasPeople)) return others(name).length === 0;
    // Penguins that marry need no groom.
    if (dressed.some(({ dress }) => dress === name || (dress === 'bride' && name === 'groom'))) return false;
    // A baby girl is a baby.
    if (pairs.some(([one, other]) => one === 'baby' && other === name && things[name]?.isPerson)) return false;
    if (known.some((one) => one.name === exact[name])) return false;
    // One pair is too few for a family.
    if (name === 'skis' && others(name).reduce((sum, { count }) => sum + count, 0) > 1) return false;
    if (name === 'candle' && known.some((one) => one.name === 'cake')) return false;
    return !furniture[name]?.some((place) => places.includes(place)) || known.length === 1;
  };
  const isAlive = ({ thing }: Role) => Number(Boolean(thing.isAlive));
  const order = known.filter(({ name }) => isNeeded(name)).sort((a, b) => isAlive(b) - isAlive(a));
  const cast = order.slice(0, mostRoles).map(({ name, ...role }, at): Role => {
    const own = dressed.filter(({ animal }) => animal === name).map(({ dress }) => dress);
    const { hats, ornaments } = reading;
    const rest = ornaments.filter((one) => !hatNames.includes(one));
    // A hat that belongs to nobody is one of straw.
    const hat = ornaments.length > rest.length ? (['hat'] as const) : [];
    const said = [...(hats.some(isWorn) ? hats : hat), ...rest];
    return { ...role, worn: [...own, ...(at === 0 ? said : [])].filter(isWorn) };
  });
  return together(cast, reading);
}

/** What isn't alive moves as it always does, and a castle behind somebody who flies stays where it is. */
function actOf(thing: Thing, action: Action | undefined, isAlone: boolean): Act {
  const own = thing.does ?? 'stand';
  if (thing.stands === 'behind' && !isAlone) return own;
  return action === undefined || action === 'drive' || !(thing.isAlive || own === 'stand') ? own : action;
}

/** What is also done sitting. */
const restful: readonly Act[] = ['fish', 'sleep', 'read'];
const seated: readonly (Action | undefined)[] = ['ride', 'drive', 'sit'];
const extra = (thing: Thing): Role => ({ thing, count: 1, does: thing.does ?? 'stand' });

/** What somebody sits on or in. */
function mountOf(cast: readonly Role[], { action, actions, places }: Reading): Role | undefined {
  const named = cast.find(({ thing }) => thing.saddle);
  const ridden = cast.find(({ thing }) => thing.isAlive && !thing.isPerson);
  // Who rides, rides a horse; a witch has a broom.
  const isDriven = action === 'drive' && cast.every(({ thing }) => thing.isAlive);
  const isWitch = actions.includes('fly') && cast[0]?.thing === things.witch;
  const mount = isWitch
    ? extra(extras.broom)
    : (named ?? (action === 'ride' ? (ridden ?? extra(steeds.horse)) : isDriven ? extra(vehicles.car) : undefined));
  // From the beach, boats are looked at.
  const isBoarded = mount?.thing.lives === 'water' && !places.includes('beach') && action !== 'swim';
  const isBench = mount?.thing.stands === 'behind';
  const isTaken = isWitch || isBench || isBoarded || seated.includes(action) || mount?.thing.does === 'drive';
  return isTaken && mount?.count === 1 ? mount : undefined;
}

/** Puts people onto horses and things into hands, and couples face to face. */
function together(cast: Role[], reading: Reading): Role[] {
  const { action } = reading;
  const mount = mountOf(cast, reading);
  const singly = (isFit: (thing: Thing) => boolean | undefined) =>
    cast.filter((one) => one !== mount && isFit(one.thing)).flatMap((one) => Array<Role>(one.count).fill(one));
  const people = singly(({ isPerson }) => isPerson);
  const animals = singly(({ isAlive, isPerson }) => isAlive && !isPerson);
  // A sofa has room for the dog, too.
  const isWide = mount?.thing.stands === 'behind';
  const riders = people.length ? [...people, ...(isWide ? animals : [])].slice(0, 2) : animals.slice(0, isWide ? 2 : 1);
  if (mount && riders.length) {
    const { isAlive, does = isAlive ? 'run' : 'stand' } = mount.thing;
    const pose = (rider: Role): Act => {
      if (!rider.thing.isPerson || does === 'stand') return restful.includes(rider.does) ? rider.does : 'sit';
      return does === 'drive' ? 'drive' : 'ride';
    };
    const seats = riders.map((rider, at) => {
      const twin = at - riders.indexOf(rider);
      return { ...rider, count: 1, does: pose(rider), rides: true, twin };
    });
    const isFree = (one: Role) => one !== mount && !riders.includes(one);
    const goes = reading.actions.includes('fly') ? 'fly' : mount.thing.isHull ? 'ride' : does;
    return [{ ...mount, does: goes }, ...seats, ...cast.filter(isFree)];
  }
  const [hero, ...rest] = cast;
  if (!hero) return [];
  // Whoever has a board, stands on it.
  if (hero.thing.isPerson && rest.some(({ thing }) => thing === things.skateboard || thing === things.skis))
    hero.does = 'surf';
  const isPortable = ({ thing }: Role) =>
    thing.stands === 'held' ||
    (thing.isLoud && !thing.stands) ||
    (thing.stands === 'table' && (hero.does === 'eat' || hero.does === 'read'));
  // People have a book in hand whenever they read.
  const isReader = hero.does === 'read' && !hero.thing.isPerson;
  if (isReader && !rest.some(({ thing }) => thing === things.book)) rest.push(extra(things.book as Thing));
  const items = hero.thing.isAlive && hero.count === 1 ? rest.filter(isPortable) : [];
  const held = hero.thing.isPerson ? items.find(({ thing }) => !thing.isLoud) : undefined;
  for (const item of items) item.isCarried = item !== held;
  const others = rest.filter((one) => one !== held);
  const [partner] = others;
  if (partner?.thing.isPerson && hero.count === 1) partner.isTurned = action === 'hug' || action === 'dance';
  const isLoud = action === 'sing' || (action === 'play' && cast.some(({ thing }) => thing.isLoud));
  const isLoving = action === 'hug' && cast.some(({ thing }) => thing.isAlive);
  const more = [
    ...(isLoud ? [extras.notes] : []),
    ...(isLoving ? [extras.hearts] : []),
    ...(action === 'surf' ? [extras.surfboard, extras.breaker] : []),
  ];
  return [{ ...hero, held }, ...others, ...more.map(extra)];
}
