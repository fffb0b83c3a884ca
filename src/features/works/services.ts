/*
 * Connects the video works to the real network, disk, downloads, tracking and app events, gathered
 * in one object that `VideoWorks` is built with. An order first uploads its input, if it has one,
 * and then asks for the render that suits the item's draw type. A finished clip is downloaded into
 * the gallery folder and examined for its length, sound and cover. News about a work goes out as
 * tracking calls and, for success and failure, as app events.
 */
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
import { getRenderProcess, postRenderImage, postRenderMultiImage, postRenderVideo } from '../../net/api/rendering';
import { UploadFailedException } from '../../net/errors';
import { uploadFile } from '../../net/uploader';
import { onReconnect } from '../../platform/connectivity';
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

/**
 * Gives the key under which the backend finds the uploaded file. A failure leaves here as an
 * UploadFailedException, by which `trackFailure` knows that it has been tracked already.
 */
async function uploadInput(item: GalleryItem, signal: AbortSignal): Promise<string> {
  const model_id = modelIdOf(item);
  try {
    const key = await uploadFile(await files.open(item.originPath), { signal });
    if (model_id !== undefined) {
      track('AInewuser_video_uploadserver', { model_id });
      track('video_uploadserver', { model_id });
    }
    return key;
  } catch (failure) {
    // A cancelled upload is no failure of the upload: it passes on unchanged and untracked.
    if (signal.aborted) throw failure;
    // Tells a server that answered with a refusal from one that couldn't be reached.
    const wasAnswered = failure instanceof HttpFailure && failure.kind === 'badResponse';
    if (model_id !== undefined) {
      track('AInewuser_video_uploadserver_failed', { model_id, upload_error: String(failure) });
    }
    track('video_uploadserver_failed', { reason_code: wasAnswered ? 5002 : 4000 });
    throw new UploadFailedException(failure);
  }
}

/**
 * Only 4 and 8 seconds are passed on; a length of 5 becomes undefined.
 */
const lengthOf = (seconds: number | undefined) => (seconds === 8 || seconds === 4 ? seconds : undefined);

/**
 * Chooses the request by draw type. The key belongs to a video for 'video-video' and to a picture
 * otherwise, and only the picture requests carry a prompt and a length.
 */
function ask({ item, orderId, length, isHd, musicUrl }: RenderOrder, key: string, signal: AbortSignal) {
  const render = { modelId: item.renderConfig[0]?.id ?? '', orderId, musicUrl };
  if (item.drawType === 'video-video') {
    const { originDuration: duration, originWidth: width, originHeight: height } = item;
    return postRenderVideo({ ...render, videoKey: key, duration, width, height }, signal);
  }
  // An item without `extra` counts as a single image and has no prompt.
  const { positivePrompt: prompt, isSingleImage = true } = item.extra ?? {};
  const picture = { ...render, imageKey: key, length: lengthOf(length), prompt };
  if (item.drawType === 'text2-video') return postRenderMultiImage(picture, signal);
  return postRenderImage({ ...picture, isSingleImage, hdMode: isHd }, signal);
}

async function order(wanted: RenderOrder, signal: AbortSignal): Promise<string> {
  // Stands outside the `try`, so an upload failure keeps its class and isn't mapped as a failure
  // of the job.
  const key = wanted.item.originPath ? await uploadInput(wanted.item, signal) : '';
  try {
    return (await ask(wanted, key, signal)).renderRequestId;
  } catch (failure) {
    throw mapJobError(failure, [40013, 40014]);
  }
}

/**
 * A clip that can't be examined is still a good clip, so each probe may fail on its own and is
 * merely logged.
 */
async function examine(clip: Path): Promise<ClipFacts> {
  const orNothing = <T>(answer: Promise<T>) =>
    answer.catch((error) => appLogWarning(`${clip} can not be examined`, error) as undefined);
  const [meta, targetCoverPath] = await Promise.all([orNothing(probeVideo(clip)), orNothing(videoThumbnail(clip))]);
  // Facts that weren't found are left out instead of being set to undefined, so merging the result
  // can't wipe out known values. The duration is rounded to whole seconds: 4040 ms become 4000.
  return {
    ...(meta && { originDuration: Math.round(meta.duration / 1000) * 1000, containsAudio: meta.hasSound }),
    ...(targetCoverPath && { targetCoverPath }),
  };
}

/**
 * A failure counts as one of drawing once the backend had accepted the work, and as one of asking
 * before that. Upload failures are skipped here because `uploadInput` has tracked them.
 */
function trackFailure(model_id: number | undefined, error: unknown, wasAccepted: boolean): void {
  const reason = String(error);
  if (wasAccepted) {
    if (model_id !== undefined) track('AInewuser_video_drawfailed', { model_id, draw_error: reason });
    track('video_fail', { videofail_reason: reason });
  } else if (!(error instanceof UploadFailedException)) track('video_askdraw_failed', { askdrawfail_reason: reason });
}

/**
 * A work without a template id still fires its app events; only the reports that need the id are
 * left out.
 */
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
    // The work goes along with the event, so listeners can reach its live state.
    fireAppEvent(new VideoRenderSucceededEvent(work));
  } else if (news.kind === 'deleted' && item.id !== undefined) void appPrefs.videoSound(item.id).remove();
}

export const videoServices: VideoServices = {
  clock: systemClock,
  onReconnect,
  store: new GalleryStore(),
  order,
  ask: getRenderProcess,
  // The folder is asked for at each download, not when this module loads.
  download: (url, signal, isAnew) => downloadManager.download(url, 'video', galleryDirectory(), { signal, isAnew }),
  examine,
  isFile: files.exists,
  async removeFile(path) {
    // Files outside the app's own folders are left alone, such as a picture used from where it
    // lay. The slash matters: without it a folder "gallery2" would pass for "gallery".
    const isOwn = [galleryDirectory(), imagesDirectory()].some((folder) => path.startsWith(`${folder}/`));
    // A file that is already gone is no error.
    if (isOwn && (await files.exists(path))) await files.remove(path);
  },
  announce,
};
