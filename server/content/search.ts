import { listed } from './templates.ts';

/** The search index, as the app gets it. */
export const searchInfo = {
  search_info: listed.map(({ template, words, heat }) => ({
    model: template.model_name,
    model_id: String(template.model_id),
    key_words: [template.model_name.toLowerCase(), ...words],
    heat,
  })),
  top_word: ['sunset', 'neon', 'space', 'clay', 'painting', 'flowers', 'comic', 'snow', 'retro', 'friends'].map(
    (content, index) => ({ content, heat: String(1000 - 37 * index) }),
  ),
  sensitive_word: ['nude', 'gore'],
};
