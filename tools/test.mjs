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

/** A browser that dies without a word leaves Vitest waiting for ever. It is ended then, and gets one more chance. */
function runVitest(chances = 2) {
  const options = { stdio: 'inherit', timeout: 10 * 60_000, killSignal: 'SIGKILL' };
  const { status, error } = spawnSync(process.execPath, ['node_modules/vitest/vitest.mjs', 'run'], options);
  if (error?.code !== 'ETIMEDOUT' || chances === 1) return status ?? 1;
  console.error('Vitest hangs and is started again.');
  return runVitest(chances - 1);
}

installPackages();
installBrowser();
if (run('npm', ['run', '--silent', 'check']) || runVitest() || run('npx', ['playwright', 'test'])) process.exit(1);
