import type { Off } from '../common/scope';
import type { Navigator } from './navigator';

/** The field that the user writes in. */
export function fieldInUse(): HTMLElement | undefined {
  const { activeElement } = document;
  const isField = activeElement instanceof HTMLElement && activeElement.matches('textarea, input:not([type])');
  return isField ? activeElement : undefined;
}

/** Escape ends the writing, or else closes the popup in front or what its page says. It never leaves a page. */
export function followEscapeKey(navigator: Navigator): Off {
  function hear(event: KeyboardEvent): void {
    const { key, repeat, isComposing } = event;
    if (key !== 'Escape' || isComposing) return;
    // To a `CloseWatcher` it would be the back key as well.
    event.preventDefault();
    if (repeat) return;
    const field = fieldInUse();
    const { top } = navigator;
    if (field) field.blur();
    else if (top?.content.kind === 'popup') void navigator.back();
    else top?.closeOwn?.();
  }
  addEventListener('keydown', hear);
  return () => removeEventListener('keydown', hear);
}
