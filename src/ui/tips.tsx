import { fixedTexts } from '../l10n/fixed-texts';
import { texts as currentTexts, useTexts } from '../l10n/texts';
import { permissions } from '../platform/permissions';
import { AppButton } from './buttons';
import { CloseButton } from './CloseButton';
import { showNoticeDialog } from './choices';
import { type Close, showAppDialog, showBottomSheet } from './dialogs';
import { AdaptiveDialogBox, SheetFrame } from './frames';
import { LottieView } from './LottieView';
import styles from './tips.module.css';

/** Leads to the app's permissions. A browser has no page for them, so this says where it keeps them. */
export async function openAppSettings(): Promise<void> {
  await permissions.openAppSettings();
  await showNoticeDialog(currentTexts.value.browserKeepsPermission);
}

function SaveFailTip() {
  const texts = useTexts();
  return (
    <SheetFrame handle className={styles.saveFail}>
      <img src="/assets/images/img_tip_save_fail.webp" alt="" />
      <h2>{texts.saveFailed}</h2>
      <p>{texts.allowPhotoAccessHint}</p>
      <AppButton label={texts.goToSettings} onTap={openAppSettings} />
    </SheetFrame>
  );
}

/** The result couldn't be saved to the phone's photos; shows where the user allows it. */
export async function showSaveFailTip(): Promise<void> {
  await showBottomSheet(() => <SaveFailTip />);
}

function CameraPermissionDialog({ close }: { close: Close<boolean> }) {
  return (
    <AdaptiveDialogBox>
      <div className={styles.camera}>
        <div className={styles.card}>
          <LottieView src="/assets/lottie/camera_setting.json" className={styles.animation} />
          <h2>{fixedTexts.allowCameraAccess}</h2>
          <p>{fixedTexts.allowCameraAccessHint}</p>
          <AppButton accent className={styles.settings} label={fixedTexts.goToSettings} onTap={() => close(true)} />
          <CloseButton onTap={() => close(false)} />
        </div>
      </div>
    </AdaptiveDialogBox>
  );
}

/** The camera is refused; true means that the user wants to change that in the phone's settings. */
export const showCameraPermissionDialog = (): Promise<boolean | undefined> =>
  showAppDialog((close) => <CameraPermissionDialog close={close} />);

function UnsavedChangesSheet({ close }: { close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <SheetFrame handle className={styles.unsaved}>
      <img src="/assets/images/ic_unsaved.png" alt="" />
      <h2>{texts.masterpieceWillBeGone}</h2>
      <p>{texts.actionCannotBeUndone}</p>
      <div className={styles.pair}>
        <AppButton label={texts.leave} onTap={() => close(true)} />
        <AppButton label={texts.stay} onTap={() => close(false)} />
      </div>
    </SheetFrame>
  );
}

/** Asked before a result is left that isn't saved; only true lets it go. */
export const showUnsavedChangesSheet = (): Promise<boolean | undefined> =>
  showBottomSheet((close) => <UnsavedChangesSheet close={close} />);
