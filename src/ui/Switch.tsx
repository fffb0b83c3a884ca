/*
 * Draws a switch that holds no state: a tap gives a light haptic and passes on the opposite of
 * `on`, which the parent must hand back.
 */
import { haptics } from '../platform/haptics';
import styles from './Switch.module.css';

interface SwitchProps {
  /** What it switches, for a screen reader. */
  name: string;
  on: boolean;
  onChange: (on: boolean) => void;
}

export function Switch({ name, on, onChange }: SwitchProps) {
  return (
    <button
      className={styles.switch}
      role="switch"
      aria-checked={on}
      aria-label={name}
      onClick={() => {
        haptics.light();
        onChange(!on);
      }}
    />
  );
}
