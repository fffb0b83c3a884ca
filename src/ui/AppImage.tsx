import { decode, isBlurhashValid } from 'blurhash';
import {
  type CSSProperties,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { connectivity } from '../platform/connectivity';
import styles from './AppImage.module.css';
import { BrokenPictureIcon } from './icons';
import { PlaceholderShimmer } from './PlaceholderShimmer';
import { useSourceAddress } from './source-address';

interface AppImageProps {
  /** An address, a file of the app ("assets/…") or a path in the private file system. */
  source: string;
  /** What it shows, for a screen reader; left out for decoration. */
  alt?: string;
  fit?: 'cover' | 'contain' | 'scale-down' | 'fill';
  /** A blurred preview in place of the shimmer. */
  blurHash?: string | undefined;
  /** Stands there until the picture has come; null leaves the place empty. */
  placeholder?: ReactNode;
  /** Stands in the place of a picture that can't be loaded; a tap on the usual sign tries again. */
  failed?: (retry: () => void) => ReactNode;
  /** The picture fills its box: give that its size and corners here. */
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A picture from anywhere, with something to look at until it is there. */
export function AppImage(props: AppImageProps) {
  return <Picture key={props.source} {...props} />;
}

function Picture({
  source,
  alt = '',
  fit = 'cover',
  blurHash,
  placeholder,
  failed,
  className = '',
  style,
}: AppImageProps) {
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);
  const [since] = useState(() => performance.now());
  const [isLate, setLate] = useState(false);
  const address = useSourceAddress(source, () => setState('failed'), attempt);
  const image = useRef<HTMLImageElement>(null);

  useLayoutEffect(() => {
    if (image.current?.complete && image.current.naturalWidth) setState('shown');
  }, []);

  /** Only a picture that the user has waited for fades in. */
  function show(): void {
    setLate(performance.now() - since > 200);
    setState('shown');
  }

  function retry(): void {
    setState('loading');
    setAttempt(attempt + 1);
  }

  // What failed without a network comes with the next connection.
  const comeBack = useEffectEvent(retry);
  useEffect(() => {
    if (state === 'failed') return connectivity.onChange((now) => now !== 'none' && comeBack());
  }, [state]);

  return (
    <div
      className={`${styles.frame} ${className}`}
      style={{ objectFit: fit, ...style }}
      data-state={state}
      data-late={isLate || undefined}
    >
      {state === 'failed' && (failed ? failed(retry) : <BrokenPicture onTap={retry} />)}
      {state !== 'failed' && (
        <div className={styles.placeholder}>
          {placeholder === undefined ? <BlurHash hash={blurHash} otherwise={<PlaceholderShimmer />} /> : placeholder}
        </div>
      )}
      {address && state !== 'failed' && (
        <img
          key={attempt}
          ref={image}
          className={styles.picture}
          src={address}
          alt={alt}
          loading="lazy"
          decoding="async"
          onLoad={show}
          onError={() => setState('failed')}
        />
      )}
    </div>
  );
}

const BrokenPicture = ({ onTap }: { onTap: () => void }) => (
  <div className={styles.failed} onClick={onTap}>
    <BrokenPictureIcon />
  </div>
);

interface BlurHashProps {
  hash: string | undefined;
  /** Stands in its place when there is none. */
  otherwise?: ReactNode;
}

/** The few colours of a picture that isn't there. */
export function BlurHash({ hash, otherwise }: BlurHashProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const isValid = hash !== undefined && isBlurhashValid(hash).result;
  useEffect(() => {
    if (!isValid) return;
    // A list on the move has other things to do, and often the picture is there before.
    const task = requestIdleCallback(
      () => {
        if (!canvas.current || canvas.current.closest('[data-state="shown"]')) return;
        const pixels = new ImageData(new Uint8ClampedArray(decode(hash, 32, 32)), 32, 32);
        canvas.current.getContext('2d')?.putImageData(pixels, 0, 0);
      },
      { timeout: 300 },
    );
    return () => cancelIdleCallback(task);
  }, [hash, isValid]);
  return isValid ? <canvas ref={canvas} className={styles.colours} width={32} height={32} /> : otherwise;
}
