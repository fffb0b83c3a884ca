import { useTexts } from '../../../l10n/texts';
import { AppButton } from '../../../ui/buttons';
import { type Close, showAppDialog } from '../../../ui/dialogs';
import styles from './FaceRefusal.module.css';

function FaceRefusal({ close }: { close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <div className={styles.card}>
      <h2>{texts.humanFacesNotSupported}</h2>
      <p>{texts.humanFacesInputHint}</p>
      <AppButton label={texts.changeImage} onTap={() => close(true)} />
      <AppButton className={styles.remove} label={texts.removeImage} onTap={() => close(false)} />
    </div>
  );
}

/** Says that a picture has a face, which isn't allowed; true means that the user wants to take another one. */
export const showFaceRefusal = (): Promise<boolean | undefined> =>
  showAppDialog((close) => <FaceRefusal close={close} />, { barrierDismissible: false });
