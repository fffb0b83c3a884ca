import { useState } from 'react';
import { acceptTap } from '../../../common/tap';
import type { TabBannerModel } from '../../../data/home-config';
import { dispatchCardAction } from '../../open';
import { CoverView } from '../../templates';
import styles from './Banners.module.css';

/** Large pictures to swipe through. On top of the page they reach up to its edge, behind the app bar. */
export function Banners({ cards, isOnTop }: { cards: readonly TabBannerModel[]; isOnTop: boolean }) {
  const [shown, setShown] = useState(0);
  return (
    <section className={styles.banners} data-on-top={isOnTop || undefined}>
      <div
        className={styles.pager}
        onScroll={({ currentTarget: pager }) => setShown(Math.round(pager.scrollLeft / pager.clientWidth))}
      >
        {cards.map((card, index) => (
          <Banner
            // biome-ignore lint/suspicious/noArrayIndexKey: several cards may have the same id
            key={index}
            card={card}
          />
        ))}
      </div>
      {cards.length > 1 && (
        <div className={styles.dots}>
          {cards.map((_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
            <i key={index} data-shown={index === shown || undefined} />
          ))}
        </div>
      )}
    </section>
  );
}

function Banner({ card }: { card: TabBannerModel }) {
  const { title, subTitle, btnText, coverImageUrl, coverImageBlurHash, coverVideoUrl } = card;
  const cover = { picture: coverImageUrl, blurHash: coverImageBlurHash, clip: coverVideoUrl };
  return (
    <button className={styles.banner} onClick={() => acceptTap() && dispatchCardAction(card)}>
      <div className={styles.picture}>
        <CoverView cover={cover} />
      </div>
      <div className={styles.words}>
        {title && <h2>{title}</h2>}
        {subTitle && <p>{subTitle}</p>}
        {btnText && <span className={styles.action}>{btnText}</span>}
      </div>
    </button>
  );
}
