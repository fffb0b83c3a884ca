import styles from './LoadFailView.module.css';

/** Stands in the middle of a list that couldn't be loaded or holds nothing. */
export function LoadFailView({ message, detail }: { message: string; detail?: string }) {
  return (
    <div className={styles.view}>
      <img src="/assets/images/ic_load_fail.png" width={30} height={30} alt="" />
      <strong>{message}</strong>
      {detail && <p>{detail}</p>}
    </div>
  );
}
