import { playwright } from '@vitest/browser-playwright';
import { defineConfig, mergeConfig } from 'vitest/config';
import { chromium } from './tests/chromium.ts';
import { keepIntercepting } from './tests/intercepting.ts';
import app from './vite.config.ts';

/** Kept apart from the app's own configuration: whoever only starts it has none of these packages. */
export default mergeConfig(
  app,
  defineConfig({
    test: {
      silent: 'passed-only',
      // Pictures and clips are made for real, perhaps on a busy machine.
      testTimeout: 180_000,
      hookTimeout: 180_000,
      expect: { poll: { timeout: 30_000 } },
      setupFiles: 'tests/patience.ts',
      projects: [
        {
          extends: true,
          test: {
            name: 'unit',
            globalSetup: 'tests/kept.ts',
            include: ['{src,server,tools}/**/*.test.ts'],
            exclude: ['**/*.browser.test.ts'],
          },
        },
        {
          extends: true,
          test: {
            name: 'browser',
            include: ['src/**/*.test.tsx', 'src/**/*.browser.test.ts'],
            setupFiles: ['tests/patience.ts', 'tests/fresh-page.ts'],
            browser: {
              enabled: true,
              headless: true,
              screenshotFailures: false,
              viewport: { width: 412, height: 915 },
              provider: playwright({ launchOptions: { executablePath: chromium() } }),
              instances: [{ browser: 'chromium' }],
              commands: { keepIntercepting },
            },
          },
        },
      ],
    },
  }),
);
