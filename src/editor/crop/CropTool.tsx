import type { CSSProperties, ReactNode } from 'react';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { RoundIconButton } from '../../ui/buttons';
import { CheckIcon, CloseIcon } from '../../ui/icons';
import { TabStrip } from '../../ui/TabStrip';
import { CanvasView } from '../CanvasView';
import { PhotoBox } from '../PhotoBox';
import styles from './CropTool.module.css';
import { canTurn } from './ratio-pairs';
import type { CropToolState } from './use-crop-tool';

interface CropToolProps {
  /** Made with `useCropTool`. */
  tool: CropToolState;
  /** On the photo, whose corners are its corners: the button that opens the tool, perhaps others. */
  corners: ReactNode;
  /** Below the photo; the tool takes its place. */
  children: ReactNode;
}

/** A photo that can be cut, above all that belongs to it. */
export function CropTool({ tool, corners, children }: CropToolProps) {
  const texts = useTexts();
  const { editor, ratios, isOpen, ratio, isLying } = tool;
  const photo = useValue(editor.photo);
  const { left = 0, top = 0, right = 1, bottom = 1 } = editor.editorCropRect() ?? {};
  const pair = ratios[ratio];

  const turn = (name: 'vertical' | 'horizontal') => {
    const isOn = pair !== undefined && canTurn(pair) && isLying === (name === 'horizontal');
    return (
      <button
        aria-label={name === 'horizontal' ? texts.landscapeFormat : texts.portraitFormat}
        aria-pressed={isOn}
        onClick={() => tool.choose(ratio, name === 'horizontal')}
      >
        <img src={`/assets/images/ic_${name}_${isOn ? 'on' : 'off'}.png`} alt="" />
      </button>
    );
  };

  return (
    <div className={styles.tool} data-open={isOpen || undefined}>
      <div className={styles.photo}>
        <PhotoBox photo={editor.photo}>
          <CanvasView canvas={editor} />
        </PhotoBox>
        {photo.kind === 'loaded' && (
          <div
            className={styles.corners}
            style={{ '--ratio': (right - left) / (bottom - top) } as CSSProperties}
            inert={isOpen}
          >
            {corners}
          </div>
        )}
      </div>
      <div className={styles.below} inert={isOpen}>
        {children}
      </div>
      <div className={styles.bar} inert={!isOpen}>
        <div className={styles.turns}>
          {turn('vertical')}
          {turn('horizontal')}
        </div>
        <TabStrip
          className={styles.ratios}
          mark="dash"
          tabs={ratios.map((labels) => labels[isLying ? 1 : 0])}
          selected={ratio}
          onSelect={(index) => tool.choose(index)}
        />
        <div className={styles.actions}>
          <RoundIconButton name={texts.cancel} icon={<CloseIcon />} onTap={() => tool.close(false)} />
          <button className={styles.reset} onClick={() => editor.resetEditorCrop()}>
            {texts.reset}
          </button>
          <RoundIconButton name={texts.done} icon={<CheckIcon />} onTap={() => tool.close(true)} />
        </div>
      </div>
    </div>
  );
}
