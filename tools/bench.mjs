// Measures the app in a real browser and prints what it finds; asserts nothing. Names after the command choose benches.
import process from 'node:process';
import { installBrowser, installPackages, run } from './install.mjs';

installPackages();
installBrowser();
process.exit(run('npx', ['tsx', 'tools/bench/run.ts', ...process.argv.slice(2)]));
