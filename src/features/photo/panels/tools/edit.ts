import type { ResultTool } from './tool';

export const edit: ResultTool = {
  name: 'edit',
  icon: '/assets/images/ic_result_chat.png',
  label: () => 'Edit',
  open: ({ sheet }) => {
    sheet.value = 'edit';
  },
};
