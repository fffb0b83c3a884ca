import { useState } from 'react';
import { haptics } from '../../platform/haptics';
import type { ImageEditor } from './image-editor';
import { canTurn, type RatioPair, rangeOfLabel } from './ratio-pairs';

export interface CropToolState {
  readonly editor: ImageEditor;
  readonly ratios: readonly RatioPair[];
  /** The photo is being cut; until that ends, the page shows nothing else. */
  readonly isOpen: boolean;
  /** The place of the shape that is chosen. */
  readonly ratio: number;
  readonly isLying: boolean;
  open(): void;
  /** Keeps the cut, or goes back to the last one. */
  close(keeps: boolean): void;
  choose(ratio: number, isLying?: boolean): void;
}

/** Lets a page open the crop tool over its photo. The page keeps the editor, which stands in its normal mode. */
export function useCropTool(editor: ImageEditor, ratios: readonly RatioPair[]): CropToolState {
  const [isOpen, setOpen] = useState(false);
  const [choice, setChoice] = useState<{ ratio: number; isLying: boolean }>();

  function choose(ratio: number, isLying: boolean): void {
    const pair = ratios[ratio];
    if (!pair) return;
    setChoice({ ratio, isLying });
    editor.setCropRatioRange(rangeOfLabel(pair[isLying ? 1 : 0]));
  }

  return {
    editor,
    ratios,
    isOpen,
    ratio: choice?.ratio ?? 0,
    isLying: choice?.isLying ?? false,

    open() {
      const photo = editor.editorImageSize();
      if (!photo) return;
      haptics.light();
      if (!choice) choose(0, photo.width > photo.height);
      editor.changeEditorMode('crop');
      setOpen(true);
    },

    close(keeps) {
      if (keeps) editor.applyEditorCrop();
      else editor.changeEditorMode('normal');
      setOpen(false);
    },

    choose(ratio, isLying = choice?.isLying ?? false) {
      const pair = ratios[ratio];
      const isTurn = ratio === choice?.ratio;
      if (isTurn && (isLying === choice.isLying || !pair || !canTurn(pair))) return;
      haptics.light();
      choose(ratio, isLying);
    },
  };
}
