import { translations } from './language.ts';
import { mediaPath } from './media.ts';

/** `video_url` holds the clip or, for a sample that doesn't move, its picture. */
const sample = (name: string, slug: string, prompt: string, moves = true) => ({
  name,
  video_url: mediaPath(`samples/${slug}.${moves ? 'mp4' : 'webp'}`),
  image_url: mediaPath(`samples/${slug}.webp`),
  prompt,
});

/** Sentences to start from, each with what became of it. */
export const videoSamples = [
  sample(
    'Lighthouse',
    'lighthouse',
    'A lone lighthouse on a black cliff at dusk, its beam sweeping through the mist while waves break below. Slow aerial shot, deep blue and amber.',
  ),
  sample(
    'Paper Boat',
    'paper-boat',
    'A small paper boat with a candle drifts down a river at night, lanterns glowing along the banks and fireflies over the water. Camera follows close behind.',
  ),
  sample(
    'Desert Train',
    'desert-train',
    'A silver train crosses endless red dunes at sunrise, long shadows racing beside it, dust shining in the low light. Wide shot from the side.',
  ),
  sample(
    'Glass City',
    'glass-city',
    'A city of glass towers in the rain at midnight, neon signs mirrored on the wet street, steam rising, cars gliding past. Slow push forward.',
  ),
  sample(
    'Cloud Whale',
    'cloud-whale',
    'A gentle whale swims through a sea of pink clouds at sunset and dives between them, birds circling its back. Dreamlike, soft light.',
  ),
  sample(
    'Winter Cabin',
    'winter-cabin',
    'Snow falls on a wooden cabin among pines, warm light in the windows, smoke from the chimney, green aurora moving above. Still camera.',
  ),
  sample(
    'Tea Garden',
    'tea-garden',
    'Morning fog lifts over terraces of a tea garden, one red umbrella wandering between the rows. Gentle tilt up towards the sun.',
    false,
  ),
  sample(
    'Moon Harbor',
    'moon-harbor',
    'Sailing ships rest in a harbor on the moon, the blue earth rising behind their masts, silver dust drifting like water. Slow pan to the right.',
    false,
  ),
];

/** The name of the film that one of these sentences promises, in whatever language it was sent. */
export function promisedFilm(prompt: string): string | undefined {
  const said = prompt.trim();
  const sample = videoSamples.find(
    (one) => one.prompt === said || Object.values(translations).some((texts) => texts[one.prompt] === said),
  );
  return sample?.image_url.match(/([^/]+)\.webp$/)?.[1];
}
