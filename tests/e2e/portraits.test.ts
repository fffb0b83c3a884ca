import { expect, openHome, test } from './app.ts';
import { fingersOn } from './fingers.ts';

test('a newcomer gets portraits of a demo profile, though the app is closed meanwhile', async ({ page, control }) => {
  await control.speed(100);
  await control.hold('/ai-photo/process');
  await openHome(page);
  const set = page.getByRole('heading', { name: 'Ten Journeys' });
  await set.scrollIntoViewIfNeeded();
  await page.locator('section', { has: set }).getByRole('button', { name: 'Northern Lights' }).click();
  await page.getByRole('button', { name: 'Start' }).click();
  await page.getByRole('button', { name: 'Demo 2' }).click();
  await page.getByRole('button', { name: 'Start' }).last().click();
  await page.getByRole('button', { name: 'Got it' }).click();

  await page.reload();
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible({ timeout: 20_000 });
  await control.release('/ai-photo/process');
  await expect(page.getByText('Your AI Photos are ready!')).toBeVisible({ timeout: 20_000 });
  await page.getByRole('button', { name: 'Review', exact: true }).click();

  await expect(page.getByRole('heading', { name: '1/10' })).toBeVisible();
  const fingers = await fingersOn(page);
  await fingers.move([
    [350, 400],
    [60, 400],
  ]);
  await expect(page.getByRole('heading', { name: '2/10' })).toBeVisible();
  const saved = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save' }).click();
  await saved;
  await expect(page.getByText('Save Successfully')).toBeVisible();
  expect(await control.posted('/ai-photo')).toHaveLength(1);
});
