import type { DrawModel } from '../../data/draw-model';
import { type GalleryItem, newGalleryItem, type RenderOrder, WorkStatus } from '../../data/gallery-item';
import { digests } from '../../platform/digests';

type Work = Pick<GalleryItem, 'drawType'> & Partial<GalleryItem>;

/** A new work, with what the backend has to know. */
export function clipOrder(
  template: DrawModel,
  work: Work,
  choices: Pick<Partial<RenderOrder>, 'length' | 'isHd'> = {},
): RenderOrder {
  const item = newGalleryItem({
    renderConfig: [{ id: String(template.id) }],
    modelName: template.name,
    statusCode: WorkStatus.rendering,
    createdAt: Date.now(),
    ...work,
  });
  return {
    orderId: digests.uuid(),
    length: undefined,
    isHd: undefined,
    musicUrl: template.backgroundMusicUrl,
    ...choices,
    item,
  };
}
