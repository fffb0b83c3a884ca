import type { DrawModel } from '../../../data/draw-model';
import { texts } from '../../../l10n/texts';
import { pictures } from '../../../platform/pictures';
import { track } from '../../../tracking/events';
import { clipOrder } from '../order';
import type { WantedClip } from '../sending';
import type { ClipDraft } from './clip-draft';

/** A clip of what a draft says now. */
export function wantedClip(draft: ClipDraft, template: DrawModel): WantedClip {
  const [prompt, picture, length] = [draft.prompt.peek(), draft.picture.peek(), draft.length.peek()];
  const isStillShown = () => draft.prompt.peek() === prompt && draft.picture.peek() === picture;
  return {
    prompt,
    message: picture ? texts.value.uploading : texts.value.loading,
    isStillShown,
    async prepare() {
      const { width, height } = picture ? await pictures.size(picture) : { width: 1, height: 1 };
      const work = {
        drawType: 'text2-video',
        originPath: picture ?? '',
        ...(picture && { coverPath: picture }),
        originWidth: width,
        originHeight: height,
        extra: { positivePrompt: prompt.trim() },
      } as const;
      return clipOrder(template, work, { length });
    },
    onTaken() {
      track('NU_Sora2_drawstart');
      if (isStillShown()) draft.clear();
    },
  };
}
