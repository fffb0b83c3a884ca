import type { ReactNode } from 'react';
import { texts, useTexts } from '../l10n/texts';
import { GradientButton } from './buttons';
import styles from './CreationReadySheet.module.css';
import { type Close, showBottomSheet } from './dialogs';
import { SheetFrame } from './frames';

interface CreationReadySheetProps {
  title: string;
  /** Shown 300 px high. */
  preview: ReactNode;
  close: Close<boolean>;
}

function CreationReadySheet({ title, preview, close }: CreationReadySheetProps) {
  const texts = useTexts();
  return (
    <SheetFrame className={styles.sheet}>
      <h2>{title}</h2>
      <div className={styles.preview}>{preview}</div>
      <GradientButton className={styles.open} label={texts.review} onTap={() => close(true)} />
      <button className={styles.later} onClick={() => close()}>
        {texts.reviewLater}
      </button>
    </SheetFrame>
  );
}

/** Announces a finished work; true means that the user wants to see it now. */
export const showCreationReadySheet = (title: string, preview: ReactNode): Promise<boolean | undefined> =>
  showBottomSheet((close) => <CreationReadySheet title={title} preview={preview} close={close} />);

/** A work as its tile shows it: a picture that fills its box, and a name. */
export const WorkCard = ({ picture, name }: { picture: ReactNode; name: string }) => (
  <div className={styles.card}>
    {picture}
    <span>{name}</span>
  </div>
);

/** Announces a finished video by a picture and the name of its template. */
export const showVideoReadyDialog = (picture: ReactNode, templateName: string): Promise<boolean | undefined> =>
  showCreationReadySheet(texts.value.videoReady, <WorkCard picture={picture} name={templateName} />);
