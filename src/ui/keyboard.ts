import { type KeyboardEvent, type MouseEvent, useSyncExternalStore } from 'react';
import { keyboard } from '../platform/keyboard';

/** How many pixels the keyboard covers at the bottom, for what has to stand above it. */
export const useKeyboardInset = (): number => useSyncExternalStore(keyboard.onChange, keyboard.inset);

/** With a real keyboard Enter sends, as in every chat; lines end with Shift. */
export const onEnter =
  <Field extends Element>(send: (field: Field) => void) =>
  (event: KeyboardEvent<Field>): void => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing || keyboard.inset() > 0) return;
    event.preventDefault();
    send(event.currentTarget);
  };

/** Keeps the keyboard open while something beside the field is tapped. */
export const keepFocus = (event: MouseEvent) => event.target instanceof HTMLTextAreaElement || event.preventDefault();
