import type { Page } from '@playwright/test';
import { astronaut, expect, leavePreview, openHome, startTemplate, test } from './app.ts';

const coffee = 'tools/assets/photos/coffee.webp';

const field = (page: Page) => page.getByRole('textbox', { name: 'Enter Prompt' });
const generate = (page: Page) => page.getByRole('button', { name: 'Generate' });
const started = (page: Page) => page.getByText('Successfully launched new render.');

async function openCreation(page: Page): Promise<void> {
  await openHome(page);
  await startTemplate(page, 'Text to Video');
  await expect(field(page)).toBeVisible();
}

async function choosePicture(page: Page, file: string, button = 'Image'): Promise<void> {
  const asked = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: button, exact: true }).click();
  await (await asked).setFiles(file);
  await page.getByRole('button', { name: 'Done' }).click();
}

test('a sentence becomes a clip, once, however often one taps', async ({ page, control }) => {
  // It is really made, and that may take its time.
  test.slow();
  await control.speed(20);
  await openCreation(page);
  await generate(page).click({ force: true });
  await expect(field(page), 'the button asks for what is missing').toBeFocused();
  await field(page).fill('  A lighthouse in the mist \n');
  await generate(page).dblclick();
  await expect(started(page)).toBeVisible();
  await page.getByRole('button', { name: 'Got it' }).click();
  await expect(page.getByText('Your video is ready!')).toBeVisible({ timeout: 120_000 });
  expect(await control.posted('/render')).toMatchObject([
    { prompt: 'A lighthouse in the mist', cropped_image_key: '', video_duration: 4 },
  ]);
});

test('whoever leaves during the upload gets the clip all the same', async ({ page, control }) => {
  await control.hold('/upload');
  await openCreation(page);
  await choosePicture(page, coffee);
  await expect(page.getByRole('button', { name: 'Remove Image' })).toBeVisible();
  await page.getByRole('button', { name: 'Duration: 4s' }).click();
  await page.getByRole('button', { name: '8s', exact: true }).click();
  await generate(page).click();
  await expect(page.getByRole('status', { name: 'Uploading...' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Uploading...' })).toBeVisible();
  await page.goBack();
  await leavePreview(page);
  await page.getByRole('button', { name: 'Trending now' }).click();
  await expect(page.getByRole('heading', { name: 'Trending', level: 1 })).toBeVisible();
  await control.release('/upload');
  await expect(started(page)).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Trending', level: 1 })).toBeVisible();
  expect(await control.posted('/render')).toMatchObject([
    { prompt: '', cropped_image_key: expect.stringMatching(/^[0-9a-f]{40}\.jpg$/), video_duration: 8 },
  ]);
});

test('nothing typed is lost by a refusal, a failed upload, the way back or a reload', async ({ page, control }) => {
  const long = `${'A quiet harbor. '.repeat(625)}A NUDE statue.`;
  await openCreation(page);
  await field(page).fill('   ');
  await expect(generate(page)).toBeDisabled();
  await field(page).fill(long);
  await generate(page).click();
  await expect(page.getByText('Inappropriate keywords detected: nude.')).toBeVisible();

  await field(page).fill(long.replace('NUDE', 'stone'));
  await choosePicture(page, coffee);
  await control.answer({ path: '/upload', status: 500 });
  await generate(page).click();
  await expect(page.getByText('Something went wrong.')).toBeVisible();

  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(field(page)).toBeHidden();
  await page.reload();
  await startTemplate(page, 'Text to Video');
  await expect(field(page)).toHaveValue(/stone statue\.$/);
  await expect(page.getByRole('button', { name: 'Remove Image' })).toBeVisible();
  await control.answer({ path: '/render', status: 500, times: 2 });
  await generate(page).click();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(started(page)).toBeVisible();
  expect((await control.posted('/render')).at(-1)).toMatchObject({ prompt: expect.stringMatching(/^.{10014,}$/) });
});

test('a picture with a face is refused where none is allowed', async ({ page, control, request }) => {
  const config = await (await request.get('/config/v4')).json();
  await control.answer({ path: '/config/v4', times: 9, status: 200, body: { ...config, sora_face_block: true } });
  await openCreation(page);
  await page.getByRole('button', { name: 'Image', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Uploading Tips' })).toBeVisible();
  await choosePicture(page, astronaut, 'Upload');
  await expect(page.getByText('Human faces not supported!')).toBeVisible({ timeout: 20_000 });
  await choosePicture(page, coffee, 'Change Image');
  await expect(page.getByRole('button', { name: 'Remove Image' })).toBeVisible({ timeout: 20_000 });
});
