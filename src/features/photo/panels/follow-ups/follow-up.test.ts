import { expect, test, vi } from 'vitest';
import { until } from '../../../../common/signals';
import type { PaintOrder } from '../../../../data/photo-draw';
import { trialResults } from '../trial-results';
import { followUp } from './follow-up';

vi.mock('../../../../tracking/events', () => ({ track: () => undefined }));

test('only files that have changed are uploaded again', async () => {
  const page = trialResults({ id: 30001 }, '/cut.jpg');
  const { results, extra } = page;
  const start = vi.spyOn(results, 'start');
  const keys = () => start.mock.lastCall?.[1].keys;
  const paint = { photo: '/photo.jpg', mask: '/mask.jpg', modelId: 402 } as PaintOrder;
  const values = { ...extra.values, paint };
  const isUploaded = async () => {
    const draw = results.selected.peek()?.draw.peek();
    if (draw) await until(draw.state, ({ id }) => id !== undefined);
  };
  await isUploaded();
  followUp(page, 'redraw', values);
  expect(keys()).toEqual({ photo: 'key', mask: undefined });
  await isUploaded();
  followUp(page, 'redraw', { ...values, prompt: 'gold' });
  expect(keys()).toEqual({ photo: 'key', mask: 'key' });
  await isUploaded();
  results.dispose();
});
