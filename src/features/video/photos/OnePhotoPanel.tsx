import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { useValue } from '../../../common/signals';
import { CropTool } from '../../../editor/crop/CropTool';
import { innerCropLook } from '../../../editor/crop/crop-overlay';
import type { ImageEditor } from '../../../editor/crop/image-editor';
import { cropRatios } from '../../../editor/crop/ratio-pairs';
import { useCropTool } from '../../../editor/crop/use-crop-tool';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import { RoundIconButton } from '../../../ui/buttons';
import { ChooseLabel } from '../../creation';
import { type ClipOptions, PromptOptionsBlock, useClipOptions } from '../create/PromptOptionsBlock';
import { OnePhoto } from './one-photo';
import { PhotoPlace } from './PhotoPlace';
import type { PanelProps } from './panel';
import styles from './panels.module.css';
import { useFirstPick, usePhotoPick } from './pick-photo';

/** One photo that is sent whole, unless the user cuts it, and what is to happen in it. */
export function OnePhotoPanel({ template, route, given, setCropping, onGenerate }: PanelProps) {
  const photo = usePageState(() => new OnePhoto({ look: innerCropLook, margins: () => ({ x: 20, y: 4 }) }, given));
  const shown = useValue(photo.shown);
  const choices = useClipOptions();
  const pickPhoto = usePhotoPick(template, 'one');

  async function pick(): Promise<void> {
    const path = await pickPhoto();
    if (path) photo.put(path);
  }
  useFirstPick(route, !shown, () => void pick());

  const generate = (options: ClipOptions) => {
    if (!shown) return void pick();
    onGenerate({
      options,
      async makeInputs(stamp) {
        const picture = await photo.write(stamp);
        return { picture, cover: picture };
      },
    });
  };
  const block = (
    <div className={styles.block}>
      <PromptOptionsBlock
        choices={choices}
        isReady={shown !== undefined}
        label={!shown && <ChooseLabel />}
        onGenerate={generate}
      />
    </div>
  );

  if (!shown) {
    return (
      <div className={styles.panel}>
        <PhotoPlace onTap={() => void pick()} />
        {block}
      </div>
    );
  }
  return (
    <CutPhoto key={shown.path} editor={shown.editor} setCropping={setCropping} onRemove={() => photo.put(undefined)}>
      {block}
    </CutPhoto>
  );
}

interface CutPhotoProps extends Pick<PanelProps, 'setCropping'> {
  editor: ImageEditor;
  onRemove(): void;
  children: ReactNode;
}

function CutPhoto({ editor, setCropping, onRemove, children }: CutPhotoProps) {
  const texts = useTexts();
  const tool = useCropTool(editor, cropRatios);
  const tell = useEffectEvent((isOpen: boolean) => setCropping(isOpen ? { end: () => tool.close(false) } : undefined));
  useEffect(() => {
    tell(tool.isOpen);
    return () => tell(false);
  }, [tool.isOpen]);
  return (
    <CropTool
      tool={tool}
      corners={
        <>
          <RoundIconButton
            className={styles.remove}
            size={23}
            name={texts.removeImage}
            icon={<img src="/assets/images/ic_close_round.png" width={23} height={23} alt="" />}
            onTap={onRemove}
          />
          <RoundIconButton
            className={styles.cut}
            size={28}
            name={texts.cropRatio}
            icon={<img src="/assets/images/ic_i2v_crop.png" width={28} height={28} alt="" />}
            onTap={tool.open}
          />
        </>
      }
    >
      {children}
    </CropTool>
  );
}
