// Makes pictures without the server, to try a recipe out:
//   npx tsx server/pictures/try.ts <row in recipes.ts> <photo> <folder for the pictures> [wishes as JSON] [how many]
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, extname, join, resolve } from 'node:path';
import process from 'node:process';
import { make } from './make.ts';

const [recipe = '', photo = '', folder = '', more = '{}', count = '1'] = process.argv.slice(2);
// Nothing that was found in a photo earlier hides a change.
const data = mkdtempSync(join(tmpdir(), 'try-'));
process.env.BACKEND_DATA = data;
process.on('exit', () => rmSync(data, { recursive: true }));
mkdirSync(folder, { recursive: true });

const wishes = { template: Number(recipe) || 0, prompt: '', strength: 0.5, ...JSON.parse(more) };
const name = `${recipe.replaceAll('/', '-')}-${basename(photo, extname(photo))}`;
for (let place = 0; place < Number(count); place++) {
  const target = join(folder, `${name}-${place}.jpg`);
  const begun = performance.now();
  await make({ recipe, target, photos: [resolve(photo)], wishes, place, variant: place, seed: place + 1 });
  console.log(target, `${((performance.now() - begun) / 1000).toFixed(1)} s`);
}
