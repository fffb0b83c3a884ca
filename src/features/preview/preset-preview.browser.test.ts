import { expect, test, vi } from 'vitest';
import { onAppEvent } from '../../common/event-bus';
import { makeDrawModel } from '../../data/draw-model';
import { homeTabModel } from '../../data/home-config';
import { track } from '../../tracking/events';
import { IndexSyncScrollEvent } from '../home-tabs';
import { PresetPreview } from './preset-preview';

vi.mock('../../tracking/events', () => ({ track: vi.fn() }));

const sectionOf = (name: string, count: number) => ({
  ...homeTabModel.read({ tab_name: name, tab_id: name }),
  models: Array.from({ length: count }, (_, id) => makeDrawModel({ id })),
});

test('sections follow on each other, but for the empty ones; home hears where the pages rest', () => {
  const [first, empty, last] = [sectionOf('first', 5), sectionOf('empty', 0), sectionOf('last', 2)];
  const preview = new PresetPreview([sectionOf('before', 3), first, empty, last], first, 4);
  const places: unknown[] = [];
  onAppEvent(IndexSyncScrollEvent, ({ groupId, index }) => places.push([groupId, index]));
  preview.rest();
  expect(preview.next).toBe(last);
  preview.add(last);
  expect(preview.next).toBeUndefined();
  for (const page of [5, 6, 6, 4]) {
    preview.front.value = page;
    preview.rest();
  }
  return vi.waitFor(() => {
    expect(places).toEqual([
      ['last', 0],
      ['last', 1],
      ['first', 4],
    ]);
  });
});

test('however many pages are used, the preview counts as used once', () => {
  const section = sectionOf('first', 2);
  const preview = new PresetPreview([section], section, 0);
  preview.use();
  preview.use();
  expect(vi.mocked(track).mock.calls.filter(([name]) => name === 'previewpage_usepreset')).toHaveLength(1);
});
