import type { Path } from './files';
import { pictures } from './pictures';
import { videoPlayers } from './video-player';

export const videoThumbnails = {
  /** Writes the first frame as a PNG of the clip's own size. */
  async toFile(video: Path, to: Path): Promise<Path> {
    const player = videoPlayers.create(video);
    try {
      await player.initialize();
      const frame = await createImageBitmap(player.element);
      const isWritten = await pictures.writePng(frame, to);
      frame.close();
      if (!isWritten) throw new Error('There is no place for the picture.');
      return to;
    } finally {
      player.dispose();
    }
  },
};
