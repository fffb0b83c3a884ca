import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { appRouter } from '../navigation/routes';
import { showChoiceSheet } from './choices';
import { showAppDialog, showLoadingDialog } from './dialogs';
import { showFailureSheet } from './FailureSheet';
import { renderPage } from './test-page';
import { showCameraPermissionDialog, showUnsavedChangesSheet } from './tips';

const openLayers = (): number => appRouter.layers.peek().length;

test.each([
  { show: () => showFailureSheet('network_error'), tap: 'Retry', result: true },
  { show: () => showFailureSheet('image_error'), tap: 'Change Photo', result: true },
  { show: showCameraPermissionDialog, tap: 'Go to Settings', result: true },
  { show: showCameraPermissionDialog, tap: 'Cancel', result: false },
  { show: showUnsavedChangesSheet, tap: 'Leave', result: true },
  { show: showUnsavedChangesSheet, tap: 'Stay', result: false },
  { show: () => showChoiceSheet(['First', 'Second']), tap: 'Second', result: 2 },
  { show: () => showChoiceSheet(['First', 'Second']), tap: 'Cancel', result: undefined },
])('"$tap" answers $result', async ({ show, tap, result }) => {
  const screen = await renderPage(() => 'Page');
  const answer = show();
  await screen.getByRole('button', { name: tap }).click();
  expect(await answer).toBe(result);
});

test('a dialog is named by its heading, and the back key closes it without an answer', async () => {
  const screen = await renderPage(() => 'Page');
  const answer = showFailureSheet('service_exception');
  await expect.element(screen.getByRole('dialog', { name: 'Service Exception' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(await answer).toBeUndefined();
  expect(openLayers()).toBe(1);
});

test('a double tap that closes a dialog touches nothing beneath', async () => {
  const onTap = vi.fn();
  const screen = await renderPage(() => <button style={{ width: '100%', height: '100%' }} onClick={onTap} />);
  const answer = showAppDialog((close) => <button onClick={() => close(true)}>Yes</button>);
  await screen.getByRole('button', { name: 'Yes' }).dblClick();
  expect(await answer).toBe(true);
  expect(onTap).not.toHaveBeenCalled();
});

test('a double tap that opens a dialog leaves it open, and its field ready to write in', async () => {
  const ask = () => void showAppDialog(() => <input ref={(field) => field?.focus()} />);
  const screen = await renderPage(() => <button style={{ width: '100%', height: '100%' }} onClick={ask} />);
  await screen.getByRole('button').dblClick({ position: { x: 20, y: 20 } });
  expect(openLayers()).toBe(2);
  await expect.element(screen.getByRole('textbox')).toHaveFocus();
});

test('whoever marks words may let the mouse go beside the dialog; a tap there ends the writing, the next closes it', async () => {
  const screen = await renderPage(() => 'Page');
  const answer = showAppDialog(() => <textarea defaultValue="A lighthouse" />);
  const field = screen.getByRole('textbox');
  await expect.element(field).toBeVisible();
  const barrier = document.querySelector('[role=dialog]')?.parentElement as HTMLElement;
  await userEvent.dragAndDrop(field, barrier, { targetPosition: { x: 10, y: 10 } });
  await expect.element(field).toHaveFocus();
  await userEvent.click(barrier, { position: { x: 10, y: 10 } });
  await expect.element(field).not.toHaveFocus();
  expect(openLayers()).toBe(2);
  await userEvent.click(barrier, { position: { x: 10, y: 10 } });
  expect(await answer).toBeUndefined();
});

test('a sheet that takes the focus on its way up does not scroll its layer', async () => {
  await renderPage(() => 'Page');
  const answer = showFailureSheet('network_error');
  const sheet = () => document.querySelector('[role=dialog]');
  await expect.poll(() => document.activeElement === sheet()).toBe(true);
  expect(sheet()?.closest('[data-phase]')?.scrollTop).toBe(0);
  await userEvent.keyboard('{Escape}');
  await answer;
});

test('the loading overlay closes itself only, once, and says so', async () => {
  await renderPage(() => 'Page');
  const onClosed = vi.fn();
  const close = showLoadingDialog({ message: 'Working', onClosed });
  void showAppDialog(() => 'Opened later');
  close();
  close();
  await expect.poll(() => onClosed.mock.calls.length).toBe(1);
  expect(openLayers()).toBe(2);
});

test('the back key leaves an overlay alone that must not be left', async () => {
  const screen = await renderPage(() => 'Page');
  const close = showLoadingDialog({ message: 'Working', backAllowed: false });
  await expect.element(screen.getByText('Working')).toBeVisible();
  await appRouter.back();
  expect(openLayers()).toBe(2);
  close();
  expect(openLayers()).toBe(1);
});
