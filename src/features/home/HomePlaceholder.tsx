import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import styles from './HomePlaceholder.module.css';

const boxes = [1, 2, 3, 4].map((number) => <i key={number} />);

/** The shapes of the feed while it loads. */
export function HomePlaceholder() {
  return (
    <div className={styles.page} aria-busy>
      <img src="/assets/images/preview.webp" alt="" />
      <PlaceholderShimmer>
        <div className={styles.tools}>{boxes}</div>
        {[1, 2].map((number) => (
          <div key={number} className={styles.section}>
            <b />
            <b />
            <div className={styles.cards}>{boxes}</div>
          </div>
        ))}
      </PlaceholderShimmer>
    </div>
  );
}
