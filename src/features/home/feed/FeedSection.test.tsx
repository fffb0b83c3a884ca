import { expect, test, vi } from 'vitest';
import { fireAppEvent } from '../../../common/event-bus';
import { makeDrawModel } from '../../../data/draw-model';
import { homeTabModel } from '../../../data/home-config';
import { renderPage } from '../../../ui/test-page';
import { IndexSyncScrollEvent } from '../../home-tabs';
import { openModelItem, runTabHeaderAction } from '../../open';
import { FeedSection } from './FeedSection';

vi.mock('../../open', () => ({ openModelItem: vi.fn(), runTabHeaderAction: vi.fn() }));

const first = makeDrawModel({ name: 'First' });

/** A section whose templates are named after their places. */
const sectionOf = (name: string, layout: number, count: number) => ({
  ...homeTabModel.read({ tab_name: name, tab_id: name, layout }),
  models: [first, ...Array.from({ length: count - 1 }, (_, index) => makeDrawModel({ name: `${index + 1}` }))],
});

/** How far it is from the middle of the screen, as a part of its width. */
function distanceToMiddle(element: Element): number {
  const { left, width } = element.getBoundingClientRect();
  return Math.abs(left + width / 2 - innerWidth / 2) / width;
}

test.each([
  ['a row', 1, 14],
  ['groups of five', 3, 20],
])('%s shows in its middle what the user looks at elsewhere, also when it was far away', async (_, layout, index) => {
  const tabs = [1, 2, 3, 4, 5, 6, 7].map((place) => sectionOf(`Section ${place}`, layout, 40));
  const screen = await renderPage(() => (
    <div style={{ height: '100vh', overflow: 'auto' }}>
      {tabs.map((tab, place) => (
        <FeedSection key={tab.tabId} tab={tab} sections={tabs} atFirst={place < 2} />
      ))}
    </div>
  ));
  for (const name of ['Section 1', 'Section 7']) {
    fireAppEvent(new IndexSyncScrollEvent('home', name, index));
    const section = () => screen.getByRole('heading', { name }).element().closest('section');
    const card = () => section()?.querySelector(`[aria-label="${index}"]`);
    await expect.poll(() => card() && distanceToMiddle(card() as Element)).toBeLessThan(1);
    await expect.poll(() => section()?.getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight + 1);
  }
});

test('the header of six cards opens the first of them, that of others the whole group', async () => {
  const screen = await renderPage(() => (
    <>
      <FeedSection tab={sectionOf('Six', 9, 8)} sections={[]} atFirst />
      <FeedSection tab={sectionOf('Row', 0, 8)} sections={[]} atFirst />
    </>
  ));
  expect(document.querySelectorAll('section:first-of-type [aria-label]')).toHaveLength(6);
  await screen.getByRole('button', { name: 'Six' }).click();
  expect(vi.mocked(openModelItem).mock.lastCall?.[0]).toBe(first);
  expect(runTabHeaderAction).not.toHaveBeenCalled();
  await new Promise((resolve) => setTimeout(resolve, 320));
  await screen.getByRole('button', { name: 'Row' }).click();
  expect(vi.mocked(runTabHeaderAction).mock.lastCall?.[0].name).toBe('Row');
});
