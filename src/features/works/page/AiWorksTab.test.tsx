import { expect, test } from 'vitest';
import { systemClock } from '../../../common/clock';
import { signal } from '../../../common/signals';
import { newGalleryItem } from '../../../data/gallery-item';
import { renderPage } from '../../../ui/test-page';
import { VideoTask } from '../task';
import { videoWorks } from '../video-works';
import { AiWorksTab } from './AiWorksTab';

test('works that arrive when the list is open already can all be scrolled to', async () => {
  const works = signal<readonly VideoTask[]>([]);
  Object.defineProperty(videoWorks, 'list', { value: works });
  const screen = await renderPage(() => (
    <div style={{ height: '100vh' }}>
      <AiWorksTab />
    </div>
  ));
  await expect.element(screen.getByText('No project yet')).toBeVisible();

  const options = { clock: systemClock, onClipWatched: () => undefined };
  works.value = Array.from(
    { length: 60 },
    (_, place) => new VideoTask(newGalleryItem({ modelName: `Clip ${place}` }), options),
  );
  const first = screen.getByRole('button', { name: 'Clip 0' });
  await expect.element(first).toBeVisible();
  document.querySelector('[style*="--rows"]')?.scrollTo(0, 1e6);
  await expect.element(screen.getByRole('button', { name: 'Clip 59' })).toBeVisible();
});
