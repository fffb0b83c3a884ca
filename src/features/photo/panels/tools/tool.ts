import type { L } from '../../../../l10n/texts';
import type { ResultEntry } from '../../result/entry';
import type { ResultPageState } from '../../result/page-state';

/** Something to do with a finished picture: a button of the column beside it. */
export interface ResultTool {
  /** By which a guide can point at the button. */
  name: string;
  icon: string;
  label(texts: L): string;
  /** Which pictures have the button; all, when nothing is said. */
  isFor?(entry: ResultEntry): boolean;
  open(page: ResultPageState): unknown;
}
