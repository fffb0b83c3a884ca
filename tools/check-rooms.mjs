// Holds the order of the rooms: imports point down the lists, never up; those of types alone may point anywhere.
// A feature reaches another one only through its index file.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import process from 'node:process';

/** What lies beside the rooms joins them, so it may import all. In a list, '' is the place from where it may be imported. */
const houses = {
  src: [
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
  ],
  server: [
    'api',
    'clips/photos',
    'content',
    'pictures/portraits',
    'pictures/edits',
    'pictures/looks',
    'pictures/lab',
    'pictures/techniques',
    'pictures/mending',
    'pictures/places',
    'pictures/tools',
    'clips/scene',
    '',
    'pictures/base',
    'clips/things',
    'art/scenes',
    'art/people',
    'art/kit',
    'words',
  ],
};
const importOf = /^(?:import|export)\s+(type\s)?[^'"`;]*?from\s+'(\.[^']+)'|import\('(\.[^']+)'\)/gm;

const faults = [];
for (const [house, rooms] of Object.entries(houses)) {
  const roomOf = (path) => rooms.find((room) => room && path.startsWith(`${room}/`)) ?? '';
  for (const name of readdirSync(house, { recursive: true })) {
    if (!/\.tsx?$/.test(name) || !roomOf(name)) continue;
    const file = join(house, name);
    const feature = name.startsWith('features/') && name.split('/')[1];
    for (const [, isType, from, lazy] of readFileSync(file, 'utf8').matchAll(importOf)) {
      if (isType) continue;
      const path = relative(house, join(dirname(file), from ?? lazy));
      const target = path.split('/');
      // Tests share their tools.
      if (target[1] === 'tests' && /\.test\.tsx?$/.test(name)) continue;
      // One house may use what another one has, such as the backend the app's codes.
      if (target[0] === '..' && house === 'server') continue;
      if (rooms.indexOf(roomOf(path)) < rooms.indexOf(roomOf(name))) faults.push(`${file} imports up: ${path}`);
      const isForeign = feature && target[0] === 'features' && target.length > 2 && target[1] !== feature;
      if (isForeign && !/^index(\.ts)?$/.test(target[2])) faults.push(`${file} reaches into ${path}`);
    }
  }
}
for (const fault of faults) console.error(fault);
process.exit(faults.length ? 1 : 0);
