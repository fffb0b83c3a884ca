import type { Off } from './scope';

/** Base of everything that is announced to the whole app. */
export abstract class AppEvent {
  /** Keeps other objects from passing for events. */
  protected readonly isAppEvent = true;
}

// biome-ignore lint/suspicious/noExplicitAny: an event's constructor may take anything
type Kind<T extends AppEvent> = abstract new (...args: any[]) => T;
interface Listener {
  kind: Kind<AppEvent>;
  hear(event: AppEvent): void;
}

const listeners = new Set<Listener>();

/** Announces an event. Listeners hear it after the caller has gone on, in the order of the calls. */
export function fireAppEvent(event: AppEvent): void {
  const present = [...listeners].filter(({ kind }) => event instanceof kind);
  for (const listener of present) {
    // A task of its own for each, so that one that throws harms no other.
    queueMicrotask(() => listeners.has(listener) && listener.hear(event));
  }
}

/** Hears all events of a kind, its subclasses included; `AppEvent` itself stands for all. */
export function onAppEvent<T extends AppEvent>(kind: Kind<T>, hear: (event: T) => void): Off {
  const listener: Listener = { kind, hear: hear as (event: AppEvent) => void };
  listeners.add(listener);
  return () => listeners.delete(listener);
}
