import { loadedValue } from '../../common/load-state';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { allPhotosId, photoLibrary } from '../../platform/photo-library';
import { systemPicker } from '../../platform/system-picker';
import { GradientButton } from '../../ui/buttons';
import { PlusIcon } from '../../ui/icons';
import { LoadingStars } from '../../ui/LoadingStars';
import { AccessCard } from './AccessCard';
import styles from './MainTab.module.css';
import { PhotoGrid } from './PhotoGrid';
import { isGiven, type PhotoPicker } from './photo-picker';
import { RecentGrid } from './RecentGrid';
import { takePhoto } from './take-photo';

/** All ways to a photo: the camera, the system's files, what was picked before, the library. */
export function MainTab({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  const access = useValue(picker.access);

  async function pickFile(): Promise<void> {
    const file = await systemPicker.pickImage();
    if (file) await picker.pick({ kind: 'file', file });
  }
  async function pickFromCamera(): Promise<void> {
    const file = await takePhoto('back');
    if (file) await picker.pick({ kind: 'file', file, album: 'Camera' });
  }

  return (
    <div className={styles.tab} data-scrolls>
      <div className={styles.ways}>
        <button aria-label={texts.camera} onClick={pickFromCamera}>
          <img src="/assets/images/ic_take_photo.png" width={30} height={30} alt="" />
        </button>
        <button aria-label={texts.photoLibrary} onClick={pickFile}>
          <img src="/assets/images/ic_album.png" width={30} height={30} alt="" />
        </button>
      </div>
      <RecentGrid picker={picker} />
      {isGiven(access) ? <Library picker={picker} /> : <AccessCard picker={picker} />}
    </div>
  );
}

function Library({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  const isLimited = useValue(picker.access) === 'limited';
  const albums = useValue(picker.albums);
  const awaited = useValue(photoLibrary.awaited);
  if (albums.kind === 'loading') return null;
  const count = loadedValue(albums)?.find(({ id }) => id === allPhotosId)?.count ?? 0;
  const add = () => void picker.addPhotos('files');
  if (count === 0) {
    if (!isLimited) return null;
    return (
      <div className={styles.empty}>
        {awaited ? (
          <LoadingStars />
        ) : (
          <GradientButton className={styles.first} icon={<PlusIcon />} label={texts.addYourPhotos} onTap={add} />
        )}
      </div>
    );
  }
  return (
    <section className={styles.library}>
      <h3>{texts.recentPhotosFromAlbum}</h3>
      <PhotoGrid
        albumId={allPhotosId}
        count={count}
        lead={
          isLimited ? (
            <button className={styles.add} aria-label={texts.addYourPhotos} onClick={add}>
              {awaited ? `+${awaited}` : <img src="/assets/images/ic_plus.png" width={26} height={26} alt="" />}
            </button>
          ) : undefined
        }
        onPick={picker.pickAsset}
      />
    </section>
  );
}
