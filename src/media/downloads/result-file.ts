import { temporaryDirectory } from '../../data/directories';
import type { Path } from '../../platform/files';
import { downloadManager } from './download-manager';

/** The file of a drawn picture, which stays until the app starts again; one that is there already isn't fetched twice. */
export const resultFile = (url: string, signal?: AbortSignal): Promise<Path> =>
  downloadManager.download(url, 'image', `${temporaryDirectory()}/composites`, { signal });
