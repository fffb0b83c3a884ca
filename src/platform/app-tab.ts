import { systemClock } from '../common/clock';
import type { Disposable } from '../common/scope';

const sentAway = 'sent_away';

/** Holds a lock until the page closes; `onLost` is called when another tab takes it by force. */
function hold(name: string, steal: boolean, onLost: () => void): Promise<void> {
  return new Promise((resolve) => {
    const held = navigator.locks.request(name, { steal }, () => {
      resolve();
      return new Promise(() => undefined);
    });
    held.catch(onLost);
  });
}

/** Another tab waits for this one to load again. */
let isLeaving = false;

/** The app's files and its memory allow one running app only. The newest tab has it. */
export const appTab = {
  /** Whether this tab gave the app to another one just before the page loaded. */
  wasSentAway(): boolean {
    const answer = sessionStorage.getItem(sentAway) !== null;
    sessionStorage.removeItem(sentAway);
    return answer;
  },

  /**
   * Takes the app over from the tab that runs it. When another tab does the same to this one, `letGo` may
   * finish what has begun; then the page loads again, which surely ends everything that was running.
   */
  async claim(letGo: () => Promise<unknown>): Promise<void> {
    function leave(): void {
      if (isLeaving) return;
      isLeaving = true;
      const reload = () => {
        sessionStorage.setItem(sentAway, '');
        location.reload();
      };
      void Promise.race([letGo(), systemClock.sleep(1000)]).then(reload, reload);
    }
    // The first lock tells the other tab to leave, the second one is free when it has left.
    await hold('app', true, leave);
    const free = hold('app-files', false, leave);
    const isFree = await Promise.race([free.then(() => true), systemClock.sleep(5000)]);
    // The system may have put the other tab to sleep.
    if (!isFree) await hold('app-files', true, leave);
  },

  /** Has the browser ask its user before it closes the app or loads it anew, as long as something would be lost. */
  askBeforeLeaving(wouldLose: () => boolean): Disposable {
    const ask = (event: BeforeUnloadEvent) => {
      if (!isLeaving && wouldLose()) event.preventDefault();
    };
    addEventListener('beforeunload', ask);
    return { dispose: () => removeEventListener('beforeunload', ask) };
  },
};
