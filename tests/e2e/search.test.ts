import type { Page } from '@playwright/test';
import { expect, openHome, test } from './app.ts';

const field = (page: Page) => page.getByRole('textbox');
const card = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(name) });

async function openSearch(page: Page): Promise<void> {
  await openHome(page);
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await expect(field(page)).toBeFocused();
}

test('half a word leads to a template, and back to what was found', async ({ page, control }) => {
  await openSearch(page);
  await field(page).fill('sunst');
  await page.getByRole('button', { name: 'sunset', exact: true }).click();
  await expect(field(page)).toHaveValue('sunset');
  await card(page, 'Golden Hour').click();
  const picker = page.getByRole('dialog', { name: 'Choose Photo' });
  await expect(picker).toBeVisible();
  await page.goBack();
  await expect(picker).toBeHidden();
  await expect(card(page, 'Golden Hour')).toBeVisible();

  const events = async () => (await control.journal()).map(({ args }) => args[0]);
  await expect
    .poll(events)
    .toEqual(expect.arrayContaining(['search_click', 'search_ask', 'search_modelstart', 'search_success']));
  await page.getByRole('button', { name: 'Clear' }).click();
  await expect(page.getByRole('heading', { name: 'History' })).toBeVisible();
});

test('a Japanese word that is still being composed is not searched', async ({ page }) => {
  await openSearch(page);
  const keys = await page.context().newCDPSession(page);
  await keys.send('Input.imeSetComposition', { text: 'ゆうやけ', selectionStart: 4, selectionEnd: 4 });
  // This is how a browser hears of the Enter that an input method takes for itself.
  await keys.send('Input.dispatchKeyEvent', {
    type: 'rawKeyDown',
    key: 'Process',
    code: 'Enter',
    windowsVirtualKeyCode: 229,
  });
  await keys.send('Input.insertText', { text: '夕焼け' });
  await expect(field(page)).toHaveValue('夕焼け');
  await expect(field(page)).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(field(page)).not.toBeFocused();
  await expect(card(page, 'Anywhere You Say')).toBeVisible();
});

test('without a network the words that are known still find something', async ({ page }) => {
  await openSearch(page);
  await expect(page.getByRole('button', { name: 'sunset', exact: true })).toBeVisible();
  await page.route(/\/config\//, (route) => route.abort('internetdisconnected'));
  await field(page).fill('sunst');
  await field(page).press('Enter');
  await expect(card(page, 'Golden Hour')).toBeVisible();
  await field(page).fill('xyzzy');
  await field(page).press('Enter');
  await expect(page.getByText('No result found for "xyzzy"')).toBeVisible();
});
