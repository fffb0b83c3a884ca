import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/texts';
import { AppButton } from '../../ui/buttons';
import { type Close, showBottomSheet } from '../../ui/dialogs';
import { SheetFrame } from '../../ui/frames';
import styles from './sheets.module.css';

/** A picture with what it promises written over its lower half. */
function PictureSheet({ look, picture, children }: { look: 'chat' | 'wish'; picture: string; children: ReactNode }) {
  return (
    <SheetFrame handle className={styles.frame}>
      <div
        className={`${styles.sheet} ${styles[look]}`}
        style={{ backgroundImage: `url("/assets/images/${picture}.webp")` }}
      >
        {children}
      </div>
    </SheetFrame>
  );
}

function ChatEditIntroSheet({ close }: { close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <PictureSheet look="chat" picture="img_chat_nano">
      <h2>{texts.chatEditIntro}</h2>
      <p>{texts.aiEditIntro}</p>
      <AppButton label={texts.tryNow} onTap={() => close(true)} />
    </PictureSheet>
  );
}

function MakeWishSheet({ close }: { close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <PictureSheet look="wish" picture="img_make_wish">
      <h2>{texts.cantFindPerfectStyle}</h2>
      <p>{texts.wishStyleNotInFilters}</p>
      <AppButton accent label={texts.makeWish} onTap={() => close(true)} />
    </PictureSheet>
  );
}

/** Shows how to make a wish come true at once. */
export const showChatEditIntro = (): Promise<boolean | undefined> =>
  showBottomSheet((close) => <ChatEditIntroSheet close={close} />);

/** Invites the user to write a wish. */
export const showWishInvitation = (): Promise<boolean | undefined> =>
  showBottomSheet((close) => <MakeWishSheet close={close} />);
