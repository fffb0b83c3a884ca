import type { DrawModel } from './draw-model';

/** What a template that makes videos from photos wants to see in them. */
export type ImageToVideoKind = 'couple' | 'halfBody' | 'fullBody' | 'anything';

export function imageToVideoKind({ inputElement, elementSpec }: DrawModel): ImageToVideoKind {
  if (inputElement === 1) return 'couple';
  return elementSpec === 1 ? 'halfBody' : elementSpec === 2 ? 'fullBody' : 'anything';
}
