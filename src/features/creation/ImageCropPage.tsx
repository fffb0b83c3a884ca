import { type CSSProperties, useState } from 'react';
import { appLogError } from '../../common/logger';
import { useValue } from '../../common/signals';
import { CanvasView } from '../../editor/CanvasView';
import { innerCropLook } from '../../editor/crop/crop-overlay';
import { ImageEditor } from '../../editor/crop/image-editor';
import { fixedRatio } from '../../editor/crop/ratio-range';
import { useTexts } from '../../l10n/texts';
import { usePageSignal, usePageState } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import type { imageCropRoute } from '../../navigation/routes';
import { BackAppBar } from '../../ui/BackAppBar';
import { GradientButton, RoundIconButton } from '../../ui/buttons';
import { CheckIcon, CloseIcon } from '../../ui/icons';
import { LoadFailView } from '../../ui/LoadFailView';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import { showToast } from '../../ui/toasts';
import styles from './ImageCropPage.module.css';

/** Lets the user move and zoom a picture under a frame, and gives what the frame shows. */
export function ImageCropPage({ query, close }: PageProps<typeof imageCropRoute>) {
  const { source, title, ratio, 'image-uri': picture } = query;
  const isForClip = source === 't2v';
  const texts = useTexts();
  const page = usePageSignal();
  const editor = usePageState(
    () =>
      new ImageEditor(picture, {
        mode: 'crop',
        range: fixedRatio(ratio),
        look: isForClip ? innerCropLook : { ...innerCropLook, cornerWidth: 0, hasFaceGuide: source === 'face' },
        margins: ({ width }) => ({ x: (width * 97) / 1179, y: 5 }),
      }),
  );
  const photo = useValue(editor.photo);
  const [isBusy, setBusy] = useState(false);

  async function cut(): Promise<void> {
    setBusy(true);
    try {
      const size = isForClip ? { width: 720, height: 1280 } : { width: 768, height: 1024 };
      const result = await editor.exportEditorImage(size);
      if (page.aborted) result.close();
      else close(result);
    } catch (error) {
      appLogError('The picture could not be cut', error);
      if (!page.aborted) showToast(texts.cropFailed);
      setBusy(false);
    }
  }

  const done = isBusy || photo.kind === 'failed' ? undefined : cut;
  return (
    <div className={styles.page}>
      <BackAppBar title={title} leading={isForClip ? undefined : <span />} />
      <main className={styles.area} data-roomy={isForClip || undefined}>
        <CanvasView canvas={editor} />
        {photo.kind === 'loading' && (
          <div className={styles.loading} style={{ '--ratio': ratio } as CSSProperties}>
            <PlaceholderShimmer />
          </div>
        )}
        {photo.kind === 'failed' && (
          <div className={styles.failed}>
            <LoadFailView message={texts.imageLoadError} />
          </div>
        )}
      </main>
      {isForClip ? (
        <GradientButton className={styles.done} label={texts.done} onTap={done} />
      ) : (
        <footer className={styles.tools}>
          <RoundIconButton name={texts.cancel} icon={<CloseIcon />} onTap={() => close()} />
          {photo.kind !== 'failed' && (
            <>
              <button className={styles.reset} onClick={() => editor.resetEditorCrop()}>
                {texts.reset}
              </button>
              <RoundIconButton name={texts.done} icon={<CheckIcon />} onTap={() => done?.()} />
            </>
          )}
        </footer>
      )}
    </div>
  );
}
