/** A picture that needs no network: a portrait of soft colours. */
export const samplePhoto = `http://${location.host}/dev/sample.svg`;

const clips = ['cloud-flight', 'night-drive', 'first-snow', 'petal-storm', 'tidal-light', 'starfall', 'living-photo'];
const clipFile = (index: number, ending: string) =>
  `http://${location.host}/media/clips/${clips[index % clips.length]}.${ending}`;

/** Moving covers of templates, each with its still. */
export const sampleClip = (index: number): string => clipFile(index, 'mp4');
export const sampleStill = (index: number): string => clipFile(index, 'webp');
