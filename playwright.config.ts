import { availableParallelism } from 'node:os';
import { defineConfig, devices } from '@playwright/test';
import { chromium } from './tests/chromium.ts';

const port = Number(process.env.TEST_PORT ?? 4180);
const address = `http://localhost:${port}`;
const executablePath = chromium();
/** Each has a browser and often a server of its own, but also waits for them. */
const workers = Math.max(1, Math.min(8, Math.floor(availableParallelism() * 0.75)));

export default defineConfig({
  testDir: 'tests/e2e',
  fullyParallel: true,
  workers: Number(process.env.TEST_WORKERS ?? workers),
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: 'line',
  webServer: {
    command: `npx vite build --logLevel warn && npx vite preview --port ${port} --strictPort`,
    url: address,
    timeout: 120_000,
  },
  use: {
    ...devices['Pixel 7'],
    viewport: { width: 412, height: 915 },
    baseURL: address,
    serviceWorkers: 'block',
    navigationTimeout: 30_000,
    // To tap what still moves, the test driver would scroll it out of its place.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: executablePath ? { executablePath } : {},
  },
});
