import { randomUUID } from 'node:crypto';
import { test as base, expect, type Page } from '@playwright/test';
import type { JobStep, LoggedRequest, ScriptedAnswer } from '../../server/control.ts';
import { tapCalmly } from './taps.ts';

interface JournalEntry {
  at: number;
  service: string;
  call: string;
  args: unknown[];
}

/** Tells the local backend how to behave, and asks what it has seen. Each test has one for itself. */
export class Control {
  constructor(
    private readonly page: Page,
    /** Where the app runs, if that isn't the usual place. */
    private readonly address = '/',
  ) {}

  requests = (): Promise<LoggedRequest[]> => this.#call('GET', 'requests');
  journal = (): Promise<JournalEntry[]> => this.#call('GET', 'journal');
  reset = (): Promise<void> => this.#call('POST', 'reset');
  answer = (answer: ScriptedAnswer): Promise<void> => this.#call('POST', 'answers', answer);
  /** Keeps back the answers of a path until it is released; so many more may pass before. */
  hold = (path: string, free = 0): Promise<void> => this.#call('POST', 'hold', { path, free });
  release = (path: string): Promise<void> => this.#call('POST', 'release', { path });
  job = (kind: 'render' | 'draw', steps: JobStep[]): Promise<void> => this.#call('POST', 'jobs', { kind, steps });
  stream = (message: unknown): Promise<void> => this.#call('POST', 'stream', message);
  speed = (factor: number): Promise<void> => this.#call('POST', 'speed', { factor });

  async #call<T>(method: string, name: string, data?: unknown): Promise<T> {
    const answer = await this.page.request.fetch(`${this.address}__control/${name}`, {
      method,
      data,
      failOnStatusCode: true,
    });
    return answer.json();
  }
}

/** Nobody looks at the logo for so long that the tests should wait for it. */
function hurrySplash(): void {
  const wait = window.setTimeout;
  const hurried = (run: TimerHandler, ms?: number, ...args: unknown[]) => wait(run, ms === 3800 ? 0 : ms, ...args);
  window.setTimeout = hurried as typeof setTimeout;
}

export const test = base.extend<{ control: Control }>({
  control: [
    async ({ page, context, baseURL }, use) => {
      await context.addCookies([{ name: 'trial', value: randomUUID(), url: baseURL ?? '' }]);
      await context.addInitScript(hurrySplash);
      tapCalmly(page);
      await use(new Control(page));
    },
    { auto: true },
  ],
});
export { expect };

/** Opens the app as a new user does and goes on to the home page. */
export async function enterApp(page: Page): Promise<void> {
  await page.goto('/');
  await page.getByRole('button', { name: 'Continue' }).click({ timeout: 20_000 });
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
}

/** The same, and waits until the backend's feed has taken the place of the one that comes with the app. */
export async function openHome(page: Page): Promise<void> {
  await enterApp(page);
  await expect(page.getByRole('heading', { name: 'Portraits', exact: true })).toBeAttached({ timeout: 20_000 });
}
