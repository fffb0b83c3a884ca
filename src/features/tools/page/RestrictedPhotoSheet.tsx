import { useEffect } from 'react';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { toolCodes } from '../../../media/faces/photo-checks';
import type { ResultToolType } from '../../../navigation/routes';
import { track } from '../../../tracking/events';
import { GradientButton } from '../../../ui/buttons';
import { type Close, showBottomSheet } from '../../../ui/dialogs';
import { SheetFrame } from '../../../ui/frames';
import styles from './RestrictedPhotoSheet.module.css';

function RestrictedPhotoSheet({ tool, close }: { tool: ResultToolType; close: Close<boolean> }) {
  const texts = useTexts();
  useEffect(() => track('NU_NSFW_popup', { position: toolCodes[tool] }), [tool]);
  return (
    <SheetFrame handle className={styles.sheet}>
      <img src="/assets/images/ic_notify_warning.png" alt="" />
      <h2>{fixedTexts.restrictedPhoto}</h2>
      <p>{fixedTexts.restrictedPhotoHint}</p>
      <GradientButton label={texts.back} onTap={() => close(true)} />
    </SheetFrame>
  );
}

/** Says that a tool doesn't take the photo, since it may be sensitive. True means that the user goes on to another one. */
export const showRestrictedPhotoSheet = (tool: ResultToolType): Promise<boolean | undefined> =>
  showBottomSheet((close) => <RestrictedPhotoSheet tool={tool} close={close} />);
