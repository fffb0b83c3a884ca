import { defineConfig, devices } from '@playwright/test';
import { chromium } from './tests/chromium.ts';

const port = Number(process.env.TEST_PORT ?? 4180);
const address = `http://localhost:${port}`;
const executablePath = chromium();

export default defineConfig({
  testDir: 'tests/e2e',
  fullyParallel: true,
  workers: Number(process.env.TEST_WORKERS ?? 4),
  timeout: 60_000,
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
    launchOptions: executablePath ? { executablePath } : {},
  },
});
