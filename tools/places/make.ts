// Renders the places behind people (server/pictures/places/views):
//   npx tsx tools/places/make.ts [parts of their names]            all, or some of them
//   npx tsx tools/places/make.ts --try 384 <folder> [parts]         small ones as PNG files, to look at
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import process from 'node:process';
import type { Color } from '../../server/art/kit/color.ts';
import { beforeFilm, finish } from '../../server/art/kit/finish.ts';
import { Picture } from '../../server/art/kit/picture.ts';
import { calmed, enlarged, halved, type Lens, openCamera, through } from './camera.ts';
import { lightIn } from './light.ts';

const here = import.meta.dirname;
const views = join(here, '../../server/pictures/places/views');

/** Behind whole figures, who stand on the ground that is seen, and behind heads and shoulders. */
const lenses: Readonly<Record<string, Lens & { size: number }>> = {
  '': { focus: 4, blur: 0.004, size: 896 },
  '-near': { focus: 1, blur: 0.016, size: 448 },
};

interface Row {
  name: string;
  shader: string;
  numbers: Record<string, number>;
}

const rows: Row[] = readdirSync(here)
  .filter((file) => file.endsWith('.json'))
  .flatMap((file) => {
    // A shader may serve several places: street.city.json has the views of a city.
    const [shader = '', place = shader] = file.slice(0, -5).split('.');
    const views: Record<string, Record<string, number>> = JSON.parse(readFileSync(join(here, file), 'utf8'));
    return Object.entries(views).map(([row, numbers]) => ({ name: `${place}-${row}`, shader, numbers }));
  });

/** Tells the studio how people are lit in every view that there is. */
async function writeLights(): Promise<void> {
  const lights: string[] = [];
  for (const { name, numbers } of rows.filter(({ name }) => existsSync(join(views, `${name}-near.webp`)))) {
    const seen = await Picture.fromFile(join(views, `${name}-near.webp`));
    const light = lightIn(
      seen.map((at) => at.map(beforeFilm) as unknown as Color),
      numbers.sunX,
    );
    lights.push(`${JSON.stringify(name)}: ${JSON.stringify(light)}`);
  }
  // In one step: the studio may read it right now.
  const path = join(views, `lights.json.${process.pid}`);
  writeFileSync(path, `{\n${lights.join(',\n')}\n}\n`);
  renameSync(path, join(views, 'lights.json'));
}

const args = process.argv.slice(2);
const isTry = args[0] === '--try';
const [small, folder] = isTry ? [Number(args[1]), args[2] as string] : [0, views];
const wanted = args.slice(isTry ? 3 : 0);
mkdirSync(folder, { recursive: true });

const camera = await openCamera();
for (const { name, shader, numbers: own } of rows) {
  const { exposure = 1, rounds = 4, aperture = 1, detail = 0, grain = 0, ...numbers } = own;
  if (wanted.length && !wanted.some((part) => name.includes(part))) continue;
  const began = Date.now();
  const seen = await camera.shoot(shader, numbers, small || detail || (lenses['']?.size as number), rounds);
  const calm = grain ? calmed(seen) : seen;
  const shot = detail ? enlarged(calm, lenses['']?.size as number) : calm;
  for (const [end, { size, focus, blur }] of Object.entries(lenses)) {
    const picture = finish(through(size * 2 > shot.width ? shot : halved(shot), { focus, blur: blur * aperture }), {
      exposure,
      bloom: 0.2,
      vignette: 0,
      grain: 0,
      saturation: 1,
    });
    const path = join(folder, name + end);
    if (isTry) await picture.toSharp().removeAlpha().png().toFile(`${path}.png`);
    else await picture.toSharp().removeAlpha().resize(size, size).webp({ quality: 82 }).toFile(`${path}.webp`);
  }
  console.log(name, Date.now() - began, 'ms');
}
await camera.close();
if (!isTry) await writeLights();
