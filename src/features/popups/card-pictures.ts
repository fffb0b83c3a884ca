import { appLogWarning } from '../../common/logger';
import type { OpenScreenCard } from '../../data/home-config';
import { cacheOpenScreenFile, openScreenFile } from '../../media/downloads/open-screen-cache';
import { files } from '../../platform/files';

export const isClip = ({ coverImageUrl }: OpenScreenCard): boolean => coverImageUrl.includes('.mp4');

/** The addresses of what a card shows. */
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

/** Those that the device keeps are ready to be drawn, so that nobody sees them come. Their addresses are to be revoked. */
export async function openPictures(card: OpenScreenCard, index: number): Promise<CardPictures> {
  const { coverImageUrl: cover, coverImageBlurHash, originalCoverImageUrl } = card;
  const before = originalCoverImageUrl || undefined;
  if (isClip(card)) return { cover, before };
  const [keptCover, keptBefore] = await Promise.all([
    openKept(index, 'composite', coverImageBlurHash),
    before && openKept(index, 'origin', before),
  ]);
  return { cover: keptCover ?? cover, before: keptBefore || before };
}

async function openKept(...picture: Parameters<typeof openScreenFile>): Promise<string | undefined> {
  const path = await openScreenFile(...picture);
  if (!path) return undefined;
  const image = new Image();
  image.src = URL.createObjectURL(await files.open(path));
  await image.decode().catch(() => undefined);
  return image.src;
}
