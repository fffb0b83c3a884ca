import { useEffect, useState } from 'react';
import { appLogWarning } from '../../../common/logger';
import { until } from '../../../common/signals';
import type { TabBannerModel } from '../../../data/home-config';
import { blurredPicture } from '../../../media/blurred-picture';
import { BlurHash } from '../../../ui/AppImage';
import { isScrolling } from '../../../ui/scrolling';
import styles from './InspirationStrip.module.css';

type Card = Pick<TabBannerModel, 'coverImageUrl' | 'coverImageBlurHash'>;

/** They stay with their cards, whose views come and go as the page is scrolled. */
const copies = new WeakMap<Card, string>();

let lastTurn: Promise<void> = Promise.resolve();

/** Makes the blurred copy of a card's picture: one after the other, and only while no list moves. */
function blur(card: Card, signal: AbortSignal): Promise<void> {
  const turn = async () => {
    await until(isScrolling, (isMoving) => !isMoving);
    if (signal.aborted || copies.has(card) || !card.coverImageUrl) return;
    const copy = await blurredPicture(card.coverImageUrl, { scale: 0.25, strength: 20, gray: 127 });
    const canvas = Object.assign(document.createElement('canvas'), { width: copy.width, height: copy.height });
    // The canvas takes the picture over, so there is nothing left to close.
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(copy);
    copies.set(card, canvas.toDataURL('image/jpeg', 0.9));
  };
  lastTurn = lastTurn.then(turn).catch((error) => appLogWarning(`${card.coverImageUrl} was not blurred`, error));
  return lastTurn;
}

/** Covers the lower part of a card with its own blurred picture, so that words can be read on it. */
export function Haze({ card }: { card: Card }) {
  const [copy, setCopy] = useState(() => copies.get(card));
  useEffect(() => {
    if (copy) return;
    const gone = new AbortController();
    void blur(card, gone.signal).then(() => gone.signal.aborted || setCopy(copies.get(card)));
    return () => gone.abort();
  }, [card, copy]);
  return (
    <div className={styles.haze}>{copy ? <img src={copy} alt="" /> : <BlurHash hash={card.coverImageBlurHash} />}</div>
  );
}
