import type { DrawModel } from '../../data/draw-model';
import { newGalleryItem, type RenderOrder, WorkStatus } from '../../data/gallery-item';
import { digests } from '../../platform/digests';
import type { Path } from '../../platform/files';

export interface TextToVideoInput {
  template: DrawModel;
  /** As it was typed. */
  prompt: string;
  /** Its file lies in the images directory. */
  picture?: { path: Path; width: number; height: number } | undefined;
  /** Seconds. */
  length: 4 | 8;
}

/** A new work, with what the backend has to know. */
export function textToVideoOrder({ template, prompt, picture, length }: TextToVideoInput): RenderOrder {
  const item = newGalleryItem({
    renderConfig: [{ id: String(template.id) }],
    originPath: picture?.path ?? '',
    ...(picture && { coverPath: picture.path }),
    originWidth: picture?.width ?? 1,
    originHeight: picture?.height ?? 1,
    modelName: template.name,
    drawType: 'text2-video',
    extra: { positivePrompt: prompt.trim() },
    statusCode: WorkStatus.rendering,
    createdAt: Date.now(),
  });
  return { orderId: digests.uuid(), length, musicUrl: template.backgroundMusicUrl, item };
}
