import type { Ref } from 'react';
import { useTexts } from '../../l10n/texts';
import { AboveKeyboard } from '../../ui/AboveKeyboard';
import styles from './PromptField.module.css';

interface PromptFieldProps {
  value: string;
  onChange(value: string): void;
  /** The user begins to write: all but this field is darkened until a tap beside it. */
  onFocus?: () => void;
  ref?: Ref<HTMLTextAreaElement>;
}

/** Where the user says what a template should draw. Focus it to point the user there. */
export function PromptField({ value, onChange, onFocus, ref }: PromptFieldProps) {
  const texts = useTexts();
  return (
    <AboveKeyboard className={styles.box} barrierColor="#00000099">
      <h2>
        {texts.enterPrompt} <small>({texts.optional})</small>
      </h2>
      <textarea
        ref={ref}
        rows={2}
        value={value}
        placeholder={texts.enterImagination}
        aria-label={texts.enterPrompt}
        onFocus={onFocus}
        onChange={({ target }) => onChange(target.value)}
      />
    </AboveKeyboard>
  );
}
