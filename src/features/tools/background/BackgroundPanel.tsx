import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { AdSign } from '../../../services/ads/AdSign';
import { AboveKeyboard } from '../../../ui/AboveKeyboard';
import { onEnter, useKeyboardInset } from '../../../ui/keyboard';
import { useCovering } from '../page/covering';
import { PanelFrame } from '../panels/PanelFrame';
import { sendWords } from '../send-words';
import type { ToolViewProps } from '../table';
import styles from './BackgroundPanel.module.css';
import { background, draftOf } from './background';

/** With some air around it. */
const fieldHeight = 100;

/** Where the user names a place to stand in. */
export function BackgroundPanel({ session }: ToolViewProps) {
  const texts = useTexts();
  const draft = draftOf(session);
  const { prompt } = useValue(draft.value);
  const isBusy = useValue(session.jobs.isBusy);
  const [isWriting, setWriting] = useState(false);
  const inset = useKeyboardInset();
  useCovering(session, inset && inset + fieldHeight);
  /** Whoever has no idea gets one, unless they look for it in another app. */
  function leave(): void {
    setWriting(false);
    if (!prompt.trim() && document.hasFocus()) draft.write({ prompt: fixedTexts.sampleBackground });
  }
  const canSend = !isBusy && prompt.trim() !== '';
  function send(): void {
    if (!acceptTap()) return;
    haptics.light();
    void sendWords(session, background, draft);
  }
  return (
    <PanelFrame session={session} title={texts.background} height={218}>
      <div className={styles.words}>
        <AboveKeyboard className={styles.field}>
          <textarea
            value={prompt}
            placeholder={isWriting ? fixedTexts.sampleBackground : texts.backgroundReplaceHint}
            aria-label={texts.backgroundReplaceHint}
            onMouseDown={(event) => session.isFree() || event.preventDefault()}
            onFocus={() => setWriting(true)}
            onBlur={leave}
            onChange={({ target }) => draft.write({ prompt: target.value })}
            onKeyDown={onEnter((field) => {
              if (!canSend) return;
              field.blur();
              send();
            })}
          />
        </AboveKeyboard>
        <button className={styles.generate} disabled={!canSend} onClick={send}>
          <span>
            <AdSign />
            {texts.generate}
          </span>
        </button>
      </div>
    </PanelFrame>
  );
}
