import { type MouseEvent, useLayoutEffect, useRef, type WheelEvent } from 'react';
import { clamp } from '../../../common/numbers';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import styles from './NumberWheel.module.css';

/** From one number to the next, in pixels. */
const extent = 40;
const most = 120;
const numbers = Array.from({ length: most + 1 }, (_, number) => number);

interface NumberWheelProps {
  /** From 0 to 120. */
  value: number;
  onChange(value: number): void;
}

/** A row of numbers of which the middle one counts; a tap beside it goes one further. */
export function NumberWheel({ value, onChange }: NumberWheelProps) {
  const texts = useTexts();
  const list = useRef<HTMLDivElement>(null);
  /** Where it is on its way to. */
  const goal = useRef<number>(undefined);
  const rolled = useRef(0);

  // Afterwards the wheel alone says where it stands.
  const first = useRef(value);
  useLayoutEffect(() => void list.current?.scrollTo({ left: first.current * extent, behavior: 'instant' }), []);

  function follow(): void {
    const now = Math.round((list.current?.scrollLeft ?? 0) / extent);
    if (now !== value) onChange(now);
  }

  function go(to: number): void {
    goal.current = clamp(to, 0, most);
    list.current?.scrollTo({ left: goal.current * extent, behavior: 'smooth' });
  }

  /** The wheel of a mouse goes one further with every notch, a trackpad as far as the fingers. */
  function roll({ deltaX, deltaY }: WheelEvent): void {
    if (Math.abs(deltaX) > Math.abs(deltaY)) return;
    rolled.current += clamp(deltaY, -extent, extent);
    const steps = Math.trunc(rolled.current / extent);
    rolled.current -= steps * extent;
    if (steps) go((goal.current ?? value) + steps);
  }

  function settle(): void {
    goal.current = undefined;
    haptics.selection();
  }

  function step({ clientX, currentTarget }: MouseEvent): void {
    const { left, width } = currentTarget.getBoundingClientRect();
    const fromMiddle = clientX - left - width / 2;
    if (Math.abs(fromMiddle) < extent / 2) return;
    go(value + Math.sign(fromMiddle));
  }

  return (
    <div className={styles.wheel}>
      <h2>{texts.age}</h2>
      <div
        ref={list}
        className={styles.numbers}
        data-scrolls
        role="slider"
        tabIndex={0}
        aria-label={texts.age}
        aria-valuemin={0}
        aria-valuemax={most}
        aria-valuenow={value}
        onScroll={follow}
        onScrollEnd={settle}
        onWheel={roll}
        onClick={step}
      >
        {numbers.map((number) => (
          <span
            key={number}
            data-chosen={number === value || undefined}
            style={{ opacity: Math.max(0, 1 - 0.25 * Math.abs(number - value)) }}
          >
            {number}
          </span>
        ))}
      </div>
    </div>
  );
}
