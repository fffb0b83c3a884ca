/*
 * Plays one clip on a page of its own, either from an address in the query or with a player handed
 * over by another page. Before the first render the query is turned into a player and the span to
 * show, and playback starts if the query asks for it. The page then follows the player's state for
 * stars, failure or controls, while the slider reports its movement for the running time. Only a
 * player made here is disposed of here.
 */
import { useRef } from 'react';
import { appLogWarning } from '../../../common/logger';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { PlayerSlider } from '../../../media/players/PlayerSlider';
import { playSpan, type Span, togglePlaying, wholeClip } from '../../../media/players/playing';
import { VideoView } from '../../../media/players/VideoView';
import { usePageState } from '../../../navigation/NavigatorView';
import type { PageProps } from '../../../navigation/route';
import type { videoPreviewRoute } from '../../../navigation/routes';
import { type VideoPlayer, videoPlayers } from '../../../platform/video-player';
import { BackAppBar } from '../../../ui/BackAppBar';
import { LoadFailView } from '../../../ui/LoadFailView';
import { LoadingStars } from '../../../ui/LoadingStars';
import { clockTime } from '../times';
import styles from './VideoPreviewPage.module.css';

type Props = PageProps<typeof videoPreviewRoute>;

/** A clip by its address is played whole; of one that another page plays, this may show a part. */
function preparePlayback({ query, extra: handedOver }: Props): { player: VideoPlayer; span: Span; dispose(): void } {
  const { uri, start, end, 'auto-play': playsAtOnce } = query;
  const begin = Math.max(0, start);
  // An address rules out a part, and so does a missing end or a negative start.
  const isPart = !uri && end > 0 && start >= 0;
  // A start of 2000 and an end of 5000 give a length of 3000. When only the start is usable, the
  // length is Infinity and the span runs to the end of the clip.
  const span = uri ? wholeClip : { start: begin, length: isPart ? end - begin : Infinity };
  // An address wins over a player that was handed over.
  const player = handedOver && !uri ? handedOver : videoPlayers.create(uri ?? '');
  player.initialize().then(
    () => {
      // A player that is already running when it is handed over is left as it is.
      if (playsAtOnce && !player.state.peek().playing) void playSpan(player, span);
    },
    (error) => appLogWarning(`${uri} does not play`, error),
  );
  // One that was handed over goes on with the page that it came from.
  return { player, span, dispose: () => player === handedOver || player.dispose() };
}

/** One clip, as large as the screen. */
export function VideoPreviewPage(props: Props) {
  const texts = useTexts();
  const { player, span } = usePageState(() => preparePlayback(props));
  const { initialized, playing, duration, error } = useValue(player.state);
  const time = useRef<HTMLSpanElement>(null);
  // Cuts an endless span down to the clip's duration, so that the total time can be shown.
  const length = Math.min(span.length, duration);

  function showTime(fraction: number): void {
    // Half of a length of 8000 ms is 4000 ms, shown as "00:04".
    const text = clockTime(fraction * length);
    // Written straight into the element, so the page needn't render at each move of the slider.
    // React keeps seeing the constant child "00:00" and leaves the written text alone. The text is
    // touched only when the shown second changes.
    if (time.current && time.current.textContent !== text) time.current.textContent = text;
  }

  return (
    <div className={styles.page}>
      <BackAppBar className={styles.bar} />
      {initialized && <VideoView player={player} fit="contain" className={styles.video} />}
      {!initialized && (error ? <LoadFailView message={texts.failedToLoad} /> : <LoadingStars />)}
      {initialized && (
        <footer className={styles.controls}>
          <button aria-label={texts.back} onClick={() => acceptTap() && props.close()}>
            <img src="/assets/images/ic_minimize.webp" width={16} height={16} alt="" />
          </button>
          <PlayerSlider player={player} span={span} onMove={showTime} />
          <button
            aria-label={texts.videoLabel}
            aria-pressed={playing}
            onClick={() => acceptTap() && togglePlaying(player, span)}
          >
            <img src={`/assets/images/${playing ? 'ic_pause_white.webp' : 'ic_play_white.png'}`} width={16} alt="" />
          </button>
          <p>
            <span ref={time}>00:00</span> / {clockTime(length)}
          </p>
        </footer>
      )}
    </div>
  );
}
