import type { CSSProperties, ReactNode } from 'react';
import { haptics } from '../platform/haptics';
import styles from './buttons.module.css';

interface ButtonProps {
  label: ReactNode;
  /** Without it the button shows as disabled. */
  onTap?: (() => unknown) | undefined;
  /** Stands before the label. */
  icon?: ReactNode;
  /** Height, corners, margins and text differ from place to place: set them here. */
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

const classes = (...names: (string | false | undefined)[]): string => names.filter(Boolean).join(' ');

/** Runs a tap with the short answer that the hand feels. */
function withHaptics(onTap: (() => unknown) | undefined): (() => void) | undefined {
  if (!onTap) return undefined;
  return () => {
    haptics.light();
    onTap();
  };
}

interface GradientButtonProps extends ButtonProps {
  /** `primary` carries the brand's gradient: one a page, for its main action. */
  kind?: 'primary' | 'secondary' | 'black' | 'gray' | 'transparent';
}

/** The pill for a page's main action. */
export function GradientButton({ label, onTap, icon, kind = 'primary', className, style }: GradientButtonProps) {
  return (
    <button
      className={classes(styles.button, styles.gradient, className)}
      data-kind={kind}
      style={style}
      disabled={!onTap}
      onClick={withHaptics(onTap)}
    >
      {icon}
      <span className={styles.label}>{label}</span>
    </button>
  );
}

interface AppButtonProps extends ButtonProps {
  /** The violet gradient in place of a plain ground. */
  accent?: boolean;
}

/** The wide button of dialogs and sheets; black unless its class or style says otherwise. */
export function AppButton({ label, onTap, icon, accent, className, style }: AppButtonProps) {
  return (
    <button
      className={classes(styles.button, styles.app, !onTap && styles.veiled, className)}
      data-accent={accent || undefined}
      style={style}
      disabled={!onTap}
      onClick={withHaptics(onTap)}
    >
      {icon}
      <span>{label}</span>
    </button>
  );
}

interface SurfaceGradientButtonProps extends ButtonProps {
  onTap: () => unknown;
  /** Looks disabled but still takes taps, so that a page can say what is missing. */
  veiled?: boolean;
}

/** The button that starts a creation: violet, or any ground that its class or style names. */
export function SurfaceGradientButton({ label, onTap, icon, veiled, className, style }: SurfaceGradientButtonProps) {
  return (
    <button
      className={classes(styles.button, styles.surface, veiled && styles.veiled, className)}
      style={style}
      aria-disabled={veiled || undefined}
      onClick={withHaptics(onTap)}
    >
      {icon}
      <span>{label}</span>
    </button>
  );
}

interface RoundIconButtonProps {
  icon: ReactNode;
  /** What a screen reader says. */
  name: string;
  onTap: () => unknown;
  /** Side of the circle as it is drawn; it takes touches on 44 px at least. */
  size?: number;
  background?: string;
  className?: string | undefined;
}

export function RoundIconButton({ icon, name, onTap, size = 24, background, className }: RoundIconButtonProps) {
  return (
    <button
      className={classes(styles.round, className)}
      style={{ width: size, height: size, background }}
      aria-label={name}
      onClick={withHaptics(onTap)}
    >
      {icon}
    </button>
  );
}
