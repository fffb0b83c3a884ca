import { expect, test, vi } from 'vitest';
import { signal } from '../../../common/signals';
import { TestClock } from '../../../common/test-clock';
import type { VideoPlayer } from '../../../platform/video-player';
import { PartPreview } from './preview';
import { ClipTimeline } from './timeline';

vi.mock('../../../media/low-end', () => ({ isLowEndDevice: () => false }));

function openPreview() {
  const clock = new TestClock();
  const state = signal({ initialized: true, playing: false, completed: false, duration: 60_000, size: {} });
  const position = signal(0);
  const set = (playing: boolean) => {
    state.value = { ...state.peek(), playing };
  };
  const seek = vi.fn(async (ms: number) => {
    position.value = ms;
  });
  const player = { state, position, seek, initialize: async () => undefined, play: () => set(true), dispose: vi.fn() };
  const timeline = new ClipTimeline({ duration: 60_000 });
  const whole = { ...player, pause: () => set(false) } as unknown as VideoPlayer;
  return { clock, state, position, seek, timeline, preview: new PartPreview(whole, timeline, clock) };
}

test('the preview begins after a moment and stops at the end of the part', async () => {
  const { clock, state, position } = openPreview();
  await clock.turn(600);
  expect(state.value.playing).toBe(false);
  await clock.turn(200);
  expect(state.value.playing).toBe(true);
  position.value = 10_000;
  expect(state.value.playing).toBe(false);
});

test('an edge that is dragged is looked at now and then; whoever lets go sees the part from its start', async () => {
  const { clock, seek, state, timeline, preview } = openPreview();
  timeline.window.value = { start: 4000.6, length: 3000 };
  for (const edge of ['start', 'start', 'end'] as const) preview.look(edge);
  await clock.turn(200);
  expect(seek.mock.calls).toEqual([[7000]]);
  preview.look('end');
  preview.settle();
  await clock.turn(200);
  expect(seek.mock.calls).toEqual([[7000], [4000]]);
  expect(state.value.playing).toBe(true);
  preview.settle();
  preview.pause();
  await clock.turn(200);
  expect(state.value.playing, 'what was paused on its way to the start stays so').toBe(false);
});

test('the parts before can be taken back to, one by one', () => {
  const { timeline } = openPreview();
  const first = timeline.window.peek();
  expect(timeline.commit()).toBe(false);
  for (const start of [1000, 2000]) {
    timeline.window.value = { start, length: 5000 };
    expect(timeline.commit()).toBe(true);
  }
  timeline.undo();
  expect(timeline.window.peek().start).toBe(1000);
  timeline.undo();
  expect([timeline.window.peek(), timeline.undo()]).toEqual([first, false]);
});
