import type { Page } from '@playwright/test';
import { type Control, expect, test } from './app.ts';

/** Starts the app anew and gives what its services heard, once these events and requests were among it. */
async function start(page: Page, control: Control, told: string[]) {
  await control.reset();
  await page.goto('/');
  const heard = async () => [
    ...(await control.journal()).map(({ args }) => args[0]),
    ...(await control.requests()).map(({ path }) => path),
  ];
  await expect.poll(heard, { timeout: 30_000 }).toEqual(expect.arrayContaining(told));
  // What should not be told has its chance, too.
  await page.waitForTimeout(1000);
  const isReport = ({ method }: { method: string }) => method === 'POST';
  const journal = await control.journal();
  const argsOf = (service: string, call: string) =>
    journal.filter((entry) => entry.service === service && entry.call === call).map(({ args }) => args);
  const session = argsOf('mainAnalytics', 'setSuperProperties').find(
    ([properties]) => 'session_id' in Object(properties),
  );
  return {
    events: argsOf('secondAnalytics', 'track').map(([name]) => name),
    users: ['mainAnalytics', 'secondAnalytics'].map((service) => argsOf(service, 'login')),
    session: session?.[0],
    reports: (await control.requests()).filter(isReport),
  };
}

/** Changes the settings' file between two starts. */
const setSetting = (page: Page, name: string, value: unknown) =>
  page.evaluate(
    async ([key, changed]) => {
      async function find(folder: FileSystemDirectoryHandle): Promise<FileSystemFileHandle | undefined> {
        for await (const entry of folder.values()) {
          if (entry.name === 'preferences.json') return entry as FileSystemFileHandle;
          const found = entry.kind === 'directory' && (await find(entry as FileSystemDirectoryHandle));
          if (found) return found;
        }
        return undefined;
      }
      const file = await find(await navigator.storage.getDirectory());
      if (!file) throw new Error('There are no settings.');
      const settings = JSON.parse(await (await file.getFile()).text());
      const out = await file.createWritable();
      await out.write(JSON.stringify({ ...settings, [key]: changed }));
      await out.close();
    },
    [name, value] as const,
  );

test('the first and the second start are told with the right events, each once', async ({ page, control }) => {
  const reports = ['/report_info', '/users/report_attribution'];
  const first = await start(page, control, ['sse_connected', 'apply_setup', 'AInewuser_openapp', ...reports]);
  expect(new Set(first.events).size).toBe(first.events.length);
  expect(first.reports.map(({ path }) => path).sort()).toEqual(reports);
  const [uid] = first.reports.map(({ query }) => query.uid);
  expect(first.users).toEqual([[[uid]], [[uid]]]);
  expect(first.session).toMatchObject({ session_number: 1 });

  // Away from the app's page nothing writes the settings any more.
  await page.goto('/assets/app.webmanifest');
  await setSetting(page, 'ad_showing', true);
  const second = await start(page, control, ['sse_connected', 'draw_failed', '/users/report_attribution']);
  expect(new Set(second.events).size).toBe(second.events.length);
  expect(second.events.filter((name) => /^(AInewuser|NU)_/.test(String(name)))).toEqual([]);
  expect(second.events).not.toContain('apply_setup');
  expect(second.reports.map(({ path }) => path)).toEqual(['/users/report_attribution']);
  expect(second.users).toEqual(first.users);
  expect(second.session).toEqual(first.session);
});
