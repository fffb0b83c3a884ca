import { ModelType, TemplateId } from '../../src/data/codes.ts';
import type { Listed } from './listed.ts';
import { style } from './photo-styles.ts';

/** Styles that ask for more than one photo, or make more of it than a picture. */
export const specialStyles: Listed[] = [
  style(129, 'Together Again', {
    words: ['couple', 'love', 'friends', 'family', 'together', 'valentine'],
    heat: 930,
    more: { model_type: ModelType.couple },
  }),
  style(130, 'Little Me', {
    words: ['tiny', 'cute', 'snow globe', 'fantasy'],
    heat: 950,
    before: true,
    more: { model_type: ModelType.minime },
  }),
  style(131, 'Birthday Balloons', {
    words: ['birthday', 'age', 'party', 'balloons'],
    heat: 840,
    more: { is_enable_number_input: true },
  }),
  style(132, 'Anywhere You Say', {
    words: ['travel', 'prompt', 'place', 'beach', 'vacation'],
    heat: 880,
    before: true,
    more: { is_custom: true },
  }),
  style(133, 'Snow Day', { words: ['snow', 'winter', 'live', 'christmas'], heat: 760, more: { is_live: true } }),
  style(134, 'DIY Lab', {
    words: ['clay', 'comic', 'pixel', 'space', 'forest'],
    heat: 900,
    more: { model_type: ModelType.diyLab, generate_count: 1 },
  }),
  style(TemplateId.crystalBall, 'Crystal Ball', {
    words: ['future', 'fortune', 'luck', 'magic', 'fantasy'],
    heat: 900,
  }),
];
