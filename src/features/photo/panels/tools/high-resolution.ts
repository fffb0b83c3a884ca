import type { ResultPageState } from '../../result/page-state';
import type { ResultTool } from './tool';

export const highResolution: ResultTool = {
  name: 'hd',
  icon: '/assets/images/ic_result_hd.png',
  label: () => 'HD',
  isFor: ({ original }) => original === undefined,
  open,
};

/** A picture that was made larger already has its copy beside it. */
function open({ results, sheet }: ResultPageState): void {
  const copy = results.entries.peek().find(({ original }) => original && original === results.selected.peek());
  if (copy) results.select(copy);
  else sheet.value = 'hd';
}
