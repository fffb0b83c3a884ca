/*
 * Renders the result page with a catalog whose content the test controls, and checks that the
 * button for another clip becomes usable when the templates arrive while the page is open.
 */
import { expect, test, vi } from 'vitest';
import { systemClock } from '../../../common/clock';
import { type LoadState, loaded, loading } from '../../../common/load-state';
import { signal } from '../../../common/signals';
import { makeDrawModel } from '../../../data/draw-model';
import { newGalleryItem } from '../../../data/gallery-item';
import { preferences } from '../../../platform/preferences';
import { renderPage } from '../../../ui/test-page';
import { VideoTask } from '../task';
import { VideoResultPage } from './VideoResultPage';

/**
 * Calls of `vi.mock` are moved above the rest of the module, so what the factory uses must be
 * hoisted as well.
 */
const world = vi.hoisted(() => ({ content: undefined as unknown }));
vi.mock('../../catalog', async (original) => ({
  ...(await original<object>()),
  homeCatalog: {
    // A getter, because the test sets the content only after the mock has been made.
    get content() {
      return world.content;
    },
    templateById: (id: number) =>
      (world.content as { value: LoadState<unknown> }).value.kind === 'loaded' ? makeDrawModel({ id }) : undefined,
  },
}));

test('a clip can be made again as soon as its template is known', async () => {
  await preferences.load();
  const content = signal<LoadState<unknown>>(loading);
  world.content = content;
  const work = new VideoTask(newGalleryItem({ modelName: 'Clip', renderConfig: [{ id: '30013' }] }), {
    clock: systemClock,
    onClipWatched: () => undefined,
  });
  // With 'only-preview' on, the page would look up no template and the button would stay disabled.
  const query = { 'only-preview': false, index: 0 };
  const screen = await renderPage(() => <VideoResultPage extra={work} query={query} close={() => undefined} />);
  const again = screen.getByRole('button', { name: 'Generate Again' });
  await expect.element(again).toBeDisabled();
  // Nothing else prompts the page to render again.
  content.value = loaded({});
  await expect.element(again).toBeEnabled();
});
