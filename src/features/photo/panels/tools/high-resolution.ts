import { track } from '../../../../tracking/events';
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
  const entry = results.selected.peek();
  if (!entry) return;
  const copy = results.entries.peek().find(({ original }) => original === entry);
  if (copy) {
    results.select(copy);
    return;
  }
  const params = { model_id: entry.draw.peek().values.template.id };
  track('AInewuser_HD_start', params);
  track('HD_start', params);
  sheet.value = 'hd';
}
