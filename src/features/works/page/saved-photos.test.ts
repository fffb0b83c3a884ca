/*
 * Checks how SavedPhotos pages, deletes and follows the library, against an album held in memory.
 * The mocks read the shared world object, and change() swaps the album and raises the version, as
 * the library would. A test clock carries the time past the pause before a reload.
 */
import { expect, test, vi } from 'vitest';
import { signal } from '../../../common/signals';
import { TestClock } from '../../../common/test-clock';
import type { SavedPhoto } from '../../../media/saved-photos';
import { SavedPhotos } from './saved-photos';

/**
 * The mock factories are lifted above the imports, so what they share has to be hoisted along with
 * them.
 */
const world = vi.hoisted(() => ({ album: [] as SavedPhoto[], access: 'limited', version: undefined as unknown }));
vi.mock('../../../media/picker/photo-picker', () => ({ isGiven: (access: string) => access === 'limited' }));
vi.mock('../../../platform/photo-library', () => {
  // Imports can't be used inside vi.hoisted, so the signal is made here and handed out through
  // world.
  world.version = signal(0);
  return { photoLibrary: { version: world.version, requestAccess: async () => world.access } };
});
vi.mock('../../../media/saved-photos', () => ({
  // Photo 1 can't be read, which lets the test see a tile of null.
  openSavedTile: async (id: string) => (id === '1' ? Promise.reject(new Error('gone')) : new Blob([id])),
  // Each load gives fresh copies, so an object that is still the same afterwards was kept by
  // SavedPhotos itself.
  loadSavedPhotos: async (from: number, count: number) =>
    world.album.slice(from, from + count).map((photo) => ({ ...photo })),
  async deleteSavedPhoto(id: string) {
    // A second deletion of the same id leaves the length as it was and so gives false.
    const before = world.album.length;
    change(world.album.filter((photo) => photo.id !== id));
    return world.album.length < before;
  },
}));

function change(album: SavedPhoto[]): void {
  world.album = album;
  (world.version as { value: number }).value++;
}

const albumOf = (count: number) =>
  Array.from({ length: count }, (_, place) => ({ id: `${place}`, width: 3, height: 4 }));

test('a change of the library brings as many photos again as were shown', async () => {
  world.album = albumOf(130);
  const clock = new TestClock();
  const saved = new SavedPhotos(clock);
  const shown = () => {
    const state = saved.state.peek();
    return state.kind === 'ready' ? state.photos.map(({ id }) => Number(id)) : state.kind;
  };
  await clock.turn(0);
  // The album has 130 photos, but the first load ends at one page of 40; two more make 120.
  expect(shown()).toHaveLength(40);
  for (let pages = 2; pages <= 3; pages++) await saved.loadMore();
  expect(shown()).toHaveLength(120);

  const before = saved.state.peek();
  const [first, last] = before.kind === 'ready' ? [before.photos[0], before.photos[119]] : [];
  expect([await saved.remove(last as SavedPhoto), await saved.remove(last as SavedPhoto)]).toEqual([true, false]);
  // The photo is gone from the list at once, before the clock has let the reload begin.
  expect(shown()).toHaveLength(119);
  await clock.turn(1000);
  // The reload asks for 119 photos again, not 40. Number 119 was deleted, so the last one is still
  // 118.
  expect([shown().length, shown().at(-1)]).toEqual([119, 118]);
  const after = saved.state.peek();
  expect(after.kind === 'ready' && [after.photos[0] === first, after.photos[1]?.tile]).toEqual([true, null]);
  // The first call finds the 10 photos that are left, fewer than the 40 asked for; the second
  // therefore loads nothing.
  for (const _ of [1, 2]) await saved.loadMore();
  expect(shown()).toHaveLength(129);

  change([]);
  await clock.turn(1000);
  expect(shown()).toEqual([]);
  saved.dispose();
});

test('without access there is nothing to see', async () => {
  // The world is shared by the tests, so this denial would hold for any test placed after this
  // one.
  world.access = 'denied';
  const saved = new SavedPhotos(new TestClock());
  await saved.reload();
  expect(saved.state.peek()).toEqual({ kind: 'refused' });
  saved.dispose();
});
