import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { type Album, allPhotosId, photoLibrary } from '../../platform/photo-library';
import { PlusIcon } from '../../ui/icons';
import { LoadFailView } from '../../ui/LoadFailView';
import styles from './AlbumTab.module.css';
import { PhotoGrid } from './PhotoGrid';
import type { PhotoPicker } from './photo-picker';
import { Thumbnail } from './Thumbnail';

/** The library's albums; the one that is open lies above their list. */
export function AlbumTab({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  const albums = useValue(picker.albums);
  const openAlbumId = useValue(picker.openAlbumId);
  const access = useValue(picker.access);
  if (albums.kind === 'failed') return <LoadFailView message={texts.failedToLoad} />;
  if (albums.kind === 'loading') return null;
  const { value: list } = albums;
  const open = list.find(({ id }) => id === openAlbumId);
  const nameOf = ({ id, name }: Album) => (id === allPhotosId ? texts.recent : name);
  return (
    <div className={styles.tab}>
      <div className={styles.list} data-scrolls inert={open !== undefined}>
        {list.map((album) => (
          <button
            key={album.id}
            className={styles.album}
            onClick={() => {
              picker.openAlbumId.value = album.id;
            }}
          >
            <div className={styles.cover}>
              <Thumbnail id={album.cover} open={() => photoLibrary.thumbnail(album.cover)} />
            </div>
            <strong>{nameOf(album)}</strong>
            <span>{album.count}</span>
          </button>
        ))}
        {access === 'limited' && (
          <button className={styles.album} onClick={() => void picker.addPhotos('folder')}>
            <div className={styles.cover}>
              <PlusIcon />
            </div>
            <strong>{texts.addFolder}</strong>
          </button>
        )}
      </div>
      {open && (
        <div key={open.id} className={styles.open} data-scrolls>
          <h3>{nameOf(open)}</h3>
          <PhotoGrid albumId={open.id} count={open.count} onPick={picker.pickAsset} />
        </div>
      )}
    </div>
  );
}
