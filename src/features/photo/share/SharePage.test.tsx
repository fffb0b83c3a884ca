/*
 * Runs the real page and its state in a browser, with real files but replaced services. The setup
 * makes two finished results that the tests share, and `openPage` shows one of them with the
 * services a test wants to change. The tests cover a clip that fails at first, the way to a
 * decoration and back, and the pixels of a picture with an inset.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { until } from '../../../common/signals';
import { ModelType } from '../../../data/codes';
import { initAppDirectories } from '../../../data/directories';
import { pictures } from '../../../platform/pictures';
import { preferences } from '../../../platform/preferences';
import { renderPage } from '../../../ui/test-page';
import { trialResults } from '../panels/trial-results';
import type { ResultEntry } from '../result/entry';
import { drawInset } from './draw-inset';
import { SharePage } from './SharePage';
import { SharePageState, type ShareServices } from './share-state';

const photo = 'assets/images/history_sample36.jpg';
const decorated = 'assets/images/history_sample17.jpg';
const clip = 'assets/videos/video_live.mp4';

/** Finished pictures: a usual one, and one that is drawn from a face. */
let [usual, fromFace]: ResultEntry[] = [];

beforeAll(async () => {
  await initAppDirectories();
  await preferences.load();
  const pages = [{}, { modelType: ModelType.aiPhoto }].map((template) => trialResults(template, photo));
  [usual, fromFace] = pages.map(({ results }) => results.entries.peek()[0] as ResultEntry);
  // `openPage` takes the file with a single `peek` and throws when there is none, so the waiting
  // has to happen here.
  await until((fromFace as ResultEntry).open, (file) => file !== undefined);
});

/**
 * `changes` replaces whole services: a test that gives `clip` has to give all three of its
 * members, as the spread doesn't merge inner objects.
 */
async function openPage(entry: ResultEntry | undefined, changes: Partial<ShareServices> = {}) {
  const file = entry?.open.peek();
  if (!entry || !file) throw new Error('There is no picture.');
  const services = {
    clip: { make: async () => ({ path: clip, isNew: true }), hasSound: () => false, hear: () => undefined },
    link: async () => '',
    drawInset: async () => photo,
    hearOfClip: () => undefined,
    hearOfSave: () => undefined,
    decorate: async () => undefined,
    ...changes,
  };
  const share = new SharePageState(entry, file, { drawnFrom: undefined, groupId: undefined }, services);
  const screen = await renderPage(() => <SharePage open={() => share} close={() => undefined} />);
  const button = (name: string) => screen.getByRole('button', { name, exact: true });
  return { share, screen, button };
}

test('a clip that was not made can be made again; only then can it be shared', async () => {
  // The first making, which needs no tap, is rejected so that the restart button appears; the
  // second one succeeds.
  const make = vi.fn().mockRejectedValueOnce(new Error('no room')).mockResolvedValue({ path: clip, isNew: true });
  const hear = vi.fn();
  const { button, screen } = await openPage(usual, { clip: { make, hasSound: () => false, hear } });
  await userEvent.click(button('Tap to restart'));
  await expect.element(button('TikTok')).toBeVisible();
  // Each attempt reports once, the failure before the success. `hasSound` gives false, so the
  // video has to be muted.
  expect([hear.mock.calls, document.querySelector('video')?.muted]).toEqual([[['failed'], ['made']], true]);
  await userEvent.click(button('Original'));
  await expect.element(screen.getByRole('heading', { name: 'Original' })).toBeVisible();
  // The targets depend on the form: the plain picture doesn't go to TikTok, though the clip did.
  await expect.element(button('TikTok')).not.toBeInTheDocument();
});

test('a decorated picture has a form of its own, from which it can be decorated anew', async () => {
  // The first call gives nothing, as when the user leaves the editor without a result; later ones
  // give the file.
  const decorate = vi.fn(async (): Promise<string | undefined> => decorated).mockResolvedValueOnce(undefined);
  const { share, button } = await openPage(usual, { decorate });
  await expect.element(button('TikTok')).toBeVisible();
  // These are the forms that must be current after each tap: without a result the page stays at
  // the video, with one it moves to the decoration.
  for (const name of ['Video', 'Decorate']) {
    await userEvent.click(button('Decorate').first());
    await expect.element(button(name).first()).toHaveAttribute('aria-current', 'true');
  }
  await expect.element(button('Edit')).toBeVisible();
  expect(share.decorated.peek()).toBe(decorated);
  await userEvent.click(button('Video'));
  await expect.element(button('Edit')).not.toBeInTheDocument();
});

test('what is drawn from a face shows the photo in an inset, which the saved picture has as well', async () => {
  const { screen } = await openPage(fromFace);
  await expect.element(screen.getByRole('heading', { name: 'Compare' })).toBeVisible();
  const size = await pictures.size(photo);
  // `photo` is the ground here and `decorated` goes into the inset, so the result must have the
  // size of `photo`.
  const file = await drawInset(photo, decorated);
  const [before, after] = await Promise.all([photo, file].map((path) => pictures.decode(path)));
  if (!before || !after) throw new Error('There is no picture.');
  expect([after.width, after.height]).toEqual([size.width, size.height]);
  const at = (picture: ImageBitmap, x: number, y: number) => {
    // Four bytes for each pixel, row after row: with a width of 100, the pixel at x 3 and y 2
    // starts at 4 * 203 = 812. The slice leaves out the alpha.
    const place = 4 * (Math.round(y) * picture.width + Math.round(x));
    return [...pictures.pixels(picture).slice(place, place + 3)];
  };
  // The white rim at its highest point, and a place beside it.
  const rim = [0.19 * size.width, size.height - 0.336 * size.width] as const;
  // The centre lies 0.04 + 0.15 = 0.19 of the width above the bottom, so the rim reaches from
  // 0.3317 to 0.34 at its top, and 0.336 is within it. The limit of 230 leaves room for what JPEG
  // does to white.
  expect(Math.min(...at(after, ...rim))).toBeGreaterThan(230);
  const differences = at(after, size.width * 0.8, 20).map(
    (value, part) => value - (at(before, size.width * 0.8, 20)[part] ?? 0),
  );
  // JPEG shifts colours a little, so a point outside the inset has to be close to the original,
  // not equal.
  expect(Math.max(...differences.map(Math.abs))).toBeLessThan(20);
});
