import { TemplateId, videoContentType } from '../../src/data/codes.ts';
import type { Listed } from './listed.ts';
import { blurHash, mediaPath } from './media.ts';

/** What a video template is made from. */
const Input = { video: 0, photo: 2 } as const;

function clip(id: number, name: string, words: string[], heat: number, input: number): Listed {
  const slug = name.toLowerCase().replaceAll(' ', '-');
  const still = `clips/${slug}.webp`;
  return {
    words: ['video', ...words],
    heat,
    template: {
      model_id: id,
      model_name: name,
      content_type: videoContentType,
      input_element: input,
      cover_image_url: mediaPath(`clips/${slug}.mp4`),
      cover_image_url2: mediaPath(still),
      cover_image_blur_hash: blurHash(still),
      has_audio: true,
      cover_width_height_ratio: '2:3',
    },
  };
}

/** Clips made from a sentence, a photo or another video. */
export const videoStyles: Listed[] = [
  clip(TemplateId.textToVideo, 'Text to Video', ['text', 'prompt', 'story', 'movie'], 990, Input.video),
  clip(40000, 'Living Photo', ['live', 'animate', 'photo', 'move'], 950, Input.photo),
  clip(301, 'Cloud Flight', ['clouds', 'fly', 'sky'], 820, Input.photo),
  clip(302, 'Night Drive', ['car', 'city', 'neon', 'night'], 840, Input.photo),
  clip(303, 'First Snow', ['snow', 'winter', 'christmas'], 760, Input.photo),
  clip(304, 'Petal Storm', ['flowers', 'spring', 'pink'], 730, Input.photo),
  clip(305, 'Tidal Light', ['ocean', 'underwater', 'sea'], 710, Input.photo),
  clip(306, 'Starfall', ['stars', 'night', 'sky'], 800, Input.photo),
];
