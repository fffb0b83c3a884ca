import { useEffect, useRef, useState } from 'react';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { AdSign } from '../../../services/ads/AdSign';
import { SurfaceGradientButton } from '../../../ui/buttons';
import { type Close, showBottomSheet } from '../../../ui/dialogs';
import { SheetFrame } from '../../../ui/frames';
import { onEnter, useKeyboardInset } from '../../../ui/keyboard';
import type { EditorSession } from '../engine/session';
import { useCovering, useHeight } from '../page/covering';
import styles from './WordsSheet.module.css';

interface WordsSheetProps {
  session: EditorSession;
  before: string;
  close: Close<string>;
}

/** While the user writes on a phone, only the field is there, on the keyboard. */
function WordsSheet({ session, before, close }: WordsSheetProps) {
  const texts = useTexts();
  const inset = useKeyboardInset();
  const isUp = inset > 0;
  const [prompt, setPrompt] = useState(before);
  const [isWriting, setWriting] = useState(false);
  const field = useRef<HTMLTextAreaElement>(null);
  const sheet = useRef<HTMLDivElement>(null);
  useCovering(session, useHeight(sheet));
  // Sent away by the back key, the keyboard leaves the focus behind.
  useEffect(() => {
    if (isUp) return () => field.current?.blur();
  }, [isUp]);
  return (
    <>
      <div
        className={styles.outside}
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => (isWriting ? field.current?.blur() : close())}
      />
      <div ref={sheet} className={styles.words} data-writing={isWriting || undefined}>
        <SheetFrame handle className={styles.sheet}>
          <h2>{fixedTexts.customPrompt}</h2>
          <textarea
            ref={field}
            value={prompt}
            placeholder={fixedTexts.customPromptHint}
            aria-label={fixedTexts.customPrompt}
            onFocus={() => setWriting(true)}
            onBlur={() => setWriting(false)}
            onChange={({ target }) => setPrompt(target.value)}
            onKeyDown={onEnter(() => prompt.trim() && close(prompt.trim()))}
          />
          <SurfaceGradientButton
            className={styles.go}
            icon={<AdSign />}
            label={texts.inpaint}
            veiled={!prompt.trim()}
            onTap={() => close(prompt.trim())}
          />
        </SheetFrame>
        <div className={styles.keyboard} style={{ height: isWriting ? inset + 10 : 0 }} />
      </div>
    </>
  );
}

/** Asks what is to be painted; nothing when the user leaves it. */
export const askForWords = (session: EditorSession, before: string): Promise<string | undefined> =>
  showBottomSheet<string>((close) => <WordsSheet session={session} before={before} close={close} />, {
    barrierColor: 'transparent',
    barrierDismissible: false,
    dragToClose: false,
  });
