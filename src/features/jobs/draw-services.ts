import { systemClock } from '../../common/clock';
import { resultFile } from '../../media/downloads/result-file';
import { fetchDrawProcess } from '../../net/api/drawing';
import { uploadDrawImage } from '../../net/uploader';
import { untilOnline } from '../../platform/connectivity';
import { files } from '../../platform/files';
import { showDrawAd } from '../../services/ads';
import type { DrawServices } from './draw-job';

export const drawServices: DrawServices = {
  clock: systemClock,
  upload: async (path, signal) => uploadDrawImage(await files.open(path), signal),
  // A network that has failed once is given more time.
  ask: (id, signal, hasFailed) => fetchDrawProcess(id, { signal, ...(hasFailed && { connectTimeout: 10_000 }) }),
  fetchAhead: resultFile,
  reconnect: untilOnline,
  showAd: showDrawAd,
};
