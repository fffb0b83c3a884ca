import { expect, test, vi } from 'vitest';
import { makeDrawModel } from '../../data/draw-model';
import { homeTabModel } from '../../data/home-config';
import { appRouter } from '../../navigation/routes';
import { hostWindow } from '../../platform/window';
import { renderPage } from '../../ui/test-page';
import { selectHomeTab } from '../home-tabs';
import { HomePage } from './HomePage';
import { previewsOf } from './ToolsGrid';
import { newsOf } from './works-news';

test('a second back within three seconds leaves the app, from either tab', async () => {
  const leave = vi.spyOn(hostWindow, 'moveToBackground').mockResolvedValue(false);
  const now = vi.spyOn(performance, 'now').mockReturnValue(10_000);
  const screen = await renderPage(() => <HomePage />);
  async function backAt(time: number): Promise<number> {
    now.mockReturnValue(time);
    await appRouter.back();
    return leave.mock.calls.length;
  }
  expect(await backAt(10_000)).toBe(0);
  expect(await backAt(13_100)).toBe(0);
  selectHomeTab(1);
  expect(await backAt(16_000)).toBe(1);
  await expect.element(screen.getByRole('tab', { name: 'Asset' })).toHaveAttribute('aria-selected', 'true');
  now.mockRestore();
});

test.each([
  [[], undefined],
  [['waiting', 'failed', 'succeeded'], 'done'],
  [['failed', 'rendering', 'succeeded, read'], 'running'],
  [['errored', 'succeeded, read'], 'failed'],
  [['errored, read', 'failed, read'], undefined],
] as const)('of the clips %j the tab bar tells "%s"', (works, expected) => {
  const read = ', read';
  const clips = works.map((work) => ({ status: work.replace(read, ''), isRead: work.endsWith(read) }));
  expect(newsOf(clips as Parameters<typeof newsOf>[0])).toBe(expected);
});

test('the large tools show what is new and what is liked, else their own pictures', () => {
  const templates = ['a', 'b', 'c'].map((compositeUrl) => makeDrawModel({ compositeUrl, videoCoverUrl: compositeUrl }));
  const tab = (name: string, count: number) => ({
    ...homeTabModel.read({ tab_name: name, tab_id: name }),
    models: templates.slice(0, count),
  });
  const shown = (content: Parameters<typeof previewsOf>[0]) =>
    Object.values(previewsOf(content)).flatMap((previews) => previews.map(({ source }) => source));
  expect(shown({ tabs: [tab('new', 2), tab('NEW', 3)], aiVideoTabs: [tab('Trend', 1)] })).toEqual(['b', 'c', 'a']);
  expect(shown({ tabs: [tab('New', 2), tab('Trend', 3)], aiVideoTabs: [] })).toEqual([undefined, undefined, undefined]);
});
