import { type L, useTexts } from '../l10n/texts';
import { AppButton } from './buttons';
import { type Close, showBottomSheet } from './dialogs';
import styles from './FailureSheet.module.css';
import { SheetFrame } from './frames';

export type FailureSheetKind =
  /** The photo or the result may be sensitive. */
  | 'image_error'
  /** The request failed on its way. */
  | 'network_error'
  /** The backend answered with an error. */
  | 'service_exception'
  /** The backend said what is in the way. */
  | { reason: string };

const usual = {
  image_error: (texts: L) => [texts.creationFailed, texts.sensitiveContentTryAnother, texts.changePhoto],
  network_error: (texts: L) => [texts.networkErrorTitle, texts.checkNetworkConnection, texts.retry],
  service_exception: (texts: L) => [texts.serviceException, texts.somethingWentWrong, texts.retry],
};

const wording = (kind: FailureSheetKind, texts: L) =>
  typeof kind === 'string' ? usual[kind](texts) : [texts.creationFailed, kind.reason, texts.tryAnother];

function FailureSheet({ kind, close }: { kind: FailureSheetKind; close: Close<boolean> }) {
  const [title, description, button] = wording(kind, useTexts());
  return (
    <SheetFrame className={styles.sheet}>
      <img src="/assets/images/img_failed.png" alt="" />
      <h2>{title}</h2>
      <p>{description}</p>
      <AppButton label={button} onTap={() => close(true)} />
    </SheetFrame>
  );
}

/** Says why a result didn't come. True means: once more, or with another photo or choice after `image_error` and a reason. */
export const showFailureSheet = (kind: FailureSheetKind): Promise<boolean | undefined> =>
  showBottomSheet((close) => <FailureSheet kind={kind} close={close} />);
