// Installs what the tests need and runs all of them.
import { spawnSync } from 'node:child_process';
import process from 'node:process';
import { installBrowser, installPackages, run } from './install.mjs';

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
