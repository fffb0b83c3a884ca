/*
 * Runs the steps of drawing, video and tool jobs through the real `track` and compares the events
 * that reach the second analytics service. `eventsOf` isolates the events of one step, but
 * counters and marks are cleared only between tests. Later steps in a test therefore build on
 * earlier ones, and their order matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { clearSettings, settingsStored } from '../../tests/settings';
import { appPrefs } from '../data/settings';
import { listIndexArg, PageArgs, startToolArg } from '../navigation/page-args';
import type { ResultToolType } from '../navigation/routes';
import { secondAnalytics } from '../platform/analytics';
import { attribution } from '../platform/attribution';
import {
  countDraw,
  countTask,
  trackFinishedVideo,
  trackToolSave,
  trackToolStart,
  trackToolSuccess,
} from './job-events';

const sent = vi.spyOn(secondAnalytics, 'track');

beforeEach(clearSettings);

/** The events of a step, sorted, with their parameters. */
async function eventsOf(run: () => void): Promise<string[]> {
  // Forgets the calls of earlier steps but not the stored marks, so a one-time event shows up only
  // in the step that first caused it.
  sent.mockClear();
  run();
  await settingsStored();
  return sent.mock.calls.map(([name, params]) => [name, ...Object.values(params)].join(' ')).sort();
}
/**
 * `entry` is the tool the user came for and `tool` the one that ran; `trackChosenTool` reports
 * only when they are equal.
 */
const job = (tool: ResultToolType, entry: ResultToolType, more = {}) => ({
  ...{ tool, modelId: 7, args: new PageArgs().set(startToolArg, entry) },
  ...more,
});

test('the second clip is told as such, and so is the tenth work', async () => {
  const first = ['AInewuser_video_drawsuccess 7', 'NU_Sora2_drawsuccess', 'NU_preset_drawsuccess AI VIDEO'];
  expect(await eventsOf(() => trackFinishedVideo(7, true))).toEqual([...first, 'video_success 7']);
  // The one-time events in `first` are now marked and stay away. The task count and the video
  // count both reach 2, which adds the three events for a second work or clip.
  expect(await eventsOf(() => trackFinishedVideo(7, true))).toEqual([
    'AInewuser_video_drawsuccess_x2 7',
    'NU_create_x_2',
    'video_drawsuccessx2 7',
    'video_success 7',
  ]);
  // Without a template the function returns before `countTask`, so the task count stays at 2.
  expect(await eventsOf(() => trackFinishedVideo(undefined, false))).toEqual([]);
  const more = await eventsOf(() => {
    // Nine calls take the count from 2 to 11, passing 3, 5 and 10. The result is in text order, so
    // 10 comes before 3.
    for (let count = 3; count < 12; count++) countTask();
  });
  expect(more).toEqual(['NU_create_x_10', 'NU_create_x_3', 'NU_create_x_5']);
});

// Each row holds the tool that ran, the tool the page was opened for and the expected events.
// Makeup on a hair page loses only its own event, while `expression` has no entry in `toolNames`
// and tells nothing.
test.each([
  ['makeup', 'makeup', ['NU_Makeup_drawsuccess', 'NU_preset_drawsuccess AI EDITOR']],
  ['makeup', 'ai-hair', ['NU_preset_drawsuccess AI EDITOR']],
  ['chat-edit', 'chat-edit', ['NU_chat_drawsuccess 1', 'NU_preset_drawsuccess AI EDITOR']],
  ['expression', 'expression', []],
] as const)('a finished job of %s on a page for %s tells %j', async (tool, entry, expected) => {
  expect(await eventsOf(() => trackToolSuccess(job(tool, entry)))).toEqual(expected);
});

test('an enhanced photo is told with its kind and the card that led to it', async () => {
  const enhancer = job('enhancer', 'enhancer', { preset: '1' });
  // An index adds the screen event, which carries the enhancer's fixed template 30003 instead of
  // the job's 7.
  enhancer.args.set(listIndexArg, 2);
  expect(await eventsOf(() => trackToolStart(enhancer))).toEqual(['NU_EH_drawstart Anime']);
  expect(await eventsOf(() => trackToolSuccess(enhancer))).toEqual([
    'AInewuser_EH_drawsuccess',
    'AInewuser_screen_drawsuccess 2 30003',
    'EH_drawsuccess',
    'NU_EH_drawsuccess Anime',
    'NU_preset_drawsuccess AI EDITOR',
  ]);
});

test('every new style of a user counts, and some of them are told', async () => {
  const tokens = vi.spyOn(attribution, 'trackEvent');
  // Five draws use three distinct styles; a repeated one raises `renderCount` but returns before
  // the style milestone. Nothing is awaited here, so each call relies on reading back at once what
  // the last one set.
  for (const style of [1, 1, 2, 3, 2]) countDraw(style);
  const told = tokens.mock.calls.map(([token]) => token);
  // `countDraw` reports the number of draws as well, so other tokens may be among those told.
  expect(told.filter((token) => ['2wbc5j', 'obky5m'].includes(token))).toEqual(['2wbc5j', 'obky5m']);
  expect([appPrefs.usedStyles.get(), appPrefs.renderCount.get()]).toEqual(['1,2,3', 5]);
});

test('saving twice a day', async () => {
  // The page was opened for another tool, so no `NU_dressup_save` is expected.
  const dressUp = job('dress-up', 'removal');
  expect(await eventsOf(() => trackToolSave(dressUp))).toEqual([
    'AIDAUuser_dressup_save',
    'AInewuser_dressup_save',
    'NU_preset_save AI EDITOR',
    'draw_savesuccess 7 editor',
    'dressup_save',
  ]);
  // The one-time and daily events are marked by now, which leaves the two without a limit.
  expect(await eventsOf(() => trackToolSave(dressUp))).toEqual(['draw_savesuccess 7 editor', 'dressup_save']);
  const montage = await eventsOf(() => trackToolSave(job('workbench', 'workbench')));
  expect(montage).toEqual(['AInewuser_synthesispage_save', 'draw_savesuccess 7 editor', 'synthesispage_save']);
});
