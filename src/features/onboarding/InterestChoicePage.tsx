import { type ReactNode, useEffect, useState } from 'react';
import { systemClock } from '../../common/clock';
import { acceptTap } from '../../common/tap';
import { fixedTexts } from '../../l10n/fixed-texts';
import { useTexts } from '../../l10n/texts';
import { usePageSignal } from '../../navigation/NavigatorView';
import { interestModelRoute } from '../../navigation/routes';
import { appState } from '../../net/app-state';
import { track } from '../../tracking/events';
import { showLoadingDialog } from '../../ui/dialogs';
import { ArrowForwardIcon } from '../../ui/icons';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import { homeCatalog } from '../catalog';
import { CoverView, featureAreaLabel } from '../templates';
import { fetchFirstOfHome, fetchOfferedCover } from './ahead';
import styles from './InterestChoicePage.module.css';
import { coverOfInterest, findInterests, type Interest, interestsOf } from './interests';
import { leave } from './way';

/** While this lasts, home and the chosen template's cover come. */
const preparing = 5000;

const areas = ['AI FILTER', 'AI PHOTO', 'AI EDITOR', 'AI VIDEO'] as const;

/** Asks what a new user would like to try first. */
export function InterestChoicePage() {
  const texts = useTexts();
  const signal = usePageSignal();
  const [interests, setInterests] = useState(() => interestsOf(homeCatalog.content.peek()));

  useEffect(() => {
    void findInterests(homeCatalog.content).then((found) => {
      setInterests(found);
      const home = homeCatalog.content.peek();
      if (home.kind === 'loaded') fetchFirstOfHome(home.value);
    });
  }, []);

  async function choose({ title, modelId }: Interest): Promise<void> {
    track('AInewuser_prefer', { prefer: title });
    appState.chosenModelId.value = modelId;
    fetchOfferedCover(homeCatalog.templateById(modelId));
    const closeOverlay = showLoadingDialog({ backAllowed: false });
    await systemClock.sleep(preparing, signal);
    closeOverlay();
    leave(interestModelRoute);
  }

  return (
    <main className={styles.page}>
      <h1>{texts.onboardingUseQuestion}</h1>
      <p>{texts.pickFavoritePreset}</p>
      <div className={styles.list}>
        {!interests && <Placeholders />}
        {interests?.map((interest, place) => (
          <Tile
            // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and several may have no template
            key={place}
            cover={
              <div className={styles.cover}>
                <CoverView cover={coverOfInterest(interest)} alwaysMoves hasOwnPlayer />
              </div>
            }
            label={featureAreaLabel(areas[interest.type] ?? 'AI FILTER', texts)}
            title={interest.title}
            onTap={() => void choose(interest).catch(() => undefined)}
          />
        ))}
        {interests && (
          <Tile
            cover={<img className={styles.last} src="/assets/images/img_interest_last.webp" alt="" />}
            title={fixedTexts.exploreMore}
            onTap={() => leave(interestModelRoute)}
          />
        )}
      </div>
    </main>
  );
}

interface TileProps {
  cover: ReactNode;
  label?: string;
  title: string;
  onTap: () => void;
}

const Tile = ({ cover, label, title, onTap }: TileProps) => (
  <button className={styles.tile} onClick={() => acceptTap() && onTap()}>
    {cover}
    <span className={styles.words}>
      {label && <small>{label}</small>}
      <b>{title}</b>
    </span>
    <ArrowForwardIcon size={16} />
  </button>
);

const Placeholders = () => (
  <PlaceholderShimmer>
    <div className={styles.placeholders}>
      <i />
      <i />
      <i />
    </div>
  </PlaceholderShimmer>
);
