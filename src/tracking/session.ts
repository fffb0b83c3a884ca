import { type Clock, systemClock } from '../common/clock';
import { appLog } from '../common/logger';
import type { Off } from '../common/scope';
import { signal } from '../common/signals';
import { appPrefs } from '../data/settings';
import { digests } from '../platform/digests';
import { preferences } from '../platform/preferences';
import { hostWindow, type LifecycleState } from '../platform/window';

interface Session {
  id: string;
  number: number;
}

/** Who is away for longer comes back to a new session. */
const longestBreak = 300_000;

/** Divides the use of the app into sessions, also over restarts. */
export class SessionTracker {
  readonly #clock: Clock;
  #endHeartbeat: Off = () => undefined;
  /** Unset until the settings are loaded. */
  readonly current = signal<Session | undefined>(undefined);

  constructor(clock = systemClock) {
    this.#clock = clock;
  }

  async start(): Promise<void> {
    await preferences.load();
    this.#resume();
    hostWindow.onLifecycle((state) => this.#follow(state));
  }

  #follow(state: LifecycleState): void {
    if (state === 'resumed') this.#resume();
    if (state !== 'paused') return;
    this.#endHeartbeat();
    this.#saveActiveTime();
  }

  #resume(): void {
    const id = appPrefs.sessionLastId.get();
    const isRecent = this.#clock.now() - appPrefs.sessionLastActiveTime.get() <= longestBreak;
    if (id && isRecent) this.#continue({ id, number: appPrefs.sessionCount.get() });
    else this.#begin();
    this.#endHeartbeat();
    this.#endHeartbeat = this.#clock.every(60_000, () => {
      this.#saveActiveTime();
      appLog('The session goes on');
    });
  }

  #continue(session: Session): void {
    if (this.current.value) return;
    appLog(`The last session goes on: ${session.id}`);
    this.current.value = session;
  }

  #begin(): void {
    const session = { id: digests.uuid(), number: appPrefs.sessionCount.get() + 1 };
    void appPrefs.sessionCount.set(session.number);
    void appPrefs.sessionLastId.set(session.id);
    this.#saveActiveTime();
    appLog(`Session ${session.number} begins: ${session.id}`);
    this.current.value = session;
  }

  #saveActiveTime(): void {
    void appPrefs.sessionLastActiveTime.set(this.#clock.now());
  }
}

export const sessionTracker = new SessionTracker();
