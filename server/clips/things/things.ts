import type { ThingName } from '../../words/table.ts';
import { animals } from './animals.ts';
import { birds } from './birds.ts';
import { buildings } from './buildings.ts';
import { characters } from './characters.ts';
import { creatures } from './creatures.ts';
import { food } from './food.ts';
import { furniture } from './furniture.ts';
import { nature } from './nature.ts';
import { objects } from './objects.ts';
import { people } from './people.ts';
import { steeds } from './steeds.ts';
import { swimmers } from './swimmers.ts';
import type { Thing } from './thing.ts';
import { toys } from './toys.ts';
import { vehicles } from './vehicles.ts';

/** What can be drawn of all that a sentence may name. */
export const things: Readonly<Partial<Record<ThingName, Thing>>> = {
  ...animals,
  ...steeds,
  ...birds,
  ...creatures,
  ...swimmers,
  ...people,
  ...characters,
  ...vehicles,
  ...buildings,
  ...nature,
  ...objects,
  ...toys,
  ...furniture,
  ...food,
};
