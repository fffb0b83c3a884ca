import type { HomeTabModel } from '../../../data/home-config';
import { feedCardAspectRatio } from '../../templates';

/** Cards that stand together, over and over: one, one above the other, or a large one with four small ones beside it. */
const patterns = {
  row: { cards: 1, columns: 1 },
  twoRows: { cards: 2, columns: 1 },
  fives: { cards: 5, columns: 3 },
} as const;

interface Arrangement {
  pattern: keyof typeof patterns;
  /** How many cards stand side by side on the screen. */
  across: number;
  /** How many templates are shown at most; a section with a limit fills the width and doesn't scroll. */
  limit?: number;
}

const arrangements: readonly Arrangement[] = [
  { pattern: 'row', across: 2 },
  { pattern: 'row', across: 3 },
  { pattern: 'row', across: 4 },
  { pattern: 'fives', across: 2 },
  { pattern: 'twoRows', across: 4 },
  { pattern: 'row', across: 2 },
  { pattern: 'row', across: 1 },
  { pattern: 'row', across: 2 },
  { pattern: 'row', across: 2, limit: 1 },
  { pattern: 'twoRows', across: 3, limit: 6 },
];

/** How a section lays out its cards, by its `layout`. A number that nobody knows stands for the first one. */
export function arrangementOf({ layout, models }: Pick<HomeTabModel, 'layout' | 'models'>) {
  const { pattern, across, limit } = arrangements[layout] ?? { pattern: 'row', across: 2 };
  const { cards, columns } = patterns[pattern];
  const templates = models.slice(0, limit);
  const rest = templates.length % cards;
  return {
    pattern,
    across,
    scrolls: limit === undefined,
    /** Width of a card divided by its height. */
    ratio: feedCardAspectRatio(layout),
    templates,
    /** How many cards and columns make one block, and how many blocks there are. */
    cards,
    columns,
    blocks: Math.ceil(templates.length / cards),
    /** In groups of five the columns of small cards, which are narrower than the others. */
    narrowColumns: pattern === 'fives' ? Math.floor(templates.length / cards) * 2 + Math.floor(rest / 2) : 0,
  };
}
export type CardArrangement = ReturnType<typeof arrangementOf>;
