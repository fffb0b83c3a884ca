import { useState } from 'react';
import { CanvasView } from '../../../editor/CanvasView';
import { innerCropLook } from '../../../editor/crop/crop-overlay';
import { isAnySize, rangeOfSize } from '../../../editor/crop/cut-sizes';
import { ImageEditor } from '../../../editor/crop/image-editor';
import { RatioBar } from '../../../editor/crop/RatioBar';
import { PhotoBox } from '../../../editor/PhotoBox';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import type { Size } from '../../../platform/window';
import { BackAppBar } from '../../../ui/BackAppBar';
import { GenerateBar } from '../../creation';
import { cutFreely, cutToSize } from './cut-photo';
import { type Layout, type LayoutProps, offeredSizes } from './layout';
import { NumberWheel } from './NumberWheel';
import styles from './prepare.module.css';
import { StrengthPanel } from './StrengthPanel';

interface FrameLayoutProps extends LayoutProps {
  asks: Exclude<Layout, 'cropTool' | 'couple'>;
}

/** One photo below a frame that has the shape of the picture to be drawn. */
export function FrameLayout({ template, photos: [photo = ''], isLeaving, onGenerate, asks }: FrameLayoutProps) {
  const texts = useTexts();
  const [{ sizes, first }] = useState(() => offeredSizes(template));
  const [selected, setSelected] = useState(first);
  const [age, setAge] = useState(18);
  const [strength, setStrength] = useState(50);
  const size = sizes[selected] as Size;
  const editor = usePageState(
    () =>
      new ImageEditor(photo, {
        mode: 'crop',
        range: rangeOfSize(size),
        look: innerCropLook,
        margins: () => ({ x: 16, y: 12 }),
      }),
  );

  function select(index: number): void {
    setSelected(index);
    editor.setCropRatioRange(rangeOfSize(sizes[index] as Size));
  }

  const cut = () => (isAnySize(size) ? cutFreely(editor, photo) : cutToSize(editor, size));
  const choices = { ...(asks === 'number' && { age }), ...(asks === 'strength' && { strength }) };

  return (
    <div className={styles.page} data-leaving={isLeaving || undefined}>
      <BackAppBar title={template.name} />
      <div className={styles.photo}>
        <PhotoBox photo={editor.photo}>
          <CanvasView canvas={editor} />
        </PhotoBox>
      </div>
      <div className={styles.options}>
        {asks === 'number' && <NumberWheel value={age} onChange={setAge} />}
        <section className={styles.sizes}>
          <h2>{texts.cropRatio}</h2>
          <RatioBar sizes={sizes} selected={selected} onSelect={select} />
        </section>
        {asks === 'strength' && <StrengthPanel value={strength} onChange={setStrength} />}
      </div>
      <GenerateBar veiled={false} onTap={() => onGenerate(cut, choices)} />
    </div>
  );
}
