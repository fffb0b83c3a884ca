import type { LoggedRequest, ScriptedAnswer } from '../server/control.ts';
import { appPrefs } from '../src/data/settings.ts';
import { preferences } from '../src/platform/preferences.ts';

async function control<T>(method: 'GET' | 'POST', call: string, body?: unknown): Promise<T> {
  const answer = await fetch(`/__control/${call}`, { method, body: body === undefined ? null : JSON.stringify(body) });
  return answer.json();
}

/** The local backend, as tests that run in the browser script it. */
export const backend = {
  /** Gives the test a backend and an installation of its own. */
  async reset(): Promise<void> {
    const name = crypto.randomUUID();
    // biome-ignore lint/suspicious/noDocumentCookie: the backend tells tests apart by it
    document.cookie = `trial=${name}; path=/`;
    await preferences.load();
    await appPrefs.deviceId.set(`vexa-${name}`);
  },
  answer: (answer: ScriptedAnswer) => control<void>('POST', 'answers', answer),
  stream: (message: unknown) => control<void>('POST', 'stream', message),
  async requests(path: string): Promise<LoggedRequest[]> {
    return (await control<LoggedRequest[]>('GET', 'requests')).filter((request) => request.path === path);
  },
};
