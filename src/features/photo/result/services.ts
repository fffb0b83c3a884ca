/*
 * Connects a results page to the app's network, files, analytics and toasts. Building the page
 * hands PhotoResults a set of callbacks, and the first draw starts once the page exists. News of a
 * draw then comes back through those callbacks, which pass the page along so that tracking, the
 * streak and failure notices can reach it. The map of running downloads and the flag for a failure
 * notice belong to the module, so all pages share them.
 */
import { appLogWarning } from '../../../common/logger';
import { until } from '../../../common/signals';
import { ModelType } from '../../../data/codes';
import { touchFavorite } from '../../../data/favorites';
import { drawnModelId } from '../../../data/photo-draw';
import { appPrefs } from '../../../data/settings';
import { texts } from '../../../l10n/texts';
import { readBrought } from '../../../media/downloads/read-brought';
import { resultFile } from '../../../media/downloads/result-file';
import { untilSaved } from '../../../media/saving';
import { addWatermarkCopy } from '../../../media/watermark';
import type { ResultExtra } from '../../../navigation/routes';
import { postDrawRequest } from '../../../net/api/drawing';
import { files } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { tileOf } from '../../../platform/tile-places';
import { openTile, removePicture } from '../../../platform/tiles';
import { track } from '../../../tracking/events';
import { showIconToast, showToast } from '../../../ui/toasts';
import { asksForPhoto, type DrawNews, drawFailureNotice, drawServices, mapJobError, showDrawFailure } from '../../jobs';
import { changePhoto } from '../panels';
import type { DrawFacts, ResultDraw } from './draw';
import { ResultPageState } from './page-state';
import type { PictureFile } from './picture-file';
import { PhotoResults, type ResultServices } from './results';
import { trackDraw, trackOpening } from './track-draw';

/** Makes the state of a page, whose first draw begins at once. */
export function openResults(extra: ResultExtra): ResultPageState {
  // The callbacks name `page` before it has a value. That works because the PhotoResults
  // constructor just stores them, and `start` below is what first leads to a call.
  const page: ResultPageState = new ResultPageState(
    extra,
    new PhotoResults({
      draws: drawServices,
      request,
      fetch,
      begin: (draw) => begin(draw, page),
      hear: (news, draw) => hear(news, draw, page),
      tellFailure: (error, draw) => void tellFailure(error, draw, page),
      refuse: () => showToast(texts.value.maxTasksAtOnce, 3000),
      removeFile: (file) => void removeFile(file),
    }),
  );
  // Must stay ahead of `start`, which calls `begin` before it returns; otherwise the events of the
  // draw would precede those of the opening.
  trackOpening(extra);
  page.results.start(extra.values, { taskType: 'main' });
  return page;
}

const request: ResultServices['request'] = async ({ values, count, lastDrawId }: DrawFacts, keys, signal) => {
  // These four are taken out of the values because the request needs them in another form: a size
  // of 3.7 by 4.2, for instance, goes out as 3 by 4.
  const { template, size, isFreeSize, paint, ...choices } = values;
  const draw = {
    ...choices,
    modelId: drawnModelId(values),
    imageKey: keys.photo ?? '',
    maskKey: keys.mask,
    paintMode: paint?.mode,
    width: Math.trunc(size.width),
    height: Math.trunc(size.height),
    freeSize: isFreeSize || template.modelType === ModelType.couple,
    // For more than one, the backend knows the template's own number.
    drawNum: count > 1 ? undefined : count,
    lastDrawRequestId: lastDrawId,
  };
  try {
    return await postDrawRequest(draw, signal);
  } catch (failure) {
    throw mapJobError(failure);
  }
};

/**
 * Holds downloads by address just while they run. Success and failure both clear the entry, so a
 * picture that failed can be asked for again.
 */
const coming = new Map<string, Promise<PictureFile>>();

