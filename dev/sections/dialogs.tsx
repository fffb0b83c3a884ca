/*
 * Gives `Openers` a table of functions, each of which brings up one dialog, sheet, tip or toast.
 * Those that can do without arguments are passed as they are, and the others are wrapped in arrow
 * functions that fill in texts, a picture or a duration. The wrapping matters, since a direct call
 * would open the thing during the render.
 */
import { signal } from '../../src/common/signals';
import { showFeedbackFlow } from '../../src/features/wishes';
import { useTexts } from '../../src/l10n/texts';
import { AppImage } from '../../src/ui/AppImage';
import { showVideoReadyDialog } from '../../src/ui/CreationReadySheet';
import {
  showChoiceSheet,
  showFaceChooseTip,
  showNoticeDialog,
  showOptionsSheet,
  showPictureConfirmDialog,
} from '../../src/ui/choices';
import { showLoadingDialog } from '../../src/ui/dialogs';
import { showFailureSheet } from '../../src/ui/FailureSheet';
import { showCameraPermissionDialog, showSaveFailTip, showUnsavedChangesSheet } from '../../src/ui/tips';
import { showCenterToast, showIconToast, showPersistentToast, showToast } from '../../src/ui/toasts';
import { Openers } from '../State';
import { samplePhoto } from '../samples';

export default function Dialogs() {
  const texts = useTexts();
  return (
    <Openers
      open={{
        // The three failures use the same sheet and differ just in the code they pass.
        imageError: () => showFailureSheet('image_error'),
        networkError: () => showFailureSheet('network_error'),
        serviceException: () => showFailureSheet('service_exception'),
        saveFail: showSaveFailTip,
        camera: showCameraPermissionDialog,
        unsaved: showUnsavedChangesSheet,
        // The picture is made inside the arrow function, so each opening gets a new element.
        ready: () => showVideoReadyDialog(<AppImage source={samplePhoto} />, texts.cosplay),
        notice: () => showNoticeDialog(texts.cloudUploadNotice),
        choice: () => showChoiceSheet([texts.camera, texts.photoLibrary]),
        options: () => showOptionsSheet(texts.confirmDeleteVideo, [texts.deleteAction, texts.cancel]),
        deletePhoto: () => showPictureConfirmDialog(samplePhoto),
        face: showFaceChooseTip,
        wish: showFeedbackFlow,
        loading: () => showLoadingDialog({ message: texts.uploading }),
        // Progress is passed as a signal, not as a number. Nothing here keeps hold of it, so it
        // stays at 0.42.
        fetching: () => showLoadingDialog({ progress: signal(0.42) }),
        // A duration of 60_000 ms keeps the toast up for a minute, long enough to look at it
        // closely.
        toast: () => showToast(texts.offlineCheckConnection, 60_000),
        iconToast: () =>
          showIconToast(texts.copied, { duration: 60_000, icon: '/assets/images/ic_checked_2.png', iconSize: 15 }),
        persistentToast: () => showPersistentToast(texts.inappropriateKeywordsList('one, two')),
        centerToast: () => showCenterToast(60_000),
      }}
    />
  );
}
