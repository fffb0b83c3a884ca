import { useEffect, useRef } from 'react';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { openTile } from '../../platform/tiles';
import { RemoveIcon } from '../../ui/icons';
import { shake } from '../../ui/motion';
import styles from './ChosenPhotos.module.css';
import type { PhotoPicker } from './photo-picker';
import { Thumbnail } from './Thumbnail';

/** Places for the two photos that are wanted, above the ones to choose from. */
export function ChosenPhotos({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  const chosen = useValue(picker.chosen);
  const tooMany = useValue(picker.tooMany);
  const section = useRef<HTMLElement>(null);
  useEffect(() => {
    if (tooMany && section.current) void shake(section.current);
  }, [tooMany]);
  const isCouple = picker.request.pair === 'couple';
  const holder = isCouple ? 'holder_couple' : 'holder_half_body';
  return (
    <section ref={section} className={styles.chosen}>
      <p>{isCouple ? texts.uploadTwoFacePhotos : texts.uploadTwoHalfBodyPhotos}</p>
      {[0, 1].map((place) => {
        const photo = chosen[place];
        return (
          <div key={place} className={styles.place}>
            {photo ? (
              <>
                <Thumbnail id={photo.path} open={() => openTile(photo.path)} />
                <button aria-label={texts.removeImage} onClick={() => picker.remove(photo)}>
                  <RemoveIcon size={20} />
                </button>
              </>
            ) : (
              <img src={`/assets/images/${holder}.png`} alt="" />
            )}
          </div>
        );
      })}
    </section>
  );
}
