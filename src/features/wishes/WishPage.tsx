import { useRef, useState } from 'react';
import { useTexts } from '../../l10n/texts';
import { SurfaceGradientButton } from '../../ui/buttons';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import { CloseIcon } from '../../ui/icons';
import { useKeyboardInset } from '../../ui/keyboard';
import { showIconToast } from '../../ui/toasts';
import styles from './WishPage.module.css';

const fewest = 15;
const most = 400;

interface WishPageProps {
  /** What the field begins with. */
  first?: string | undefined;
  close: Close<string>;
}

/** Room for a wish, or for what someone thinks of the app. */
export function WishPage({ first = '', close }: WishPageProps) {
  const texts = useTexts();
  const keyboard = useKeyboardInset();
  const field = useRef<HTMLTextAreaElement>(null);
  const [text, setText] = useState(first);
  const wish = text.trim();
  const isLongEnough = wish.length >= fewest;

  function send(): void {
    if (isLongEnough) {
      field.current?.blur();
      close(wish);
    } else showIconToast(texts.provideMoreDetails);
  }

  return (
    <div className={styles.page} style={{ paddingBottom: keyboard || undefined }}>
      <header className={styles.bar}>
        <h1>{texts.makeWish}</h1>
        <button aria-label={texts.cancel} onClick={() => close()}>
          <CloseIcon size={24} />
        </button>
      </header>
      <textarea
        ref={field}
        className={styles.field}
        aria-label={texts.describeWish}
        placeholder={texts.describeWish}
        maxLength={most}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <SurfaceGradientButton className={styles.send} label={texts.sendRequest} veiled={!isLongEnough} onTap={send} />
    </div>
  );
}

/** Lets the user write down what the app should have; gives nothing when they changed their mind. */
export const askForWish = (first?: string): Promise<string | undefined> =>
  showPopupRoute<string>((close) => <WishPage first={first} close={close} />, { barrierColor: 'transparent' });
