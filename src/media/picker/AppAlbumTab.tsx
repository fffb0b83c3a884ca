import { loadedValue } from '../../common/load-state';
import { useValue } from '../../common/signals';
import { appAlbumId } from '../../platform/photo-library';
import styles from './AppAlbumTab.module.css';
import { PhotoGrid } from './PhotoGrid';
import type { PhotoPicker } from './photo-picker';

/** What the app has saved. */
export function AppAlbumTab({ picker }: { picker: PhotoPicker }) {
  const albums = useValue(picker.albums);
  const album = loadedValue(albums)?.find(({ id }) => id === appAlbumId);
  return (
    <div className={styles.scroller} data-scrolls>
      <PhotoGrid albumId={appAlbumId} count={album?.count ?? 0} onPick={picker.pickAsset} />
    </div>
  );
}
