import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import process from 'node:process';

export function run(command, args, options = {}) {
  return spawnSync(command, args, { stdio: 'inherit', ...options }).status ?? 1;
}

/** What a lock file names, whether it is the project's own or the one that npm keeps of what it has installed. */
const packagesOf = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {});

/**
 * Installs the packages that the project's lock file names, unless they are there already. Whoever only starts the app
 * doesn't wait for those that check and test it.
 */
export function installPackages({ onlyToStart = false } = {}) {
  const installed = packagesOf('node_modules/.package-lock.json');
  const isComplete = Object.entries(packagesOf('package-lock.json')).every(
    ([name, { version, optional, dev, devOptional }]) =>
      name === '' || optional || (onlyToStart && (dev || devOptional)) || installed[name]?.version === version,
  );
  if (isComplete) return;
  console.log('Installing packages …');
  const without = onlyToStart ? ['--omit=dev'] : [];
  if (run('npm', ['ci', ...without, '--no-fund', '--no-audit', '--loglevel=error'])) process.exit(1);
}

const has = (command) => spawnSync('which', [command]).status === 0;

/** Debian's Chromium where we may install it, else Playwright's own. */
export function installBrowser() {
  if (process.env.CHROMIUM || ['chromium', 'chromium-browser', 'google-chrome'].some(has)) return;
  const sudo = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => run('env', [...sudo, 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', ...args]);
  if (has('apt-get') && apt('update') === 0 && apt('install', '-y', 'chromium') === 0) return;
  if (run('npx', ['playwright', 'install', 'chromium']) === 0) return;
  console.error('Chromium is missing. Install it, or name a browser in CHROMIUM.');
  process.exit(1);
}
