/*
 * Checks how draws that begin close together share an ad, with a clock that the test moves and an
 * ad that stays open for a set time or fails. One helper starts the draws a second apart and
 * gathers when ads were shown, when each draw could go on and whether the mark in the settings is
 * left behind.
 */
import { beforeEach, expect, test } from 'vitest';
import { clearSettings } from '../../../tests/settings';
import { TestClock } from '../../common/test-clock';
import { appPrefs } from '../../data/settings';
import { type AdWish, DrawAds } from './draw-ad';

beforeEach(clearSettings);

const main: AdWish = { scene: 'DRAW', taskType: 'main' };
const more: AdWish = { scene: 'DRAW', taskType: 'moreStyle' };
const tool: AdWish = { scene: 'remove' };

/** Draws that begin a second after each other, and ads that are open for so many seconds. */
async function drawWith(wishes: AdWish[], seconds: number | 'none', ended = 0) {
  const clock = new TestClock(0);
  const shown: string[] = [];
  const ads = new DrawAds(clock, async (scene, displayed) => {
    if (seconds === 'none') throw new Error('No ad');
    // Called before the mark is read, because this callback sets it when a main draw is waiting.
    displayed();
    shown.push(`${scene} at ${clock.now() / 1000}${appPrefs.adShowing.get() ? ', marked' : ''}`);
    await clock.sleep(seconds * 1000);
  });
  const closed: number[] = [];
  for (const [index, wish] of wishes.entries()) {
    const end = index < ended ? AbortSignal.abort() : new AbortController().signal;
    // Not awaited, so the next draw can begin while this one still waits.
    void ads.showWith(wish, end).then(() => closed.push(clock.now() / 1000));
    await clock.turn(1000);
  }
  await clock.turn(60_000);
  return { shown, closed, isMarked: appPrefs.adShowing.get() };
}

// A photo's ad comes 2 s after the first draw, so draws at 0, 1 and 2 share it, and with 5 s open
// all of them go on at 7.
test.each<[string, Parameters<typeof drawWith>, string[], number[]]>([
  ['three draws share one ad', [[main, more, more], 5], ['DRAW at 2, marked'], [7, 7, 7]],
  ['a tool has it at once', [[tool], 5], ['remove at 0'], [5]],
  ['a draw after the ad has its own', [[tool, tool], 0.5], ['remove at 0', 'remove at 1'], [0.5, 1.5]],
  ['draws go on without one', [[main, more], 'none'], [], [2, 2]],
  ['whoever has left sees none', [[main], 5, 1], [], [2]],
  ['unless another one waits', [[main, more], 5, 1], ['DRAW at 2, marked'], [7, 7]],
])('%s', async (_, given, shown, closed) => {
  expect(await drawWith(...given)).toEqual({ shown, closed, isMarked: false });
  // The count rises with each ad, not with each draw that shares it.
  expect(appPrefs.adCount.get()).toBe(shown.length);
});
