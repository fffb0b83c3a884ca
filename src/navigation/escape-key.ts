import type { Off } from '../common/scope';
import type { Navigator } from './navigator';

/** Escape ends the writing, or else closes the popup in front or what its page says. It never leaves a page. */
export function followEscapeKey(navigator: Navigator): Off {
  function hear({ key, repeat, isComposing }: KeyboardEvent): void {
    if (key !== 'Escape' || repeat || isComposing) return;
    const field = document.activeElement;
    const { top } = navigator;
    if (field instanceof HTMLElement && field.matches('textarea, input:not([type])')) field.blur();
    else if (top?.content.kind === 'popup') void navigator.back();
    else top?.closeOwn?.();
  }
  addEventListener('keydown', hear);
  return () => removeEventListener('keydown', hear);
}
