import { systemClock } from '../common/clock';
import type { Path } from './files';
import { pictures } from './pictures';
import { videoPlayers } from './video-player';

/** It may come a moment after the player has said that it is there. */
async function firstFrame(element: HTMLVideoElement): Promise<ImageBitmap> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await createImageBitmap(element);
    } catch (error) {
      if (attempt === 10) throw error;
      await systemClock.sleep(50);
    }
  }
}

export const videoThumbnails = {
  /** Writes the first frame as a PNG of the clip's own size. */
  async toFile(video: Path, to: Path): Promise<Path> {
    const player = videoPlayers.create(video);
    try {
      await player.initialize();
      const frame = await firstFrame(player.element);
      const isWritten = await pictures.writePng(frame, to);
      frame.close();
      if (!isWritten) throw new Error('There is no place for the picture.');
      return to;
    } finally {
      player.dispose();
    }
  },
};
