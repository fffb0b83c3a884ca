/*
 * Lays a native range input under a styled track and leaves the value to the parent. Dragging
 * reports through `onChange` with a haptic for each change, while pointer down and up frame the
 * gesture for the parent. Changes by keyboard call `onChange` without a start or end.
 */
import type { CSSProperties, PointerEvent } from 'react';
import { haptics } from '../platform/haptics';
import styles from './ValueSlider.module.css';

interface ValueSliderProps {
  /** What is set here, for a screen reader. */
  name: string;
  /** 0 to 100, in steps of 5. */
  value: number;
  trackHeight?: 20 | 22;
  onChange: (value: number) => void;
  onChangeStart?: (value: number) => void;
  onChangeEnd?: (value: number) => void;
}

/** A strength between nothing and all. */
export function ValueSlider({ name, value, trackHeight = 20, onChange, onChangeStart, onChangeEnd }: ValueSliderProps) {
  // The thumb is 26 px on a 20 px track. Its middle therefore runs from 13 px at value 0 to 100% -
  // 13 px at 100, and sits at 50% for 50.
  const thumb = trackHeight + 6;

  function change(next: number): void {
    haptics.selection();
    onChange(next);
  }
  // Reads the input itself instead of the `value` prop of the last drawing. A cancelled pointer
  // ends the gesture too, so a start isn't left without its end.
  const end = (event: PointerEvent<HTMLInputElement>) => onChangeEnd?.(event.currentTarget.valueAsNumber);

  return (
    <span
      className={styles.slider}
      data-scrolls
      style={
        {
          '--track': `${trackHeight}px`,
          // The thumb's middle: it never leaves the track.
          '--filled': `calc(${thumb / 2}px + (100% - ${thumb}px) * ${value / 100})`,
        } as CSSProperties
      }
    >
      <input
        type="range"
        aria-label={name}
        min={0}
        max={100}
        step={5}
        value={value}
        onChange={(event) => change(event.target.valueAsNumber)}
        onPointerDown={() => onChangeStart?.(value)}
        onPointerUp={end}
        onPointerCancel={end}
      />
      <output>{Math.round(value)}</output>
    </span>
  );
}
