import { acceptTap } from '../../../common/tap';
import styles from './WorksEmptyCard.module.css';

const tiles = Array.from('abcdefghij', (key) => <i key={key} />);

interface WorksEmptyCardProps {
  title: string;
  message: string;
  action: string;
  onTap: () => void;
}

/** Stands in a list of works that is still empty, and leads to where they are made. */
export function WorksEmptyCard({ title, message, action, onTap }: WorksEmptyCardProps) {
  return (
    <section className={styles.card}>
      <div className={styles.tiles}>{tiles}</div>
      <h2>{title}</h2>
      <p>{message}</p>
      <button onClick={() => acceptTap() && onTap()}>{action}</button>
    </section>
  );
}
