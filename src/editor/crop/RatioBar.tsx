import { reducedRatioText } from '../../data/draw-model';
import { useTexts } from '../../l10n/texts';
import { haptics } from '../../platform/haptics';
import type { Size } from '../../platform/window';
import { isAnySize } from './cut-sizes';
import styles from './RatioBar.module.css';

interface RatioBarProps {
  /** `anySize` stands for a free choice. */
  sizes: readonly Size[];
  selected: number;
  /** Without it the bar only shows what is chosen. */
  onSelect?: ((index: number) => void) | undefined;
}

/** The shapes that a photo can be cut to, in a row. */
export function RatioBar({ sizes, selected, onSelect }: RatioBarProps) {
  const texts = useTexts();

  function choose(index: number): void {
    haptics.light();
    onSelect?.(index);
  }

  return (
    <div className={styles.bar} data-scrolls>
      {sizes.map((size, index) => (
        <button
          key={`${size.width}x${size.height}`}
          className={styles.item}
          aria-pressed={index === selected}
          disabled={!onSelect}
          onClick={() => choose(index)}
        >
          {isAnySize(size) ? (
            <span className={styles.free} />
          ) : (
            <span className={styles.shape} style={{ aspectRatio: size.width / size.height }} />
          )}
          {isAnySize(size) ? texts.freeMode : reducedRatioText(Math.trunc(size.width), Math.trunc(size.height))}
        </button>
      ))}
    </div>
  );
}
