import type { ResultPageState } from '../../result/page-state';

export interface SheetProps {
  page: ResultPageState;
  /** Called when the sheet has gone below the page's edge. */
  onClosed(): void;
}
