import { expect, test } from '@playwright/test';
import { startDevServer } from './dev-server.ts';

const addressOf = startDevServer();

test.beforeEach(({ page }) => page.goto(addressOf('dev/navigation.html')).then(() => undefined));

test('a page gets the result of the one it opens, and keeps its text, its scroll and its timer', async ({ page }) => {
  await page.getByLabel('Text').fill('typed');
  const opener = page.getByRole('button', { name: 'Open second' });
  await opener.scrollIntoViewIfNeeded();
  const first = page.getByTestId('first');
  const scrolled = await first.evaluate((element) => element.scrollTop);
  expect(scrolled).toBeGreaterThan(500);
  const ticks = Number(await page.getByLabel('Ticks').textContent());
  await opener.click();
  await expect(page.getByRole('heading', { name: 'Second' })).toBeVisible();
  await page.waitForTimeout(1000);

  await page.getByRole('button', { name: 'Give answer' }).click();
  await expect(page.getByLabel('Result')).toHaveText('an answer');
  await expect(page.getByLabel('Text')).toHaveValue('typed');
  expect(await first.evaluate((element) => element.scrollTop)).toBe(scrolled);
  expect(Number(await page.getByLabel('Ticks').textContent())).toBeGreaterThan(ticks + 8);

  const second = page.getByRole('heading', { name: 'Second' });
  await expect(second).toHaveCount(0);
  await page.getByRole('button', { name: 'Open second' }).click();
  await expect(second).toBeVisible();
  await page.goBack();
  await expect(page.getByLabel('Result')).toHaveText('undefined');
});

test('back closes the top dialog only', async ({ page }) => {
  await page.getByRole('button', { name: 'Ask' }).click();
  await page.getByRole('button', { name: 'Ask again' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(2);
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await expect(page.getByRole('heading', { name: 'Sure?' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByTestId('first')).toBeVisible();
});

test('a page that refuses back keeps standing through six backs', async ({ page }) => {
  await page.getByRole('button', { name: 'Open stubborn' }).click();
  const place = () => page.evaluate(() => navigation.currentEntry?.index);
  const own = await place();
  for (let back = 1; back <= 6; back++) {
    await page.goBack();
    await expect(page.getByLabel('Refused')).toHaveText(String(back));
    // The browser drops a back that comes while the page returns to its place.
    await expect.poll(place).toBe(own);
  }
  await expect(page.getByRole('heading', { name: 'Stubborn' })).toBeVisible();
});

test('a reload goes through while dialogs come and go by themselves, and back works after it', async ({ page }) => {
  await page.getByLabel('Text').click();
  await page.route('**/navigation.html', async (route) => {
    await page.waitForTimeout(500);
    await route.continue();
  });
  await page.evaluate(() => {
    const press = (name: string) =>
      [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)?.click();
    setInterval(() => press(document.querySelector('[role="dialog"]') ? 'Yes' : 'Ask'), 50);
  });
  await page.reload();
  await page.getByRole('button', { name: 'Open second' }).click();
  await expect(page.getByRole('heading', { name: 'Second' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Second' })).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL('about:blank');
});
