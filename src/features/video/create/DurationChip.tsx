import { useEffect, useEffectEvent } from 'react';
import { useTexts } from '../../../l10n/texts';
import { useEscape } from '../../../navigation/NavigatorView';
import { haptics } from '../../../platform/haptics';
import { keyboard } from '../../../platform/keyboard';
import { type ClipLength, clipLengths } from './clip-draft';
import styles from './DurationChip.module.css';

interface DurationChipProps {
  value: ClipLength;
  onChange: (value: ClipLength) => void;
  isOpen: boolean;
  setOpen: (isOpen: boolean) => void;
}

/** Shows how long the clip will be; a tap opens a small menu above it. */
export function DurationChip({ value, onChange, isOpen, setOpen }: DurationChipProps) {
  const texts = useTexts();
  const close = useEffectEvent(() => setOpen(false));
  useEffect(() => (isOpen ? keyboard.onChange(({ shown }) => shown || close()) : undefined), [isOpen]);
  useEscape(() => setOpen(false));

  function choose(length: ClipLength): void {
    haptics.light();
    onChange(length);
    setOpen(false);
  }

  return (
    <div className={styles.duration} data-open={isOpen || undefined}>
      <div className={styles.outside} onClick={() => setOpen(false)} />
      <button
        className={styles.chip}
        aria-label={`${texts.duration}: ${value}s`}
        aria-expanded={isOpen}
        onClick={() => {
          haptics.light();
          setOpen(!isOpen);
        }}
      >
        <img src="/assets/images/ic_duration_t2v.png" width={21} height={21} alt="" />
        {value}s
        <img className={styles.arrow} src="/assets/images/ic_arrow.png" width={12} height={12} alt="" />
      </button>
      <div className={styles.menu}>
        <h2>{texts.duration}</h2>
        {clipLengths.map((length) => (
          <button key={length} aria-pressed={length === value} onClick={() => choose(length)}>
            {length}s
          </button>
        ))}
      </div>
    </div>
  );
}
