import type { HomeTabModel } from '../../../data/home-config';
import { feedCardAspectRatio } from '../../templates';

/** `fives` is one large card with four small ones beside it, over and over. */
type Arrangement = 'row' | 'fives' | 'twoRows' | 'sixCards' | 'spotlight';

interface SectionLayout {
  arrangement: Arrangement;
  /** How many cards stand side by side on the screen; the next one peeps in. */
  across: number;
  /** Width of a card divided by its height. */
  ratio: number;
  /** How many templates are shown at most. */
  limit: number;
}

const row = (across: number) => ({ arrangement: 'row', across }) as const;
const arrangements = [
  row(2),
  row(3),
  row(4),
  { arrangement: 'fives', across: 2 },
  { arrangement: 'twoRows', across: 4 },
  row(2),
  row(1),
  row(2),
  { arrangement: 'spotlight', across: 2 },
  { arrangement: 'sixCards', across: 3 },
] as const;

/** How a section lays out its cards. A number that nobody knows stands for the first layout. */
export function layoutOf({ layout }: HomeTabModel): SectionLayout {
  const { arrangement, across } = arrangements[layout] ?? row(2);
  const limits: Partial<Record<Arrangement, number>> = { spotlight: 1, sixCards: 6 };
  return { arrangement, across, ratio: feedCardAspectRatio(layout), limit: limits[arrangement] ?? Infinity };
}

/** How many columns a number of cards takes: wide ones, and beside those in groups of five the narrow ones. */
export function columnsOf(arrangement: Arrangement, count: number): { wide: number; narrow: number } {
  if (arrangement === 'fives') {
    const rest = count % 5;
    return { wide: Math.ceil(count / 5), narrow: Math.floor(count / 5) * 2 + Math.floor(rest / 2) };
  }
  const hasTwoRows = arrangement === 'twoRows' || arrangement === 'sixCards';
  return { wide: hasTwoRows ? Math.ceil(count / 2) : count, narrow: 0 };
}
