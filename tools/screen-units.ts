import type { Plugin } from 'vite';

/**
 * The app's screen isn't always the whole window (see `theme.css`). This lets every style sheet go on as if it were: its
 * `vw`, `vh` and `dvh` count from the screen, and `@media` asks for the screen's width and height.
 */
export const screenUnits: Plugin = {
  name: 'screen-units',
  enforce: 'pre',
  transform: {
    filter: { id: /\.css$/ },
    handler: (code) => ({ code: countFromScreen(code), map: null }),
  },
};

export function countFromScreen(css: string): string {
  return css
    .replace(/(?<![\w.#-])(-?[\d.]+)[sld]?v([wh])\b/g, 'calc($1 * var(--screen-v$2, 1v$2))')
    .replace(/@media(?=[^{]*\b(width|height)\b)(?![^{]*\bpointer\b)/g, '@container screen');
}
