import { type CSSProperties, useState } from 'react';
import { acceptTap } from '../../../../common/tap';
import type { PaintOrder, PhotoDrawValues, PhotoOrigin } from '../../../../data/photo-draw';
import { fixedTexts } from '../../../../l10n/fixed-texts';
import { useTexts } from '../../../../l10n/texts';
import { appRouter, magicRoute } from '../../../../navigation/routes';
import { AppImage } from '../../../../ui/AppImage';
import { AppButton, RoundIconButton } from '../../../../ui/buttons';
import { type Close, showBottomSheet } from '../../../../ui/dialogs';
import { SheetFrame } from '../../../../ui/frames';
import { dismissAllToasts } from '../../../../ui/toasts';
import { PromptField } from '../../../creation';
import { checkPromptBlockedWords } from '../../../jobs';
import { PaintOptions } from '../../../magic';
import styles from './PaintSheet.module.css';

interface PaintSheetProps {
  before: PhotoDrawValues & { paint: PaintOrder };
  origin: PhotoOrigin;
  close: Close<PhotoDrawValues>;
}

function PaintSheet({ before, origin, close }: PaintSheetProps) {
  const texts = useTexts();
  const [values, setValues] = useState(before);
  const { template, paint, size, prompt } = values;

  async function edit(): Promise<void> {
    if (!acceptTap()) return;
    const next = await appRouter.push(magicRoute, {}, { template, photo: paint.photo, origin, before: values });
    if (next?.paint) setValues({ ...next, paint: next.paint });
  }

  async function send(): Promise<void> {
    if (!(await checkPromptBlockedWords(prompt))) return;
    dismissAllToasts();
    close(values);
  }

  return (
    <SheetFrame handle className={styles.sheet}>
      <div className={styles.preview} style={{ '--ratio': size.width / size.height } as CSSProperties}>
        <AppImage source={paint.preview} />
        <RoundIconButton
          className={styles.edit}
          size={43}
          name={fixedTexts.brush}
          icon={<img src="/assets/images/ic_edit.png" width={43} alt="" />}
          onTap={() => void edit()}
        />
      </div>
      {paint.modelId !== 403 && (
        <PaintOptions
          choice={{ mode: paint.mode, modelId: paint.modelId }}
          onChange={(choice) => setValues({ ...values, paint: { ...paint, ...choice } })}
        />
      )}
      <PromptField value={prompt} onChange={(next) => setValues({ ...values, prompt: next })} />
      <AppButton accent className={styles.send} label={texts.generate} onTap={send} />
    </SheetFrame>
  );
}

/** Asks for another painting, other words or another strength than those a picture was drawn with. */
export async function askForPainting(
  before: PhotoDrawValues,
  origin: PhotoOrigin,
): Promise<PhotoDrawValues | undefined> {
  const { paint } = before;
  if (!paint) return undefined;
  return showBottomSheet<PhotoDrawValues>((close) => (
    <PaintSheet before={{ ...before, paint }} origin={origin} close={close} />
  ));
}
