import type { Off } from '../common/scope';

export interface KeyboardState {
  /** Without an on-screen keyboard a text field that has the focus counts as one. */
  shown: boolean;
  /** Pixels that it covers at the bottom. */
  inset: number;
}

interface Keyboard {
  inset(): number;
  onChange(callback: (keyboard: KeyboardState) => void): Off;
}

interface VirtualKeyboard extends EventTarget {
  overlaysContent: boolean;
  boundingRect: DOMRect;
}

/** Chromium lays the keyboard over the page and tells its size here; others shrink the visual viewport. */
const virtualKeyboard = (globalThis.navigator as { virtualKeyboard?: VirtualKeyboard } | undefined)?.virtualKeyboard;
if (virtualKeyboard) virtualKeyboard.overlaysContent = true;

function isWriting(): boolean {
  const { activeElement: field } = document;
  if (field instanceof HTMLInputElement) return /^(text|search|email|url|tel|password|number)$/.test(field.type);
  return field instanceof HTMLTextAreaElement || (field instanceof HTMLElement && field.isContentEditable);
}

export const keyboard: Keyboard = {
  inset() {
    const covered = virtualKeyboard?.boundingRect.height ?? 0;
    const hidden = visualViewport ? innerHeight - visualViewport.height * visualViewport.scale : 0;
    // A few pixels are rounding or the browser's own bars.
    return Math.max(covered, hidden > 60 ? Math.round(hidden) : 0);
  },

  onChange(callback) {
    const end = new AbortController();
    let last = '';
    const tell = () => {
      const inset = keyboard.inset();
      const state = { shown: inset > 0 || isWriting(), inset };
      const key = JSON.stringify(state);
      if (key !== last) callback(state);
      last = key;
    };
    // The focus has moved on only after the event.
    const tellSoon = () => setTimeout(() => end.signal.aborted || tell());
    virtualKeyboard?.addEventListener('geometrychange', tell, end);
    visualViewport?.addEventListener('resize', tell, end);
    document.addEventListener('focusin', tellSoon, end);
    document.addEventListener('focusout', tellSoon, end);
    return () => end.abort();
  },
};
