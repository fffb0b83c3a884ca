import { systemClock } from '../../common/clock';
import { fireAppEvent } from '../../common/event-bus';
import { appLogError } from '../../common/logger';
import {
  listAiPhotoHistory,
  markAiPhotoBatchRead,
  removeAiPhotoHistory,
  saveAiPhotoHistory,
} from '../../data/ai-photo-history';
import { galleryDirectory } from '../../data/directories';
import { fetchAiPhotoProcess, postAiPhoto } from '../../net/api/drawing';
import { onReconnect } from '../../platform/connectivity';
import type { Row } from '../../platform/database';
import { download } from '../../platform/downloader';
import { endingOf, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { track } from '../../tracking/events';
import { type PortraitBatch, portraitBatch } from './batch';
import type { BatchServices } from './batches';
import { PortraitsFinishedEvent, PortraitsStartedEvent } from './events';

/** One damaged row takes no others with it. */
function read(row: Row): PortraitBatch[] {
  try {
    return [portraitBatch.read(row)];
  } catch (error) {
    appLogError('A portrait batch is damaged', error);
    return [];
  }
}

const rowOf = (batch: PortraitBatch) => portraitBatch.write(batch) as Row;

async function bring(url: string, name: string): Promise<Path> {
  const ending = endingOf(new URL(url).pathname) || '.bytes';
  const path = `${galleryDirectory()}/ai_photo/${encodeURIComponent(name)}${ending}`;
  // A failing disk can leave anything there.
  const isPicture = await pictures.size(path).catch(() => undefined);
  if (!isPicture) await download(url, path);
  return path;
}

export const batchServices: BatchServices = {
  clock: systemClock,
  onReconnect,
  load: async () => (await listAiPhotoHistory()).flatMap(read),
  save: (batch) => saveAiPhotoHistory(rowOf(batch)),
  remove: (batch) => removeAiPhotoHistory(rowOf(batch)),
  markRead: (batch) => markAiPhotoBatchRead(rowOf(batch)),
  order: ({ modelIds, profileIds }, signal) => postAiPhoto(modelIds, profileIds, signal),
  ask: (drawId) => fetchAiPhotoProcess(drawId),
  download: bring,
  announce(news, work) {
    track(news === 'started' ? 'NU_aiphoto_drawstart' : 'NU_aiphoto_drawsuccess');
    fireAppEvent(news === 'started' ? new PortraitsStartedEvent(work) : new PortraitsFinishedEvent(work));
  },
};
