// Installs what the tests need and runs all of them.
import { spawnSync } from 'node:child_process';
import process from 'node:process';
import { installPackages, run } from './install.mjs';

const has = (command) => spawnSync('which', [command]).status === 0;

/** Debian's packages, where we may install them; elsewhere the tests say what is missing. */
function installSystemPackages() {
  const missing = [];
  if (!process.env.CHROMIUM && !has('chromium') && !has('google-chrome')) missing.push('chromium');
  if (!missing.length) return;
  const sudo = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => run('env', [...sudo, 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', ...args]);
  if (has('apt-get') && apt('update') === 0 && apt('install', '-y', ...missing) === 0) return;
  if (run('npx', ['playwright', 'install', 'chromium']) === 0) return;
  console.error(`The tests need ${missing.join(' and ')}. Install it, or name a browser in CHROMIUM.`);
  process.exit(1);
}

installPackages();
installSystemPackages();
for (const [command, ...args] of [
  ['npm', 'run', '--silent', 'check'],
  ['npx', 'vitest', 'run'],
  ['npx', 'playwright', 'test'],
]) {
  if (run(command, args)) process.exit(1);
}
