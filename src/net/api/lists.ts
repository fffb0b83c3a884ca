/*
 * Fetches the lists and settings that the backend offers: templates, tool options, search data,
 * use counts, decorations and blocked words. Each call hands apiGet a path, a reader that turns
 * the answer into typed values, and, where needed, options for attempts and caching. The calls
 * don't depend on each other and can run in any order.
 */
import { wholeNumber } from '../../common/numbers';
import { int, listOf, text } from '../../common/record';
import { drawModel } from '../../data/draw-model';
import { homeConfig } from '../../data/home-config';
import { HttpFailure } from '../../platform/http';
import { apiGet, cachedDownloadRequest, type RequestOptions } from '../request';
import {
  bodyContourOption,
  diyLabConfig,
  expressionOption,
  resourcePack,
  searchConfig,
  sticker,
  videoTemplateItem,
} from './answers';

/**
 * In milliseconds; the longer ages are multiples of it, such as 8 * hour = 28,800,000.
 */
const hour = 3_600_000;
/** For lists that tools show at once when they are opened again. */
const hourly: RequestOptions = { attempts: 2, cache: { mode: 'cache', force: true, maxAge: hour } };

export const fetchHomeConfig = (signal?: AbortSignal) =>
  apiGet('/config/v4', homeConfig, { attempts: 2, wait: 1000, cache: { mode: 'refresh', maxAge: hour }, signal });

/**
 * Passes no options, like the three calls below, so attempts and caching are left to what apiGet
 * does by itself.
 */
export const fetchHairTemplates = () => apiGet('/config/v3/ai_hair', listOf(drawModel));
export const fetchMuscleTemplates = () => apiGet('/config/v3/ai_muscle', listOf(drawModel));
export const fetchDressUpTemplates = () => apiGet('/config/v3/ai_dress_up', listOf(drawModel));
export const fetchMakeupTemplates = () => apiGet('/config/v3/ai_makeup', listOf(drawModel));

export const fetchBodyContourOptions = () => apiGet('/config/body-contour', listOf(bodyContourOption), hourly);
export const fetchExpressionOptions = () => apiGet('/config/expression', listOf(expressionOption), hourly);

/** Prompts for text to video, each with what came of it. */
export const fetchVideoTemplates = (signal?: AbortSignal) =>
  apiGet('/config/sora/template', listOf(videoTemplateItem), { attempts: 2, signal });

export const fetchSearchConfig = () =>
  apiGet('/filter_search', searchConfig, { attempts: 2, wait: 1000, cache: { mode: 'cache', maxAge: hour } });

/** The templates that fit a search, the best one first. */
export const searchTemplateIds = (content: string) =>
  apiGet('/config/search_filter', listOf(int), { query: { content } });

/** Templates that this user may like. */
export const fetchPersonalizedPool = () => apiGet('/config/user_personalized_pool', listOf(int));

/** How often a template was used; 0 when the answer is no number. */
export const fetchFilterCount = (modelId: number) =>
  apiGet('/config/filter/count', int, { query: { model_id: modelId } }).catch((failure) => {
    // Only an answer that arrived but can't be read counts as 0. Other failures go on to the
    // caller, who could otherwise take a lost connection for a template that nobody has used.
    if (failure instanceof HttpFailure && failure.kind === 'unreadable') return 0;
    throw failure;
  });

/**
 * Has the same read method as the record readers, so apiGet can use it like them. JSON keys are
 * text, so each id goes through wholeNumber before int checks it: {"101": 5} becomes a map from
 * 101 to 5.
 */
const countsById = {
  read: (value: unknown) =>
    new Map(Object.entries(value as object).map(([id, count]) => [int.read(wholeNumber(id)), int.read(count)])),
};

/**
 * The map holds just the ids that the answer names, so looking up another one gives undefined, not
 * 0.
 */
export const fetchFilterCounts = (modelIds: readonly number[]) =>
  apiGet('/config/filter/count/v2', countsById, { query: { model_ids: modelIds } });

export const fetchDiyConfig = () => apiGet('/config/diy', diyLabConfig, cachedDownloadRequest(3 * hour));

export const fetchEditorTemplatePacks = () =>
  apiGet('/config/templates', listOf(resourcePack), cachedDownloadRequest(8 * hour));
export const fetchStickers = () => apiGet('/config/stickers', listOf(sticker), cachedDownloadRequest(8 * hour));

/** Words that no prompt may hold, in lower case. */
export const fetchBlockedWords = async (): Promise<Set<string>> => {
  const words = await apiGet('/nsfw_words', listOf(text), cachedDownloadRequest(3 * hour));
  // blockedWordsIn lower-cases the prompt before it searches, so an entry that kept a capital
  // would never match. Entries that differ only in case or outer spaces become one.
  return new Set(words.map((word) => word.trim().toLowerCase()));
};
