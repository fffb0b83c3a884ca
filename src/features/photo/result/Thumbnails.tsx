import { memo, useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import type { Path } from '../../../platform/files';
import { useContentSize } from '../../../ui/layout';
import { useSourceAddress } from '../../../ui/source-address';
import type { Backdrops } from './backdrops';
import type { EntryView, ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import { selectByHand } from './selection';
import styles from './Thumbnails.module.css';

/** From one cell to the next, in pixels. */
const step = 55;

interface ThumbnailsProps {
  page: ResultPageState;
  backdrops: Backdrops;
}

/** All pictures of the page in small, to go to any of them. */
export function Thumbnails({ page, backdrops }: ThumbnailsProps) {
  const entries = useValue(page.results.entries);
  const selected = useValue(page.results.selected);
  const { size } = useContentSize();
  const isLong = entries.length * step - 5 >= size.width - 70;
  const strip = useRef<HTMLDivElement>(null);
  const place = selected ? entries.indexOf(selected) : -1;
  useEffect(() => {
    if (isLong) strip.current?.scrollTo({ left: place * step + step / 2, behavior: 'smooth' });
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
  if (view.kind !== 'failed') return undefined;
  return view.why === 'picture' ? 'ic_retry_download_composite' : 'ic_restart';
}
