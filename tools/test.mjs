// Installs what the tests need and runs all of them.
import { spawnSync } from 'node:child_process';
import process from 'node:process';
import { installPackages, run } from './install.mjs';

const has = (command) => spawnSync('which', [command]).status === 0;

/** Debian's Chromium where we may install it, else Playwright's own. */
function installBrowser() {
  if (process.env.CHROMIUM || ['chromium', 'chromium-browser', 'google-chrome'].some(has)) return;
  const sudo = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => run('env', [...sudo, 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', ...args]);
  if (has('apt-get') && apt('update') === 0 && apt('install', '-y', 'chromium') === 0) return;
  if (run('npx', ['playwright', 'install', 'chromium']) === 0) return;
  console.error('The tests need Chromium. Install it, or name a browser in CHROMIUM.');
  process.exit(1);
}

installPackages();
installBrowser();
for (const [command, ...args] of [
  ['npm', 'run', '--silent', 'check'],
  ['npx', 'vitest', 'run'],
  ['npx', 'playwright', 'test'],
]) {
  if (run(command, args)) process.exit(1);
}
