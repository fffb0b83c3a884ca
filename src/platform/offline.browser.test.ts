/*
 * Runs the worker's source with a few browser calls replaced but the real caches, and checks which
 * builds' caches remain.
 */
import { expect, test } from 'vitest';
import source from './offline.worker.js?raw';

/** Starts the worker of a build and tells it what the browser tells one. */
function startWorker(build: string, files: Record<string, string>) {
  const hear = new Map<string, (event: object) => void>();
  const browser = { addEventListener: hear.set.bind(hear), skipWaiting() {}, clients: { claim() {} } };
  new Function('build', 'files', ...Object.keys(browser), source)(build, files, ...Object.values(browser));
  // waitUntil hands over the worker's own promise, so a failure in it rejects this one.
  return (event: string) => new Promise((resolve) => hear.get(event)?.({ waitUntil: resolve }));
}

test('a build that did not arrive whole does not take the place of the one that pages still run', async () => {
  await startWorker('first', {})('install');
  await expect(startWorker('second', { '/': 'sha256-other' })('install')).rejects.toThrow();
  const tell = startWorker('third', {});
  await tell('install');
  await tell('activate');
  // Were "second" still there, it would count as the build before, and "first" would be deleted.
  expect(await caches.keys()).toEqual(['first', 'third']);
});
