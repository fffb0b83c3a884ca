// Holds the order of the rooms: imports point down the list, never up; those of types alone may point anywhere.
// A feature reaches another one only through its index file.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import process from 'node:process';

const rooms = [
  'app',
  'features',
  'editor',
  'services',
  'media',
  'net',
  'tracking',
  'data',
  'ui',
  'l10n',
  'platform',
  'navigation',
  'common',
];
const importOf = /^(?:import|export)\s+(type\s)?[^'"`;]*?from\s+'(\.[^']+)'|import\('(\.[^']+)'\)/gm;

const faults = [];
for (const name of readdirSync('src', { recursive: true })) {
  if (!/\.tsx?$/.test(name)) continue;
  const file = join('src', name);
  const [room, feature] = relative('src', file).split('/');
  if (!rooms.includes(room)) continue;
  for (const [, isType, from, lazy] of readFileSync(file, 'utf8').matchAll(importOf)) {
    if (isType) continue;
    const target = relative('src', join(dirname(file), from ?? lazy)).split('/');
    // Tests share their tools.
    if (target[1] === 'tests' && /\.test\.tsx?$/.test(name)) continue;
    if (rooms.indexOf(target[0]) < rooms.indexOf(room)) faults.push(`${file} imports up: ${target.join('/')}`);
    const isForeign = room === 'features' && target[0] === 'features' && target.length > 2 && target[1] !== feature;
    if (isForeign && !/^index(\.ts)?$/.test(target[2])) faults.push(`${file} reaches into ${target.join('/')}`);
  }
}
for (const fault of faults) console.error(fault);
process.exit(faults.length ? 1 : 0);
