import type { ResultTool } from './tool';

export const live: ResultTool = {
  name: 'live',
  icon: '/assets/images/ic_result_live.png',
  label: ({ live }) => live,
  isFor: ({ draw }) => draw.peek().values.template.isLive,
  open: ({ sheet }) => {
    sheet.value = 'live';
  },
};
