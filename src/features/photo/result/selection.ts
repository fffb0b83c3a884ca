/*
 * Moves a page to the picture the user picked, and returns before any haptic when the choice is
 * empty or already in front.
 */
import { haptics } from '../../../platform/haptics';
import { track } from '../../../tracking/events';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';

/** The user turns to another picture, with a finger or by its thumbnail. */
export function selectByHand(page: ResultPageState, entry: ResultEntry | undefined): void {
  const { results, sheet } = page;
  if (!entry || entry === results.selected.peek()) return;
  haptics.light();
  results.select(entry);
  sheet.value = undefined;
  const isLost = entry.file.peek().kind === 'failed';
  // Turning to place 0, the first picture of a draw, sends no event.
  if (entry.place.peek() > 0 && !isLost) {
    track('AInewuser_switchcheck', { model_id: entry.draw.peek().values.template.id });
  }
}
