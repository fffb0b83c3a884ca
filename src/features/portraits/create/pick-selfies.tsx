import { useTexts } from '../../../l10n/texts';
import { takePhoto } from '../../../media/picker/take-photo';
import { systemPicker } from '../../../platform/system-picker';
import { CloseButton } from '../../../ui/CloseButton';
import { type Close, showAppDialog } from '../../../ui/dialogs';
import { AdaptiveDialogBox } from '../../../ui/frames';
import styles from './pick-selfies.module.css';

type PhotoSource = 'camera' | 'library';

function PhotoSourceDialog({ close }: { close: Close<PhotoSource> }) {
  const texts = useTexts();
  return (
    <AdaptiveDialogBox>
      <div className={styles.card}>
        <CloseButton onTap={() => close()} />
        <h2>{texts.takePhotosFrom}</h2>
        <button onClick={() => close('camera')}>{texts.camera}</button>
        <button onClick={() => close('library')}>{texts.photoLibrary}</button>
      </div>
    </AdaptiveDialogBox>
  );
}

/** Lets the user take a photo of themselves, or choose some that are there. */
export async function pickSelfies(most: number): Promise<File[]> {
  const source = await showAppDialog<PhotoSource>((close) => <PhotoSourceDialog close={close} />, {
    barrierDismissible: false,
  });
  if (!source) return [];
  if (source === 'library' && most > 1) return systemPicker.pickImages();
  const photo = await (source === 'camera' ? takePhoto('front') : systemPicker.pickImage());
  return photo ? [photo] : [];
}
