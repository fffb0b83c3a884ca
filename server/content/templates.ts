import { photoStyles } from './photo-styles.ts';
import { portraitGroups } from './portrait-sets.ts';
import { specialStyles } from './special-styles.ts';
import { toolLooks } from './tool-looks.ts';
import { followUps, tools } from './tools.ts';
import { videoStyles } from './video-styles.ts';

export const listed = [...photoStyles, ...specialStyles, ...videoStyles, ...tools, ...toolLooks];

/** Everything that the app can make, as the address in `model_url` gives it. */
export const templates = [
  ...[...listed, ...followUps].map(({ template }) => template),
  ...portraitGroups.flatMap(({ templates }) => templates),
];
