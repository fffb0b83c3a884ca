import { useSyncExternalStore } from 'react';
import { keyboard } from '../platform/keyboard';

/** How many pixels the keyboard covers at the bottom, for what has to stand above it. */
export const useKeyboardInset = (): number => useSyncExternalStore(keyboard.onChange, keyboard.inset);
