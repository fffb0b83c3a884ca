/*
 * Checks that the views which `viewOf` names exist as pictures, and that winter and aurora views
 * go before plain ones.
 */
import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import { places } from '../../clips/scene/places/places.ts';
import { viewOf } from './views.ts';

const hours = ['dawn', 'day', 'dusk', 'night'] as const;

it.each(Object.keys(places))('has a view of %s at every hour, through both lenses', (place) => {
  for (const hour of hours) {
    const view = viewOf({ place, hour, season: 'summer', hasAurora: false }, 5);
    for (const lens of ['', '-near'])
      expect(existsSync(new URL(`views/${view}${lens}.webp`, import.meta.url)), `${place} at ${hour}`).toBe(true);
  }
});

it.each([
  [{ season: 'winter' }, 'lake-day-winter-'],
  [{ hour: 'night', hasAurora: true }, 'lake-night-aurora-'],
  [{ season: 'autumn' }, 'lake-day-'],
] as const)('takes a special view where there is one: %o', (wanted, start) => {
  const usual = { place: 'lake', hour: 'day', season: 'summer', hasAurora: false } as const;
  // Digits must follow at once: `lake-day-winter-1` begins with `lake-day-` too, but must not pass
  // for autumn, which falls back to plain views.
  expect(viewOf({ ...usual, ...wanted }, 0)).toMatch(new RegExp(`^${start}\\d+$`));
});
