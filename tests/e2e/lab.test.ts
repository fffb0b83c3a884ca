import { astronaut, button, choosePhoto, expect, openHome, test } from './app.ts';

test('the lab keeps faces only, which its own page alone tidies up', async ({ page, control }) => {
  await control.speed(100);
  await openHome(page);
  await button(page, 'New').click();
  await page.getByRole('button', { name: 'DIY Lab' }).click();
  const faces = page.getByRole('button', { name: /^My Faces/ });
  for (const [file, count] of [
    ['tools/assets/photos/coffee.webp', 0],
    [astronaut, 1],
  ] as const) {
    await button(page, 'Pick a Photo').click();
    await button(page, 'Select from Recents').click();
    await choosePhoto(page, file);
    await button(page, 'Done').click();
    if (!count) await expect(page.getByText('No face detected, please try another photo')).toBeVisible();
    await expect(faces).toHaveCount(count);
  }
  await expect(button(page, 'Edit')).toBeVisible();
  await button(page, 'Draw').click();
  await button(page, 'Redraw').click({ timeout: 20_000 });
  const sheet = page.getByRole('dialog');
  await expect(sheet.getByRole('button', { name: /^My Faces/ })).toBeVisible();
  await expect(button(sheet, 'Edit')).toHaveCount(0);
});
