import { mkdtemp, readlink, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, expect, type Page, test } from '@playwright/test';
import { chromium as executable } from '../chromium.ts';
import { startDevServer } from './dev-server.ts';

const inPage = '/tests/e2e/killed-browser.page.ts';
interface Told {
  answered(place: string, value: number): void;
}

const addressOf = startDevServer();
let profile: string;

test.beforeAll(async () => {
  profile = await mkdtemp(join(tmpdir(), 'killed-'));
});
test.afterAll(async () => {
  await rm(profile, { recursive: true, force: true, maxRetries: 5 });
});

/** A browser that can be killed with all its processes and started again on the same profile. */
async function startBrowser(): Promise<{ page: Page; kill(): Promise<void> }> {
  const context = await chromium.launchPersistentContext(profile, { executablePath: executable() });
  const page = await context.newPage();
  // Any small file of the server gives the page its place.
  await page.goto(addressOf('assets/app.webmanifest'));
  const kill = async () => {
    const closed = context.waitForEvent('close');
    // The lock of the profile names the host and the process.
    process.kill(-Number((await readlink(join(profile, 'SingletonLock'))).split('-').at(-1)), 'SIGKILL');
    await closed;
  };
  return { page, kill };
}

test('a browser that is killed in the middle of writes loses nothing that was answered', async () => {
  test.setTimeout(180_000);
  const answered: Record<string, number> = { settings: 0, store: 0, database: 0 };
  for (let round = 0; round <= 10; round++) {
    const { page, kill } = await startBrowser();
    await page.exposeFunction('answered', (place: string, value: number) => {
      answered[place] = value;
    });
    const found = await page.evaluate(async (path) => (await import(path)).readBack(), inPage);
    for (const [place, value] of Object.entries(answered)) {
      expect(found[place], `${place} in round ${round}`).toBeGreaterThanOrEqual(value);
    }
    if (round < 10) {
      const from = Math.max(...Object.values<number>(found)) + 1;
      await page.evaluate(
        async ([path, first]) => (await import(path)).writeOn(first, (window as unknown as Told).answered),
        [inPage, from] as const,
      );
      const enough = () => Object.values(answered).every((value) => value >= from);
      await expect.poll(enough, { timeout: 20_000 }).toBe(true);
      await new Promise((resolve) => setTimeout(resolve, 100 + Math.random() * 200));
    }
    await kill();
  }
});
