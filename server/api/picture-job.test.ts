/*
 * Checks with a maker moved by timers when `news()` resolves and which status is told then.
 */
import { expect, it } from 'vitest';
import { Trial } from '../control.ts';
import { PictureJob } from './picture-job.ts';

class Draw extends PictureJob {}

it('answers when there is something new to tell, and tells of the last pictures with the end', async () => {
  const progress = { process: 0.2, in_line: 0, time_left_in_seconds: 5 };
  // `progress` and `finished` are changed later by the timers. The status in here stays RENDERING,
  // so the SUCCEED at the end has to come from `run` being over.
  const maker = { state: { draw_status: 'RENDERING', progress }, finished: [] as string[], run: () => made };
  let end = () => {};
  const made = new Promise<void>((resolve) => {
    end = resolve;
  });
  const draw = new Draw(new Trial(), '', maker, 2);
  await draw.news();
  expect(draw.state().draw_status).toBe('RENDERING');

  // Asked before the change at 100 ms and the end at 300 ms; the status expected after it is that
  // of the end.
  const second = draw.news();
  setTimeout(() => {
    progress.time_left_in_seconds = 1;
    maker.finished.push('the first');
  }, 100);
  setTimeout(end, 300);
  await second;
  expect(draw.state().draw_status).toBe('SUCCEED');
});
