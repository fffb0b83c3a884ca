import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { appLogError, appLogWarning } from '../../common/logger';
import { computed } from '../../common/signals';
import { isOnWeb } from '../../platform/sources';
import { type VideoPlayer, videoPlayers } from '../../platform/video-player';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import { useMostlySeen } from '../../ui/visibility';
import { cachedVideoPath } from '../downloads/file-cache';
import styles from './previews.module.css';
import { VideoView, type VideoViewProps } from './VideoView';

interface VideoCoverPreviewProps extends Omit<VideoViewProps, 'player'> {
  /** An address, a file of the app ("assets/…") or a path on the device. */
  source: string;
  /** Shows until the clip does. */
  placeholder?: ReactNode;
  loops?: boolean;
  /** A clip that doesn't loop has come to its end. */
  onCompleted?: () => void;
  /** The clip can be seen. */
  onReady?: () => void;
}

/** A large silent clip with a player of its own, which plays while a good part of it is in sight. */
export function VideoCoverPreview({
  source,
  placeholder = <PlaceholderShimmer />,
  loops = true,
  onCompleted,
  onReady,
  className = '',
  ...view
}: VideoCoverPreviewProps) {
  const box = useRef<HTMLDivElement>(null);
  const isSeen = useRef(false);
  const [player, setPlayer] = useState<VideoPlayer>();

  const showPlayer = useEffectEvent((ready: VideoPlayer) => {
    if (isSeen.current) ready.play();
    setPlayer(ready);
    onReady?.();
  });
  const end = useEffectEvent(() => onCompleted?.());

  useEffect(() => {
    const gone = new AbortController();
    openPlayer(source, loops, gone.signal).then(
      (ready) => {
        showPlayer(ready);
        computed(() => ready.state.value.completed).subscribe((isCompleted) => isCompleted && end());
      },
      (error) => gone.signal.aborted || appLogError(`The clip ${source} doesn't play`, error),
    );
    return () => {
      gone.abort();
      setPlayer(undefined);
    };
  }, [source, loops]);

  useMostlySeen(box, (isInSight) => {
    isSeen.current = isInSight;
    if (isInSight) player?.play();
    else player?.pause();
  });

  return (
    <div ref={box} className={`${styles.preview} ${className}`}>
      {placeholder}
      {player && <VideoView player={player} {...view} />}
    </div>
  );
}

/** Gives a player that can show its first frame. It lives until the signal aborts. */
async function openPlayer(source: string, loops: boolean, signal: AbortSignal): Promise<VideoPlayer> {
  const path = isOnWeb(source) ? await keptClip(source, signal) : source;
  signal.throwIfAborted();
  const player = videoPlayers.create(path);
  signal.addEventListener('abort', () => player.dispose());
  player.setVolume(0);
  player.setLooping(loops);
  await player.initialize();
  signal.throwIfAborted();
  return player;
}

/** A clip that can't be kept on the device is played from its address. */
async function keptClip(address: string, signal: AbortSignal): Promise<string> {
  try {
    return await cachedVideoPath(address, signal);
  } catch (error) {
    signal.throwIfAborted();
    appLogWarning('obtain video cache fail', error);
    return address;
  }
}
