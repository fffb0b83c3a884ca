import { ModelType } from '../../src/data/codes.ts';
import { translations } from './language.ts';
import { blurHash, groundColor, mediaPath, slugOf } from './media.ts';

/** Tools of which one run brings four pictures to choose from. */
const fourAtOnce: readonly number[] = [ModelType.muscle, ModelType.makeup];

/** The looks that one tool offers, as templates of its kind. */
function looks(folder: string, modelType: number, names: Record<number, string>) {
  return Object.entries(names).map(([id, name]) => {
    const file = `options/${folder}/${slugOf(name)}.webp`;
    const before = `options/${folder}/before.webp`;
    return {
      model_id: Number(id),
      model_name: name,
      model_type: modelType,
      original_image_url: mediaPath(before),
      original_image_blur_hash: blurHash(before),
      gen_image_url: mediaPath(file),
      more_style_image: mediaPath(file),
      gen_image_blur_hash: blurHash(file),
      background_color: groundColor(file),
      cover_width_height_ratio: '1:1',
      generate_count: fourAtOnce.includes(modelType) ? 4 : 1,
    };
  });
}

export const hairOptions = looks('hair', ModelType.hair, {
  31001: 'Copper',
  31002: 'Honey Blond',
  31003: 'Midnight',
  31004: 'Silver',
  31005: 'Rose',
  31006: 'Balayage',
  31007: 'More Volume',
});

export const muscleOptions = looks('muscle', ModelType.muscle, {
  31101: 'Toned',
  31102: 'Athletic',
  31103: 'Swimmer',
  31104: 'Boxer',
});

export const dressUpOptions = looks('dress-up', ModelType.dressUp, {
  31201: 'Tartan',
  31202: 'Navy',
  31203: 'Mocha',
  31204: 'Emerald',
  31207: 'Burgundy',
});

export const makeupOptions = looks('makeup', ModelType.makeup, {
  31301: 'Bare Glow',
  31302: 'Red Lip',
  31303: 'Smoky Eye',
  31304: 'Peach Blush',
  31305: 'Berry',
  31306: 'Stage Gold',
});

const option = (folder: string, name: string) => mediaPath(`options/${folder}/${slugOf(name)}.webp`);

export const bodyContourModes = ['Waist', 'Shoulders', 'Height'].map((mode) => ({
  mode,
  image: option('body-contour', mode),
  strength_list: ['Subtle', 'Medium', 'Strong'].map((strength, index) => ({
    strength,
    image: option('body-contour', `${mode}-${strength}`),
    is_free: index === 0,
  })),
}));

export const expressions = ['Smile', 'Calm', 'Surprise', 'Serious'].map((expression, index) => ({
  expression,
  image: option('expression', expression),
  is_free: index < 2,
}));

const optionNames = [
  ...expressions.map(({ expression }) => expression),
  ...bodyContourModes.flatMap(({ mode, strength_list }) => [mode, ...strength_list.map(({ strength }) => strength)]),
];

/** Our name of an expression, a shape or its strength: the app sends back what its user has read. */
export const optionReadAs = (shown: string | undefined): string | undefined =>
  optionNames.find((name) => Object.values(translations).some((texts) => texts[name] === shown)) ?? shown;

const diyChoice = (kind: string) => (name: string) => ({
  id: name.toLowerCase(),
  url: option(`diy-${kind}`, name),
  name,
});

export const diyConfig = {
  style_list: ['Watercolor', 'Comic', 'Oil', 'Ink', 'Pixel', 'Clay'].map(diyChoice('style')),
  theme_list: ['Space', 'Forest', 'City', 'Ocean', 'Desert', 'Winter'].map(diyChoice('theme')),
};
