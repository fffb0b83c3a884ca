import { ModelType, photoContentType } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';

/** What a card shows of a template; each part may be missing. */
export interface Cover {
  picture?: string | undefined;
  blurHash?: string | undefined;
  /** Plays over the picture. */
  clip?: string | undefined;
}

const isClip = (address: string | undefined): boolean => address?.includes('.mp4') ?? false;

/** A template's still picture. Lists of more styles prefer one of their own. */
export function stillCoverOf(template: DrawModel, { prefersMoreStyle = false } = {}): Cover {
  const { aiPhotoCoverImage, aiPhotoCoverImageBlurHash, moreStyleImage, compositeUrl, compositeBlurHash } = template;
  if (aiPhotoCoverImage) return { picture: aiPhotoCoverImage, blurHash: aiPhotoCoverImageBlurHash };
  if (template.modelType === ModelType.aiPhoto) return coverByGender(template);
  return { picture: (prefersMoreStyle && moreStyleImage) || compositeUrl, blurHash: compositeBlurHash };
}

function coverByGender(template: DrawModel): Cover {
  const { sex, femaleImage, femaleImageBlurHash, manImage, manImageBlurHash } = template;
  return sex === 'female'
    ? { picture: femaleImage ?? manImage, blurHash: femaleImageBlurHash ?? manImageBlurHash }
    : { picture: manImage ?? femaleImage, blurHash: manImageBlurHash ?? femaleImageBlurHash };
}

/** The clip that shows what a video template makes, above its still picture. */
export function clipCoverOf(template: DrawModel): Cover {
  const media = template.compositeUrl ?? template.videoUrl;
  const blurHash = template.compositeBlurHash ?? template.videoCoverBlurHash;
  if (!isClip(media)) return { picture: media, blurHash };
  return { clip: media, picture: template.originalUrl ?? template.videoCoverUrl, blurHash };
}

/** What a card in a feed shows. */
export function coverOf(template: DrawModel): Cover {
  const { coverVideo, coverVideoThumb, coverVideoBlurHash } = template;
  if (coverVideo) {
    return isClip(coverVideo)
      ? { clip: coverVideo, picture: coverVideoThumb, blurHash: coverVideoBlurHash }
      : { picture: coverVideo, blurHash: coverVideoBlurHash };
  }
  return template.type === photoContentType ? stillCoverOf(template) : clipCoverOf(template);
}
