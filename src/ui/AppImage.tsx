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
import { motionTime } from './motion';
import { PlaceholderShimmer } from './PlaceholderShimmer';
import { isScrolling } from './scrolling';
import { useSourceAddress } from './source-address';
import { together } from './turns';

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
  /** The address that gave no picture; a new one may. */
  const [failure, setFailure] = useState<string>();
  const [attempt, setAttempt] = useState(0);
  const [since] = useState(() => performance.now());
  const address = useSourceAddress(source, () => setFailure(address ?? ''), attempt);
  const hasFailed = failure === (address ?? '');
  const image = useRef<HTMLImageElement>(null);

  useLayoutEffect(() => {
    if (image.current?.complete && image.current.naturalWidth) show(image.current, since);
  }, [since]);

  function retry(): void {
    setFailure(undefined);
    setAttempt(attempt + 1);
  }

  // What failed without a network comes with the next connection.
  const comeBack = useEffectEvent(retry);
  useEffect(() => {
    if (hasFailed) return connectivity.onChange((now) => now !== 'none' && comeBack());
  }, [hasFailed]);

  return (
    <div
      className={`${styles.frame} ${className}`}
      style={{ objectFit: fit, ...style }}
      data-state={hasFailed ? 'failed' : 'loading'}
    >
      {hasFailed && (failed ? failed(retry) : <BrokenPicture onTap={retry} />)}
      {!hasFailed && placeholder === undefined && <BlurHash hash={blurHash} otherwise={<PlaceholderShimmer />} />}
      {!hasFailed && placeholder && <div>{placeholder}</div>}
      {address && !hasFailed && (
        <img
          key={attempt}
          ref={image}
          className={styles.picture}
          src={address}
          alt={alt}
          loading="lazy"
          decoding="async"
          onLoad={({ currentTarget: arrived }) => {
            const showIt = () => together(() => show(arrived, since));
            // Before it is decoded there would be nothing to see in the place of its colours.
            arrived.decode().then(showIt, showIt);
          }}
          onError={() => setFailure(address)}
        />
      )}
    </div>
  );
}

/** Without React, since a list on the move shows many. Only a picture that the user has waited for fades in. */
function show(image: HTMLImageElement, since: number): void {
  const { parentElement: frame } = image;
  if (!frame) return;
  const isLate = !isScrolling.peek() && performance.now() - since > 200;
  if (isLate) image.animate([{ opacity: 0 }, {}], motionTime(image, 200));
  frame.toggleAttribute('data-late', isLate);
  frame.dataset.state = 'shown';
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
  const box = useRef<HTMLDivElement>(null);
  const isValid = hash !== undefined && isBlurhashValid(hash).result;
  useEffect(() => {
    if (!isValid) return;
    // A list on the move has other things to do, and often the picture is there before.
    const task = requestIdleCallback(
      () => {
        if (!box.current || box.current.closest('[data-state="shown"]')) return;
        box.current.style.backgroundImage = `url(${addressOfColours(hash)})`;
      },
      { timeout: 300 },
    );
    return () => cancelIdleCallback(task);
  }, [hash, isValid]);
  return isValid ? <div ref={box} className={styles.colours} /> : otherwise;
}

const side = 32;
let drawing: CanvasRenderingContext2D | null | undefined;

/** An image, since every canvas on the page would be a layer of its own and slow down scrolling. */
function addressOfColours(hash: string): string {
  drawing ??= Object.assign(document.createElement('canvas'), { width: side, height: side }).getContext('2d', {
    willReadFrequently: true,
  });
  drawing?.putImageData(new ImageData(new Uint8ClampedArray(decode(hash, side, side)), side, side), 0, 0);
  return drawing?.canvas.toDataURL() ?? '';
}
