import { ModelType } from '../../../data/codes';
import type { DrawModel } from '../../../data/draw-model';
import { isPair } from '../../../media/videos/before-after-clip';
import type { Size } from '../../../platform/window';

/** In what form a picture is shown and shared. */
export type ShareView = 'video' | 'compare' | 'original' | 'decorate';
export type ShareTarget = 'save' | 'copy' | 'tiktok' | 'instagram' | 'facebook' | 'whatsapp' | 'more';
export type ShareKind = 'couple' | 'minime' | 'diylab' | 'group';

export function shareKindOf({ modelType }: DrawModel): ShareKind {
  if (modelType === ModelType.couple) return 'couple';
  if (modelType === ModelType.minime) return 'minime';
  // Both are drawn from a face, so there is no photo that could turn into the picture.
  return modelType === ModelType.diyLab || modelType === ModelType.aiPhoto ? 'diylab' : 'group';
}

const ratioOf = ({ width, height }: Size) => width / height;

/** Photo and picture take each other's place only where they have one shape. */
export function shareViewsOf(template: DrawModel, photo: Size, picture: Size): ShareView[] {
  if (shareKindOf(template) === 'diylab') return ['compare', 'original', 'decorate'];
  const hasClip = !template.isFixedSize && isPair(photo, picture);
  const isAlike = Math.abs(ratioOf(photo) - ratioOf(picture)) < 0.01;
  return [...(hasClip ? (['video'] as const) : []), ...(isAlike ? (['compare'] as const) : []), 'original', 'decorate'];
}

/** What can be done with it in that form. Only the comparison with a photo has a page of its own to link to. */
export const shareTargetsOf = (view: ShareView, kind: ShareKind): ShareTarget[] => [
  view === 'compare' && kind !== 'diylab' ? 'copy' : 'save',
  ...(view === 'video' ? (['tiktok'] as const) : []),
  'instagram',
  'facebook',
  'whatsapp',
  'more',
];
