import { memo, useEffect, useRef } from 'react';
import { systemClock } from '../../../common/clock';
import { useValue } from '../../../common/signals';
import type { Path } from '../../../platform/files';
import { useContentSize } from '../../../ui/layout';
import { useSourceAddress } from '../../../ui/source-address';
import type { Backdrops } from './backdrops';
import type { EntryView, ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import { selectByHand } from './selection';
import styles from './Thumbnails.module.css';

/** How wide a cell is, and how far it is from one to the next, in pixels. */
const [side, step] = [50, 55];

interface ThumbnailsProps {
  page: ResultPageState;
  backdrops: Backdrops;
}

/** All pictures of the page in small, to go to any of them. */
export function Thumbnails({ page, backdrops }: ThumbnailsProps) {
  const entries = useValue(page.results.entries);
  const selected = useValue(page.results.selected);
  const { size } = useContentSize();
  const isLong = entries.length * step - (step - side) >= size.width - 70;
  const strip = useRef<HTMLDivElement>(null);
  const place = selected ? entries.indexOf(selected) : -1;
  useEffect(() => {
    const left = place * step + side / 2;
    // Whoever swipes on shouldn't have to share the frames with it.
    if (isLong) return systemClock.after(200, () => strip.current?.scrollTo({ left, behavior: 'smooth' }));
  }, [isLong, place]);
  return (
    <nav ref={strip} className={styles.strip} data-long={isLong || undefined} data-scrolls>
      {entries.map((entry, index) => (
        <Cell key={entry.id} isSelected={index === place} {...{ page, entry, index, backdrops }} />
      ))}
    </nav>
  );
}

interface CellProps extends ThumbnailsProps {
  entry: ResultEntry;
  index: number;
  isSelected: boolean;
}

const Cell = memo(({ page, entry, index, isSelected, backdrops }: CellProps) => {
  const view = useValue(entry.view);
  const file = useValue(entry.open);
  const backdrop = useValue(backdrops.of(entry.before));
  const icon = iconOf(view);
  const { template } = useValue(entry.draw).values;
  return (
    <button
      className={styles.cell}
      aria-current={isSelected || undefined}
      aria-label={`${template.name} ${index + 1}`}
      onClick={() => selectByHand(page, entry)}
    >
      {file ? <Tile source={file.tile} /> : backdrop && <img src={backdrop} alt="" />}
      {icon && <img className={styles.icon} src={`/assets/images/${icon}.png`} alt="" />}
      {(view.kind === 'drawing' || view.kind === 'arriving') && <span className={styles.star} />}
      {entry.original && file && <small>HD</small>}
    </button>
  );
});

/** A plain image: the strip moves whenever a page is turned. */
function Tile({ source }: { source: Path }) {
  const address = useSourceAddress(source, () => undefined);
  return address && <img src={address} alt="" />;
}

function iconOf(view: EntryView): string | undefined {
  if (view.kind === 'ready') return view.isCovered ? 'ic_nsfw_close' : undefined;
  if (view.kind === 'refused') return 'ic_failed_tips';
  if (view.kind !== 'failed') return undefined;
  return view.why === 'picture' ? 'ic_retry_download_composite' : 'ic_restart';
}
