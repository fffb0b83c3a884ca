import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { CanvasView } from '../../../editor/CanvasView';
import { innerCropLook } from '../../../editor/crop/crop-overlay';
import { anySize, rangeOfSize, usualSizes } from '../../../editor/crop/cut-sizes';
import { RatioBar } from '../../../editor/crop/RatioBar';
import { freeRatio } from '../../../editor/crop/ratio-pairs';
import { PhotoBox } from '../../../editor/PhotoBox';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import type { Size } from '../../../platform/window';
import { RoundIconButton } from '../../../ui/buttons';
import { ChooseLabel, GenerateBar } from '../../creation';
import { OnePhoto } from './one-photo';
import { PhotoPlace } from './PhotoPlace';
import type { PanelProps } from './panel';
import styles from './panels.module.css';
import { useFirstPick, usePhotoPick } from './pick-photo';

const sizes = [anySize, ...usualSizes];
const rangeOf = (index: number) => rangeOfSize(sizes[index] as Size);

/** One photo below a frame that has the shape of the clip. */
export function FramedPhotoPanel({ template, route, given, onGenerate }: PanelProps) {
  const texts = useTexts();
  const [selected, setSelected] = useState(0);
  const photo = usePageState(
    () =>
      new OnePhoto({ mode: 'crop', range: freeRatio, look: innerCropLook, margins: () => ({ x: 20, y: 12 }) }, given),
  );
  const shown = useValue(photo.shown);
  const pickPhoto = usePhotoPick(template, 'one');

  async function pick(): Promise<void> {
    const path = await pickPhoto();
    if (!path) return;
    photo.put(path);
    photo.shown.peek()?.editor.setCropRatioRange(rangeOf(selected));
  }
  useFirstPick(route, !shown, () => void pick());

  function select(index: number): void {
    setSelected(index);
    shown?.editor.setCropRatioRange(rangeOf(index));
  }

  function generate(): void {
    if (!shown) return void pick();
    onGenerate({
      async makeInputs(stamp) {
        const picture = await photo.write(stamp, sizes[selected]);
        return { picture, cover: picture };
      },
    });
  }

  return (
    <div className={styles.panel}>
      {shown ? (
        <div className={styles.framed}>
          <PhotoBox key={shown.path} photo={shown.editor.photo}>
            <CanvasView canvas={shown.editor} />
          </PhotoBox>
          {!given && (
            <RoundIconButton
              className={styles.discard}
              size={36}
              background="#1b1b1bcc"
              name={texts.removeImage}
              icon={<img src="/assets/images/ic_delete.png" width={18} height={18} alt="" />}
              onTap={() => photo.put(undefined)}
            />
          )}
        </div>
      ) : (
        <PhotoPlace onTap={() => void pick()} />
      )}
      <section className={styles.sizes}>
        <h2>{texts.cropRatio}</h2>
        <RatioBar sizes={sizes} selected={selected} onSelect={shown && select} />
      </section>
      <GenerateBar label={!shown && <ChooseLabel />} veiled={false} onTap={generate} />
    </div>
  );
}
