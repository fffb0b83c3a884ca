import type { CSSProperties } from 'react';
import { useValue } from '../../../common/signals';
import styles from './BrushSlider.module.css';
import type { Brushes } from './brushes';

interface BrushSliderProps {
  brushes: Brushes;
  of: 'width' | 'opacity';
  /** What is set here, for a screen reader. */
  name: string;
  from: number;
  to: number;
  /** The ground of its track. */
  track?: string;
  isDisabled?: boolean;
}

/** Sets the brush that is in the user's hand. */
export function BrushSlider({ brushes, of, name, from, to, track, isDisabled }: BrushSliderProps) {
  const brush = useValue(brushes.brush);
  const end = () => {
    brushes.isSetting.value = false;
  };
  return (
    <input
      type="range"
      className={styles.slider}
      style={{ '--track': track } as CSSProperties}
      aria-label={name}
      min={from}
      max={to}
      step={(to - from) / 40}
      value={brush[of]}
      disabled={isDisabled}
      onChange={({ target }) => brushes.change({ [of]: target.valueAsNumber })}
      onPointerDown={() => {
        brushes.isSetting.value = true;
      }}
      onPointerUp={end}
      onPointerCancel={end}
    />
  );
}
