import { useState } from 'react';
import { appLogError } from '../../common/logger';
import { wholeNumber } from '../../common/numbers';
import { type Infer, jsonText, textMap } from '../../common/record';
import { acceptTap } from '../../common/tap';
import type { OpenScreenCard } from '../../data/home-config';
import { CompareView } from '../../media/compare/CompareView';
import { isLowEndDevice } from '../../media/low-end';
import { VideoCoverPreview } from '../../media/players/VideoCoverPreview';
import { track } from '../../tracking/events';
import { trackAttributionEvent } from '../../tracking/milestones';
import { AppImage, BlurHash } from '../../ui/AppImage';
import type { Close } from '../../ui/dialogs';
import styles from './CardsPopup.module.css';
import { type CardPictures, isClip, openPictures } from './card-pictures';
import { LoopPager } from './LoopPager';
import { CloseOffer, offerWipe, showOffer } from './offer';

/** What a card leads to. */
const target = jsonText(textMap);
type Target = Infer<typeof target>;

interface CardsPopupProps {
  cards: readonly OpenScreenCard[];
  pictures: readonly CardPictures[];
  close: Close<Target>;
}

function CardsPopup({ cards, pictures, close }: CardsPopupProps) {
  const [shown, setShown] = useState(0);
  const [hasMoved, setMoved] = useState(false);
  /** The clips that play; one that has ended gives way soon. */
  const [clips, setClips] = useState<Record<number, 'playing' | 'ended'>>({});

  function stay(): number {
    const card = cards[shown];
    if (card && isClip(card)) return { playing: 30_000, ended: 1500, none: 6000 }[clips[shown] ?? 'none'];
    return hasMoved ? 3000 : 4000;
  }

  function open(card: OpenScreenCard): void {
    if (!acceptTap()) return;
    try {
      const values = target.read(card.actionArgs);
      const modelId = wholeNumber(values.model_id);
      track('OCRpopup_click');
      if (values.model_id !== undefined && modelId === undefined)
        throw new TypeError(`No template: ${values.model_id}`);
      tellChoice(shown + 1, modelId);
      close({ ...values, screen_index: String(shown + 1) });
    } catch (error) {
      appLogError('The card leads nowhere', error);
    }
  }

  return (
    <div className={styles.popup}>
      <LoopPager
        className={styles.pager}
        share={0.9}
        stay={stay()}
        onPage={(page) => {
          setShown(page);
          setMoved(true);
          setClips({});
        }}
        pages={cards.map((card, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a card is known by its place
          <section key={index} className={styles.card}>
            <Picture
              card={card}
              pictures={pictures[index] ?? { cover: card.coverImageUrl }}
              onClip={(state) => setClips((now) => ({ ...now, [index]: state }))}
            />
            <button className={styles.open} onClick={() => open(card)}>
              <span>
                <strong>{card.name}</strong>
                <small>{card.category}</small>
                <em>{card.title}</em>
              </span>
              <img src="/assets/images/btn_open_screen.png" width={33} height={33} alt="" />
            </button>
            <CloseOffer shown={shown} close={() => close()} />
          </section>
        ))}
      />
    </div>
  );
}

function tellChoice(index: number, modelId: number | undefined): void {
  const choice = { index, model_id: modelId };
  track('AInewuser_screen_end', { ...choice, action: 'click' });
  track('AIDAUuser_screen_end', { ...choice, action: 'click' });
  track('AInewuser_screen_start', choice);
  track('AIDAUuser_screen_start', choice);
  trackAttributionEvent('', 'opscr1');
}

interface PictureProps {
  card: OpenScreenCard;
  pictures: CardPictures;
  onClip: (state: 'playing' | 'ended') => void;
}

function Picture({ card, pictures: { cover, before }, onClip }: PictureProps) {
  const colours = <BlurHash hash={card.coverImageBlurHash} />;
  const still = (source: string | undefined) =>
    source ? <AppImage source={source} blurHash={card.coverImageBlurHash} failed={() => colours} /> : colours;
  if (isClip(card)) {
    if (before && isLowEndDevice()) return still(before);
    return (
      <VideoCoverPreview
        source={cover}
        placeholder={still(before)}
        loops={false}
        onReady={() => onClip('playing')}
        onCompleted={() => onClip('ended')}
      />
    );
  }
  if (!before) return still(cover);
  return <CompareView first={before} second={cover} {...offerWipe} loading={still(cover)} placeholder={still(cover)} />;
}

/** Shows the cards; gives what the one leads to that the user has chosen. */
export async function showCards(cards: readonly OpenScreenCard[]): Promise<Target | undefined> {
  const pictures = await Promise.all(cards.map(openPictures));
  track('OCRpopup_show');
  const chosen = await showOffer<Target>((close) => <CardsPopup cards={cards} pictures={pictures} close={close} />);
  for (const { cover, before = '' } of pictures) for (const address of [cover, before]) URL.revokeObjectURL(address);
  return chosen;
}
