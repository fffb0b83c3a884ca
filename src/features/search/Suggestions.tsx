import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import styles from './Suggestions.module.css';
import { Origin, type SearchPageState } from './search-page-state';

/** Words that may be meant by what stands in the field. */
export function Suggestions({ page }: { page: SearchPageState }) {
  const words = useValue(page.suggestions);
  return (
    <div className={styles.list}>
      {words.map((word) => (
        <button key={word} onClick={() => acceptTap() && void page.runSearch(Origin.suggestion, word)}>
          <img src="/assets/images/ic_search.png" width={12} height={12} alt="" />
          <span>{word}</span>
          <img src="/assets/images/ic_search_key.png" width={11} height={11} alt="" />
        </button>
      ))}
    </div>
  );
}
