import { useTexts } from '../l10n/texts';
import { haptics } from '../platform/haptics';
import { AppImage } from './AppImage';
import { RemoveIcon } from './icons';
import styles from './photo-strips.module.css';

interface PictureStripProps {
  items: readonly { source: string; title: string }[];
  selected: number;
  onSelect: (index: number) => void;
}

/** Pictures with a title each, one of them chosen. */
export function PictureStrip({ items, selected, onSelect }: PictureStripProps) {
  function select(index: number): void {
    if (index === selected) return;
    haptics.light();
    onSelect(index);
  }
  return (
    <div className={styles.strip} data-scrolls>
      {items.map(({ source, title }, index) => (
        <button key={source} aria-pressed={index === selected} onClick={() => select(index)}>
          <AppImage source={source} className={styles.picture} />
          {title}
        </button>
      ))}
    </div>
  );
}

interface PhotoSlotsProps {
  title: string;
  /** Two at most. */
  photos: readonly { source: string; remove: () => void }[];
  /** The picture in a place that is still empty. */
  placeholder: string;
}

/** The two photos that a template asks for, as far as they are picked. */
export function PhotoSlots({ title, photos, placeholder }: PhotoSlotsProps) {
  const texts = useTexts();
  return (
    <section className={styles.slots}>
      <h2>{title}</h2>
      <ul>
        {[0, 1].map((place) => {
          const photo = photos[place];
          return (
            <li key={place}>
              <AppImage source={photo?.source ?? placeholder} className={photo && styles.photo} />
              {photo && (
                <button className={styles.remove} aria-label={texts.removeImage} onClick={photo.remove}>
                  <RemoveIcon size={20} />
                </button>
              )}
            </li>
          );
        })}
      </ul>
    </section>
  );
}
