import type { DrawModel } from './draw-model';

/** The photos that a video template asks for. */
export type ImageToVideoKind = 'couple' | 'singleHalf' | 'singleFull' | 'singleCommon';

export function imageToVideoKind({ inputElement, elementSpec }: DrawModel): ImageToVideoKind {
  if (inputElement === 1) return 'couple';
  if (elementSpec === 1) return 'singleHalf';
  return elementSpec === 2 ? 'singleFull' : 'singleCommon';
}
