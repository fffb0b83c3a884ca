import { effect } from '../common/signals';
import type { Navigator } from './navigator';

const position = (): number => history.state?.position ?? 0;

/** Moves through the browser's history; gives false when there was no such entry. */
async function travel(distance: number): Promise<boolean> {
  const before = position();
  const arrived = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
  history.go(distance);
  await Promise.race([arrived, new Promise((resolve) => setTimeout(resolve, 500))]);
  return position() !== before;
}

/**
 * Lets the browser's back key and Android's back gesture close the top layer.
 *
 * The browser's history follows the stack: one entry a layer, above a floor entry (position 0).
 * Chromium's back key skips entries that a page added without the user's touch. So the first entry
 * waits for a touch, and a back that was refused travels to the old entry instead of adding one.
 */
export function followInBrowserHistory(navigator: Navigator): void {
  let last = position();
  let following = false;
  let leaving = false;

  async function follow(): Promise<void> {
    if (following) return;
    following = true;
    for (;;) {
      const wanted = leaving ? -1 : navigator.layers.peek().length;
      if (position() === wanted) break;
      if (wanted <= last) {
        const moved = await travel(wanted - position());
        if (wanted < 0) leaving = false;
        else if (!moved) break;
      } else if (window.navigator.userActivation.hasBeenActive) {
        last = position() + 1;
        history.pushState({ position: last }, '');
      } else break;
    }
    following = false;
  }

  addEventListener('popstate', async () => {
    if (following) return;
    const isBack = position() < navigator.layers.peek().length;
    const handled = !isBack || navigator.back();
    void follow();
    if (await handled) return;
    leaving = true;
    void follow();
  });
  addEventListener('pointerup', follow);
  effect(() => {
    void navigator.layers.value;
    void follow();
  });
}
