import { useState } from 'react';
import { useTexts } from '../../../l10n/texts';
import { AppButton } from '../../../ui/buttons';
import { type Close, showBottomSheet } from '../../../ui/dialogs';
import { SheetFrame } from '../../../ui/frames';
import styles from './NumberSheet.module.css';
import { NumberWheel } from './NumberWheel';

function NumberSheet({ preset, close }: { preset: number; close: Close<number> }) {
  const texts = useTexts();
  const [value, setValue] = useState(preset);
  return (
    <SheetFrame handle className={styles.sheet}>
      <NumberWheel value={value} onChange={setValue} />
      <AppButton accent className={styles.done} label={texts.generate} onTap={() => close(value)} />
    </SheetFrame>
  );
}

/** Asks for the number that a template needs, such as an age; nothing when the user doesn't want to say. */
export const showNumberSheet = (preset: number): Promise<number | undefined> =>
  showBottomSheet<number>((close) => <NumberSheet preset={preset} close={close} />);
