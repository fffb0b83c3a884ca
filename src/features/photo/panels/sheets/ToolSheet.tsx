import type { ReactNode } from 'react';
import { acceptTap } from '../../../../common/tap';
import { AppButton } from '../../../../ui/buttons';
import type { ResultSheet } from '../../result/page-state';
import { PullSheet } from './PullSheet';
import type { SheetProps } from './sheet';
import styles from './ToolSheet.module.css';

interface ToolSheetProps extends SheetProps {
  name: ResultSheet;
  title: string;
  /** What the tool does, as a picture or a clip. */
  sample?: ReactNode;
  description: string;
  /** What the button says that starts the tool. */
  action: string;
  onStart(): void;
}

/** Explains a tool before it is used. */
export function ToolSheet({ title, sample, description, action, onStart, ...sheet }: ToolSheetProps) {
  return (
    <PullSheet {...sheet} label={title}>
      <div className={styles.tool}>
        <h2>{title}</h2>
        {sample && <div className={styles.sample}>{sample}</div>}
        <p>{description}</p>
        <AppButton accent className={styles.start} label={action} onTap={() => acceptTap() && onStart()} />
      </div>
    </PullSheet>
  );
}
