import { portraitSets } from '../../server/pictures/portraits/sets.ts';
import { row } from './pictures.ts';
import type { Families } from './row.ts';

/** Each photo as the only selfie of somebody. */
export const portraits: Families = Object.fromEntries(
  portraitSets.map(({ name, templates }) => [
    name,
    templates.map(({ id, sex, wear }) =>
      row([id, sex, wear.outfit].filter(Boolean).join(' '), '/ai-photo', { template: id }),
    ),
  ]),
);
