import { type ReactNode, useState } from 'react';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { AboveKeyboard } from '../../../ui/AboveKeyboard';
import { Switch } from '../../../ui/Switch';
import { GenerateBar } from '../../creation';
import { type ClipLength, clipLengths } from './clip-draft';
import styles from './PromptOptionsBlock.module.css';

export interface ClipOptions {
  /** As it was typed, perhaps nothing. */
  prompt: string;
  length: ClipLength;
  isHd: boolean;
}

/** Keeps what was said, whatever the block stands beside. */
export function useClipOptions() {
  const [prompt, setPrompt] = useState('');
  const [chosen, setChosen] = useState<ClipLength>(4);
  const [isHd, setHd] = useState(false);
  return { prompt, setPrompt, chosen, setChosen, isHd, setHd };
}

interface PromptOptionsBlockProps {
  /** Made with `useClipOptions`. */
  choices: ReturnType<typeof useClipOptions>;
  /** The photos are there. */
  isReady: boolean;
  /** Says what is missing, in place of the button's usual label. */
  label?: ReactNode;
  onGenerate: (options: ClipOptions) => unknown;
}

/** What can be said about a clip that is made from photos, and the button that makes it. */
export function PromptOptionsBlock({ choices, isReady, label, onGenerate }: PromptOptionsBlockProps) {
  const texts = useTexts();
  const { prompt, setPrompt, chosen, setChosen, isHd, setHd } = choices;
  // Only short clips come in HD. The choice returns when it is switched off.
  const length = isHd ? 4 : chosen;

  return (
    <div className={styles.block}>
      <div className={styles.options}>
        <AboveKeyboard className={styles.section}>
          <h2>
            {texts.enterPrompt} <small>({texts.optional})</small>
          </h2>
          <textarea
            rows={3}
            value={prompt}
            placeholder={texts.enterImagination}
            aria-label={texts.enterPrompt}
            onChange={({ target }) => setPrompt(target.value)}
          />
        </AboveKeyboard>
        <div className={`${styles.section} ${styles.row}`}>
          <h2>{texts.duration}</h2>
          {clipLengths.map((each) => (
            <button
              key={each}
              className={styles.length}
              aria-pressed={each === length}
              disabled={isHd && each !== 4}
              onClick={() => {
                haptics.light();
                setChosen(isHd ? chosen : each);
              }}
            >
              {each === 4 ? texts.durationShort : texts.durationLong}
            </button>
          ))}
        </div>
        <div className={`${styles.section} ${styles.row}`}>
          <h2>{texts.hdMode}</h2>
          <Switch name={texts.hdMode} on={isHd} onChange={setHd} />
        </div>
      </div>
      <GenerateBar label={label} veiled={!isReady && !label} onTap={() => onGenerate({ prompt, length, isHd })} />
    </div>
  );
}
