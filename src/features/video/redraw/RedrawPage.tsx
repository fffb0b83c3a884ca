import { useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { uniqueTime } from '../../../common/unique-time';
import type { DrawModel } from '../../../data/draw-model';
import { texts as currentTexts, useTexts } from '../../../l10n/texts';
import { VideoView } from '../../../media/players/VideoView';
import { cutVideo } from '../../../media/videos/cut';
import type { VideoMeta } from '../../../media/videos/probe';
import { usePageState } from '../../../navigation/NavigatorView';
import type { PageProps } from '../../../navigation/route';
import { videoCreateRoute } from '../../../navigation/routes';
import { haptics } from '../../../platform/haptics';
import { videoPlayers } from '../../../platform/video-player';
import { videoThumbnails } from '../../../platform/video-thumbnails';
import { BackAppBar } from '../../../ui/BackAppBar';
import { SurfaceGradientButton } from '../../../ui/buttons';
import { LoadFailView } from '../../../ui/LoadFailView';
import { LoadingStars } from '../../../ui/LoadingStars';
import { useSpotlightTarget } from '../../../ui/Spotlight';
import { showIconToast } from '../../../ui/toasts';
import { minutesAndSeconds } from '../../works';
import { dropInputs, inputPath } from '../input-files';
import { clipOrder } from '../order';
import { ClipSending, useClipSending, type WantedClip } from '../sending';
import type { ClipWindow } from './clip-window';
import { FrameStrip } from './FrameStrip';
import { PartPreview } from './preview';
import styles from './RedrawPage.module.css';
import { ClipTimeline } from './timeline';
import { useTips } from './tips';

/** How long the backend draws for each second of a clip. */
const secondsPerSecond = 90;
/** A second back within this time leaves the page. */
const backAgain = 1500;

function wantedClip(video: VideoMeta, { start, length }: ClipWindow, template: DrawModel): WantedClip {
  return {
    message: currentTexts.value.loading,
    async prepare(options) {
      const stamp = uniqueTime();
      const clip = inputPath('clip', stamp, 'mp4');
      const part = { start: Math.trunc(start), length: Math.trunc(length) };
      const { width, height } = await cutVideo({ video, ...part, to: clip }, options);
      const cover = await videoThumbnails.toFile(clip, inputPath('clip', stamp, 'png')).catch(async (error) => {
        await dropInputs([clip]);
        throw error;
      });
      return clipOrder(template, {
        drawType: 'video-video',
        originPath: clip,
        coverPath: cover,
        originWidth: width,
        originHeight: height,
        originDuration: part.length,
      });
    },
  };
}

/** Apart from the page, since it changes with every move of an edge. */
function Eta({ timeline }: { timeline: ClipTimeline }) {
  const { length } = useValue(timeline.window);
  return (
    <p className={styles.eta}>
      ETA <b>{minutesAndSeconds(Math.floor(length / 1000) * secondsPerSecond)}</b>
    </p>
  );
}

/** Lets the user choose the part of a clip that is drawn anew. */
export function RedrawPage({ extra, close }: PageProps<typeof videoCreateRoute>) {
  const { template } = extra;
  // Nothing opens this page without a clip.
  const video = extra.video as VideoMeta;
  const texts = useTexts();
  const { timeline, preview } = usePageState(() => {
    const timeline = new ClipTimeline(video);
    const preview = new PartPreview(videoPlayers.create(video.file), timeline);
    return { timeline, preview, dispose: () => preview.dispose() };
  });
  const { player } = preview;
  const { error } = useValue(player.state);
  // A file may also go while the page shows it.
  const isReady = useValue(preview.isReady) && !error;
  const canUndo = useValue(timeline.history).length > 0;
  const send = useClipSending(
    usePageState(() => new ClipSending()),
    { route: videoCreateRoute, extra, close },
  );
  const strip = useSpotlightTarget<HTMLDivElement>('v2v_picker');
  const create = useSpotlightTarget<HTMLDivElement>('v2v_create_btn');
  useTips(isReady);
  // Another page has the sound to itself.
  useEffect(() => () => preview.pause(), [preview]);

  const lastBack = useRef(Number.NEGATIVE_INFINITY);
  function mayLeave(bySystem: boolean): boolean {
    const now = Date.now();
    if (!bySystem || Math.abs(now - lastBack.current) <= backAgain) return true;
    lastBack.current = now;
    showIconToast(texts.pressAgainToDiscardProject);
    return false;
  }

  return (
    <div className={styles.page}>
      <BackAppBar title={template.name} onBack={mayLeave} />
      <main className={styles.preview}>
        {isReady && (
          <button
            className={styles.video}
            style={{ '--ratio': video.width / video.height || 1 } as React.CSSProperties}
            aria-label={texts.videoLabel}
            onClick={() => acceptTap() && preview.toggle()}
          >
            <VideoView player={player} fit="contain" />
          </button>
        )}
        {!isReady && (error ? <LoadFailView message={texts.failedToLoad} /> : <LoadingStars />)}
      </main>
      <footer className={styles.panel}>
        <Eta timeline={timeline} />
        <div className={styles.undo}>
          <button
            aria-label={texts.undo}
            disabled={!canUndo}
            onClick={() => {
              if (!acceptTap() || !timeline.undo()) return;
              haptics.light();
              preview.settle();
            }}
          >
            <img src="/assets/images/ic_undo_left.png" width={16} height={16} alt="" />
          </button>
        </div>
        <div ref={strip} inert={!isReady}>
          <FrameStrip
            clip={video.file}
            timeline={timeline}
            onDrag={(edge) => preview.look(edge)}
            onSettled={() => preview.settle()}
          />
        </div>
        <div ref={create} className={styles.create}>
          <SurfaceGradientButton
            className={styles.button}
            label={texts.createAction}
            veiled={!isReady}
            onTap={() => {
              if (!isReady || !acceptTap()) return;
              preview.pause();
              send(wantedClip(video, timeline.window.peek(), template));
            }}
          />
        </div>
      </footer>
    </div>
  );
}
