import { expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { initAppDirectories } from '../../data/directories';
import { makeDrawModel } from '../../data/draw-model';
import { PageArgs } from '../../navigation/page-args';
import { appRouter, goHome } from '../../navigation/routes';
import { files } from '../../platform/files';
import { ToastLayer } from '../../ui/toasts';
import { openEditor } from './open-editor';

test('a photo that the full disk has no room for opens no editor, and the user hears of it', async () => {
  await initAppDirectories();
  goHome();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(files, 'copy').mockRejectedValue(new DOMException('The disk is full.', 'QuotaExceededError'));
  const screen = await render(<ToastLayer />);
  const photo = { path: '/cache/photo.jpg', width: 64, height: 64 };
  await openEditor('enhancer', { template: makeDrawModel({}), photo, args: new PageArgs() });
  await expect.element(screen.getByText('Image Load Error')).toBeVisible();
  expect(appRouter.currentRouteName).toBe('/');
});
