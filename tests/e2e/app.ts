import { randomUUID } from 'node:crypto';
import { type BrowserContext, test as base, expect, type Locator, type Page } from '@playwright/test';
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
  /** What the app has posted to a path, one request after the other. */
  posted = async (path: string): Promise<Record<string, unknown>[]> =>
    (await this.requests()).flatMap((request) =>
      request.method === 'POST' && request.path === path ? [request.body as Record<string, unknown>] : [],
    );
  journal = (): Promise<JournalEntry[]> => this.#call('GET', 'journal');
  /** The parameters with which an event was told, each time. */
  told = async (event: string): Promise<unknown[]> =>
    (await this.journal())
      .filter(({ service, args }) => service === 'secondAnalytics' && args[0] === event)
      .map(({ args }) => args[1]);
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

/** Settings of a user who has answered and seen all that speaks up by itself. */
export const seenAll = {
  sp_key_show_guide: true,
  sp_key_ump_show: true,
  request_notification: true,
  sp_key_request_notification_1: true,
  sp_key_request_notification_2: true,
  sp_key_request_notification_3: true,
  sp_key_reviewed: true,
  choose_type_new_user_guide: true,
  sp_key_today_show_open_screen: Date.now(),
  sp_key_show_wish_tip_date: Date.now(),
  sp_key_show_guess_you_like: new Date().toLocaleDateString('en-US', { dateStyle: 'long' }),
};

/** Puts settings where the app will find them when it starts. */
export async function writeSettings(context: BrowserContext, settings: object, address = '/'): Promise<void> {
  const page = await context.newPage();
  // A file of the app's own address, without the app.
  await page.goto(`${address}assets/images/ic_back.png`);
  await page.evaluate(async (values) => {
    const root = await navigator.storage.getDirectory();
    const folder = await root.getDirectoryHandle('data', { create: true });
    const file = await folder.getFileHandle('preferences.json', { create: true });
    const out = await file.createWritable();
    await out.write(JSON.stringify(values));
    await out.close();
  }, settings);
  await page.close();
}

interface Options {
  /** What the app remembers of earlier starts. A test that wants popups or the consent form gives its own. */
  settings: Record<string, boolean | number | string>;
}

export const test = base.extend<{ control: Control } & Options>({
  settings: [seenAll, { option: true }],
  control: [
    async ({ page, context, baseURL, settings }, use) => {
      await context.addCookies([{ name: 'trial', value: randomUUID(), url: baseURL ?? '' }]);
      await writeSettings(context, settings);
      await context.addInitScript(hurrySplash);
      tapCalmly(page);
      await use(new Control(page));
    },
    { auto: true },
  ],
});
export { expect };

/** Opens the app on its home page, as somebody who has gone through the introduction before. */
export async function enterApp(page: Page): Promise<void> {
  await page.goto('/');
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible({ timeout: 20_000 });
}

/** The same, and waits until the backend's feed has taken the place of the one that comes with the app. */
export async function openHome(page: Page): Promise<void> {
  await enterApp(page);
  await expect(page.getByRole('heading', { name: 'Portraits', exact: true })).toBeAttached({ timeout: 20_000 });
}

export const button = (page: Page | Locator, name: string): Locator => page.getByRole('button', { name, exact: true });

export const astronaut = 'tools/assets/photos/astronaut.webp';

/** Gives the picker, which is open, a file of the device. */
export async function choosePhoto(page: Page, file: Parameters<Page['setInputFiles']>[1] = astronaut): Promise<void> {
  const asked = page.waitForEvent('filechooser');
  await button(page, 'Photo Library').click();
  await (await asked).setFiles(file);
}

/** Opens the list of tools from its section, far down on the home page. */
export async function openQuickFixes(page: Page): Promise<void> {
  const section = button(page, 'Quick Fixes');
  await page.mouse.move(200, 500);
  while (!(await section.count())) {
    await page.mouse.wheel(0, 500);
    await page.waitForTimeout(300);
  }
  await section.click();
}

/** The button that uses the template of the preview's page in front. */
export const presetButton = (page: Page): Locator =>
  page.getByRole('button', { name: 'Use Preset' }).and(page.locator(':not([inert] *)'));

/** Taps a template's card on the home page, and uses it. */
export async function startTemplate(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name, exact: true }).first().click();
  await presetButton(page).click();
}

/** Back on the preview from what it has opened, goes home. */
export async function leavePreview(page: Page): Promise<void> {
  await expect(presetButton(page)).toBeVisible();
  await page.goBack();
  await expect(presetButton(page)).toHaveCount(0);
}
