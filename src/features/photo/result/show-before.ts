import { haptics } from '../../../platform/haptics';
import { track } from '../../../tracking/events';
import type { ResultPageState } from './page-state';

/** The user holds the picture, or the button for it, and sees what it was made from. */
export function showBefore({ results, showsBefore }: ResultPageState): boolean {
  if (!results.selected.peek()?.open.peek()) return false;
  haptics.light();
  track('AInewuser_orignalPic');
  showsBefore.value = true;
  return true;
}

export function letGo({ showsBefore }: ResultPageState): void {
  if (showsBefore.peek()) haptics.light();
  showsBefore.value = false;
}
