import { TemplateId, videoContentType } from '../../src/data/codes.ts';
import type { Listed } from './listed.ts';
import { blurHash, groundColor, mediaPath, slugOf } from './media.ts';

/** What a video template is made from. */
const Input = { video: 0, people: 1, photo: 2, pictures: 3 } as const;

/** `asks`: the user may say what is to be seen, how long, and how sharp. */
interface Made {
  input: number;
  asks?: boolean;
  music?: string;
}

function clip(id: number, name: string, words: string[], heat: number, { input, asks = false, music }: Made): Listed {
  const slug = slugOf(name);
  const still = `clips/${slug}.webp`;
  return {
    words: ['video', ...words],
    heat,
    template: {
      model_id: id,
      model_name: name,
      content_type: videoContentType,
      input_element: input,
      is_custom: asks,
      ...(music && { background_music_url: mediaPath(`music/${music}.m4a`) }),
      cover_image_url: mediaPath(`clips/${slug}.mp4`),
      cover_image_url2: mediaPath(still),
      cover_image_blur_hash: blurHash(still),
      background_color: groundColor(still),
      has_audio: true,
      cover_width_height_ratio: '2:3',
    },
  };
}

const { video, people, photo, pictures } = Input;

/** Clips made from a sentence, photos or another video. */
export const videoStyles: Listed[] = [
  clip(
    TemplateId.textToVideo,
    'Text to Video',
    ['text', 'prompt', 'story', 'movie', 'dance', 'wedding', 'cat', 'dog', 'fireworks', 'rainbow'],
    990,
    { input: video },
  ),
  clip(TemplateId.livePhoto, 'Living Photo', ['live', 'animate', 'photo', 'move'], 950, { input: photo, asks: true }),
  clip(301, 'Cloud Flight', ['clouds', 'fly', 'sky'], 820, { input: photo, asks: true }),
  clip(302, 'Night Drive', ['car', 'city', 'neon', 'night'], 840, { input: photo, asks: true }),
  clip(303, 'First Snow', ['snow', 'winter', 'christmas'], 760, { input: photo, music: 'first-snow' }),
  clip(304, 'Petal Storm', ['flowers', 'spring', 'pink'], 730, { input: photo }),
  clip(305, 'Tidal Light', ['ocean', 'underwater', 'sea'], 710, { input: photo }),
  clip(306, 'Starfall', ['stars', 'night', 'sky'], 800, { input: photo, asks: true }),
  clip(307, 'Closer', ['hug', 'hugging', 'couple', 'love', 'family', 'valentine'], 930, { input: people }),
  clip(308, 'Side by Side', ['couple', 'friends', 'travel'], 780, { input: people, asks: true }),
  clip(309, 'Then and Now', ['years', 'child', 'baby', 'memories'], 770, { input: pictures }),
  clip(310, 'Pencil Film', ['pencil', 'drawing', 'sketch'], 790, { input: video }),
  clip(311, 'Comic Film', ['comic', 'cartoon', 'anime', 'ink'], 810, { input: video }),
  clip(312, 'Neon Film', ['neon', 'lines', 'glow'], 750, { input: video }),
];
