/*
 * Moves the focus between elements and checks which changes keyboard tells, each step waiting out
 * the timer that follows a focus event.
 */
import { expect, test } from 'vitest';
import { type KeyboardState, keyboard } from './keyboard';

test('without an on-screen keyboard, writing counts as one that covers nothing', async () => {
  document.body.innerHTML = '<textarea></textarea><input type="range"><button></button>';
  const [field, slider, button] = document.body.children as unknown as HTMLElement[];
  const heard: KeyboardState[] = [];
  const off = keyboard.onChange((state) => heard.push(state));
  const settled = () => new Promise((resolve) => setTimeout(resolve, 10));
  for (const element of [field, button, slider, field]) {
    element?.focus();
    await settled();
  }
  off();
  field?.blur();
  await settled();
  // The slider takes no text, so after the button nothing changes and nothing is told.
  expect(heard.map(({ shown }) => shown)).toEqual([true, false, true]);
  expect(keyboard.inset()).toBe(0);
});
