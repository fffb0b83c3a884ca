import { appLogWarning } from '../../common/logger';
import type { OpenScreenCard } from '../../data/home-config';
import { cacheOpenScreenFile, openScreenFile } from '../../media/downloads/open-screen-cache';

export const isClip = ({ coverImageUrl }: OpenScreenCard): boolean => coverImageUrl.includes('.mp4');

/** What a card shows: addresses, or paths on the device once the pictures are kept there. */
export interface CardPictures {
  cover: string;
  before?: string | undefined;
}

/** Fetches the pictures of cards before anyone sees them. One that fails is shown from its address. */
export async function keepCardPictures(cards: readonly OpenScreenCard[]): Promise<void> {
  const keep = (...file: Parameters<typeof cacheOpenScreenFile>) =>
    cacheOpenScreenFile(...file).catch((error) => appLogWarning('A picture was not kept', error));
  await Promise.all(
    cards.flatMap((card, index) => {
      const { coverImageUrl, coverImageBlurHash, originalCoverImageUrl: before } = card;
      if (isClip(card)) return [];
      const cover = keep(index, 'composite', coverImageUrl, coverImageBlurHash);
      return before ? [cover, keep(index, 'origin', before, before)] : [cover];
    }),
  );
}

export async function picturesOf(card: OpenScreenCard, index: number): Promise<CardPictures> {
  const { coverImageUrl, coverImageBlurHash, originalCoverImageUrl } = card;
  const before = originalCoverImageUrl || undefined;
  if (isClip(card)) return { cover: coverImageUrl, before };
  const [keptCover, keptBefore] = await Promise.all([
    openScreenFile(index, 'composite', coverImageBlurHash),
    before && openScreenFile(index, 'origin', before),
  ]);
  return { cover: keptCover ?? coverImageUrl, before: keptBefore || before };
}
