// Makes the covers of chat edit's cards, with the makers that the cards call:
//   npx tsx tools/art/chat-cards.ts [words of the covers to make, such as "poster"]
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import process from 'node:process';
import { cast } from '../../server/art/people/cast.ts';
import type { Person } from '../../server/art/people/person.ts';
import { toSharp } from '../../server/pictures/base/photo.ts';
import { findRecipe } from '../../server/pictures/recipes.ts';
import { UserPhoto } from '../../server/pictures/user-photo.ts';
import { snapshot } from './covers/compose.ts';

const images = new URL('../../assets/images/', import.meta.url).pathname;
const size = { width: 720, height: 720 };
const pose = { x: 0.49, y: 0.42, head: 0.46 };

interface Cover {
  prompt: string;
  person: Person;
  place?: 'room' | 'garden' | 'street';
  /** Somebody on a second photo. */
  partner?: Person;
}

const covers: Record<string, Cover> = {
  polaroid: {
    prompt: 'Polaroid photo',
    person: { look: { ...cast.rosa, mouth: 'happy05' }, outfit: 'tee', colors: ['#e0604a'], build: 0.88 },
  },
  studio: {
    prompt: 'black and white artistic portrait',
    person: { look: { ...cast.noor, mouth: 'happy01' }, outfit: 'sweater', colors: ['#5a5a62'], build: 0.88 },
  },
  figure: {
    prompt: 'PVC figure',
    person: { look: { ...cast.kai, mouth: 'happy05' }, outfit: 'hoodie', colors: ['#3f8ad0', '#2a6aa8', '#f4efe6'] },
  },
  ai_hair: {
    prompt: 'long curly purple hair. Keep',
    person: { look: { ...cast.mia, mouth: 'happy05' }, outfit: 'tee', colors: ['#e8c04a'], build: 0.86 },
    place: 'garden',
  },
  dressup: {
    prompt: 'white silk dress. Keep',
    person: { look: { ...cast.rosa, mouth: 'happy05' }, outfit: 'sweater', colors: ['#c9785a'], build: 0.86 },
    place: 'garden',
  },
  partner: {
    prompt: 'Add a partner',
    person: { look: { ...cast.yuki, mouth: 'happy05' }, outfit: 'sweater', colors: ['#f0a04a'], build: 0.86 },
    partner: { look: { ...cast.sam, mouth: 'happy05' }, outfit: 'tee', colors: ['#4a7ad0'] },
    place: 'garden',
  },
  cosplay: {
    prompt: 'cosplay',
    person: { look: { ...cast.sam, mouth: 'happy05' }, outfit: 'tee', colors: ['#4a7ad0'] },
  },
  poster: {
    prompt: 'movie poster',
    person: { look: { ...cast.kai, mouth: 'happy01' }, outfit: 'coat', colors: ['#8a3a32', '#e8dcc2'] },
  },
  comics: {
    prompt: 'comic strip',
    person: { look: { ...cast.tom, mouth: 'happy05' }, outfit: 'shirt', colors: ['#4aa06a'] },
  },
  character: {
    prompt: 'character concept',
    person: { look: { ...cast.nia, mouth: 'happy05' }, outfit: 'sweater', colors: ['#d0643a'], build: 0.88 },
  },
};

const folder = await mkdtemp(join(tmpdir(), 'cards-'));
process.env.BACKEND_DATA = folder;
const chatEdit = await findRecipe('30009');
const wanted = process.argv.slice(2);
for (const [name, { prompt, person, place = 'room', partner }] of Object.entries(covers)) {
  if (wanted.length && !wanted.includes(name)) continue;
  const photoOf = async (who: Person) =>
    UserPhoto.from(await (await snapshot(size, who, pose, place)).toSharp().removeAlpha().png().toBuffer());
  const photo = await photoOf(person);
  const others = partner ? [await photoOf(partner)] : [];
  const made = await chatEdit({ photo, others, prompt, template: 30009, strength: 0.5, variant: 0, seed: 1 });
  await toSharp(made)
    .resize(320, 320, { fit: 'contain', background: '#e4ded2' })
    .webp({ quality: 82, effort: 6 })
    .toFile(join(images, `img_${name}.webp`));
  console.log(name);
}
await rm(folder, { recursive: true });
