import { acceptTap } from '../../../common/tap';
import type { HomeTabModel, TabBannerModel } from '../../../data/home-config';
import { type L, useTexts } from '../../../l10n/texts';
import { NearBox } from '../../../ui/NearBox';
import { dispatchCardAction } from '../../open';
import { CoverView } from '../../templates';
import { Haze } from './Haze';
import styles from './InspirationStrip.module.css';

/** What a card leads to, by its `contentType`. */
const kinds: readonly (keyof L)[] = ['aiFilter', 'aiPhoto', 'aiMagic', 'diyLab', 'aiEditor', 'aiVideo'];

/** Ideas to start from, each a card with a line of text. */
export function InspirationStrip({ tab, cards }: { tab: HomeTabModel; cards: readonly TabBannerModel[] }) {
  return (
    <section className={styles.section}>
      <h2>{tab.localTabName ?? tab.name}</h2>
      <NearBox className={styles.row}>
        {cards.map((card, index) => (
          <Card
            // biome-ignore lint/suspicious/noArrayIndexKey: several cards may have the same id
            key={index}
            card={card}
          />
        ))}
      </NearBox>
    </section>
  );
}

function Card({ card }: { card: TabBannerModel }) {
  const texts = useTexts();
  const { title, contentType, coverImageUrl, coverImageBlurHash, coverVideoUrl } = card;
  const kind = contentType === undefined ? undefined : kinds[contentType];
  const cover = { picture: coverImageUrl, blurHash: coverImageBlurHash, clip: coverVideoUrl };
  return (
    <button className={styles.card} onClick={() => acceptTap() && dispatchCardAction(card)}>
      <CoverView cover={cover} />
      <Haze card={card} />
      <div className={styles.words}>
        <p>{title}</p>
        {kind && <small>{texts[kind] as string}</small>}
      </div>
    </button>
  );
}
