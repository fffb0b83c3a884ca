import { type CSSProperties, useId } from 'react';
import styles from './SegmentedToggle.module.css';

interface SegmentedToggleProps {
  /** What is chosen here, for a screen reader. */
  name: string;
  labels: readonly string[];
  selected: number;
  onChange: (index: number) => void;
}

/** A choice of two or three words side by side. */
export function SegmentedToggle({ name, labels, selected, onChange }: SegmentedToggleProps) {
  const group = useId();
  return (
    <div
      className={styles.toggle}
      role="radiogroup"
      aria-label={name}
      style={{ '--count': labels.length, '--selected': selected } as CSSProperties}
    >
      <div className={styles.pill} />
      {labels.map((label, index) => (
        <label key={label}>
          <input type="radio" name={group} checked={index === selected} onChange={() => onChange(index)} />
          {label}
        </label>
      ))}
    </div>
  );
}
