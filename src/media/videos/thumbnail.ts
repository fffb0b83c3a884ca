import { uniqueTime } from '../../common/unique-time';
import { galleryDirectory } from '../../data/directories';
import type { Path } from '../../platform/files';
import { videoThumbnails } from '../../platform/video-thumbnails';

/** Where the picture of a work lies, for good. */
export const newThumbnailPath = (): Path => `${galleryDirectory()}/t_${uniqueTime()}.png`;

/** Writes the first frame of a clip as a picture and gives its path, or nothing when there is no clip. */
export const videoThumbnail = async (video: Path, to: Path = newThumbnailPath()): Promise<Path | undefined> =>
  video === '' ? undefined : videoThumbnails.toFile(video, to);
