import { test } from '@playwright/test';
import { createServer, type ViteDevServer } from 'vite';

/** Serves the sources and the trial pages in `dev/`, which the built app doesn't have. Gives an address on that server. */
export function startDevServer(): (path: string) => string {
  let server: ViteDevServer;
  test.beforeAll(async () => {
    server = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' });
    await server.listen();
  });
  test.afterAll(() => server.close());
  return (path) => new URL(path, server.resolvedUrls?.local[0]).href;
}
