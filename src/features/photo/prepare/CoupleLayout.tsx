import { useState } from 'react';
import { acceptTap } from '../../../common/tap';
import { CropPanel } from '../../../editor/crop/CropPanel';
import { CropView } from '../../../editor/crop/crop-view';
import { useTexts } from '../../../l10n/texts';
import { pickPhotoWithSamples } from '../../../media/picker/pick-photo';
import { usePageSignal, usePageState } from '../../../navigation/NavigatorView';
import type { Path } from '../../../platform/files';
import { haptics } from '../../../platform/haptics';
import { BackAppBar } from '../../../ui/BackAppBar';
import { RoundIconButton } from '../../../ui/buttons';
import { ChooseLabel, GenerateBar } from '../../creation';
import { cutCouple } from './cut-photo';
import type { LayoutProps } from './layout';
import styles from './prepare.module.css';

/** Two photos side by side, each to be moved in its frame. */
export function CoupleLayout({ template, photos: given, isLeaving, onGenerate }: LayoutProps) {
  const texts = useTexts();
  const page = usePageSignal();
  const first = usePageState(() => new CropView());
  const second = usePageState(() => new CropView());
  const [photos, setPhotos] = useState<readonly [Path | undefined, Path | undefined]>([given[0], given[1]]);
  const empty = photos.indexOf(undefined);

  const put = (index: number, path: Path | undefined) =>
    setPhotos(([one, other]) => (index === 0 ? [path, other] : [one, path]));

  async function pick(index: number): Promise<void> {
    if (!acceptTap()) return;
    haptics.light();
    const [photo] = (await pickPhotoWithSamples({ template, single: true })) ?? [];
    if (photo && !page.aborted) put(index, photo.path);
  }

  return (
    <div className={styles.page} data-leaving={isLeaving || undefined}>
      <BackAppBar title={template.name} />
      <main className={styles.couple}>
        <CropPanel
          slots={[
            { photo: photos[0], view: first },
            { photo: photos[1], view: second },
          ]}
          onTap={(isFirst) => !photos[isFirst ? 0 : 1] && void pick(isFirst ? 0 : 1)}
          placeholder={(isFirst) => (
            <button className={styles.add} aria-label={isFirst ? texts.choosePhoto : texts.chooseSecondPhoto}>
              <img src="/assets/images/pl_couple_add_photo.webp" alt="" />
            </button>
          )}
          overlay={(isFirst) => (
            <RoundIconButton
              className={styles.remove}
              size={23}
              name={texts.removeImage}
              icon={<img src="/assets/images/ic_close_round.png" width={23} height={23} alt="" />}
              onTap={() => put(isFirst ? 0 : 1, undefined)}
            />
          )}
        />
        <p className={styles.tip} data-shown={photos.some(Boolean) || undefined}>
          {texts.dragToAdjustTip}
        </p>
      </main>
      {empty < 0 ? (
        <GenerateBar veiled={false} onTap={() => onGenerate(() => cutCouple([first, second]))} />
      ) : (
        <GenerateBar label={<ChooseLabel hasOne={photos.some(Boolean)} />} veiled={false} onTap={() => pick(empty)} />
      )}
    </div>
  );
}
