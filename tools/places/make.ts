// Renders the places behind people (server/pictures/places/views):
//   npx tsx tools/places/make.ts [parts of their names]            all, or some of them
//   npx tsx tools/places/make.ts --try 384 <folder> [parts]         small ones as PNG files, to look at
import { mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import process from 'node:process';
import { finish } from '../../server/art/kit/finish.ts';
import { halved, type Lens, openCamera, through } from './camera.ts';

const here = new URL('.', import.meta.url).pathname;
const views = new URL('../../server/pictures/places/views/', import.meta.url).pathname;

/** Behind whole figures, who stand on the ground that is seen, and behind heads and shoulders. */
const lenses: Readonly<Record<string, Lens & { size: number }>> = {
  '': { focus: 4, blur: 0.004, size: 896 },
  '-near': { focus: 1, blur: 0.016, size: 448 },
};

const args = process.argv.slice(2);
const isTry = args[0] === '--try';
const [small, folder] = isTry ? [Number(args[1]), args[2] as string] : [0, views];
const wanted = args.slice(isTry ? 3 : 0);
mkdirSync(folder, { recursive: true });

const camera = await openCamera();
for (const file of readdirSync(here).filter((name) => name.endsWith('.json'))) {
  const place = file.slice(0, -5);
  const rows: Record<string, Record<string, number>> = JSON.parse(readFileSync(join(here, file), 'utf8'));
  for (const [row, { exposure = 1, rounds = 4, ...numbers }] of Object.entries(rows)) {
    const name = `${place}-${row}`;
    if (wanted.length && !wanted.some((part) => name.includes(part))) continue;
    const began = Date.now();
    const shot = await camera.shoot(place, numbers, small || (lenses['']?.size as number), rounds);
    for (const [end, { size, ...lens }] of Object.entries(lenses)) {
      const seen = finish(through(size * 2 > shot.width ? shot : halved(shot), lens), {
        exposure,
        bloom: 0.2,
        vignette: 0,
        grain: 0,
        saturation: 1,
      });
      const path = join(folder, name + end);
      if (isTry) await seen.toSharp().removeAlpha().png().toFile(`${path}.png`);
      else await seen.toSharp().removeAlpha().resize(size, size).webp({ quality: 82 }).toFile(`${path}.webp`);
    }
    console.log(name, Date.now() - began, 'ms');
  }
}
await camera.close();
