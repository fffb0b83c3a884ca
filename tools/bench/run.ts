import { readdirSync } from 'node:fs';
import { type Browser, type BrowserContext, chromium as launcher, type Page } from '@playwright/test';
import { build, createServer, preview, type ViteDevServer } from 'vite';
import type * as DirectoriesModule from '../../src/data/directories.ts';
import { chromium } from '../../tests/chromium.ts';
import { seenAll, writeSettings } from '../../tests/e2e/app.ts';

/** What a bench gets to work with. */
export interface Bench {
  browser: Browser;
  /** Where the built app runs. */
  address: string;
  /** Where the sources are served, for benches that use single modules of the app. */
  sources(): Promise<string>;
  /** A page of a phone's size, its processor slowed down by the factor. The app's introduction has been seen. */
  openPage(slowdown?: number): Promise<{ page: Page; context: BrowserContext }>;
  /** Such a page without the app, which imports single modules from the sources. They may keep files. */
  openModules(slowdown?: number): ReturnType<Bench['openPage']>;
  print(what: string, value: string | number): void;
}

const wanted = process.argv.slice(2);
const names = readdirSync('tools/bench').filter((name) => name.endsWith('.bench.ts'));
const chosen = names.filter((name) => !wanted.length || wanted.some((part) => name.includes(part)));

await build({ logLevel: 'warn' });
const server = await preview({ preview: { port: Number(process.env.PORT ?? 4185) } });
const address = server.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? '';
const executablePath = chromium();
const browser = await launcher.launch(executablePath ? { executablePath } : {});

let development: ViteDevServer | undefined;
async function sources(): Promise<string> {
  // A cache of its own: packages prepared here are of no use to `npm run dev`.
  const options = { server: { port: 0, hmr: false }, cacheDir: 'node_modules/.vite-bench', logLevel: 'error' } as const;
  development ??= await (await createServer(options)).listen();
  return development.resolvedUrls?.local[0] ?? '';
}

async function openPage(slowdown = 1) {
  const context = await browser.newContext({
    baseURL: address,
    viewport: { width: 412, height: 915 },
    deviceScaleFactor: 3,
    hasTouch: true,
    isMobile: true,
    serviceWorkers: 'block',
  });
  // The compiler wraps named functions in a call of this, also in code that is sent to the page.
  await context.addInitScript('globalThis.__name = (value) => value;');
  context.setDefaultTimeout(60_000);
  await writeSettings(context, seenAll);
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  return { page, context };
}

async function openModules(slowdown?: number) {
  const opened = await openPage(slowdown);
  await opened.page.goto(`${await sources()}assets/app.webmanifest`);
  await opened.page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    await load('/@vite/client');
    const { initAppDirectories } = await load<typeof DirectoriesModule>('/src/data/directories.ts');
    await initAppDirectories();
  });
  return opened;
}

for (const name of chosen) {
  console.log(`\n${name.replace('.bench.ts', '')}`);
  const { default: measure } = (await import(`./${name}`)) as { default(bench: Bench): Promise<void> };
  const print = (what: string, value: string | number) => console.log(`  ${what.padEnd(72)} ${value}`);
  // What one bench has told the backend to answer is nothing for the next.
  await fetch(`${address}/__control/reset`, { method: 'POST' });
  await measure({ browser, address, sources, openPage, openModules, print }).catch((error) =>
    print('failed', String(error)),
  );
}
await browser.close();
await server.close();
await development?.close();
process.exit(0);
