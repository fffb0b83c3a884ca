import type { PhotoDrawValues } from '../../../../data/photo-draw';
import type { Path } from '../../../../platform/files';
import { showBottomSheet } from '../../../../ui/dialogs';
import { SheetFrame } from '../../../../ui/frames';
import { FaceDrawPanel } from '../../../faces';
import { type LabChoice, LabPanel } from '../../../lab';
import styles from './LabSheet.module.css';

/** Asks for another face, style or theme than those a picture of the lab was drawn with. */
export const askForLabChoice = (before: PhotoDrawValues): Promise<LabChoice | undefined> =>
  showBottomSheet<LabChoice>((close) => (
    <SheetFrame handle className={styles.lab}>
      <LabPanel before={before} onDraw={close} />
    </SheetFrame>
  ));

/** Asks for another face only. */
export const askForFace = (): Promise<Path | undefined> =>
  showBottomSheet<Path>((close) => (
    <SheetFrame handle className={styles.faces}>
      <FaceDrawPanel onFaceChosen={close} />
    </SheetFrame>
  ));
