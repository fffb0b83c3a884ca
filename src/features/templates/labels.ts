import { type LoadState, loadedValue } from '../../common/load-state';
import { formatCompactCount } from '../../common/numbers';
import type { FeatureArea } from '../../data/feature-area';
import { type L, languageTag } from '../../l10n/texts';

const labels = {
  'AI VIDEO': 'aiVideo',
  'AI PHOTO': 'aiPhoto',
  'AI EDITOR': 'aiEditor',
  'AI FILTER': 'aiFilter',
} as const;

/** What the user calls a feature. */
export const featureAreaLabel = (area: FeatureArea, texts: L): string => texts[labels[area]];

const ratios: readonly number[] = [2 / 3, 2 / 3, 2 / 3, 2 / 3, 2 / 3, 1, 3 / 2, 3 / 2, 1];

/** Width of a section's cards divided by their height, by the section's `layout`. */
export const feedCardAspectRatio = (layout: number): number => ratios[layout] ?? 2 / 3;

/** How often templates have been used, in short; as if never while nobody knows. */
export const usesLabel = (uses: LoadState<number>, texts: L): string =>
  texts.usageCount(formatCompactCount(loadedValue(uses) ?? 0, languageTag(texts)));
