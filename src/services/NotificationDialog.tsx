/*
 * Shows a bottom sheet that says what notifications are good for and turns the user's tap into a
 * boolean. The reason is itself the key of the text to show, so the caller picks the explanation
 * by naming it. The sheet only gathers the answer and asks the platform for no permission.
 */
import { useTexts } from '../l10n/texts';
import { AppButton } from '../ui/buttons';
import { type Close, showBottomSheet } from '../ui/dialogs';
import { SheetFrame } from '../ui/frames';
import styles from './windows.module.css';

/** What notifications will bring. */
type Reason = 'notificationPromptStyles' | 'notificationPromptVideo' | 'notificationPromptNewStyles';

/**
 * Declining closes with false, but the promise may also give undefined, so a caller should test
 * for true.
 */
function NotificationDialog({ reason, close }: { reason: Reason; close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <SheetFrame handle className={styles.notifications}>
      <img src="/assets/images/ic_notification.png" alt="" />
      <h2>{texts.turnOnNotifications}</h2>
      <p>{texts[reason]}</p>
      <AppButton label={texts.allowNotifications} onTap={() => close(true)} />
      <AppButton className={styles.quiet} label={texts.notNow} onTap={() => close(false)} />
    </SheetFrame>
  );
}

/** Gives true when the user wants notifications. */
export const showNotificationDialog = (reason: Reason): Promise<boolean | undefined> =>
  showBottomSheet((close) => <NotificationDialog reason={reason} close={close} />);
