import { systemClock } from '../../common/clock';
import { texts, useTexts } from '../../l10n/texts';
import { aiPhotoResultRoute, appRouter } from '../../navigation/routes';
import { AppImage } from '../../ui/AppImage';
import { AppButton } from '../../ui/buttons';
import { showCreationReadySheet, WorkCard } from '../../ui/CreationReadySheet';
import { showBottomSheet } from '../../ui/dialogs';
import { SheetFrame } from '../../ui/frames';
import type { PortraitWork } from '../portraits';
import styles from './portraits.module.css';

function StartedSheet({ work, close }: { work: PortraitWork; close: () => void }) {
  const texts = useTexts();
  const { profileCoverUrl, groupName } = work.batch.peek();
  return (
    <SheetFrame className={styles.started}>
      <div className={styles.preview}>
        <WorkCard picture={<AppImage source={profileCoverUrl} failed={() => null} />} name={groupName} />
      </div>
      <h2>{texts.aiPhotoProcessing}</h2>
      <p>{texts.notifyOnCompletion}</p>
      <AppButton className={styles.close} label={texts.gotIt} onTap={close} />
    </SheetFrame>
  );
}

/** Tells that a set of portraits is being drawn, and that nobody has to wait for it. */
export async function tellOfStart(work: PortraitWork): Promise<void> {
  // The home page comes into sight first.
  await systemClock.sleep(500);
  await showBottomSheet((close) => <StartedSheet work={work} close={close} />);
}

/** Shows finished portraits to a user who wants to see them. */
export async function offerReadyPortraits(work: PortraitWork): Promise<void> {
  const { photoPaths, groupName } = work.batch.peek();
  const card = <WorkCard picture={<AppImage source={photoPaths?.[0] ?? ''} />} name={groupName} />;
  if (await showCreationReadySheet(texts.value.aiPhotosReady, card)) {
    await appRouter.push(aiPhotoResultRoute, {}, work);
  }
}
