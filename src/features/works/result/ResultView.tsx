/*
 * Shows the finished clip of a work over its cover, or tells why there is none to see. The view
 * follows the work's item and clip signals: a ready clip gets a player, a failed one a button that
 * loads it again, and any other state the loading stars. The player starts by itself once it is
 * initialized, and its own state then decides between error, stars and controls. The expand button
 * hands that same player to the preview page, so both pages work on one playback.
 */
import { type CSSProperties, useEffect, useRef } from 'react';
import { appLogWarning } from '../../../common/logger';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { PlayerSlider } from '../../../media/players/PlayerSlider';
import { togglePlaying, wholeClip } from '../../../media/players/playing';
import { VideoView } from '../../../media/players/VideoView';
import { usePageState } from '../../../navigation/NavigatorView';
import { appRouter, videoPreviewRoute } from '../../../navigation/routes';
import type { Path } from '../../../platform/files';
import { type VideoPlayer, videoPlayers } from '../../../platform/video-player';
import { useFlight } from '../../../ui/flight';
import { ExpandIcon } from '../../../ui/icons';
import { LoadingStars } from '../../../ui/LoadingStars';
import type { VideoTaskState } from '../task';
import { minutesAndSeconds } from '../times';
import { videoWorks } from '../video-works';
import { WorkCover } from '../WorkCover';
import styles from './ResultView.module.css';

interface ResultViewProps {
  work: VideoTaskState;
  hasSound: boolean;
}

/** The clip itself, or what stands in its place until it has arrived. */
export function ResultView({ work, hasSound }: ResultViewProps) {
  const item = useValue(work.item);
  const clip = useValue(work.clip);
  // Serves both a download that failed and a file that arrived but can't be played.
  const load = () => void videoWorks.loadClip(work);
  const view = useRef<HTMLElement>(null);
  useFlight(view, work, 'contain');
  return (
    <main ref={view} className={styles.view}>
      <div className={styles.cover}>
        <WorkCover item={item} fit={item.targetCoverPath ? 'contain' : 'cover'} isVeiled={!item.targetCoverPath} />
      </div>
      {clip.kind === 'ready' ? (
        <ClipPlayer key={clip.path} path={clip.path} hasSound={hasSound} onReload={load} />
      ) : clip.kind === 'failed' ? (
        <FailedClip onTap={load} />
      ) : (
        <LoadingStars />
      )}
    </main>
  );
}

function FailedClip({ onTap }: { onTap: () => void }) {
  const texts = useTexts();
  return (
    <button className={styles.failed} onClick={onTap}>
      {texts.failedToLoad}
      <span>{texts.tapToReload}</span>
    </button>
  );
}

/**
 * Gives the player back at once, before it is initialized; callers learn of the rest from its
 * state. A failure is only logged here, and the user sees it through the `error` that ClipPlayer
 * reads.
 */
function startPlayer(path: Path, hasSound: boolean): VideoPlayer {
  const player = videoPlayers.create(path);
  // Set before `play` can run, so a muted clip doesn't start with a moment of sound.
  player.setVolume(hasSound ? 1 : 0);
  player.initialize().then(
    () => player.play(),
    (error) => appLogWarning(`${path} does not play`, error),
  );
  return player;
}

interface ClipPlayerProps {
  path: Path;
  hasSound: boolean;
  /** The file can't be played. */
  onReload: () => void;
}

function ClipPlayer({ path, hasSound, onReload }: ClipPlayerProps) {
  const texts = useTexts();
  // The path counts only when the player is made. A clip at another path gets a ClipPlayer of its
  // own through the `key` in ResultView.
  const player = usePageState(() => startPlayer(path, hasSound));
  const { initialized, playing, duration, size, error } = useValue(player.state);
  // Switching the sound keeps the player and its position; only the volume changes.
  useEffect(() => player.setVolume(hasSound ? 1 : 0), [player, hasSound]);
  // Must come before the test of `initialized`: a player that failed to start would otherwise show
  // the stars without end.
  if (error) return <FailedClip onTap={onReload} />;
  if (!initialized) return <LoadingStars />;

  const toggle = () => acceptTap() && togglePlaying(player, wholeClip, 0.99);
  // The query names no address, which makes the preview page take the player that is passed along.
  const expand = () => void appRouter.push(videoPreviewRoute, {}, player);
  // Without a known size 0 / 0 gives NaN, and the ratio falls back to 1; a clip of 720 by 1280
  // gets 0.5625.
  return (
    <div className={styles.player} style={{ '--ratio': size.width / size.height || 1 } as CSSProperties}>
      <VideoView player={player} fit="contain" />
      <button className={styles.toggle} aria-label={texts.videoLabel} aria-pressed={playing} onClick={toggle}>
        {!playing && <img src="/assets/images/ic_player_state_start.png" width={35} height={35} alt="" />}
      </button>
      <div className={styles.controls}>
        <button aria-label={texts.fitScreen} onClick={expand}>
          <ExpandIcon size={14} />
        </button>
        <span>{minutesAndSeconds(duration / 1000)}</span>
        <PlayerSlider player={player} span={wholeClip} playsAfter />
      </div>
    </div>
  );
}
