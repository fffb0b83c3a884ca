import { expect, openHome, test } from './app.ts';

test('a wish without a network keeps its words, arrives once, and goes on in chat edit', async ({ page, control }) => {
  const words = 'A cat that dances in the rain';
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const field = page.getByRole('textbox', { name: 'Describe your wish' });
  const sent = async () =>
    (await control.requests()).filter(({ path }) => path === '/users/request_feedback').map(({ body }) => body);

  await openHome(page);
  await button('Wish Now').click();
  await field.fill(`  ${words}  `);
  await page.context().setOffline(true);
  await button('Send Request').click();
  await expect(page.getByText("Your wish couldn't be sent.")).toBeVisible();
  await expect(page.getByText("We've received your wish!")).toHaveCount(0);

  await page.context().setOffline(false);
  await openHome(page);
  await button('Wish Now').click();
  await expect(field).toHaveValue(words);
  await button('Send Request').click();
  await expect(page.getByText("We've received your wish!")).toBeVisible();
  expect(await sent()).toEqual([{ request_text: words }]);

  await button('Try Now').click();
  const asked = page.waitForEvent('filechooser');
  await button('Photo Library').click();
  await (await asked).setFiles('tools/assets/photos/astronaut.webp');
  await expect(button(words)).toBeVisible({ timeout: 20_000 });

  await openHome(page);
  await button('Wish Now').click();
  await expect(field).toHaveValue('');
});
