import { preferences } from '../src/platform/preferences.ts';

/** Gives the test an installation that knows nothing yet. */
export async function clearSettings(): Promise<void> {
  await preferences.load();
  await Promise.all([...preferences.keys()].map(preferences.remove, preferences));
}

/** Lets everything end that waits for a setting to be stored. */
export async function settingsStored(): Promise<void> {
  // What is written while the first one is on its way to the disk goes with the second.
  for (let round = 0; round < 2; round++) await preferences.set('settled', true);
}
