import type { ReactNode } from 'react';
import styles from './PlaceholderShimmer.module.css';

/** Stands in for what is loading: white shapes with a sheen running through them, or one box that fills its place. */
export function PlaceholderShimmer({ children }: { children?: ReactNode }) {
  return <div className={`${styles.shimmer} ${children ? styles.shapes : styles.box}`}>{children}</div>;
}