/** Pictures with the same address share their files, which nobody may write anew under the eyes of others. */
const fetch: ResultServices['fetch'] = (url, { id }, signal) => {
  const known = coming.get(url);
  if (known !== undefined) return known;
  // The delete can't overtake the `set` below, since a `finally` callback runs in a later
  // microtask at the earliest.
  const file = bring(url, id, signal).finally(() => coming.delete(url));
  coming.set(url, file);
  return file;
};

async function bring(url: string, templateId: number, signal: AbortSignal): Promise<PictureFile> {
  const path = await resultFile(url, signal);
  const [shown, size] = await readBrought(path, () =>
    Promise.all([addWatermarkCopy(path, templateId), pictures.size(path), openTile(path)]),
  );
  // The destructuring above skips the result of `openTile`, so the tile is looked up by path here,
  // after the wait for it to open.
  return { path, shown, size, tile: tileOf(path) };
}

/** Whoever has saved the picture and left at once gets it whole. */
async function removeFile({ path, shown }: PictureFile): Promise<void> {
  await untilSaved(path);
  // `allSettled` lets one removal fail without hiding the outcome of the other or rejecting, which
  // matters as the caller doesn't wait for this promise.
  await Promise.allSettled([removePicture(path), files.remove(shown)]);
}

function begin({ taskType, values: { template } }: ResultDraw, page: ResultPageState): void {
  track('draw_page_process_show', { model_id: template.id });
  touchFavorite(template.id).catch((error) => appLogWarning('The use of a favourite was not noted', error));
  // Counts draws in a row of one template: after two of template 7, another of 7 gives 3, while
  // one of template 9 starts again at 1. Saving a picture of the streak's template sets it to 0.
  const { templateId, draws } = page.streak;
  page.streak = { templateId: template.id, draws: templateId === template.id ? draws + 1 : 1 };
  if (taskType === 'moreStyle') {
    showIconToast(texts.value.addedToQueue, { duration: 3000, icon: '/assets/images/ic_add_queue.png' });
  }
}

function hear(news: DrawNews, draw: ResultDraw, page: ResultPageState): void {
  trackDraw(news, draw, page.extra);
  if (news.kind === 'pictures' && news.isFirst) appPrefs.drawsOfDay.increase();
  if (news.kind === 'done') {
    void appPrefs.previouslyUsedId.set(drawnModelId(draw.values));
    // What has failed to come ahead is just now asked for once more.
    queueMicrotask(() => void trackLostPictures(draw, page));
  }
}

/**
 * Waits until the file of each drawn picture is ready or has failed, then sends a single event
 * with the number lost: 1 if one of four failed, and no event if all arrived.
 */
async function trackLostPictures(draw: ResultDraw, { results }: ResultPageState): Promise<void> {
  const drawn = results.entries.peek().filter((entry) => entry.draw.peek() === draw && entry.picture);
  const ends = await Promise.all(
    drawn.map(({ file }) => until(file, ({ kind }) => kind === 'ready' || kind === 'failed')),
  );
  const lost = ends.filter(({ kind }) => kind === 'failed').length;
  if (lost) track('draw_download_failed', { draw_download_failed_count: lost });
}

/**
 * Set while a failure notice is open; a failure that comes in meanwhile, from whichever page,
 * shows no notice of its own.
 */
let isTelling = false;

/** Says what went wrong. Where several draws fail at once, their places on the page tell of the others. */
async function tellFailure(error: unknown, draw: ResultDraw, page: ResultPageState): Promise<void> {
  if (isTelling) return;
  const notice = drawFailureNotice(error);
  isTelling = true;
  const goesOn = await showDrawFailure(notice);
  isTelling = false;
  // Looked up after the notice has closed, because entries may have been removed or moved to
  // another draw while it was open. One entry is enough, as `retry` gathers the other failed ones
  // of the same draw.
  const entry = page.results.entries.peek().find((each) => each.draw.peek() === draw);
  if (!goesOn || !entry || page.results.signal.aborted) return;
  page.results.select(entry);
  if (asksForPhoto(notice)) await changePhoto(page);
  else page.results.retry(entry);
}
