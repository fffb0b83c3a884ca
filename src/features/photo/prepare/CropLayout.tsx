import { useEffect, useRef, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { CropTool } from '../../../editor/crop/CropTool';
import { innerCropLook } from '../../../editor/crop/crop-overlay';
import { ImageEditor } from '../../../editor/crop/image-editor';
import { cropRatios } from '../../../editor/crop/ratio-pairs';
import { useCropTool } from '../../../editor/crop/use-crop-tool';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import { track } from '../../../tracking/events';
import { BackAppBar } from '../../../ui/BackAppBar';
import { GenerateBar, PromptField } from '../../creation';
import { cutFreely } from './cut-photo';
import type { LayoutProps } from './layout';
import styles from './prepare.module.css';
import { StrengthPanel } from './StrengthPanel';

/** One photo that is drawn whole, unless the user cuts it. */
export function CropLayout({ template, photos: [photo = ''], isLeaving, onGenerate }: LayoutProps) {
  const texts = useTexts();
  const [prompt, setPrompt] = useState('');
  const [strength, setStrength] = useState(50);
  const editor = usePageState(() => new ImageEditor(photo, { look: innerCropLook, margins: () => ({ x: 30, y: 12 }) }));
  const tool = useCropTool(editor, cropRatios);
  const asksForPrompt = template.supportCustom;

  function leave(): boolean {
    if (tool.isOpen) tool.close(false);
    return !tool.isOpen;
  }

  const field = useRef<HTMLTextAreaElement>(null);
  const hasShownField = useRef(false);
  useEffect(() => {
    // Nobody should miss what makes this template their own.
    if (!hasShownField.current) return systemClock.after(1000, () => field.current?.focus());
  }, []);

  function fieldShown(): void {
    if (!hasShownField.current) track('draw_custom_prompt_show', { model_id: template.id });
    hasShownField.current = true;
  }

  const cropButton = (
    <button className={styles.crop} aria-label={texts.cropRatio} onClick={tool.open}>
      <img src="/assets/images/ic_crop_round.png" alt="" />
    </button>
  );
  return (
    <div className={styles.page} data-leaving={isLeaving || undefined}>
      <BackAppBar title={!tool.isOpen && template.name} leading={tool.isOpen ? <span /> : undefined} onBack={leave} />
      <CropTool tool={tool} corners={cropButton}>
        <div className={styles.options}>
          {asksForPrompt ? (
            <PromptField ref={field} value={prompt} onChange={setPrompt} onFocus={fieldShown} />
          ) : (
            <StrengthPanel value={strength} onChange={setStrength} />
          )}
        </div>
        <GenerateBar
          veiled={false}
          onTap={() => onGenerate(() => cutFreely(editor, photo), asksForPrompt ? { prompt } : { strength })}
        />
      </CropTool>
    </div>
  );
}
