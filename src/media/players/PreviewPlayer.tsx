import { useEffect, useRef, useState } from 'react';
import { AppEvent, fireAppEvent, onAppEvent } from '../../common/event-bus';
import { appLogWarning } from '../../common/logger';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { connectivity } from '../../platform/connectivity';
import { isOnWeb } from '../../platform/sources';
import { RoundIconButton } from '../../ui/buttons';
import { PlayIcon } from '../../ui/icons';
import { LottieView } from '../../ui/LottieView';
import { cachedVideoPath } from '../downloads/file-cache';
import type { PooledVideoPreviewProps } from './PooledVideoPreview';
import { Places } from './places';
import type { PooledPlayback } from './pooled-playback';
import styles from './previews.module.css';
import { usePooledPlayback } from './use-pooled-playback';

/** These may be larger than the clips of lists, so fewer play at once. */
const places = new Places(2);

/** The user has tapped the play button of a preview; the others make room for it. */
class PreviewStartedEvent extends AppEvent {
  constructor(readonly playback: PooledPlayback) {
    super();
  }
}

interface PreviewPlayerProps extends PooledVideoPreviewProps {
  /** Otherwise it waits for a tap on its play button. */
  autoPlay?: boolean;
}

/** A work's or template's clip that says whether it loads, waits or plays, and that a tap can start. */
export function PreviewPlayer({
  source,
  placeholder,
  onlyNearTop = false,
  autoPlay = true,
  className = '',
}: PreviewPlayerProps) {
  const texts = useTexts();
  const box = useRef<HTMLDivElement>(null);
  const path = useLocalClip(source);
  const [isAsked, setAsked] = useState(false);
  const delay = isAsked ? 0 : 600;
  const playback = usePooledPlayback(box, autoPlay || isAsked ? path : undefined, { places, delay, onlyNearTop });
  const isPlaying = useValue(playback.isPlaying);

  useEffect(
    () => onAppEvent(PreviewStartedEvent, (event) => playback.want(event.playback === playback ? path : undefined, 0)),
    [playback, path],
  );

  function start(): void {
    setAsked(true);
    fireAppEvent(new PreviewStartedEvent(playback));
  }

  return (
    <div ref={box} className={`${styles.preview} ${className}`}>
      {placeholder}
      <div className={styles.sign}>
        {isPlaying ? (
          <LottieView src="/assets/lottie/anim_playing.json" className={styles.playing} />
        ) : path === undefined ? (
          <LottieView src="/assets/lottie/video_loading.json" />
        ) : (
          // A tap elsewhere on the preview is for the card around it.
          <div onClick={(event) => event.stopPropagation()}>
            <RoundIconButton size={28} name={texts.play} icon={<PlayIcon size={18} />} onTap={start} />
          </div>
        )}
      </div>
    </div>
  );
}

/** The file of a clip, which is fetched at once, and again when the network is back; nothing until it is there. */
function useLocalClip(source: string): string | undefined {
  const [fetched, setFetched] = useState({ source: '', path: '' });
  useEffect(() => {
    if (!isOnWeb(source)) return;
    const gone = new AbortController();
    const load = () => {
      cachedVideoPath(source, gone.signal).then(
        (path) => gone.signal.aborted || setFetched({ source, path }),
        (error) => gone.signal.aborted || appLogWarning(`The clip ${source} was not loaded`, error),
      );
    };
    load();
    const off = connectivity.onChange((state) => state !== 'none' && load());
    return () => {
      off();
      gone.abort();
    };
  }, [source]);
  if (!isOnWeb(source)) return source;
  return fetched.source === source ? fetched.path : undefined;
}
