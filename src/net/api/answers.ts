import { bool, type Infer, int, listOf, oneOf, optional, real, record, required, text } from '../../common/record';
import { drawStatus } from '../../data/draw-status';

const progress = record({
  /** From 0 to 1. */
  process: required('process', real),
  inLine: required('in_line', int),
  secondsLeft: required('time_left_in_seconds', int),
  minSecondsLeft: optional('min_time_left_in_seconds', int, -1),
});

export const drawProcessResponse = record({
  drawRequestId: required('draw_request_id', text),
  progress: required('progress', progress),
  status: required('draw_status', drawStatus),
  imageUrl: optional('generated_image_address', text),
  imageUrls: optional('generated_image_addresses', listOf(text)),
  /** For each picture of a tool 1 when it is sensitive. */
  sensitiveFlags: optional('image_nsfw_flag', listOf(int)),
  /** The same for the pictures of a photo template. */
  sensitiveFlagsV2: optional('image_nsfw_flag_v2', listOf(int)),
  /** How many pictures will come. */
  drawNum: optional('draw_num', int, 4),
  randomModelIds: optional('random_model_ids', listOf(text)),
  /** Why it has failed, in the user's language, where the photo or the wish can't be followed. */
  message: optional('message', text),
});
/** The state of a photo, tool or portrait job. */
export type DrawProcessResponse = Infer<typeof drawProcessResponse>;

export const highResResponse = record({
  status: required('status', drawStatus),
  progress: required('progress', progress),
  imageUrl: optional('generated_image_address', text),
  drawRequestId: optional('draw_request_id', text),
  message: optional('message', text),
});
export type HighResResponse = Infer<typeof highResResponse>;

export const renderCreated = record({
  renderRequestId: required('render_request_id', text),
});

export const videoRenderStatus = record({
  renderRequestId: required('render_request_id', text),
  status: required('draw_status', drawStatus),
  progress: required('progress', progress),
  videoUrl: optional('generated_video_address', text),
  message: optional('message', text),
});
/** The state of a video job. */
export type VideoRenderStatus = Infer<typeof videoRenderStatus>;

export const aiProfile = record({
  id: required('profile_id', text),
  gender: required('gender', oneOf('male', 'female')),
  coverUrl: optional('cover_url', text, ''),
  isDemo: optional('is_demo', bool, false),
});
/** A person whom the backend has learnt from selfies. */
export type AIProfile = Infer<typeof aiProfile>;

export const bodyContourOption = record({
  mode: required('mode', text),
  image: required('image', text),
  strengths: required(
    'strength_list',
    listOf(
      record({
        strength: required('strength', text),
        image: required('image', text),
        isFree: required('is_free', bool),
      }),
    ),
  ),
});
export type BodyContourOption = Infer<typeof bodyContourOption>;

export const expressionOption = record({
  expression: required('expression', text),
  image: required('image', text),
  isFree: required('is_free', bool),
});

export const videoTemplateItem = record({
  name: required('name', text),
  videoUrl: optional('video_url', text, ''),
  imageUrl: optional('image_url', text, ''),
  prompt: optional('prompt', text, ''),
});
/** A prompt worth trying, with what came of it. */
export type VideoTemplateItem = Infer<typeof videoTemplateItem>;

const searchEntry = record({
  model: required('model', text),
  modelId: required('model_id', text),
  keyWords: required('key_words', listOf(text)),
  heat: required('heat', int),
});

export const searchConfig = record({
  entries: required('search_info', listOf(searchEntry)),
  topWords: required('top_word', listOf(record({ content: required('content', text), heat: required('heat', text) }))),
  sensitiveWords: required('sensitive_word', listOf(text)),
});
/** What the search page knows by itself. */
export type SearchConfig = Infer<typeof searchConfig>;

const diyChoice = record({
  id: required('id', text),
  url: required('url', text),
  name: optional('name', text, ''),
});

export const diyLabConfig = record({
  styles: optional('style_list', listOf(diyChoice), []),
  themes: optional('theme_list', listOf(diyChoice), []),
});
export type DiyLabConfig = Infer<typeof diyLabConfig>;

export const resourcePack = record({
  code: required('code', text),
  name: optional('name', text),
  /** Where its zip is. */
  resourceUrl: required('resource_url', text),
  coverImageUrl: required('cover_image_url', text),
});
/** Decorations for the picture editor. */
export type ResourcePack = Infer<typeof resourcePack>;

export const sticker = record({
  code: required('code', text),
  imageUrl: required('sticker_image_url', text),
  /** Left, top, width and height on the picture that it decorates. */
  rect: required('rect', listOf(real)),
});
/** Decorates a picture. */
export type Sticker = Infer<typeof sticker>;
