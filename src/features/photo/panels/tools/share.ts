import { openSharePage } from '../../share';
import type { ResultTool } from './tool';

export const share: ResultTool = {
  name: 'share',
  icon: '/assets/images/ic_result_share.png',
  label: ({ share }) => share,
  open: openSharePage,
};
