import { systemClock } from '../../common/clock';
import { appLogError, appLogWarning } from '../../common/logger';
import { texts } from '../../l10n/texts';
import { ffmpeg } from '../../platform/ffmpeg';
import { files, type Path } from '../../platform/files';
import { systemPicker } from '../../platform/system-picker';
import { showLoadingDialog } from '../../ui/dialogs';
import { showIconToast, showToast } from '../../ui/toasts';
import { checkVideo } from './checks';
import { probeVideo, type VideoMeta } from './probe';

/**
 * Lets the user choose a clip, unless there is one already, and looks whether it can be restyled. Gives nothing when
 * the user chose none or it won't do; the user is told why.
 */
export async function pickAndCheckVideo(given?: Path): Promise<VideoMeta | undefined> {
  const cancel = new AbortController();
  try {
    const file = given && (await files.exists(given)) ? given : await pick();
    if (file === undefined) return undefined;
    const video = await probeBehindOverlay(file, cancel);
    const refusal = checkVideo(video);
    if (refusal !== undefined) {
      showIconToast(refusal);
      return undefined;
    }
    // While the user looks for the best part, what will cut it arrives.
    ffmpeg.prepare().catch((error) => appLogWarning('FFmpeg did not arrive', error));
    return video;
  } catch (error) {
    if (error === cancel.signal.reason) return undefined;
    showToast(texts.value.pickVideoFailed);
    appLogError('The clip could not be picked', error);
    return undefined;
  }
}

async function pick(): Promise<Path | undefined> {
  const file = await systemPicker.pickVideo();
  return file && files.mount(file);
}

/** Most clips are known at once; for the others there is an overlay, which the back key can cancel. */
async function probeBehindOverlay(file: Path, cancel: AbortController): Promise<VideoMeta | undefined> {
  let close = () => {};
  const stop = systemClock.after(300, () => {
    close = showLoadingDialog({ progress: ffmpeg.fetched, onClosed: () => cancel.abort() });
  });
  try {
    return await probeVideo(file, cancel.signal);
  } finally {
    stop();
    close();
  }
}
