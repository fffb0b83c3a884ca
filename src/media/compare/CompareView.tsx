import { type ReactNode, type SyntheticEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { appLogError } from '../../common/logger';
import { useSourceAddress } from '../../ui/source-address';
import { useVisibility, type Visibility } from '../../ui/visibility';
import styles from './CompareView.module.css';
import { FadeOverlay } from './FadeOverlay';
import { dividerAt, type Wipe, zoomsAt } from './wipe';
import { WipeLoop } from './wipe-loop';

interface CompareViewProps extends Partial<Wipe> {
  /** Addresses, files of the app ("assets/…") or paths on the device. The second one fills the view at rest. */
  first: string | undefined;
  second: string | undefined;
  fit?: 'cover' | 'contain' | 'fill';
  /** Which part of a picture shows that doesn't fit, as in CSS. */
  position?: string;
  /** Lies over the view until both pictures are there. */
  loading?: ReactNode;
  /** Stands in for pictures that are missing or can't be loaded. */
  placeholder?: ReactNode;
  /** A picture at the bottom, such as a template's name. */
  title?: string | undefined;
  /** The title stands in the middle of the lower half, not at its bottom. */
  hasLargeTitle?: boolean;
  /** A sheen beside the divider. */
  shines?: boolean;
  /** The view fills its box: give that its size and corners here. */
  className?: string | undefined;
}

/** Two pictures of one subject. While all of it is in sight, a divider sweeps to and fro and wipes one over the other. */
export function CompareView(props: CompareViewProps) {
  const { first, second, placeholder, title, hasLargeTitle = false, className = '' } = props;
  const key = `${first} ${second}`;
  const [failed, setFailed] = useState<string>();
  const hasFailed = failed === key;
  return (
    <div className={`${styles.view} ${className}`}>
      {first && second && !hasFailed ? (
        <Pair key={key} {...props} first={first} second={second} onFailed={() => setFailed(key)} />
      ) : (
        <div>{placeholder}</div>
      )}
      {title && !hasFailed && (
        <div className={styles.title} data-large={hasLargeTitle}>
          <Picture source={title} />
        </div>
      )}
    </div>
  );
}

interface PairProps extends CompareViewProps {
  first: string;
  second: string;
  onFailed: () => void;
}

function Pair({
  first,
  second,
  zoom = 1,
  sweeps = 2,
  period = 2000,
  fit = 'cover',
  position = 'center',
  loading,
  shines = false,
  onFailed,
}: PairProps) {
  const stage = useRef<HTMLDivElement>(null);
  const seen = useRef<Visibility>('invisible');
  const [isThere, setThere] = useState({ first: false, second: false });
  const [shape, setShape] = useState(1);
  const isReady = isThere.first && isThere.second;

  const [loop] = useState(() => {
    const wipe = { zoom, sweeps, period };
    return new WipeLoop(wipe, (time) => {
      const divider = dividerAt(time, wipe);
      const zooms = zoomsAt(time, wipe);
      const { current: element } = stage;
      element?.style.setProperty('--divider', `${divider}`);
      element?.style.setProperty('--first-zoom', `${zooms.first}`);
      element?.style.setProperty('--second-zoom', `${zooms.second}`);
      element?.toggleAttribute('data-divided', divider < 1);
    });
  });
  const look = useEffectEvent(() => {
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    if (isReady && !isCalm) loop.see(seen.current);
  });
  useVisibility(stage, (visibility) => {
    seen.current = visibility;
    look();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it begins when the pictures are there
  useEffect(() => look(), [isReady]);

  function fail(source: string): void {
    appLogError(`The picture ${source} can't be compared`);
    onFailed();
  }
  const picture = (name: 'first' | 'second', source: string) => ({
    source,
    onFailed: () => fail(source),
    onLoaded: (image: HTMLImageElement) => {
      if (name === 'second') setShape(image.naturalWidth / image.naturalHeight);
      setThere((now) => ({ ...now, [name]: true }));
    },
  });

  const box = fit === 'contain' ? { aspectRatio: shape, width: `min(100cqw, ${shape} * 100cqh)` } : {};
  return (
    <>
      <div
        ref={stage}
        className={styles.stage}
        style={{ objectFit: fit, objectPosition: position, ...box }}
        data-ready={isReady}
      >
        <Picture className={styles.first} {...picture('first', first)} />
        <div className={styles.window}>
          <Picture {...picture('second', second)} />
        </div>
        <div className={styles.edge} data-shines={shines} />
      </div>
      <FadeOverlay visible={!isReady}>{loading}</FadeOverlay>
    </>
  );
}

interface PictureProps {
  source: string;
  className?: string | undefined;
  /** It can be drawn without delay. */
  onLoaded?: (image: HTMLImageElement) => void;
  onFailed?: () => void;
}

function Picture({ source, className, onLoaded, onFailed = () => undefined }: PictureProps) {
  const address = useSourceAddress(source, onFailed);
  const load = ({ currentTarget: image }: SyntheticEvent<HTMLImageElement>) =>
    image.decode().then(() => onLoaded?.(image), onFailed);
  return address && <img className={className} src={address} alt="" loading="lazy" onLoad={load} onError={onFailed} />;
}
