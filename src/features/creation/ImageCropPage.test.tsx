import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { NavigatorView } from '../../navigation/NavigatorView';
import { page } from '../../navigation/page-table';
import { appRouter, goHome, homeRoute, imageCropRoute } from '../../navigation/routes';
import { ImageCropPage } from './ImageCropPage';

const pages = new Map([page(homeRoute, () => null), page(imageCropRoute, ImageCropPage)]);

test.each([
  ['t2v', 9 / 16, 'Done', [720, 1280]],
  ['model', 1, 'Done', [768, 1024]],
  ['face', 0.75, 'Cancel', undefined],
] as const)('for "%s", cut to %f, "%s" gives %o', async (source, ratio, button, size) => {
  goHome();
  const screen = await render(<NavigatorView navigator={appRouter} pages={pages} failedPage="Failed" />);
  const photo = 'assets/images/img_t2v_cover.jpg';
  const chosen = appRouter.push(imageCropRoute, { 'image-uri': photo, source, ratio });
  await screen.getByRole('button', { name: button }).click();
  const picture = await chosen;
  expect(picture && [picture.width, picture.height]).toEqual(size);
});
