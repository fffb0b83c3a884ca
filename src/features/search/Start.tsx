import type { ReactNode } from 'react';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { useTexts } from '../../l10n/texts';
import { LoadFailView } from '../../ui/LoadFailView';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import styles from './Start.module.css';
import { Origin, type SearchPageState } from './search-page-state';
import { searchService } from './services';

const longestChip = 15;

function shortened(text: string): string {
  const signs = [...text];
  return signs.length > longestChip ? `${signs.slice(0, longestChip).join('')}...` : text;
}

/** What was searched before, and what others search, while the field is empty. */
export function Start({ page }: { page: SearchPageState }) {
  const texts = useTexts();
  const history = useValue(page.history);
  return (
    <div className={styles.start}>
      {history.length > 0 && (
        <section>
          <Title
            text={texts.history}
            icon="ic_ashcan.png"
            action={texts.deleteAction}
            act={() => page.clearSearchHistory()}
          />
          <div className={styles.chips}>
            {history.map((entry) => (
              <button key={entry} onClick={() => acceptTap() && void page.runSearch(Origin.history, entry)}>
                {shortened(entry)}
              </button>
            ))}
          </div>
        </section>
      )}
      <section>
        <Title
          text={texts.splashYourInspiration}
          icon="ic_search_refresh.png"
          action={texts.retry}
          act={() => void searchService.loadSearchIndex()}
        />
        <HotWords page={page} />
      </section>
    </div>
  );
}

interface TitleProps {
  text: string;
  icon: string;
  /** What its button does. */
  action: string;
  act: () => void;
}

const Title = ({ text, icon, action, act }: TitleProps): ReactNode => (
  <header className={styles.title}>
    <h2>{text}</h2>
    <button aria-label={action} onClick={act}>
      <img src={`/assets/images/${icon}`} width={14} height={14} alt="" />
    </button>
  </header>
);

function HotWords({ page }: { page: SearchPageState }) {
  const texts = useTexts();
  const words = useValue(searchService.hotWords);
  if (words.kind === 'failed') {
    return (
      <button className={styles.failed} onClick={() => void searchService.loadSearchIndex()}>
        <LoadFailView message={texts.failedToLoad} detail={texts.tapToReload} />
      </button>
    );
  }
  if (words.kind === 'loading') {
    return (
      <PlaceholderShimmer>
        <div className={styles.bars}>
          {Array.from({ length: 10 }, (_, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
            <i key={place} />
          ))}
        </div>
      </PlaceholderShimmer>
    );
  }
  const { value } = words;
  return (
    <div className={styles.words}>
      {value.map((word) => (
        <button key={word} onClick={() => acceptTap() && void page.runSearch(Origin.hotWord, word)}>
          {word}
        </button>
      ))}
    </div>
  );
}
