import { expect, test, vi } from 'vitest';
import { signal } from '../../../common/signals';
import { newGalleryItem, WorkStatus } from '../../../data/gallery-item';
import { renderPage } from '../../../ui/test-page';
import { VideoRenderFailedEvent } from '../events';
import { VideoTask } from '../task';
import { videoWorks } from '../video-works';
import { tellOfFailure } from './failure';

test('an order from an earlier run that fails again is sent again itself, not made anew', async () => {
  const item = newGalleryItem({ modelName: 'Clip', statusCode: WorkStatus.error });
  const work = new VideoTask(item, { time: signal(0), now: 0, onClipWatched: () => undefined });
  Object.defineProperty(videoWorks, 'list', { value: signal([work]) });
  const retry = vi.spyOn(videoWorks, 'retry').mockReturnValue();
  const screen = await renderPage(() => 'Home');
  const told = tellOfFailure(new VideoRenderFailedEvent(work, new Error('offline'), false));
  await screen.getByRole('button', { name: 'Retry' }).click();
  await told;
  expect(retry).toHaveBeenCalledWith(work);
});
