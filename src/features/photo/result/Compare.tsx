import { useValue } from '../../../common/signals';
import { CompareButton } from '../../creation';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import styles from './ResultPage.module.css';
import { letGo, showBefore } from './show-before';

/** Compares the picture in front. */
export function Compare({ page }: { page: ResultPageState }) {
  const entry = useValue(page.results.selected);
  return entry && <CompareEntry page={page} entry={entry} />;
}

function CompareEntry({ page, entry }: { page: ResultPageState; entry: ResultEntry }) {
  const isOpen = useValue(entry.open) !== undefined;
  return (
    isOpen && (
      <div className={styles.compare}>
        <CompareButton onHold={() => showBefore(page)} onLetGo={() => letGo(page)} />
      </div>
    )
  );
}
