import type { Page } from '@playwright/test';
import { enterApp, expect, leavePreview, presetButton, test } from './app.ts';
import { fingersOn } from './fingers.ts';

const card = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name, exact: true });

/** The page of this template lies in front, and stands still. */
async function expectPage(page: Page, name: string): Promise<void> {
  const sheet = page.locator(':not([inert]) > article').filter({ has: page.getByRole('heading', { name }) });
  await expect.poll(async () => (await sheet.boundingBox())?.x).toBe(0);
}

test('templates are leafed through from section to section, and home has followed', async ({ page, control }) => {
  const config = await (await page.request.get('/config/v4')).json();
  const sections = [['101', '102'], ['103'], ['7777777'], ['105'], ['106', '107']];
  const tabs = sections.map((ids, place) => ({ tab_name: `${place}`, tab_id: `${place}`, model_id_list: ids }));
  await control.answer({ path: '/config/v4', times: 9, status: 200, body: { ...config, tabs } });
  await enterApp(page);
  const { move } = await fingersOn(page);
  const swipe = (from: number, to: number) =>
    move([
      [from, 300],
      [to, 300],
    ]);

  await card(page, 'Golden Hour').click();
  await expectPage(page, 'Golden Hour');
  // There is nothing before the first page, and the browser doesn't take it for its own way back.
  await swipe(60, 400);
  await expectPage(page, 'Golden Hour');
  for (const name of ['Neon Rain', 'Paper Cut', 'Film Noir', 'Stained Glass']) {
    await swipe(350, 60);
    await expectPage(page, name);
  }

  await presetButton(page).dblclick();
  const picker = page.getByRole('dialog', { name: 'Choose Photo' });
  await expect(picker).toHaveCount(1);
  await page.goBack();
  await expect(picker).toHaveCount(0);
  await expectPage(page, 'Stained Glass');

  await leavePreview(page);
  await expect(card(page, 'Stained Glass')).toBeInViewport({ ratio: 1 });
});
