import { temporaryDirectory } from '../../../data/directories';
import { makeBeforeAfterClip } from '../../../media/videos/before-after-clip';
import { digests } from '../../../platform/digests';
import { files, type Path } from '../../../platform/files';

interface ClipFacts {
  drawId: string;
  /** Of the picture in its draw. */
  place: number;
  before: Path;
  after: Path;
}

/** The file of a picture's clip, which is made once and stays until the app starts again. */
export async function clipOf(
  { drawId, place, before, after }: ClipFacts,
  options: Parameters<typeof makeBeforeAfterClip>[1],
): Promise<{ path: Path; isNew: boolean }> {
  const folder = /^[\w-]+$/.test(drawId) ? drawId : await digests.digest('sha1', drawId);
  const path = `${temporaryDirectory()}/composites/${folder}/video_${place}.mp4`;
  const isNew = !(await files.exists(path));
  if (isNew) await makeBeforeAfterClip({ before, after, to: path }, options);
  return { path, isNew };
}
