/** Makes the files of `assets/` anew: all, or those whose path contains one of the given words. */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { drawingFaceFiles } from './clips/drawing-face.ts';
import { interestFiles } from './clips/interests.ts';
import { livePhotoFiles } from './clips/live-photo.ts';
import { musicFiles } from './clips/music.ts';
import { welcomeClipFiles } from './clips/welcome.ts';
import { iconFiles } from './icons.ts';
import { logoFiles } from './logo.ts';
import { cameraFiles } from './lottie/camera-setting.ts';
import { createMoreFiles } from './lottie/create-more.ts';
import { dragWindowFiles } from './lottie/drag-window.ts';
import { signFiles } from './lottie/signs.ts';
import { starFiles } from './lottie/stars.ts';
import { guideSampleFiles } from './pictures/guide-samples.ts';
import { guideFiles } from './pictures/guides.ts';
import { handFiles } from './pictures/hands.ts';
import { homeFiles } from './pictures/home.ts';
import { invitationFiles } from './pictures/invitations.ts';
import { messageFiles } from './pictures/messages.ts';
import { paintGuideFiles } from './pictures/paint-guide.ts';
import { photoFiles } from './pictures/photos.ts';
import { placeFiles } from './pictures/places.ts';
import { sampleFiles } from './pictures/samples.ts';
import { selfieFiles } from './pictures/selfies.ts';
import { toolFiles } from './pictures/tools.ts';
import { welcomeFiles } from './pictures/welcome.ts';

/**
 * Each entry only holds a path and a function, so listing a file here costs no drawing; it is made
 * when it is chosen below.
 */
const files = [
  logoFiles,
  iconFiles,
  starFiles,
  signFiles,
  cameraFiles,
  createMoreFiles,
  dragWindowFiles,
  messageFiles,
  homeFiles,
  toolFiles,
  placeFiles,
  guideFiles,
  guideSampleFiles,
  handFiles,
  invitationFiles,
  paintGuideFiles,
  welcomeFiles,
  welcomeClipFiles,
  interestFiles,
  selfieFiles,
  photoFiles,
  sampleFiles,
  livePhotoFiles,
  drawingFaceFiles,
  musicFiles,
].flat();

/**
 * The first two arguments are the Node program and this script.
 */
const words = process.argv.slice(2);
/**
 * Without words every file is chosen. A word may match anywhere in the path: `stars` picks both
 * `lottie/stars_loading.json` and `lottie/loading_stars.json`. A path that matches several words
 * is still made once.
 */
const chosen = files.filter(({ path }) => !words.length || words.some((word) => path.includes(word)));
// One file at a time, in the order of the list. If one fails, the run ends there: earlier files
// are written, later ones are not.
for (const { path, make } of chosen) {
  // Resolved from the script's own folder, so the working directory does not matter.
  const file = join(import.meta.dirname, '../../assets', path);
  await mkdir(dirname(file), { recursive: true });
  // Finished before writing begins, so a drawing that fails leaves the present file as it was.
  const content = await make();
  await writeFile(file, content);
  // Length counts bytes for a buffer and characters for a string, which agree as long as the text
  // is plain ASCII.
  console.log(`${(content.length / 1024).toFixed(1).padStart(7)} kB  ${path}`);
}
