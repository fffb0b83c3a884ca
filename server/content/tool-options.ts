import { ModelType } from '../../src/data/codes.ts';
import { translations } from './language.ts';
import { blurHash, groundColor, mediaPath, slugOf } from './media.ts';

/** Tools of which one run brings four pictures to choose from. */
const fourAtOnce: readonly number[] = [ModelType.muscle, ModelType.makeup];

/** The looks that one tool offers, as templates of its kind. */
function looks(firstId: number, folder: string, modelType: number, names: string[]) {
  return names.map((name, index) => {
    const file = `options/${folder}/${slugOf(name)}.webp`;
    const before = `options/${folder}/before.webp`;
    return {
      model_id: firstId + index,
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

export const hairOptions = looks(31001, 'hair', ModelType.hair, [
  'Copper',
  'Honey Blond',
  'Midnight',
  'Silver',
  'Rose',
  'Ocean',
  'More Volume',
  'More Length',
]);

export const muscleOptions = looks(31101, 'muscle', ModelType.muscle, [
  'Toned',
  'Athletic',
  'Swimmer',
  'Boxer',
  'Power',
  'Champion',
]);

export const dressUpOptions = looks(31201, 'dress-up', ModelType.dressUp, [
  'Tartan',
  'Pinstripe',
  'Summer Stripes',
  'Cable Knit',
  'Leather',
  'Denim',
  'Flower Print',
  'Gold Sequins',
]);

export const makeupOptions = looks(31301, 'makeup', ModelType.makeup, [
  'Bare Glow',
  'Red Lip',
  'Smoky Eye',
  'Peach Blush',
  'Berry',
  'Stage Gold',
]);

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

export const expressions = ['Smile', 'Laugh', 'Calm', 'Surprise', 'Wink', 'Serious'].map((expression, index) => ({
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
  style_list: ['Clay', 'Oil', 'Ink', 'Pixel', 'Watercolor', 'Comic'].map(diyChoice('style')),
  theme_list: ['Space', 'Forest', 'City', 'Ocean', 'Desert', 'Winter'].map(diyChoice('theme')),
};
