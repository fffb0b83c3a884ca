import type { ReactNode } from 'react';
import styles from './views.module.css';

/** One state of a view, with its name above it. */
export function State({ name, children }: { name: string; children: ReactNode }) {
  return (
    <div className={styles.state}>
      <small>{name}</small>
      {children}
    </div>
  );
}
