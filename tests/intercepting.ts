import type { BrowserContext } from 'playwright';
import type { BrowserCommand } from 'vitest/node';

declare module 'vitest/browser' {
  interface BrowserCommands {
    keepIntercepting(): Promise<void>;
  }
}

const kept = new WeakSet<BrowserContext>();

/**
 * Vitest answers requests for mocked modules itself, as long as a file of tests has some. Each time that this is turned on
 * or off, a request may get the real module or no answer at all, for which its file waits for ever. So it stays on.
 */
export const keepIntercepting: BrowserCommand<[]> = async ({ context }) => {
  if (kept.has(context)) return;
  kept.add(context);
  await context.route('**/nothing-has-this-address', (route) => route.abort());
};
