import { describe } from '../common/describe';
import { greatestCommonDivisor } from '../common/numbers';
import {
  bool,
  converted,
  type Infer,
  int,
  listOf,
  optional,
  RecordError,
  record,
  required,
  text,
} from '../common/record';

/** Reads "3:4", "3x4" or "" (4:3) as width divided by height. */
export function parseAspectRatio(value: unknown): number {
  const parts = typeof value !== 'string' ? [] : value.split(value.includes(':') ? ':' : 'x');
  if (value === '') return 4 / 3;
  const [width, height] = parts.map((part) => (part.trim() === '' ? Number.NaN : Number(part)));
  if (parts.length !== 2 || width === undefined || height === undefined || Number.isNaN(width + height)) {
    throw new RecordError('', 'ratio format error');
  }
  return width / height;
}

/** Like `parseAspectRatio`, but gives nothing where that fails. */
export function aspectRatioFromText(value: unknown): number | undefined {
  try {
    return parseAspectRatio(value);
  } catch {
    return undefined;
  }
}

export function reducedRatioText(width: number, height: number): string {
  const divisor = greatestCommonDivisor(width, height);
  return `${width / divisor}:${height / divisor}`;
}

/** A ratio without an end, such as that of "1:0", is written as a square: it must be readable again. */
export const ratioText = (ratio: number): string =>
  reducedRatioText(Number.isFinite(ratio) ? Math.trunc(ratio * 100) : 100, 100);

export const ratio = converted(parseAspectRatio, ratioText);
const lenientRatio = converted(aspectRatioFromText, (value) => value ?? null);
/** Anything that isn't "female" counts as male. */
const gender = converted<'male' | 'female'>(
  (value) => (text.read(value) === 'female' ? 'female' : 'male'),
  (value) => value,
);

export const coverImageSeries = record({
  originalUrl: optional('original_image', text),
  compositeUrl: required('gen_image', text),
  originalBlurHash: optional('original_image_blur_hash', text),
  compositeBlurHash: required('gen_image_blur_hash', text),
  primaryColor: optional('background_color', text),
});

export const templateSizes = listOf(record({ width: required('width', int), height: required('height', int) }));

const fields = record({
  id: optional('model_id', int, 0),
  name: optional('model_name', text, ''),
  /** 2 marks a video template. */
  type: optional('content_type', int, 0),
  /** One of `ModelType`. */
  modelType: optional('model_type', int, 0),
  inputElement: optional('input_element', int, 0),
  elementSpec: optional('element_spec', int, 0),
  modelStyle: optional('model_style', int, 0),
  videoUrl: optional('cover_image_url', text),
  videoCoverUrl: optional('cover_image_url2', text),
  videoCoverBlurHash: optional('cover_image_blur_hash', text),
  videoCompareUrl: optional('video_compare_url', text),
  hasAudio: optional('has_audio', bool, false),
  logoImageUrl: optional('logo_image_url', text),
  moreStyleImage: optional('more_style_image', text),
  recommendationImage: optional('recommendation_image', text),
  recommendationImageBlurHash: optional('recommendation_image_blurHash', text),
  recommendationImagePrimaryColor: optional('recommendation_image_background_color', text),
  originalUrl: optional('original_image_url', text),
  originalBlurHash: optional('original_image_blur_hash', text),
  compositeUrl: optional('gen_image_url', text),
  compositeBlurHash: optional('gen_image_blur_hash', text),
  coverPrimaryColor: optional('background_color', text),
  comment: optional('comment', text),
  diyStyle: optional('diy_style', text),
  diyRole: optional('diy_role', text),
  sex: optional('sex', gender),
  femaleImage: optional('female_image', text),
  manImage: optional('man_image', text),
  femaleImageBlurHash: optional('female_image_blur_hash', text),
  manImageBlurHash: optional('man_image_blur_hash', text),
  /** Width of the cover divided by its height. */
  ratio: optional('cover_width_height_ratio', ratio, 1),
  supportCustom: optional('is_custom', bool, false),
  isLive: optional('is_live', bool, false),
  url: optional('url', text),
  /** Pairs of before and after; the first is the main cover. */
  coverImageSeries: optional('cover_image_series', listOf(coverImageSeries)),
  supportSizes: optional('support_sizes', templateSizes),
  defaultSizeIndex: optional('default_size_index', int, 0),
  isFixedSize: optional('is_fixed_size', bool, false),
  generateCount: optional('generate_count', int, 1),
  /** Its draws may come with an ad. */
  isFree: optional('is_free', bool, true),
  isResultVisible: optional('is_result_visible', bool, false),
  recImageRatio: optional('rec_image_ratio', lenientRatio),
  recSubtitle: optional('rec_subtitle', text),
  backgroundMusicUrl: optional('background_music_url', text),
  aiPhotoCoverImage: optional('ai_photo_cover_image', text),
  aiPhotoCoverImageBlurHash: optional('ai_photo_cover_image_blur_hash', text),
  searchPageCoverImage: optional('search_page_cover_image', text),
  searchPageCoverImageBlurHash: optional('search_page_cover_image_blur_hash', text),
  demoImages: optional('demo_images', listOf(text)),
  isEnableNumberInput: optional('is_enable_number_input', bool),
  coverVideo: optional('cover_video', text),
  coverVideoThumb: optional('cover_video_thumb', text),
  coverVideoBlurHash: optional('cover_video_blur_hash', text),
});

/** A template: what the backend offers to make from a photo, a video or a sentence. */
export type DrawModel = Infer<typeof fields>;

/** Without a generated picture of its own, a template shows its first cover pair. */
function withCover(model: DrawModel): DrawModel {
  const [cover] = model.coverImageSeries ?? [];
  if (model.compositeUrl !== undefined || !cover) return model;
  const { compositeUrl, compositeBlurHash, originalUrl, originalBlurHash } = cover;
  return { ...model, compositeUrl, compositeBlurHash, originalUrl, originalBlurHash };
}

export const drawModel = converted<DrawModel>((value) => withCover(fields.read(value)), fields.write);

/** A template made in the app itself: what isn't given is as if the backend had left it out. */
export const makeDrawModel = (given: Partial<DrawModel>): DrawModel => withCover({ ...fields.read({}), ...given });

export const isSameTemplate = (a: DrawModel, b: DrawModel): boolean =>
  a.id === b.id && a.name === b.name && a.originalUrl === b.originalUrl && a.compositeUrl === b.compositeUrl;

const realText = (value: number): string => (Number.isInteger(value) ? value.toFixed(1) : String(value));

/** The template in a log line, with its fields up to `generateCount`. */
export function describeDrawModel({ hasAudio, ...model }: DrawModel): string {
  const entries = Object.entries({
    ...model,
    sex: model.sex && `Gender.${model.sex}`,
    ratio: realText(model.ratio),
    coverImageSeries: model.coverImageSeries?.map((pair) => describe('CoverImageSeries', pair)),
    supportSizes: model.supportSizes?.map((size) => describe('TemplateSize', size)),
  });
  const last = entries.findIndex(([field]) => field === 'generateCount');
  return describe('DrawModel', Object.fromEntries(entries.slice(0, last + 1)));
}
