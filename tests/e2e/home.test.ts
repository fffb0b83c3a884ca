import type { Locator, Page } from '@playwright/test';
import { button, enterApp, expect, leavePreview, openHome, presetButton, test } from './app.ts';

const section = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const prompt = (page: Page) => page.getByRole('textbox', { name: 'Enter Prompt' });
const isLoaded = (picture: Locator) => picture.evaluate((image: HTMLImageElement) => image.naturalWidth > 0);

/** The phone has no network, but the app is there. */
const cutOff = (page: Page) =>
  page.route(
    ({ pathname }) => /^\/(config|nsfw_words|filter_search|media|report_info|users)\b/.test(pathname),
    (route) => route.abort('internetdisconnected'),
  );

/** People tap what has stopped moving; the tool would scroll after it. */
async function tapAtRest(card: Locator): Promise<void> {
  let last: number | undefined;
  async function isAtRest(): Promise<boolean> {
    const before = last;
    last = (await card.boundingBox())?.x;
    return last !== undefined && last === before;
  }
  await expect.poll(isAtRest, { intervals: [350] }).toBe(true);
  await card.click();
}

test('a card opens its page, and back leads to the same place in the feed', async ({ page }) => {
  await openHome(page);
  const card = button(page, 'Text to Video');
  await card.scrollIntoViewIfNeeded();
  const place = await card.boundingBox();
  await card.dblclick();
  await presetButton(page).click();
  await expect(prompt(page)).toBeVisible();
  await page.goBack();
  await leavePreview(page);
  expect(await card.boundingBox()).toEqual(place);

  await tapAtRest(button(page, 'Video'));
  await button(page, 'Text to Video AI Video').click();
  await expect(prompt(page)).toBeVisible();
  await page.goBack();
  await expect(prompt(page)).toBeHidden();
  await page.goBack();
  await expect(button(page, 'Back')).toBeHidden();
  expect(await card.boundingBox()).toEqual(place);
});

test('the tools open their lists, whose cards open what they show', async ({ page }) => {
  await openHome(page);
  await button(page, 'AI Photo').click();
  await page.getByRole('tab', { name: 'Worlds' }).click();
  await tapAtRest(button(page, 'Neon Rain'));
  const picker = page.getByRole('dialog', { name: 'Choose Photo' });
  await expect(picker).toBeVisible();
  await page.goBack();
  await expect(picker).toBeHidden();
  await button(page, 'Back').click();
  await button(page, 'AI Video').click();
  await tapAtRest(button(page, 'Text to Video').last());
  await expect(prompt(page)).toBeVisible();
});

test('back closes the panel, and then asks before it leaves either tab', async ({ page }) => {
  await openHome(page);
  await button(page, 'More').click();
  const outside = button(page, 'Back');
  await expect(outside).toBeVisible();
  await page.goBack();
  await expect(outside).toBeHidden();
  const works = page.getByRole('tab', { name: 'Asset' });
  await works.click();
  await page.goBack();
  await expect(page.getByText('Press again to exit.')).toBeVisible();
  await expect(works).toHaveAttribute('aria-selected', 'true');
});

test('home speaks the language to which the phone changes', async ({ page }) => {
  await openHome(page);
  await page.evaluate(() => {
    Object.defineProperty(navigator, 'languages', { value: ['de'] });
    dispatchEvent(new Event('languagechange'));
  });
  await expect(section(page, 'Ein Film aus einem Satz')).toBeAttached({ timeout: 20_000 });
});

test('without a network a new user finds what comes with the app', async ({ page }) => {
  await cutOff(page);
  await enterApp(page);
  await expect.poll(() => isLoaded(button(page, 'Golden Hour').locator('img').first())).toBe(true);
  await button(page, 'Chat Edit').click();
  await expect(page.getByRole('dialog', { name: 'Choose Photo' })).toBeVisible();
});

test('without a network a known user finds the feed of the last time', async ({ page }) => {
  await openHome(page);
  await expect.poll(() => isLoaded(button(page, 'Golden Hour').locator('img').first())).toBe(true);
  await cutOff(page);
  await page.reload();
  await expect(section(page, 'Portraits')).toBeAttached({ timeout: 15_000 });
});

test('a backend that fails or dawdles is not waited for', async ({ page, control }) => {
  await control.hold('/config/v4');
  await enterApp(page);
  await expect(section(page, 'New')).toBeVisible();
  await expect(section(page, 'Portraits')).toHaveCount(0);
  await control.release('/config/v4');
  await expect(section(page, 'Portraits'), 'the late answer counts as well').toBeAttached({ timeout: 15_000 });
});

test('what is unknown, missing or broken leaves the rest of the feed as it is', async ({ page, control }) => {
  const config = await (await page.request.get('/config/v4')).json();
  const tab = (name: string, more: object) => ({
    tab_name: name,
    tab_id: name,
    model_id_list: ['101', '102'],
    ...more,
  });
  const tabs = [
    tab('Unknown', { tab_type: 42, layout: 99, content_attr: -1, index: 77 }),
    tab('Gaps', { model_id_list: ['7777777', '', '103'] }),
    tab('Gone', { model_id_list: ['7777777'] }),
    tab('No banners', { tab_type: 1, banners: [] }),
    tab('Last', { layout: 8 }),
  ];
  await control.answer({ path: '/config/v4', times: 9, status: 200, body: { ...config, tabs } });
  await page.route('**/media/**', (route) => route.fulfill({ status: 404 }));
  await enterApp(page);
  await expect(section(page, 'Last')).toBeAttached();
  expect(await page.locator('section').getByRole('heading').allTextContents()).toEqual(['Unknown', 'Gaps', 'Last']);
  await button(page, 'Paper Cut').click();
  await expect(presetButton(page)).toBeVisible();
});

test('with nothing to show, the page offers to try again', async ({ page, control }) => {
  const config = await (await page.request.get('/config/v4')).json();
  await control.answer({ path: '/config/v4', times: 1, status: 200, body: { ...config, tabs: [] } });
  await enterApp(page);
  await button(page, 'Try Again').click();
  await expect(section(page, 'New')).toBeVisible();
});

test('a group without templates offers to try again', async ({ page, control }) => {
  const config = await (await page.request.get('/config/v4')).json();
  const [{ banners, ...featured }, ...others] = config.tabs;
  const tabs = [
    { ...featured, banners: [banners[1]] },
    ...others.map((tab: { tab_id: string }) =>
      tab.tab_id === 'trending' ? { ...tab, tab_type: 42, model_id_list: [] } : tab,
    ),
  ];
  await control.answer({ path: '/config/v4', times: 1, status: 200, body: { ...config, tabs } });
  await openHome(page);
  await page.getByRole('button', { name: 'Trending now' }).click();
  await page.getByText('Tap to reload').click();
  await expect(button(page, 'Northern Lights AI Filter')).toBeVisible();
});
