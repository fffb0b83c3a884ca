import { systemClock } from '../../common/clock';
import { fireAppEvent } from '../../common/event-bus';
import { appLogWarning } from '../../common/logger';
import { wholeNumber } from '../../common/numbers';
import { galleryDirectory, imagesDirectory } from '../../data/directories';
import type { GalleryItem, RenderOrder } from '../../data/gallery-item';
import { GalleryStore } from '../../data/gallery-store';
import { appPrefs } from '../../data/settings';
import { downloadManager } from '../../media/downloads/download-manager';
import { probeVideo } from '../../media/videos/probe';
import { videoThumbnail } from '../../media/videos/thumbnail';
import { getRenderProcess, postRenderMultiImage } from '../../net/api/rendering';
import { UploadFailedException } from '../../net/errors';
import { uploadFile } from '../../net/uploader';
import { files, type Path } from '../../platform/files';
import { HttpFailure } from '../../platform/http';
import { track } from '../../tracking/events';
import { trackFinishedVideo } from '../../tracking/job-events';
import { mapJobError } from '../jobs';
import { VideoRenderFailedEvent, VideoRenderSucceededEvent } from './events';
import type { VideoTaskState } from './task';
import type { ClipFacts, VideoNews, VideoServices } from './works';

/** The template's id, for reports. */
export const modelIdOf = ({ renderConfig }: GalleryItem): number | undefined => wholeNumber(renderConfig[0]?.id);

async function uploadPicture(item: GalleryItem, signal: AbortSignal): Promise<string> {
  const model_id = modelIdOf(item);
  try {
    const key = await uploadFile(await files.open(item.originPath), { signal });
    if (model_id !== undefined) {
      track('AInewuser_video_uploadserver', { model_id });
      track('video_uploadserver', { model_id });
    }
    return key;
  } catch (failure) {
    if (signal.aborted) throw failure;
    const wasAnswered = failure instanceof HttpFailure && failure.kind === 'badResponse';
    if (model_id !== undefined) {
      track('AInewuser_video_uploadserver_failed', { model_id, upload_error: String(failure) });
    }
    track('video_uploadserver_failed', { reason_code: wasAnswered ? 5002 : 4000 });
    throw new UploadFailedException(failure);
  }
}

async function order({ item, orderId, length, musicUrl }: RenderOrder, signal: AbortSignal): Promise<string> {
  const imageKey = item.originPath ? await uploadPicture(item, signal) : '';
  const prompt = item.extra?.positivePrompt;
  const modelId = item.renderConfig[0]?.id ?? '';
  try {
    const render = { modelId, orderId, imageKey, length: length === 8 ? 8 : 4, prompt, musicUrl } as const;
    return (await postRenderMultiImage(render, signal)).renderRequestId;
  } catch (failure) {
    throw mapJobError(failure, [40013, 40014]);
  }
}

async function examine(clip: Path): Promise<ClipFacts> {
  const orNothing = <T>(answer: Promise<T>) =>
    answer.catch((error) => appLogWarning(`${clip} can not be examined`, error) as undefined);
  const [meta, targetCoverPath] = await Promise.all([orNothing(probeVideo(clip)), orNothing(videoThumbnail(clip))]);
  return {
    ...(meta && { originDuration: Math.round(meta.duration / 1000) * 1000, containsAudio: meta.hasSound }),
    ...(targetCoverPath && { targetCoverPath }),
  };
}

function trackFailure(model_id: number | undefined, error: unknown, wasAccepted: boolean): void {
  const reason = String(error);
  if (wasAccepted) {
    if (model_id !== undefined) track('AInewuser_video_drawfailed', { model_id, draw_error: reason });
    track('video_fail', { videofail_reason: reason });
  } else if (!(error instanceof UploadFailedException)) track('video_askdraw_failed', { askdrawfail_reason: reason });
}

function announce(news: VideoNews, work: VideoTaskState): void {
  const item = work.item.peek();
  const model_id = modelIdOf(item);
  if (news.kind === 'failed') {
    trackFailure(model_id, news.error, news.wasAccepted);
    fireAppEvent(new VideoRenderFailedEvent(work, news.error, news.wasAccepted));
  } else if (news.kind === 'accepted' && model_id !== undefined) {
    track('AInewuser_video_askdraw_success', { model_id });
    track('video_askdraw_success', { model_id });
  } else if (news.kind === 'succeeded') {
    trackFinishedVideo(model_id, item.drawType === 'text2-video');
    fireAppEvent(new VideoRenderSucceededEvent(work));
  } else if (news.kind === 'deleted' && item.id !== undefined) void appPrefs.videoSound(item.id).remove();
}

export const videoServices: VideoServices = {
  clock: systemClock,
  store: new GalleryStore(),
  order,
  ask: getRenderProcess,
  download: (url, signal, isAnew) => downloadManager.download(url, 'video', galleryDirectory(), { signal, isAnew }),
  examine,
  isFile: files.exists,
  async removeFile(path) {
    const isOwn = [galleryDirectory(), imagesDirectory()].some((folder) => path.startsWith(`${folder}/`));
    if (isOwn && (await files.exists(path))) await files.remove(path);
  },
  announce,
};
