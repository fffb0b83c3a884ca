import { ModelType } from '../../src/data/codes.ts';
import type { Listed } from './listed.ts';
import { blurHash, groundColor, mediaPath } from './media.ts';

function tool(
  id: number,
  name: string,
  slug: string,
  words: string[],
  modelType: number = ModelType.photo,
  count = 1,
): Listed {
  const [before, after] = [`tools/${slug}-before.webp`, `tools/${slug}.webp`];
  return {
    words,
    heat: 500,
    template: {
      model_id: id,
      model_name: name,
      model_type: modelType,
      cover_width_height_ratio: '1:1',
      original_image_url: mediaPath(before),
      original_image_blur_hash: blurHash(before),
      gen_image_url: mediaPath(after),
      gen_image_blur_hash: blurHash(after),
      background_color: groundColor(after),
      generate_count: count,
      // The photo keeps its shape.
      default_size_index: -1,
    },
  };
}

/** The editing tools, which the app knows by their ids. */
export const tools: Listed[] = [
  tool(755, 'Restore Old Photos', 'restore', ['restore', 'old photo', 'repair', 'scratches', 'colorize']),
  tool(30001, 'Magic Brush', 'magic-brush', ['brush', 'paint', 'draw'], ModelType.photo, 4),
  tool(30003, 'Enhancer', 'enhancer', ['sharp', 'quality', 'hd', '4k', 'upscale', 'blurry']),
  tool(30004, 'Remove Objects', 'remove', ['remove', 'erase', 'clean', 'text']),
  tool(30005, 'Dress-Up', 'dress-up', ['clothes', 'outfit', 'fashion', 'dress'], ModelType.dressUp),
  tool(30006, 'New Background', 'background', [
    'background',
    'remove background',
    'change',
    'replace',
    'cut out',
    'beach',
    'pet',
  ]),
  tool(30009, 'Chat Edit', 'chat-edit', [
    ...['chat', 'edit', 'change', 'background', 'blur', '90s'],
    ...['smile', 'teeth', 'skin', 'sunglasses', 'glasses', 'hat', 'crown'],
    ...['passport photo', 'headshot', 'linkedin', 'professional', 'business'],
    ...['polaroid', 'action figure', 'movie poster', 'cosplay'],
  ]),
  tool(30010, 'Makeup', 'makeup', ['makeup', 'beauty', 'lipstick', 'face', 'skin'], ModelType.makeup),
  tool(30012, 'Muscle', 'muscle', ['muscle', 'fitness', 'gym', 'strong', 'body'], ModelType.muscle),
  tool(30014, 'New Hair', 'hair', ['hair', 'haircut', 'hairstyle', 'color', 'hair color', 'blonde'], ModelType.hair),
];

/** The way from a drawn picture to a tool; nobody looks for these. */
export const followUps: Listed[] = [tool(60018, 'Chat Edit', 'chat-edit', [])];
