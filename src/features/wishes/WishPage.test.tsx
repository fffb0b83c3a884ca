import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderPage } from '../../ui/test-page';
import { WishPage } from './WishPage';

test('a wish needs fifteen letters, and has room for four hundred', async () => {
  const close = vi.fn();
  const screen = await renderPage(() => <WishPage close={close} />);
  const field = screen.getByRole('textbox');
  const send = screen.getByRole('button', { name: 'Send Request' });
  await field.fill(`  ${'a'.repeat(14)}  `);
  await userEvent.click(send, { force: true });
  await expect.element(screen.getByText('Please provide more details.')).toBeVisible();
  expect(close).not.toHaveBeenCalled();
  await field.fill(`  ${'a'.repeat(14)}b  `);
  await userEvent.click(send);
  expect(close).toHaveBeenCalledExactlyOnceWith(`${'a'.repeat(14)}b`);
  expect((field.element() as HTMLTextAreaElement).maxLength).toBe(400);
});
