import { useValue } from '../../../common/signals';
import type { PhotoPager } from '../../../editor/viewers/photo-pager';
import { useSourceAddress } from '../../../ui/source-address';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import styles from './ResultPages.module.css';

interface PictureBeforeProps {
  page: ResultPageState;
  pager: PhotoPager;
}

/** What the picture in front was made from, in its very place. */
export function PictureBefore({ page, pager }: PictureBeforeProps) {
  const entry = useValue(page.results.selected);
  return entry && <Before {...{ page, pager, entry }} />;
}

function Before({ page, pager, entry }: PictureBeforeProps & { entry: ResultEntry }) {
  const isShown = useValue(page.showsBefore);
  const file = useValue(entry.open);
  const address = useSourceAddress(entry.before, () => undefined);
  if (!file || !address) return null;
  const { x, y, scale } = pager.viewerOf(pager.page.peek()).view;
  const place = { left: x, top: y, width: file.size.width * scale, height: file.size.height * scale };
  return (
    <div className={styles.before} data-shown={isShown || undefined} aria-hidden={!isShown}>
      <img src={address} alt="" decoding="sync" style={place} />
    </div>
  );
}
