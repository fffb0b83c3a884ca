/*
 * Chooses between nothing, a request for access, an invitation to create and the list of photos,
 * following the state of one SavedPhotos object. The list spreads the photos over columns and
 * loads more through its scroll area. A tap on a tile pushes the viewing page with that same
 * object, so both work on one list. The create button is marked as gone from the tap until the
 * viewer has been left.
 */
import { memo, useRef, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { isGiven } from '../../../media/picker/photo-picker';
import { usePageState } from '../../../navigation/NavigatorView';
import { appRouter, savedPhotoRoute } from '../../../navigation/routes';
import { photoLibrary } from '../../../platform/photo-library';
import { intoColumns } from '../../../ui/columns';
import { useFlight } from '../../../ui/flight';
import { BrokenPictureIcon } from '../../../ui/icons';
import { LoadMoreScrollArea } from '../../../ui/LoadMoreScrollArea';
import { useContentSize } from '../../../ui/layout';
import { openAppSettings } from '../../../ui/tips';
import { selectHomeTab } from '../../home-tabs';
import { CreateButton } from './CreateButton';
import styles from './SavedPhotosTab.module.css';
import { type ListedPhoto, SavedPhotos } from './saved-photos';
import { WorksEmptyCard } from './WorksEmptyCard';

/** What the app has saved to the device's photos, or the way to a first one. */
export function SavedPhotosTab() {
  const texts = useTexts();
  // Made once and kept by the page's state; a new one at each render would start loading from the
  // beginning.
  const saved = usePageState(() => new SavedPhotos());
  const state = useValue(saved.state);
  // Nothing is drawn yet, so the card for an empty list doesn't flash up before it is known
  // whether there are photos.
  if (state.kind === 'loading') return null;
  if (state.kind === 'refused') {
    return (
      <WorksEmptyCard
        title={texts.allowAccessToPhotos}
        message={texts.allowPhotoAccessHint}
        action={texts.goToSettings}
        onTap={() => void askAccess(saved)}
      />
    );
  }
  if (state.photos.length) return <PhotoList saved={saved} photos={state.photos} />;
  return (
    <WorksEmptyCard
      title={texts.noPhotosYet}
      message={texts.tryAiFiltersEmpty}
      action={texts.letsCreate}
      onTap={() => selectHomeTab(0)}
    />
  );
}

async function askAccess(saved: SavedPhotos): Promise<void> {
  // The settings are opened when the request itself didn't bring access. The reload follows in
  // both cases and asks for access anew, so its answer decides what the tab shows next.
  if (!isGiven(await photoLibrary.requestAccess())) await openAppSettings();
  await saved.reload();
}

/** Newest first. */
function PhotoList({ saved, photos }: { saved: SavedPhotos; photos: readonly ListedPhoto[] }) {
  const { size } = useContentSize();
  // The shorter side counts, so turning the device doesn't change the number of columns: 390 by
  // 844 gives 2, and both 800 by 600 and 600 by 800 give 3.
  const columns = intoColumns(
    photos,
    Math.min(size.width, size.height) >= 540 ? 3 : 2,
    ({ width, height }) => width / height,
  );
  const [isViewing, setViewing] = useState(false);
  // Kept in state without a setter, so it is the same function at each render. A new one would
  // make every memoized tile render again whenever isViewing changes.
  const [view] = useState(() => async (photo: ListedPhoto) => {
    if (!acceptTap()) return;
    setViewing(true);
    await appRouter.push(savedPhotoRoute, {}, { saved, photo });
    // The picture is still on its way back.
    await systemClock.sleep(300);
    // The button comes back 300 milliseconds after the push has settled, not at once.
    setViewing(false);
  });
  return (
    <div className={styles.box}>
      <LoadMoreScrollArea className={styles.list} loadMore={saved.loadMore}>
        <div className={styles.columns}>
          {columns.map((column, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is known by its place
            <div key={place}>
              {column.map((photo) => (
                <Tile key={photo.id} photo={photo} onView={view} />
              ))}
            </div>
          ))}
        </div>
      </LoadMoreScrollArea>
      <div className={styles.create} data-gone={isViewing || undefined}>
        <CreateButton />
      </div>
    </div>
  );
}

interface TileProps {
  photo: ListedPhoto;
  onView(photo: ListedPhoto): Promise<void>;
}

/**
 * The memo pays off because SavedPhotos keeps the object of an unchanged photo through a reload
 * and onView stays the same. When 40 more photos arrive, the tiles that stay in their column
 * aren't rendered again by their parent.
 */
const Tile = memo(({ photo, onView }: TileProps) => {
  const texts = useTexts();
  const { width, height, tile, madeBy } = photo;
  const button = useRef<HTMLButtonElement>(null);
  useFlight(button, photo, 'cover');
  return (
    <button
      ref={button}
      className={styles.tile}
      style={{ aspectRatio: width / height }}
      aria-label={madeBy?.modelName ?? texts.creation}
      onClick={() => void onView(photo)}
    >
      {tile ? <img src={tile} alt="" decoding="async" /> : <BrokenPictureIcon size={32} />}
      {madeBy?.modelName && <span className={styles.chip}>{madeBy.modelName}</span>}
    </button>
  );
});
