/*
 * Answers the app's requests for its settings, templates, tool options and search. Plain documents
 * go through `given`, which picks the language and completes the media addresses. The home
 * document takes a longer way, since it also has to lead to the template list and the activity
 * page. Counts of use and suggestions are worked out from the heat in `listed`.
 */
import { createHash } from 'node:crypto';
import type { Call, Endpoint } from '../call.ts';
import { blockedWords } from '../content/blocked-words.ts';
import { editorPacks, stickers } from '../content/editor.ts';
import { home } from '../content/home.ts';
import { inLanguage } from '../content/language.ts';
import type { Listed } from '../content/listed.ts';
import { search, searchInfo } from '../content/search.ts';
import { listed, templates } from '../content/templates.ts';
import {
  bodyContourModes,
  diyConfig,
  dressUpOptions,
  expressions,
  hairOptions,
  makeupOptions,
  muscleOptions,
} from '../content/tool-options.ts';
import { videoSamples } from '../content/video-samples.ts';
import { keptForAnHour } from '../http.ts';

/** Gives a document in the user's language, with the addresses of its media made whole. */
const given =
  (document: unknown): Endpoint =>
  ({ origin, query, request }) =>
    withOrigin(inLanguage(document, query.get('language') ?? request.headers['accept-language']), origin);

/**
 * The opening quote is part of the pattern, so `/media/a` at the start of a string is changed and
 * `b/media/a` is not. The way through JSON also makes a copy, which leaves the content tables as
 * they were.
 */
function withOrigin(document: unknown, origin: string): unknown {
  return JSON.parse(JSON.stringify(document).replaceAll('"/media/', `"${origin}/media/`));
}

function homeConfig({ origin, request }: Call) {
  const language = request.headers['accept-language'];
  // The app never asks an address twice, so a new list needs a new one.
  const version = createHash('sha1')
    .update(JSON.stringify(inLanguage(templates, language)))
    .digest('hex')
    .slice(0, 12);
  // The version is 12 hex digits of a hash over the templates in this language, so a changed text
  // gives a new `model_url`. The language goes along in the query, which `given` prefers to the
  // header.
  const document = {
    ...inLanguage(home, language),
    model_url: `${origin}/config/models/${version}?${new URLSearchParams({ language: language ?? '' })}`,
    sora_face_block: process.env.BLOCK_FACES === '1',
  };
  // The page that a card leads to speaks the user's language too.
  const whole = JSON.stringify(withOrigin(document, origin));
  // With the header `de`, a string that begins with `/activity/` gets the origin in front and `de`
  // right after that slash; without the header it gets `en`.
  return keptForAnHour(JSON.parse(whole.replaceAll('"/activity/', `"${origin}/activity/${language ?? 'en'}`)));
}

/** How often a template was used: a number that stays the same, and is larger for the hotter ones. */
function useCount(id: string): number {
  const heat = listed.find(({ template }) => String(template.model_id) === id)?.heat ?? 0;
  // The first byte of the hash, 0 to 255: a heat of 10 gives a count from 370 to 625. At 7 steps
  // of heat apart, 7 x 37 = 259 outweighs the spread, and the hotter template surely has the
  // larger count.
  const [spread = 0] = createHash('sha1').update(id).digest();
  return heat * 37 + spread;
}

/** Suggestions show a photo before and after. */
const hasBefore = ({ template }: Listed): boolean =>
  (template.cover_image_series as { original_image: unknown }[] | undefined)?.[0]?.original_image != null;

/**
 * Worked out once, on loading. `filter` returns a new array, so the sort leaves the order of
 * `listed` alone.
 */
const suggested = listed
  .filter(hasBefore)
  .sort((a, b) => b.heat - a.heat)
  .map(({ template }) => template.model_id);

/**
 * What stands at `*` after `/config/models/` is not read by `given`: each version gets the present
 * list.
 */
export const configuration: Record<string, Endpoint> = {
  'GET /config/v4': homeConfig,
  'GET /config/models/*': given(templates),
  'GET /config/user_personalized_pool': () => suggested.slice(0, 6),
  'GET /config/filter/count': ({ query }) => useCount(query.get('model_id') ?? ''),
  'GET /config/filter/count/v2': ({ query }) =>
    Object.fromEntries(query.getAll('model_ids').map((id) => [id, useCount(id)])),
  'GET /config/sora/template': given(videoSamples),
  'GET /nsfw_words': () => blockedWords,
  'GET /filter_search': ({ request }) => keptForAnHour(searchInfo(request.headers['accept-language'])),
  'GET /config/search_filter': ({ query, request }) =>
    search(query.get('content') ?? '', request.headers['accept-language']),
  'GET /config/diy': given(diyConfig),
  'GET /config/v3/ai_hair': given(hairOptions),
  'GET /config/v3/ai_muscle': given(muscleOptions),
  'GET /config/v3/ai_dress_up': given(dressUpOptions),
  'GET /config/v3/ai_makeup': given(makeupOptions),
  'GET /config/body-contour': given(bodyContourModes),
  'GET /config/expression': given(expressions),
  'GET /config/templates': given(editorPacks),
  'GET /config/stickers': given(stickers),
};
