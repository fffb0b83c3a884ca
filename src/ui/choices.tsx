/*
 * Holds small dialogs and sheets that ask the user one thing and answer with a promise. Each pairs
 * a private component with an exported function that opens it and hands it `close`; the value
 * given to `close` becomes the answer. Closing without a value gives undefined, which callers must
 * treat as no choice.
 */
import type { ReactNode } from 'react';
import { useTexts } from '../l10n/texts';
import { AppImage } from './AppImage';
import { AppButton } from './buttons';
import { CloseButton } from './CloseButton';
import styles from './choices.module.css';
import { type Close, showAppDialog, showBottomSheet } from './dialogs';
import { AdaptiveDialogBox, SheetFrame } from './frames';

/**
 * The button answers true, but the promise may also give undefined, so code that must follow the
 * notice shouldn't depend on true.
 */
function NoticeDialog({ text, close }: { text: string; close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <AdaptiveDialogBox>
      <div className={`${styles.card} ${styles.notice}`}>
        <p>{text}</p>
        <AppButton accent label={texts.gotIt} onTap={() => close(true)} />
      </div>
    </AdaptiveDialogBox>
  );
}

/** Tells one thing and has one button, which gives true. */
export const showNoticeDialog = (text: string): Promise<boolean | undefined> =>
  showAppDialog((close) => <NoticeDialog text={text} close={close} />);

/**
 * Answers count from 1, unlike the options sheet below: `choices[0]` gives 1 and `choices[1]`
 * gives 2. Both are truthy, so a plain truth test tells a choice from cancel.
 */
function ChoiceSheet({ choices, close }: { choices: readonly [string, string]; close: Close<1 | 2> }) {
  const texts = useTexts();
  return (
    <SheetFrame className={styles.rows}>
      <button onClick={() => close(1)}>{choices[0]}</button>
      <button onClick={() => close(2)}>{choices[1]}</button>
      <button onClick={() => close()}>{texts.cancel}</button>
    </SheetFrame>
  );
}

/** Lets the user take the first or the second way, or none. */
export const showChoiceSheet = (choices: readonly [string, string]): Promise<1 | 2 | undefined> =>
  showBottomSheet<1 | 2>((close) => <ChoiceSheet choices={choices} close={close} />, { barrierColor: '#00000040' });

/**
 * The answer is a place in `choices`, so the caller must read it against the same list in the same
 * order.
 */
interface OptionsSheetProps {
  title: ReactNode;
  choices: readonly ReactNode[];
  close: Close<number>;
}

/**
 * Places count from 0, so the first of three choices answers 0, which is falsy. Callers have to
 * compare with undefined to tell it from no answer. There is no cancel row here.
 */
function OptionsSheet({ title, choices, close }: OptionsSheetProps) {
  return (
    <SheetFrame className={styles.options}>
      <h2>{title}</h2>
      {choices.map((choice, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a choice is known by its place
        <button key={index} onClick={() => close(index)}>
          {choice}
        </button>
      ))}
    </SheetFrame>
  );
}

/** Asks a question and gives the place of the answer that was chosen, if any. */
export const showOptionsSheet = (title: ReactNode, choices: readonly ReactNode[]): Promise<number | undefined> =>
  showBottomSheet<number>((close) => <OptionsSheet title={title} choices={choices} close={close} />);

/**
 * Both the close button and cancel call `close()` with no value, so backing out gives undefined,
 * not false. Delete only on true: this dialog deletes nothing itself and merely reports the
 * decision.
 */
function PictureConfirmDialog({ source, close }: { source: string; close: Close<boolean> }) {
  const texts = useTexts();
  return (
    <AdaptiveDialogBox>
      <div className={styles.card}>
        <CloseButton onTap={() => close()} />
        <h2>{texts.confirmDeletePhoto}</h2>
        <AppImage source={source} fit="contain" className={styles.picture} />
        <div className={styles.pair}>
          <AppButton label={texts.cancel} onTap={() => close()} />
          <AppButton label={texts.deleteAction} onTap={() => close(true)} />
        </div>
      </div>
    </AdaptiveDialogBox>
  );
}

/** Asks before a photo is deleted, and shows which. */
export const showPictureConfirmDialog = (source: string): Promise<boolean | undefined> =>
  showAppDialog((close) => <PictureConfirmDialog source={source} close={close} />);

/**
 * These strings are the answers themselves, so callers branch on them; renaming one means changing
 * the matching `close` call below.
 */
type PhotoSource = 'camera' | 'album';

/**
 * Picks a source without opening the camera or the album; that is left to the caller once the
 * promise settles. The close button answers undefined, in which case neither should be opened.
 */
function FaceChooseTip({ close }: { close: Close<PhotoSource> }) {
  const texts = useTexts();
  return (
    <AdaptiveDialogBox>
      <div className={`${styles.card} ${styles.face}`}>
        <CloseButton onTap={() => close()} />
        <h2>{texts.takePhotoFacingCamera}</h2>
        <img src="/assets/images/img_face_choose_skill.webp" width={75} height={75} alt="" />
        <button className={styles.takePhoto} onClick={() => close('camera')}>
          <img src="/assets/images/ic_take_photo.png" width={40} height={40} alt="" />
          {texts.camera}
        </button>
        <button className={styles.album} onClick={() => close('album')}>
          {texts.selectFromRecents}
        </button>
      </div>
    </AdaptiveDialogBox>
  );
}

/** Asks where a photo of the user's face comes from, and shows what a good one looks like. */
export const showFaceChooseTip = (): Promise<PhotoSource | undefined> =>
  showAppDialog<PhotoSource>((close) => <FaceChooseTip close={close} />);
