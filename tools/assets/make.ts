/** Makes the files of `assets/` anew: all, or those whose path contains one of the given words. */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { iconFiles } from './icons.ts';
import { logoFiles } from './logo.ts';
import { cameraFiles } from './lottie/camera-setting.ts';
import { signFiles } from './lottie/signs.ts';
import { starFiles } from './lottie/stars.ts';
import { guideFiles } from './pictures/guides.ts';
import { homeFiles } from './pictures/home.ts';
import { messageFiles } from './pictures/messages.ts';
import { photoFiles } from './pictures/photos.ts';
import { placeFiles } from './pictures/places.ts';
import { sampleFiles } from './pictures/samples.ts';
import { templatePackFiles } from './template-packs.ts';

const files = [
  logoFiles,
  iconFiles,
  starFiles,
  signFiles,
  cameraFiles,
  messageFiles,
  homeFiles,
  placeFiles,
  guideFiles,
  photoFiles,
  sampleFiles,
  templatePackFiles,
].flat();

const words = process.argv.slice(2);
const chosen = files.filter(({ path }) => !words.length || words.some((word) => path.includes(word)));
for (const { path, make } of chosen) {
  const file = join(import.meta.dirname, '../../assets', path);
  await mkdir(dirname(file), { recursive: true });
  const content = await make();
  await writeFile(file, content);
  console.log(`${(content.length / 1024).toFixed(1).padStart(7)} kB  ${path}`);
}
