import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap, TapGuard } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { useSpotlightTarget } from '../../../ui/Spotlight';
import { FavoriteButton, isUsualStyle, redraw } from '../panels';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import styles from './TopBar.module.css';

interface TopBarProps {
  page: ResultPageState;
  onBack(): void;
}

export function TopBar({ page, onBack }: TopBarProps) {
  const texts = useTexts();
  const entry = useValue(page.results.selected);
  return (
    <header className={styles.bar}>
      <button className={styles.back} aria-label={texts.back} onClick={onBack}>
        <img src="/assets/images/ic_result_back.png" alt="" />
      </button>
      {entry && <About page={page} entry={entry} />}
    </header>
  );
}

/** What the picture in front is, and a way to more of its kind. */
function About({ page, entry }: { page: ResultPageState; entry: ResultEntry }) {
  const texts = useTexts();
  const { template } = useValue(entry.draw).values;
  const isOpen = useValue(entry.open) !== undefined;
  const target = useSpotlightTarget<HTMLButtonElement>('redraw');
  const [guard] = useState(() => new TapGuard());
  const isCovered = useValue(page.sheet) !== undefined;
  return (
    <div className={styles.about} inert={isCovered}>
      {isUsualStyle(template) && (
        <>
          <h1>{template.name}</h1>
          <FavoriteButton template={template} />
        </>
      )}
      {isOpen && (
        <button
          ref={target}
          className={styles.redraw}
          onClick={() => guard.accept() && acceptTap() && void redraw(page)}
        >
          <img src="/assets/images/ic_redraw_black.png" alt="" />
          {texts.redraw}
        </button>
      )}
    </div>
  );
}
