import { packageInfo } from '../../platform/package-info';
import { apiGet, plainText, postJsonWithRetry, type RequestOptions, unread } from '../request';
import { drawProcessResponse, highResResponse } from './answers';

const { packageName: package_name, version } = packageInfo;
/** For jobs that the backend may refuse for a moment. */
const twice: RequestOptions = { attempts: 2, wait: 3000 };

interface PhotoDraw {
  modelId: number;
  imageKey: string;
  width: number;
  height: number;
  strength: number;
  prompt: string;
  styleId?: string | undefined;
  themeId?: string | undefined;
  age?: number | undefined;
  forceDefaultPose: boolean;
  drawNum?: number | undefined;
  freeSize?: boolean | undefined;
  maskKey?: string | undefined;
  paintMode?: 'Free' | 'Balanced' | 'Control' | undefined;
  skin?: number | undefined;
  gender?: number | undefined;
  lastDrawRequestId?: string | undefined;
}

/** Starts the drawing of a photo template. */
export function postDrawRequest(draw: PhotoDraw, signal?: AbortSignal) {
  const { styleId: style_id, themeId: theme_id } = draw;
  const body = {
    model_id: draw.modelId,
    cropped_image_key: draw.imageKey,
    cropped_height: draw.height,
    cropped_width: draw.width,
    package_name,
    ext_args: {
      imagine_value2: draw.strength,
      custom_prompt: draw.prompt,
      diy_config: style_id !== undefined && theme_id !== undefined ? { style_id, theme_id } : undefined,
      age: draw.age,
    },
    version,
    force_default_pose: draw.forceDefaultPose,
    draw_num: draw.drawNum,
    free_size: draw.freeSize || undefined,
    cropped_mask_key: draw.maskKey,
    paint_mode: draw.paintMode,
    skin: draw.skin,
    gender: draw.gender,
    last_draw_request_id: draw.lastDrawRequestId,
  };
  return postJsonWithRetry('/draw', drawProcessResponse, body, { ...twice, signal });
}

interface ToolDraw {
  modelId: number;
  imageKey: string;
  /** What to remove. */
  maskKey?: string | undefined;
  /** What to put on. */
  clothKey?: string | undefined;
  makeupStrength?: 'low' | 'middle' | 'high' | undefined;
  prompt?: string | undefined;
}

/** Starts a job of one of the tools that draw a whole picture again: hair, muscle, makeup, dress-up, removal, background. */
export const postToolDraw = (draw: ToolDraw, signal?: AbortSignal) =>
  postJsonWithRetry(
    '/draw',
    drawProcessResponse,
    {
      model_id: draw.modelId,
      cropped_image_key: draw.imageKey,
      cropped_mask_key: draw.maskKey,
      cropped_cloth_key: draw.clothKey,
      makeup_strength: draw.makeupStrength,
      ext_args: draw.prompt === undefined ? undefined : { custom_prompt: draw.prompt },
      free_size: true,
      cropped_height: 1,
      cropped_width: 1,
      package_name,
      version,
    },
    { signal },
  );

interface ChatEdit {
  modelId: number;
  imageKeys: readonly string[];
  width: number;
  height: number;
  prompt: string;
}

export const postChatEdit = (edit: ChatEdit, signal?: AbortSignal) =>
  postJsonWithRetry(
    '/draw',
    drawProcessResponse,
    {
      model_id: edit.modelId,
      cropped_image_keys: edit.imageKeys,
      free_size: true,
      cropped_height: Math.trunc(edit.height),
      cropped_width: Math.trunc(edit.width),
      ext_args: { custom_prompt: edit.prompt, model: 'gemini-2.5-flash-image' },
      package_name,
      version,
    },
    { signal },
  );

export const postBodyContour = (imageKey: string, mode: string, strength: string, signal?: AbortSignal) =>
  postJsonWithRetry(
    '/image/body-contour',
    drawProcessResponse,
    { cropped_image_key: imageKey, strength, mode },
    { ...twice, signal },
  );

export const postExpression = (imageKey: string, expression: string, signal?: AbortSignal) =>
  postJsonWithRetry(
    '/image/expressions',
    drawProcessResponse,
    { cropped_image_key: imageKey, expression },
    { ...twice, signal },
  );

export const postInpaint = (imageKey: string, maskKey: string, prompt: string, signal?: AbortSignal) =>
  postJsonWithRetry(
    '/image/inpaint',
    drawProcessResponse,
    { cropped_image_key: imageKey, cropped_mask_key: maskKey, prompt },
    { ...twice, signal },
  );

/** How far a photo or tool job is. */
export const fetchDrawProcess = (drawRequestId: string, options?: Pick<RequestOptions, 'signal' | 'connectTimeout'>) =>
  apiGet('/draw/process', drawProcessResponse, { ...options, query: { draw_request_id: drawRequestId } });

/** 1 draws anime, 2 keeps a photo real. */
export type HighResType = 1 | 2;

/** Starts the large version of a drawn picture, and tells how far it is when asked again with the same values. */
export const requestHighRes = (drawRequestId: string, imageIndex: number, type: number, signal?: AbortSignal) =>
  postJsonWithRetry('/highres', highResResponse, undefined, {
    query: { draw_request_id: drawRequestId, image_index: imageIndex, package_name, highres_type: type },
    signal,
  });

/** Starts the large version of any photo. */
export const requestHighResPhoto = (imageKey: string, type: HighResType, signal?: AbortSignal) =>
  postJsonWithRetry('/highres/photo', drawProcessResponse, { highres_type: type, image_key: imageKey }, { signal });

/** The address that shows a drawn picture to others, when there is one. */
export const fetchDrawShareLink = (drawRequestId: string, imageIndex: number, signal?: AbortSignal) =>
  postJsonWithRetry('/draw/share', plainText, { draw_request_id: drawRequestId, image_index: imageIndex }, { signal });

/** Tells which pictures of a draw the user has saved: one character for each, "1" for saved. */
export const reportSavedImages = (drawRequestId: string, flags: string) =>
  postJsonWithRetry('/draw/save_image_report', unread, undefined, {
    query: { draw_request_id: drawRequestId, save_images_bin: flags },
  });

/** Starts a batch of portraits. */
export const postAiPhoto = (modelIds: readonly number[], profileIds: readonly string[], signal?: AbortSignal) =>
  postJsonWithRetry('/ai-photo', drawProcessResponse, { profile_ids: profileIds, model_ids: modelIds }, { signal });

export const fetchAiPhotoProcess = (drawRequestId: string, signal?: AbortSignal) =>
  apiGet('/ai-photo/process', drawProcessResponse, {
    query: { draw_request_id: drawRequestId },
    attempts: 2,
    wait: 1000,
    signal,
  });
