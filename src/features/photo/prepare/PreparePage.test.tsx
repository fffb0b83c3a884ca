import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page as browser } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { initAppDirectories } from '../../../data/directories';
import { makeDrawModel } from '../../../data/draw-model';
import { appPrefs } from '../../../data/settings';
import { NavigatorView } from '../../../navigation/NavigatorView';
import { page } from '../../../navigation/page-table';
import { appRouter, goHome, homeRoute, prepareRoute, resultRoute } from '../../../navigation/routes';
import { files } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { preferences } from '../../../platform/preferences';
import '../../../ui/theme.css';
import { PreparePage } from './PreparePage';

const pages = new Map([
  page(homeRoute, () => null),
  page(prepareRoute, PreparePage),
  page(resultRoute, () => 'The results'),
]);
const photo = '/cache/photo.png';

beforeAll(async () => {
  await initAppDirectories();
  await preferences.load();
  await appPrefs.drawTipShown.set(true);
  await appPrefs.prepareGuideShown.set(true);
  // Its colours tell the place.
  const picture = await pictures.draw({ width: 900, height: 1200 }, (context) => {
    for (let y = 0; y < 1200; y += 100) {
      for (let x = 0; x < 900; x += 100) {
        context.fillStyle = `rgb(${x / 4} ${y / 5} 120)`;
        context.fillRect(x, y, 100, 100);
      }
    }
  });
  await pictures.writePng(picture, photo);
});

beforeEach(async () => {
  goHome();
  await render(
    <div id="root">
      <NavigatorView navigator={appRouter} pages={pages} failedPage="Failed" />
    </div>,
  );
});

const button = (name: string) => browser.getByRole('button', { name, exact: true });
const open = (template: object, isForCaller = false) =>
  appRouter.push(
    prepareRoute,
    {},
    { template: makeDrawModel(template), photos: [photo], origin: { source: 'home' }, isForCaller },
  );

test('what is drawn is what the crop tool has left of the photo', async () => {
  const values = open({ modelType: 1 }, true);
  await button('Crop Ratio').click();
  await browser.getByRole('tab', { name: '4:5' }).click();
  await button('Landscape').click();
  const canvas = document.querySelector('canvas') as HTMLCanvasElement;
  const touch = (type: string, clientY: number) =>
    canvas.dispatchEvent(new PointerEvent(`pointer${type}`, { isPrimary: true, clientX: 200, clientY }));
  touch('down', 400);
  touch('move', 330);
  touch('up', 330);
  await button('Done').click();
  // Whatever moves has come to rest.
  await new Promise((resolve) => setTimeout(resolve, 800));
  const place = button('Crop Ratio').element().parentElement as Element;
  const screenshot = await fetch(`data:image/png;base64,${await browser.screenshot({ element: place, save: false })}`);
  await button('Generate').click();

  const { photo: cut = '', size, isFreeSize } = (await values) ?? {};
  expect([size, isFreeSize]).toEqual([{ width: 900, height: 720 }, true]);
  const [shown, drawn] = await Promise.all(
    [await screenshot.blob(), await files.open(cut)].map(async (file) =>
      pictures.pixels(await createImageBitmap(file, { resizeWidth: 100, resizeHeight: 80 })),
    ),
  );
  // The button that opens the tool lies on a corner.
  const others = shown?.filter((value, index) => Math.abs(value - (drawn?.[index] ?? 0)) > 12) ?? [];
  expect(others.length).toBeLessThan(0.05 * (shown?.length ?? 0));
});

test('a double tap draws once; who goes back while the photo is cut stays on the page', async () => {
  void open({});
  await button('Generate').click();
  await expect.poll(() => appRouter.layers.peek().length).toBe(3);
  await appRouter.back();
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(appRouter.currentRouteName).toBe('/prepare');

  await button('Generate').dblClick();
  await expect.element(browser.getByText('The results')).toBeVisible();
  expect(appRouter.layers.peek().map(({ name }) => name)).toEqual(['/', '/prepare', '/result']);
});
