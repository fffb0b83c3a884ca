import type { Off } from '../common/scope';
import type { Navigator } from './navigator';

/** At a computer the Escape key goes back. As on a phone, it first ends the writing; but it never leaves the app. */
export function followEscapeKey(navigator: Navigator): Off {
  function hear(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || event.repeat || event.isComposing || event.defaultPrevented) return;
    const field = document.activeElement;
    const isWriting = field instanceof HTMLElement && field.matches('textarea, input:not([type])');
    if (!isWriting && navigator.layers.peek().length < 2) return;
    event.preventDefault();
    if (isWriting) field.blur();
    else void navigator.back();
  }
  addEventListener('keydown', hear);
  return () => removeEventListener('keydown', hear);
}
