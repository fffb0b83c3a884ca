import { expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { PromptOptionsBlock, useClipOptions } from './PromptOptionsBlock';

function Block({ onGenerate }: { onGenerate: () => void }) {
  return <PromptOptionsBlock choices={useClipOptions()} isReady onGenerate={onGenerate} />;
}

test('HD clips are short; the length chosen before comes back without HD', async () => {
  const onGenerate = vi.fn();
  const screen = await render(<Block onGenerate={onGenerate} />);
  const [long, hd] = [screen.getByRole('button', { name: 'long' }), screen.getByRole('switch', { name: 'HD mode' })];
  const generate = screen.getByRole('button', { name: 'Generate' });
  await long.click();
  await hd.click();
  await expect.element(long).toBeDisabled();
  await screen.getByRole('button', { name: 'short' }).click();
  await generate.click();
  await hd.click();
  const field = screen.getByRole('textbox');
  await field.fill(' She waves ');
  await expect.poll(() => getComputedStyle(field.element().parentElement as Element).position).toBe('fixed');
  await generate.click();
  expect(onGenerate.mock.calls).toEqual([
    [{ prompt: '', length: 4, isHd: true }],
    [{ prompt: ' She waves ', length: 8, isHd: false }],
  ]);
});
