/*
 * Renders marked-up texts in a browser and checks what comes out: computed styles for the styling
 * tags, the elements left in the page for signs and pictures, and the events that links report.
 * The style cases share one table and the helper `look`, which finds the element to measure by its
 * words.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { TagText } from './TagText';
import './theme.css';

/** The style of the innermost element that holds the words. */
function look(container: HTMLElement, words: string): CSSStyleDeclaration {
  // Elements come in document order, parents before children, so the last one with exactly these
  // words is the innermost.
  const found = [...container.querySelectorAll('*')].filter((element) => element.textContent === words);
  return getComputedStyle(found.at(-1) as Element);
}

// Expected values are written as the browser computes them: `#0f08` is green with alpha 0x88, and
// 136 / 255 = 0.533. Four paddings are given as left, top, right, bottom, so `1,2,3,4` becomes
// `2px 3px 4px 1px` in CSS order, while three go through in CSS order as they are.
test.each([
  ['<color=#B02CFF>x</color>', { color: 'rgb(176, 44, 255)' }],
  ['<color=#0f08>x</color>', { color: 'rgba(0, 255, 0, 0.533)' }],
  ['<color color=aqua>x</color>', { color: 'rgb(0, 255, 255)' }],
  // What is no colour counts as not given, so the one around it stays.
  ['<color=red><color=#12345>x</color></color>', { color: 'rgb(255, 0, 0)' }],
  ['<b><color=red>x</color></b>', { color: 'rgb(255, 0, 0)', fontWeight: '700' }],
  ['<weight=400>x</weight>', { fontWeight: '500' }],
  ['<weight=bold>x</weight>', { fontWeight: '700' }],
  ['<size=20><i>x</i></size>', { fontSize: '20px', fontStyle: 'italic' }],
  ['<style background=red height=2 decor=overline decor-style=dotted>x</style>', { textDecoration: 'overline dotted' }],
  ['<del>x</del>', { textDecorationLine: 'line-through' }],
  ['<u><text-decor none>x</text-decor></u>', { textDecorationLine: 'none' }],
  ['<padding="1,2,3,4">x</padding>', { padding: '2px 3px 4px 1px' }],
  ['<padding="1,2,3">x</padding>', { padding: '1px 2px 3px' }],
  ['<padding hor=5>x</padding>', { padding: '0px 5px' }],
  ['<gradient colors="#f00, oops, blue">x</gradient>', { backgroundClip: 'text' }],
])('%s', async (text, expected) => {
  // The extra words keep the outer span from matching `x`, so `look` can't take it for the styled
  // element.
  const { container } = await render(<TagText text={`${text} and more`} />);
  expect(look(container, 'x')).toMatchObject(expected);
});

test('leaves out signs and pictures that there are not', async () => {
  const text = 'a<gap=6 />b<icon=south_west /><icon=none /><img src="assets/none.png" width=50 />c<what>d</what>';
  const { container } = await render(<TagText text={text} />);
  // Polled, because a picture that fails to load can be known as missing only after the first
  // drawing.
  await vi.waitFor(() => expect(container.querySelectorAll('img')).toHaveLength(0));
  // The unknown tag `what` vanishes but its content `d` stays; the one svg below belongs to
  // `south_west`.
  expect(container.textContent).toBe('abcd');
  expect(container.querySelectorAll('svg')).toHaveLength(1);
});

test('tells of each tap on a link, once, and keeps it from what lies around', async () => {
  const [heard, around] = [vi.fn(), vi.fn()];
  const screen = await render(
    <div onClick={around}>
      <TagText text="See <a href=terms><u>Terms</u></a>." onMarkupEvent={heard} />
    </div>,
  );
  await screen.getByRole('link', { name: 'Terms' }).click();
  const tap = { kind: 'tap', tag: 'a', attributes: new Map([['href', 'terms']]) };
  expect(heard.mock.calls).toEqual([[tap]]);
  // The click left the focus on the link, so Enter activates it and must add exactly one more tap.
  await userEvent.keyboard('{Enter}');
  expect(heard.mock.calls).toEqual([[tap], [tap]]);
  expect(around).not.toHaveBeenCalled();
});

test('tells a long press from a tap', async () => {
  const heard = vi.fn();
  const screen = await render(<TagText text="<a long-press tap>Hold</a>" onMarkupEvent={({ kind }) => heard(kind)} />);
  const link = screen.getByText('Hold');
  await link.click();
  // Held for 600 ms before release. The exact list of calls also proves that letting go doesn't
  // add a second tap.
  await link.click({ delay: 600 });
  expect(heard.mock.calls).toEqual([['tap'], ['longPress']]);
});
