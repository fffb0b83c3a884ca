import { mentionsIn } from './mentions.ts';
import { owner, read } from './read.ts';
import type { Color, Material, Mention, Ornament, ThingName } from './table.ts';

export interface PaintedThing {
  name: ThingName | Ornament;
  count: number;
  color?: Color | undefined;
}

/** What someone wants to see where they have painted. */
export interface PaintReading {
  /** What is to be added. */
  things: PaintedThing[];
  /** A color for all that has none of its own. */
  color?: Color | undefined;
  material?: Material | undefined;
  /** A place, an hour, a season or a weather. */
  isElsewhere: boolean;
}

const elsewhere: readonly Mention['kind'][] = ['place', 'hour', 'season', 'weather'];

/** Reads it in any of the app's ten languages. */
export function readPaint(sentence: string): PaintReading {
  const { mentions, isColorFirst } = mentionsIn(sentence);
  const isAlso = ({ at }: Mention, ...kinds: Mention['kind'][]) =>
    mentions.some((one) => one.at === at && kinds.includes(one.kind));
  // A fire is what something is made of, and a rose is in some languages a color.
  const things = mentions.filter(
    (one) =>
      one.kind === 'ornament' ||
      (one.kind === 'thing' && !isAlso(one, 'material') && !(one.name === 'flower' && isAlso(one, 'color'))),
  );
  const colors = mentions.filter((one) => one.kind === 'color' && !things.some(({ at }) => at === one.at));
  const found = new Map<string, PaintedThing>();
  const counted = read(sentence).things;
  for (const { name, isMany } of things) {
    const count = counted.find((one) => one.name === name)?.count ?? (isMany ? 3 : 1);
    found.set(name, { name: name as PaintedThing['name'], count });
  }
  for (const color of colors) {
    const thing = found.get(owner(color, things, isColorFirst)?.name ?? '');
    if (thing) thing.color ??= color.name as Color;
  }
  return {
    things: [...found.values()],
    color: colors[0]?.name as Color | undefined,
    material: mentions.find((one) => one.kind === 'material')?.name as Material | undefined,
    // A pink sky is the same sky in another color.
    isElsewhere: mentions.some(
      (one) =>
        elsewhere.includes(one.kind) &&
        !isAlso(one, 'thing', 'ornament') &&
        !(colors.length && one.kind === 'place' && isAlso(one, 'part')),
    ),
  };
}
