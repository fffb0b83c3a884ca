/*
 * Checks which analytics events `trackDraw` leads to, by watching what reaches the second
 * analytics account. The helper turns the calls into sorted strings, so the order of sending
 * doesn't matter. Stored settings are cleared before each test but not between two calls within
 * one, and some expectations build on that.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { clearSettings, settingsStored } from '../../../../tests/settings';
import { EntrySource } from '../../../data/codes';
import { makeDrawModel } from '../../../data/draw-model';
import { type ResultTaskType, usualDrawValues } from '../../../data/photo-draw';
import type { ResultExtra } from '../../../navigation/routes';
import { UploadFailedException } from '../../../net/errors';
import { secondAnalytics } from '../../../platform/analytics';
import { HttpFailure } from '../../../platform/http';
import { type DrawNews, mapJobError, SensitiveContentException } from '../../jobs';
import type { ResultDraw } from './draw';
import { trackDraw } from './track-draw';

const sent = vi.spyOn(secondAnalytics, 'track');
const template = makeDrawModel({ id: 7, generateCount: 4 });
const values = { ...usualDrawValues, template, photo: '/me.jpg', size: { width: 3, height: 4 } };
const drawAs = (taskType: ResultTaskType) => ({ taskType, values }) as ResultDraw;

beforeEach(clearSettings);

/** The events that news lead to, sorted, with their parameters but for the template. */
async function eventsOf(news: DrawNews, taskType: ResultTaskType, extra: Partial<ResultExtra> = {}) {
  // Forgets the earlier calls but leaves the settings alone, so a second call in the same test
  // sees what the first has counted.
  sent.mockClear();
  trackDraw(news, drawAs(taskType), { values, origin: { source: 'home' }, ...extra });
  await settingsStored();
  // The template's id is dropped and the other values are joined to the name: `{ index: 2,
  // model_id: 7 }` leaves the name followed by 2.
  return sent.mock.calls.map(([name, { model_id: _, ...params }]) => [name, ...Object.values(params)].join(' ')).sort();
}

const first: DrawNews = { kind: 'pictures', pictures: [], isFirst: true };

test('the first pictures are told by where they come from and why they were asked for', async () => {
  const origin = { source: 'home', listIndex: 2, entry: EntrySource.newUserSheet } as const;
  // The list index of 2 brings the two screen events and the OCR one; the new user sheet brings
  // the popup and guide events.
  expect(await eventsOf(first, 'main', { origin })).toEqual([
    'AIDAUuser_drawsuccess',
    'AIDAUuser_screen_drawsuccess 2',
    'AInewuser_bottompopup_drawsuccess',
    'AInewuser_drawsuccess',
    'AInewuser_guide_drawsucess',
    'AInewuser_screen_drawsuccess 2',
    'NU_filter_drawsuccess',
    'NU_preset_drawsuccess AI FILTER',
    'OCRpopup_click_use',
    'all_draw_success main',
    'draw_success filter',
  ]);
  // This is the second draw with pictures since the settings were cleared, hence the x2 event.
  // Being drawn from `ai_photo` replaces the filter events with those for `aiphoto`.
  expect(await eventsOf(first, 'redraw', { drawnFrom: 'ai_photo' })).toEqual([
    'AInewuser_AllDraw_x2',
    'AInewuser_redraw_success',
    'NU_aiphoto_drawsuccess',
    'NU_aiphoto_redraw_success',
    'all_draw_success redraw',
    'redraw_success',
  ]);
  // Later pictures of the same draw must not count it again.
  expect(await eventsOf({ ...first, isFirst: false }, 'main')).toEqual([]);
});

test('a draw counts as soon as the backend has taken it', async () => {
  const accepted: DrawNews = { kind: 'accepted', id: 'draw', count: 4 };
  expect(await eventsOf(accepted, 'redraw')).toEqual(['AInewuser_askdraw_success']);
  // The same news gives another result the second time: the event for the first accepted draw
  // isn't repeated, and the count has reached two.
  expect(await eventsOf(accepted, 'redraw')).toEqual(['NU_create_x_2']);
});

/**
 * Puts the code into a JSON body, so that `mapJobError` has to read it from there as it would from
 * an answer of the backend.
 */
const refused = (status: number, code: number) => {
  const answer = { status, statusText: '', headers: new Headers(), body: JSON.stringify({ code }) };
  return mapJobError(new HttpFailure('badResponse', 'no', { answer }));
};

const lost = mapJobError(new HttpFailure('connection', 'gone'));

// Each row holds a name, the error, the reason in the two draw failure events, the reason in
// `network_error`, and events that must come in addition.
test.each([
  ['the upload', new UploadFailedException('gone'), 'upload_failed', 'upload_fail', ['error_upload_failed']],
  ['a full queue', refused(429, 40013), 'server_reject', 'user_not_enough', ['error_server_reject 40013']],
  ['refused words', refused(400, 40017), 'server_reject', 'server_reject', ['error_others no 40017 400']],
  ['a sensitive photo', new SensitiveContentException(), 'server_reject', 'sensitive_pic', ['error_sensitive_pic']],
  ['a lost connection', lost, 'others', `others ${lost}`, []],
  ['anything else', new Error('odd'), 'others', 'others Error: odd', []],
])('a redraw that fails for %s', async (_, error, reason, networkReason, own) => {
  const events = await eventsOf({ kind: 'failed', error }, 'redraw');
  const common = [`network_error ${networkReason}`, `redraw_failed ${reason}`, `AIDAUuser_drawfail ${reason}`];
  expect(events).toEqual(expect.arrayContaining([...own, ...common]));
  // `arrayContaining` above lets further events pass, so this makes sure that a redraw isn't also
  // reported under the `draw_failed` names.
  expect(events.filter((event) => event.startsWith('draw_failed'))).toEqual([]);
});
