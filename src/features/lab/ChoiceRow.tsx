import { type Signal, useValue } from '../../common/signals';
import { haptics } from '../../platform/haptics';
import { AppImage } from '../../ui/AppImage';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import styles from './ChoiceRow.module.css';
import type { LabCard } from './lab-lists';

interface ChoiceRowProps {
  title: string;
  choices: readonly LabCard[];
  chosen: Signal<LabCard | undefined>;
}

/** Cards next to each other, one of which is chosen. */
export function ChoiceRow({ title, choices, chosen }: ChoiceRowProps) {
  const current = useValue(chosen);

  function choose(card: LabCard): void {
    if (card === current) return;
    haptics.light();
    chosen.value = card;
  }

  return (
    <section className={styles.choice}>
      <h2>{title}</h2>
      <div className={styles.row} data-scrolls>
        {choices.map((card) => (
          <button key={card.id} aria-pressed={card === current} onClick={() => choose(card)}>
            <span>
              <AppImage source={card.url} />
            </span>
            <strong>{card.name}</strong>
          </button>
        ))}
      </div>
    </section>
  );
}

/** Stands there until the cards have come. */
export function WaitingRow({ title }: { title: string }) {
  return (
    <section className={styles.choice}>
      <h2>{title}</h2>
      <div className={styles.row}>
        {['a', 'b', 'c', 'd', 'e'].map((place) => (
          <div key={place} className={styles.waiting}>
            <PlaceholderShimmer />
          </div>
        ))}
      </div>
    </section>
  );
}
