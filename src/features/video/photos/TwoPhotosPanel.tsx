import { useState } from 'react';
import { acceptTap } from '../../../common/tap';
import { CropPanel } from '../../../editor/crop/CropPanel';
import { CropView } from '../../../editor/crop/crop-view';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import type { Path } from '../../../platform/files';
import { haptics } from '../../../platform/haptics';
import { openLegalLink } from '../../../ui/legal-pages';
import { TagText } from '../../../ui/TagText';
import { ChooseLabel, GenerateBar } from '../../creation';
import { type ClipOptions, PromptOptionsBlock, useClipOptions } from '../create/PromptOptionsBlock';
import { writePair } from './pair';
import type { PanelProps } from './panel';
import styles from './panels.module.css';
import { usePhotoPick } from './pick-photo';

interface Slot {
  photo?: Path | undefined;
  isMirrored: boolean;
}
const emptySlot: Slot = { isMirrored: false };

/** Two photos side by side; each can be moved in its window, turned round and taken away. */
export function TwoPhotosPanel({ template, onGenerate }: PanelProps) {
  const texts = useTexts();
  const first = usePageState(() => new CropView());
  const second = usePageState(() => new CropView());
  const [slots, setSlots] = useState<readonly [Slot, Slot]>([emptySlot, emptySlot]);
  const [isSwapped, setSwapped] = useState(false);
  const choices = useClipOptions();
  const isSequence = template.inputElement === 3;
  const pickPhoto = usePhotoPick(template, isSequence ? undefined : 'two');
  const missing = slots.findIndex(({ photo }) => !photo);
  const isReady = missing < 0;
  const hasOne = slots.some(({ photo }) => photo);

  const put = (index: number, slot: Slot) => setSlots(([one, other]) => (index === 0 ? [slot, other] : [one, slot]));

  async function pick(index: number): Promise<void> {
    if (slots[index]?.photo || !acceptTap()) return;
    haptics.light();
    const photo = await pickPhoto();
    if (photo) put(index, { photo, isMirrored: false });
  }

  function generate(options?: ClipOptions): void {
    if (!isReady) return void pick(missing);
    const [left, right] = isSwapped ? [second, first] : [first, second];
    onGenerate({ ...(options && { options }), makeInputs: (stamp) => writePair(left, right, stamp) });
  }

  const place = (index: number) => (
    <button className={styles.add} aria-label={index === 0 ? texts.choosePhoto : texts.chooseSecondPhoto}>
      {isSequence ? (
        <img src="/assets/images/ic_photo_up.png" width={50} height={50} alt="" />
      ) : (
        <img className={styles.figure} src="/assets/images/img_people_empty.webp" alt="" />
      )}
    </button>
  );
  const below = (index: number) => {
    const slot = slots[index] as Slot;
    return (
      <div className={styles.strip} data-shown={slot.photo !== undefined || undefined} inert={!slot.photo}>
        <button
          aria-label={texts.flip}
          aria-pressed={slot.isMirrored}
          onClick={() => {
            haptics.light();
            put(index, { ...slot, isMirrored: !slot.isMirrored });
          }}
        >
          <img src="/assets/images/ic_flip.png" width={18} height={18} alt="" />
        </button>
        <button aria-label={texts.removeImage} onClick={() => acceptTap() && put(index, emptySlot)}>
          <img src="/assets/images/ic_delete.png" width={18} height={18} alt="" />
        </button>
      </div>
    );
  };

  const label = !isReady && <ChooseLabel hasOne={hasOne} />;
  return (
    <div className={styles.panel}>
      <main className={styles.pair}>
        <button
          className={styles.swap}
          data-shown={isReady || undefined}
          inert={!isReady}
          onClick={() => {
            haptics.light();
            setSwapped(!isSwapped);
          }}
        >
          <img src="/assets/images/ic_swap.png" width={16} height={16} alt="" />
          {texts.swap}
        </button>
        <div className={styles.windows}>
          <CropPanel
            slots={[
              { ...(slots[0] as Slot), view: first },
              { ...(slots[1] as Slot), view: second },
            ]}
            isSwapped={isSwapped}
            onTap={(isFirst) => void pick(isFirst ? 0 : 1)}
            placeholder={(isFirst) => place(isFirst ? 0 : 1)}
            {...(isSequence && {
              label: (isFirst: boolean) => (
                <span className={styles.label}>{isFirst ? texts.firstFrame : texts.lastFrame}</span>
              ),
            })}
            overlay={() =>
              !isSequence && <img className={styles.outline} src="/assets/images/img_people_outline.webp" alt="" />
            }
            below={(isFirst) => below(isFirst ? 0 : 1)}
          />
        </div>
        {!template.supportCustom && (
          <p className={styles.tip} data-shown={hasOne || undefined}>
            {texts.dragToAdjustTip}
          </p>
        )}
      </main>
      {template.supportCustom ? (
        <div className={styles.block}>
          <PromptOptionsBlock choices={choices} isReady={isReady} label={label} onGenerate={generate} />
        </div>
      ) : (
        <>
          <div className={styles.rights} data-shown={isReady || undefined} inert={!isReady}>
            <TagText text={texts.createRightsConfirm} onMarkupEvent={openLegalLink} />
          </div>
          <GenerateBar label={label} veiled={false} onTap={() => generate()} />
        </>
      )}
    </div>
  );
}
