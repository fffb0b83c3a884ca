import { useEffect, useState } from 'react';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { openTile } from '../../platform/tiles';
import { track } from '../../tracking/events';
import { AppImage } from '../../ui/AppImage';
import { useLongPress } from '../../ui/long-press';
import type { PhotoPicker } from './photo-picker';
import styles from './RecentGrid.module.css';
import type { RecentPhoto } from './recent-photos';
import { Thumbnail } from './Thumbnail';

const mostShown = 8;

const keyOf = (photo: RecentPhoto): string =>
  photo.kind === 'used' ? photo.path : photo.kind === 'demo' ? photo.url : photo.sample.image;

/** The photos picked last, then samples. A long press on one of the user's own offers to take it off the list. */
export function RecentGrid({ picker }: { picker: PhotoPicker }) {
  const photos = useValue(picker.recent.items);
  const [marked, setMarked] = useState<string>();

  useEffect(() => {
    if (!marked) return;
    const end = new AbortController();
    const unmark = ({ target }: PointerEvent) => {
      if (!(target as Element).closest('[data-marked]')) setMarked(undefined);
    };
    document.addEventListener('pointerdown', unmark, { capture: true, signal: end.signal });
    return () => end.abort();
  }, [marked]);

  function tap(photo: RecentPhoto): void {
    if (photo.kind !== 'used' || photo.path !== marked) return void picker.pick(photo);
    track('AIDAUuser_photorecent_delete');
    setMarked(undefined);
    void picker.recent.remove(photo.id);
  }

  return (
    <div className={styles.grid}>
      {photos.slice(0, mostShown).map((photo, place) => (
        <RecentTile
          key={keyOf(photo)}
          place={place}
          photo={photo}
          isMarked={keyOf(photo) === marked}
          onTap={() => tap(photo)}
          onLongPress={() => photo.kind === 'used' && setMarked(photo.path)}
        />
      ))}
    </div>
  );
}

interface RecentTileProps {
  place: number;
  photo: RecentPhoto;
  isMarked: boolean;
  onTap: () => void;
  onLongPress: () => void;
}

function RecentTile({ place, photo, isMarked, onTap, onLongPress }: RecentTileProps) {
  const texts = useTexts();
  const press = useLongPress(onLongPress);
  // On the others stands a text.
  const name = photo.kind === 'used' ? `${texts.recent} ${place + 1}` : undefined;
  return (
    <button
      className={styles.photo}
      data-marked={isMarked || undefined}
      aria-label={isMarked ? texts.deleteAction : name}
      {...(photo.kind === 'used' ? press : { onContextMenu: press.onContextMenu })}
      onClick={onTap}
    >
      {photo.kind === 'used' ? (
        <Thumbnail id={photo.path} open={() => openTile(photo.path)} />
      ) : (
        <>
          <AppImage source={photo.kind === 'demo' ? photo.url : photo.sample.tile} />
          <span className={styles.sample}>{texts.demo}</span>
        </>
      )}
      {isMarked && (
        <span className={styles.bin}>
          <img src="/assets/images/ic_ashcan.png" alt="" />
        </span>
      )}
    </button>
  );
}
