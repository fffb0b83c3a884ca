import { track } from '../../../../tracking/events';
import type { ResultTool } from './tool';

export const live: ResultTool = {
  name: 'live',
  icon: '/assets/images/ic_result_live.png',
  label: ({ live }) => live,
  isFor: ({ draw }) => draw.peek().values.template.isLive,
  open: ({ sheet }) => {
    track('AIDAUuser_live_click');
    sheet.value = 'live';
  },
};
