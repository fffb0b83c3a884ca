import { ModelType, photoContentType } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';

/** What a card shows of a template; each part may be missing. */
export interface Cover {
  picture?: string | undefined;
  blurHash?: string | undefined;
  /** Plays over the picture. */
  clip?: string | undefined;
}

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

/** What an address leads to, a picture or a clip; a clip has a still picture below it. */
const mediaCover = (media: string | undefined, blurHash: string | undefined, still?: string): Cover =>
  media?.includes('.mp4') ? { clip: media, picture: still, blurHash } : { picture: media, blurHash };

/** The clip that shows what a video template makes, above its still picture. */
export function clipCoverOf(template: DrawModel): Cover {
  const { compositeUrl, videoUrl, compositeBlurHash, videoCoverBlurHash, originalUrl, videoCoverUrl } = template;
  return mediaCover(compositeUrl ?? videoUrl, compositeBlurHash ?? videoCoverBlurHash, originalUrl ?? videoCoverUrl);
}

/** A template may have pictures for special places: where it is recommended, and among what a search has found. */
export type SpecialCover = 'recommendation' | 'search';

/** What a card shows. A special cover that the template doesn't have leaves the usual one. */
export function coverOf(template: DrawModel, special?: SpecialCover): Cover {
  const { recommendationImage, coverVideo, searchPageCoverImage } = template;
  if (special === 'recommendation' && recommendationImage) {
    return mediaCover(recommendationImage, template.recommendationImageBlurHash);
  }
  if (coverVideo) return mediaCover(coverVideo, template.coverVideoBlurHash, template.coverVideoThumb);
  if (template.type !== photoContentType) return clipCoverOf(template);
  if (special === 'search' && searchPageCoverImage) {
    return { picture: searchPageCoverImage, blurHash: template.searchPageCoverImageBlurHash };
  }
  return stillCoverOf(template);
}

/** A photo and what the template made of it. Those that show a clip or have only one of the two have nothing to compare. */
export function comparisonOf({ type, coverVideo, originalUrl, compositeUrl, compositeBlurHash }: DrawModel) {
  if (type !== photoContentType || coverVideo || !originalUrl || !compositeUrl) return undefined;
  return { before: originalUrl, after: { picture: compositeUrl, blurHash: compositeBlurHash } };
}
