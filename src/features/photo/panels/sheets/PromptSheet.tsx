import { useState } from 'react';
import { useTexts } from '../../../../l10n/texts';
import { AppButton } from '../../../../ui/buttons';
import { type Close, showBottomSheet } from '../../../../ui/dialogs';
import { SheetFrame } from '../../../../ui/frames';
import { dismissAllToasts } from '../../../../ui/toasts';
import { PromptField } from '../../../creation';
import { checkPromptBlockedWords } from '../../../jobs';
import styles from './PromptSheet.module.css';

function PromptSheet({ before, close }: { before: string; close: Close<string> }) {
  const texts = useTexts();
  const [prompt, setPrompt] = useState(before);

  async function send(): Promise<void> {
    if (prompt && !(await checkPromptBlockedWords(prompt))) return;
    dismissAllToasts();
    close(prompt);
  }

  return (
    <SheetFrame handle className={styles.sheet}>
      <PromptField value={prompt} onChange={setPrompt} />
      <AppButton accent className={styles.send} label={texts.generate} onTap={prompt === before ? undefined : send} />
    </SheetFrame>
  );
}

/** Asks for other words than those a picture was drawn with; nothing when the user leaves them. */
export const askForPrompt = (before: string): Promise<string | undefined> =>
  showBottomSheet<string>((close) => <PromptSheet before={before} close={close} />);
