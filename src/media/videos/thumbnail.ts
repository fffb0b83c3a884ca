import { uniqueTime } from '../../common/unique-time';
import { galleryDirectory } from '../../data/directories';
import type { Path } from '../../platform/files';
import { videoThumbnails } from '../../platform/video-thumbnails';

/** Writes the first frame of a clip as a picture, to stay, and gives its path; nothing when there is no clip. */
export const videoThumbnail = async (video: Path): Promise<Path | undefined> =>
  video === '' ? undefined : videoThumbnails.toFile(video, `${galleryDirectory()}/t_${uniqueTime()}.png`);
