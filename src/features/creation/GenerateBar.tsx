import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/texts';
import { SurfaceGradientButton } from '../../ui/buttons';
import { PlusIcon } from '../../ui/icons';
import styles from './GenerateBar.module.css';

interface GenerateBarProps {
  /** Says why the button can't be used now, in place of its usual label. */
  label?: ReactNode;
  icon?: ReactNode;
  /** Veiled it still takes taps, so that the page can say what is missing. */
  veiled: boolean;
  onTap: () => unknown;
}

/** The button at the bottom of a creation page. */
export function GenerateBar({ label, icon, veiled, onTap }: GenerateBarProps) {
  const texts = useTexts();
  return (
    <div className={styles.bar}>
      <SurfaceGradientButton label={label || texts.generate} icon={icon} veiled={veiled} onTap={onTap} />
    </div>
  );
}

/** What the button says while a photo is missing. */
export function ChooseLabel({ hasOne = false }: { hasOne?: boolean }) {
  const texts = useTexts();
  return (
    <span className={styles.choose}>
      <PlusIcon size={20} />
      {hasOne ? texts.chooseSecondPhoto : texts.choosePhoto}
    </span>
  );
}
