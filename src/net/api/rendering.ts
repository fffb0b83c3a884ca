import { messaging } from '../../platform/messaging';
import { apiGet, postJsonWithRetry, unread } from '../request';
import { renderCreated, videoRenderStatus } from './answers';

interface Render {
  modelId: string;
  /** Made once for a clip, so that a second attempt can't start a second one. */
  orderId: string;
  musicUrl?: string | undefined;
}

/** Seconds of the finished clip. */
type ClipLength = 4 | 8;

interface PictureRender extends Render {
  /** Empty for a clip from a text alone. */
  imageKey: string;
  length?: ClipLength | undefined;
  prompt?: string | undefined;
}

interface SinglePictureRender extends PictureRender {
  isSingleImage: boolean;
  hdMode?: boolean | undefined;
}

interface VideoRender extends Render {
  videoKey: string;
  /** Milliseconds of the chosen part. */
  duration: number;
  width: number;
  height: number;
}

async function postRender({ modelId, orderId, musicUrl }: Render, more: object, extra: object, signal?: AbortSignal) {
  const body = {
    model_id: modelId,
    ...more,
    extra_params: { ...extra, background_music_url: musicUrl },
    order_id: orderId,
    // Without a token the user only misses the message that tells of the end.
    device_token: (await messaging.getToken().catch(() => null)) ?? undefined,
  };
  return postJsonWithRetry('/render', renderCreated, body, { attempts: 2, wait: 3000, isRepeatable: true, signal });
}

/** Starts a clip from a text, with or without a picture. */
export const postRenderMultiImage = (render: PictureRender, signal?: AbortSignal) =>
  postRender(
    render,
    {
      cropped_image_key: render.imageKey,
      cropped_video_key: '',
      video_duration: render.length ?? 4,
      prompt: render.prompt,
    },
    {},
    signal,
  );

/** Starts a clip that sets pictures in motion. */
export const postRenderImage = (render: SinglePictureRender, signal?: AbortSignal) =>
  postRender(
    render,
    { cropped_image_key: render.imageKey, cropped_video_key: '', video_duration: 8, prompt: render.prompt },
    { single_image: render.isSingleImage, duration: render.length, hd_mode: render.hdMode },
    signal,
  );

/** Starts a clip that draws a video again. */
export const postRenderVideo = (render: VideoRender, signal?: AbortSignal) =>
  postRender(
    render,
    {
      cropped_video_key: render.videoKey,
      video_duration: render.duration * 1000,
      cropped_width: render.width,
      cropped_height: render.height,
      fps: 30,
    },
    {},
    signal,
  );

/** How far a clip is. */
export const getRenderProcess = (renderRequestId: string, signal?: AbortSignal) =>
  apiGet('/render/process', videoRenderStatus, {
    query: { render_request_id: renderRequestId },
    attempts: 2,
    wait: 1000,
    signal,
  });

export const reportVideoSaved = (renderRequestId: string) =>
  postJsonWithRetry('/render/save_video_report', unread, undefined, {
    query: { render_request_id: renderRequestId },
  });
