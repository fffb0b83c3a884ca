import { effect } from '../common/signals';
import type { Navigator } from './navigator';

/** The browser keeps 50 entries, also those of other pages. Deeper layers share the last one of ours. */
const most = 30;

/** Where a reload finds how few entries of others there were. */
const othersKey = 'entries_of_others';

/** Where the browser stands among this page's entries, and the last of them; the first has the number 0. */
function place(): { ours: NavigationHistoryEntry[]; position: number; last: number } {
  const ours = navigation.entries().filter(({ sameDocument }) => sameDocument);
  return { ours, position: ours.findIndex(({ key }) => key === navigation.currentEntry?.key), last: ours.length - 1 };
}

/**
 * Lets the browser's back key and Android's back gesture close the top layer.
 *
 * The browser's history follows the stack: one entry a layer, above a floor entry (position 0).
 * Chromium's back key skips entries that a page has added without a touch since the last back. So new entries wait for a
 * touch, and a back that was refused travels to the old entry instead of adding one. Until there is a touch, a phone's back
 * key closes a popup through a `CloseWatcher`.
 */
export function followInBrowserHistory(navigator: Navigator): void {
  // Where a browser doesn't tell its entries, back leaves the app.
  if (!window.navigation) return;
  let isTouched = false;
  let isLeaving = false;
  let isUsersStep = false;
  let ownStep: { timer: ReturnType<typeof setTimeout>; goal: number } | undefined;
  /** How far the browser's list is off. A reload that meets a step of ours can leave a wrong one. */
  let excess = 0;
  let watcher: CloseWatcher | undefined;
  const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  // Whoever comes back from other sites has more of theirs behind them, none of them among ours.
  const known = load?.type === 'reload' && sessionStorage.getItem(othersKey);
  let fewestOthers = known ? Number(known) : Infinity;
  const wanted = () => Math.min(navigator.layers.peek().length, most);

  // A reload that meets a step of ours can leave the same entry twice. A back to the first of them would do nothing.
  const keys = place().ours.map(({ key }) => key);
  if (new Set(keys).size < keys.length) history.go(-1);

  function follow(): void {
    const others = history.length - navigation.entries().length;
    if (others < fewestOthers) {
      fewestOthers = others;
      sessionStorage.setItem(othersKey, `${others}`);
    }
    if (isLeaving || ownStep !== undefined) return;
    const { ours, position, last } = place();
    const missing = wanted() + excess - position;
    watch(missing > 0 && !isTouched && navigator.top?.content.kind === 'popup');
    if (missing > 0 && isTouched) {
      for (let entry = 0; entry < missing; entry++) history.pushState(null, '');
      return;
    }
    const way = Math.min(missing, last - position);
    if (way === 0) return;
    // The browser drops a step in whose moment the user goes back. Taken twice, a slow one could lead out of the app.
    ownStep = { timer: setTimeout(arrive, 5000), goal: position + way };
    // Links followed in a frame have left entries among ours, which `go` would count.
    const target = others > fewestOthers && ours[position + way];
    if (target) for (const end of Object.values(navigation.traverseTo(target.key))) end.catch(() => undefined);
    else history.go(way);
  }

  function watch(isNeeded: boolean): void {
    if (isNeeded === (watcher !== undefined) || !window.CloseWatcher) return;
    watcher?.destroy();
    watcher = isNeeded ? new CloseWatcher() : undefined;
    watcher?.addEventListener('close', () => {
      watcher = undefined;
      // What refused to close is watched again.
      void navigator.back().then(follow);
    });
  }

  function arrive(): void {
    clearTimeout(ownStep?.timer);
    ownStep = undefined;
    follow();
  }

  async function goBack(): Promise<void> {
    isTouched = false;
    isLeaving = false;
    const handled = navigator.back();
    // Most pages answer at once. One that asks its user goes back to its entry meanwhile.
    const stays = await Promise.race([handled, new Promise((resolve) => setTimeout(resolve, 0, true))]);
    if (stays) arrive();
    if (await handled) return;
    isLeaving = true;
    history.go(-1 - place().position);
  }

  navigation.addEventListener('navigate', ({ userInitiated }) => {
    isUsersStep = userInitiated;
  });
  navigation.addEventListener('currententrychange', ({ navigationType }) => {
    if (navigationType !== 'traverse') return;
    const { position } = place();
    if (isUsersStep && position < wanted() + excess) return void goBack();
    // Where a step of ours leads counts as its goal, or we would walk to and fro for ever.
    if (!isUsersStep && ownStep) excess += position - ownStep.goal;
    arrive();
  });
  // A step would end a reload that is on its way, or leave two entries with one key.
  addEventListener('beforeunload', () => {
    isLeaving = true;
  });
  // Of a touch in a frame, the page only notices that it has lost the focus.
  for (const type of ['pointerup', 'keyup', 'blur']) {
    addEventListener(type, () => {
      isTouched ||= window.navigator.userActivation.isActive;
      isLeaving = false;
      follow();
    });
  }
  effect(() => {
    void navigator.layers.value;
    follow();
  });
}
