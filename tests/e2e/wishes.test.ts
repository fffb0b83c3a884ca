import { button, choosePhoto, expect, openHome, test } from './app.ts';

test('a wish without a network keeps its words, arrives once, and goes on in chat edit', async ({ page, control }) => {
  const words = 'A cat that dances in the rain';
  const field = page.getByRole('textbox', { name: 'Describe your wish' });

  await openHome(page);
  await button(page, 'Wish Now').click();
  await field.fill(`  ${words}  `);
  await page.context().setOffline(true);
  await button(page, 'Send Request').click();
  await expect(page.getByText("Your wish couldn't be sent.")).toBeVisible();
  await expect(page.getByText("We've received your wish!")).toHaveCount(0);

  await page.context().setOffline(false);
  await openHome(page);
  await button(page, 'Wish Now').click();
  await expect(field).toHaveValue(words);
  await button(page, 'Send Request').click();
  await expect(page.getByText("We've received your wish!")).toBeVisible();
  expect(await control.posted('/users/request_feedback')).toEqual([{ request_text: words }]);

  await button(page, 'Try Now').click();
  await choosePhoto(page);
  await expect(button(page, words)).toBeVisible({ timeout: 20_000 });

  await openHome(page);
  await button(page, 'Wish Now').click();
  await expect(field).toHaveValue('');
});
