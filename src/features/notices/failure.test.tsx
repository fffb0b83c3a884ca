import { expect, test, vi } from 'vitest';
import { signal } from '../../common/signals';
import { newGalleryItem, WorkStatus } from '../../data/gallery-item';
import { UploadFailedException } from '../../net/errors';
import { HttpFailure } from '../../platform/http';
import { renderPage } from '../../ui/test-page';
import { DrawRefusedError, QueueFullError } from '../jobs';
import { VideoRenderFailedEvent, type VideoTaskState, videoWorks } from '../works';
import { tellerOf, tellOfFailure } from './failure';

const work = {
  item: signal(newGalleryItem({ modelName: 'Clip', statusCode: WorkStatus.error })),
  status: signal('errored'),
} as unknown as VideoTaskState;
const sender = { path: '/create', isSending: () => true, sendAgain: vi.fn() };
const refused = new Error('refused');
const offline = new HttpFailure('connection', 'offline');
const full = new QueueFullError(offline);

test.each<[string, unknown, boolean, string, string]>([
  ['refused, on its page', refused, false, '/create', 'page'],
  ['refused, the user being home again', refused, false, '/', 'home'],
  ['refused, the user being elsewhere', refused, false, '/search', 'toast'],
  ['a full queue', full, false, '/create', 'toast'],
  ['a failed upload', new UploadFailedException(refused), false, '/create', 'toast'],
  ['an upload without a network', new UploadFailedException(offline), false, '/create', 'page'],
  ['failed while it was made', refused, true, '/', 'home'],
])('%s', (_, error, wasAccepted, path, teller) => {
  const event = new VideoRenderFailedEvent(work, error, wasAccepted);
  expect(tellerOf(event, wasAccepted ? undefined : sender, path)).toBe(teller);
});

test('an order from an earlier run that fails again is sent again itself, not made anew', async () => {
  Object.defineProperty(videoWorks, 'list', { value: signal([work]) });
  const retry = vi.spyOn(videoWorks, 'retry').mockReturnValue();
  const screen = await renderPage(() => 'Home');
  const told = tellOfFailure(new VideoRenderFailedEvent(work, offline, false));
  await expect.element(screen.getByText('Network Error')).toBeVisible();
  await screen.getByRole('button', { name: 'Retry' }).click();
  await told;
  expect(retry).toHaveBeenCalledWith(work);
});

test('says what was in the way of a clip, where that is known', async () => {
  const screen = await renderPage(() => 'Home');
  const told = tellOfFailure(new VideoRenderFailedEvent(work, new DrawRefusedError('Two people are needed.'), true));
  await expect.element(screen.getByText('Two people are needed.')).toBeVisible();
  await screen.getByRole('button', { name: 'Cancel' }).click();
  await told;
});
