import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import styles from './ResultPage.module.css';
import { letGo, showBefore } from './show-before';

/** As long as it is held, the picture is as it was before. */
export function CompareButton({ page }: { page: ResultPageState }) {
  const entry = useValue(page.results.selected);
  return entry && <Button page={page} entry={entry} />;
}

function Button({ page, entry }: { page: ResultPageState; entry: ResultEntry }) {
  const texts = useTexts();
  const isOpen = useValue(entry.open) !== undefined;
  return (
    isOpen && (
      <button
        className={styles.compare}
        aria-label={texts.compare}
        onPointerDown={() => showBefore(page)}
        onPointerUp={() => letGo(page)}
        onPointerLeave={() => letGo(page)}
        onPointerCancel={() => letGo(page)}
      >
        <img src="/assets/images/ic_compare.png" alt="" />
      </button>
    )
  );
}
