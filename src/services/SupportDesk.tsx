/*
 * Shows a help page with ready answers that unfold and a field for a message of the user's own.
 * The text lives in the page's state until it is sent; then it goes through close to whoever
 * opened the page, and delivering it is left to them.
 */
import { useState } from 'react';
import { useTexts } from '../l10n/texts';
import { connectivity } from '../platform/connectivity';
import { BackAppBar } from '../ui/BackAppBar';
import { AppButton } from '../ui/buttons';
import { type Close, showPopupRoute } from '../ui/dialogs';
import { useKeyboardInset } from '../ui/keyboard';
import { showIconToast, showToast } from '../ui/toasts';
import styles from './SupportDesk.module.css';

function SupportDesk({ close }: { close: Close<string> }) {
  const texts = useTexts();
  const keyboard = useKeyboardInset();
  const [message, setMessage] = useState('');
  const answers = [
    [texts.helpFindWorks, texts.helpFindWorksAnswer],
    [texts.helpDelete, texts.helpDeleteAnswer],
    [texts.helpLeave, texts.helpLeaveAnswer],
    [texts.helpNetwork, texts.helpNetworkAnswer],
  ];

  // Runs only for a message that isn't blank, since the button below has no handler while the
  // trimmed text is empty.
  async function send(): Promise<void> {
    // Comes before closing, because the text is lost with the page: offline it stays open, and the
    // user can try again with what is written.
    if ((await connectivity.current()) === 'none') return showToast(texts.offlineCheckConnection);
    close(message.trim());
    showIconToast(texts.messageReceived);
  }

  // The padding keeps the content above the on-screen keyboard; an inset of 0 leaves it to the
  // style sheet. The details share one name, so the browser keeps at most one of them open.
  return (
    <div className={styles.desk} style={{ paddingBottom: keyboard || undefined }}>
      <BackAppBar title={texts.howCanWeHelp} />
      <div className={styles.body}>
        {answers.map(([question, answer]) => (
          <details key={question} name="answers">
            <summary>{question}</summary>
            <p>{answer}</p>
          </details>
        ))}
        <textarea
          aria-label={texts.writeToUs}
          placeholder={texts.writeToUs}
          maxLength={2000}
          value={message}
          onChange={({ target }) => setMessage(target.value)}
        />
        <AppButton accent label={texts.send} onTap={message.trim() ? send : undefined} />
      </div>
    </div>
  );
}

/** Gives the message that the user has written, if any. */
export const showSupportDesk = (): Promise<string | undefined> =>
  showPopupRoute<string>((close) => <SupportDesk close={close} />);
