import type { GalleryItem } from '../../data/gallery-item';
import { track } from '../../tracking/events';
import { modelIdOf } from './services';

/** The user looks at a finished clip for the first time. */
export function trackReview(item: GalleryItem): void {
  const model_id = modelIdOf(item);
  if (model_id === undefined) return;
  track('AInewuser_video_review', { model_id });
  track('video_review', { model_id });
}
