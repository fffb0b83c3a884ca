import { showComingSoon } from '../../../../ui/toasts';
import type { ResultTool } from './tool';

export const highResolution: ResultTool = {
  name: 'hd',
  icon: '/assets/images/ic_result_hd.png',
  label: () => 'HD',
  isFor: ({ original }) => original === undefined,
  open: showComingSoon,
};
