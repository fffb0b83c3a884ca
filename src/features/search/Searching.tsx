import { intoColumns } from '../../ui/columns';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import styles from './Results.module.css';

const ratios = [1, 9 / 16, 16 / 9, 4 / 5, 5 / 4, 3 / 4, 4 / 3, 2 / 3, 3 / 2, 1 / 2, 2];
const tiles = ratios.map((ratio, place) => ({ ratio, opacity: 1 - place / ratios.length }));

/** Stands where the results will be. */
export const Searching = () => (
  <div className={styles.body}>
    <PlaceholderShimmer>
      <div className={styles.grid}>
        {intoColumns(tiles, 2, ({ ratio }) => ratio).map((column) => (
          <div key={column[0]?.ratio}>
            {column.map(({ ratio, opacity }) => (
              <i key={ratio} style={{ aspectRatio: ratio, opacity }} />
            ))}
          </div>
        ))}
      </div>
    </PlaceholderShimmer>
  </div>
);
