import { ModelType } from '../../src/data/codes.ts';
import type { Listed } from './listed.ts';
import { blurHash, groundColor, mediaPath, slugOf } from './media.ts';

interface Look {
  /** What people type who look for it. */
  words: string[];
  /** How often it is used; the search puts the hottest first. */
  heat: number;
  /** Has a picture from before the change, to compare with. */
  before?: true;
  /** Has a second cover, for wide cards. */
  wide?: true;
  /** The only cover is a wide one. */
  ratio?: string;
  more?: Record<string, unknown>;
}

const cover = (file: string, before?: string) => ({
  original_image: before ? mediaPath(before) : null,
  original_image_blur_hash: before ? blurHash(before) : null,
  gen_image: mediaPath(file),
  gen_image_blur_hash: blurHash(file),
  background_color: groundColor(file),
});

export function style(id: number, name: string, { words, heat, before, wide, ratio = '2:3', more }: Look): Listed {
  const slug = slugOf(name);
  const file = `covers/${slug}.webp`;
  const series = [cover(file, before && `covers/${slug}-before.webp`)];
  const wideFile = `covers/${slug}-wide.webp`;
  if (wide) series.push(cover(wideFile));
  return {
    words,
    heat,
    template: {
      model_id: id,
      model_name: name,
      content_type: 0,
      model_type: ModelType.photo,
      cover_width_height_ratio: ratio,
      cover_image_series: series,
      background_color: groundColor(file),
      support_sizes: [
        { width: 768, height: 1024 },
        { width: 1024, height: 1024 },
        { width: 1024, height: 768 },
      ],
      generate_count: 4,
      ...(wide && {
        recommendation_image: mediaPath(wideFile),
        recommendation_image_blurHash: blurHash(wideFile),
        rec_image_ratio: '3:2',
      }),
      ...more,
    },
  };
}

/** Covers of a style that is drawn from a face, for women and for men. */
const byGender = (slug: string) => ({
  model_type: ModelType.aiPhoto,
  female_image: mediaPath(`covers/${slug}.webp`),
  female_image_blur_hash: blurHash(`covers/${slug}.webp`),
  man_image: mediaPath(`covers/${slug}-man.webp`),
  man_image_blur_hash: blurHash(`covers/${slug}-man.webp`),
});

/** Looks that a photo can take on. */
export const photoStyles: Listed[] = [
  style(101, 'Golden Hour', {
    words: ['sunset', 'sun', 'warm', 'summer', 'filter'],
    heat: 980,
    before: true,
    wide: true,
    more: { rec_subtitle: 'Evening sun for any photo' },
  }),
  style(102, 'Neon Rain', {
    words: ['neon', 'city', 'night', 'rain', 'cyberpunk'],
    heat: 940,
    before: true,
    more: { rec_subtitle: 'Your street after midnight' },
  }),
  style(103, 'Paper Cut', { words: ['paper', 'craft', 'layers', 'collage'], heat: 720 }),
  style(104, 'Above the Clouds', { words: ['clouds', 'sky', 'mountain', 'travel'], heat: 810, before: true }),
  style(105, 'Film Noir', { words: ['noir', 'black and white', 'detective', 'movie'], heat: 690 }),
  style(106, 'Stained Glass', { words: ['glass', 'window', 'church', 'mosaic'], heat: 610 }),
  style(107, 'Moonlit Lake', { words: ['moon', 'lake', 'night', 'calm', 'nature'], heat: 640 }),
  style(108, 'Petal Season', { words: ['flowers', 'cherry blossom', 'spring', 'pink', 'nature'], heat: 870 }),

  style(109, 'Northern Lights', { words: ['aurora', 'winter', 'snow', 'night'], heat: 890, wide: true }),
  style(110, 'Double Exposure', {
    words: ['double exposure', 'forest', 'film', 'silhouette'],
    heat: 860,
    before: true,
  }),
  style(111, 'Woodblock', { words: ['print', 'japan', 'wave', 'ink'], heat: 660 }),
  style(112, 'Retro Wave', {
    words: ['retro', 'eighties', '80s', 'synthwave', 'neon'],
    heat: 830,
    more: { logo_image_url: mediaPath('covers/retro-wave-logo.webp') },
  }),
  style(113, 'Old Master', { words: ['painting', 'oil', 'museum', 'classic'], heat: 790, before: true }),
  style(114, 'Pixel Quest', { words: ['pixel', 'game', 'retro', '8 bit', 'avatar'], heat: 750 }),
  style(115, 'Moonwalker', { words: ['space', 'astronaut', 'moon', 'stars'], heat: 920 }),
  style(116, 'Dune Sea', { words: ['desert', 'sand', 'travel', 'sun'], heat: 700, wide: true }),
  style(117, 'Deep Blue', { words: ['ocean', 'underwater', 'sea', 'blue'], heat: 680 }),
  style(118, 'Pop Dots', { words: ['pop art', 'comic', 'colorful', 'dots', 'filter'], heat: 670 }),
  style(119, 'Watercolor', {
    words: ['painting', 'watercolor', 'soft', 'paper', 'pet', 'cat', 'dog', 'filter'],
    heat: 770,
  }),

  style(120, 'Studio Light', {
    words: [
      ...['portrait', 'studio', 'headshot', 'profile', 'selfie', 'avatar'],
      ...['linkedin', 'professional', 'business'],
    ],
    heat: 960,
    more: byGender('studio-light'),
  }),
  style(121, "Summer of '77", {
    words: ['vintage', 'film', 'seventies', '70s', 'summer', 'retro', 'filter'],
    heat: 780,
  }),
  style(122, 'Charcoal', { words: ['drawing', 'sketch', 'pencil', 'black and white'], heat: 630 }),
  style(123, 'Toy World', { words: ['clay', 'toy', '3d', 'cute', 'cartoon', 'avatar'], heat: 900 }),
  style(124, 'Comic Hero', {
    words: ['comic', 'hero', 'superhero', 'ink', 'cartoon', 'anime', 'manga', 'avatar'],
    heat: 850,
  }),
  style(125, 'Wildflower', { words: ['flowers', 'summer', 'meadow'], heat: 740 }),
  style(126, 'Candlelight', { words: ['candle', 'warm', 'portrait', 'night'], heat: 620 }),

  style(127, 'Best Friends', {
    words: ['friends', 'group', 'family', 'together'],
    heat: 910,
    ratio: '1:1',
    more: { model_type: ModelType.freeCrop },
  }),
  style(128, 'Campfire', { words: ['camping', 'fire', 'stars', 'friends'], heat: 650, ratio: '3:2' }),
];
