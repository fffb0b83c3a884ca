import { expect, test } from 'vitest';
import { makeDrawModel } from '../../data/draw-model';
import { homeTabModel } from '../../data/home-config';
import { homeEntries } from './home-entries';
import { fillTabs } from './tabs';

const pair = (name: string, originalUrl?: string) => ({
  originalUrl,
  originalBlurHash: originalUrl && `#${originalUrl}`,
  compositeUrl: name,
  compositeBlurHash: `#${name}`,
  primaryColor: undefined,
});
const twelve = makeDrawModel({ id: 12, coverImageSeries: [pair('a', 'before'), pair('b', '')] });
const templates = new Map([[12, twelve]]);
const tab = (name: string, more: object = {}) => homeTabModel.read({ tab_name: name, tab_id: name, ...more });
const full = { model_id_list: ['12'] };
const card = (action: number) => ({
  id: '',
  cover_image_url: 'c',
  cover_image_blur_hash: '#c',
  click_action_type: action,
  action_args: '{}',
});

test('a tab gets the templates that exist, each with the cover that the tab chose', () => {
  const [first, second] = fillTabs(
    [tab('First', { model_id_list: ['12', 'x', '99'] }), tab('Second', { ...full, select_cover_image_indexes: [1] })],
    templates,
  );
  expect(first?.models).toEqual([twelve]);
  expect(second?.models).toEqual([
    expect.objectContaining({ id: 12, compositeUrl: 'b', originalUrl: undefined, originalBlurHash: undefined }),
  ]);
});

test('only an empty tab of type 0 is dropped', () => {
  const tabs = [tab('Dropped', { tab_type: 0 }), tab('Kept', { tab_type: 3 }), tab('Plain'), tab('Full', full)];
  expect(fillTabs(tabs, templates).map(({ name }) => name)).toEqual(['Kept', 'Plain', 'Full']);
  expect(fillTabs(undefined, templates)).toEqual([]);
});

test.each([
  ['nothing without tabs', [], []],
  ['no tools beside a single tab', [tab('New', full)], ['New']],
  [
    'the tools after the first tab',
    [tab('Featured', { tab_type: 1, banners: [card(0)] }), tab('New', full)],
    ['banners 1', 'tools', 'New'],
  ],
  [
    'no hidden tabs, empty sections or banners that lead nowhere',
    [
      tab('Hidden', { ...full, is_hidden: true }),
      tab('Empty'),
      tab('Featured', { tab_type: 1, banners: [card(5), card(1)] }),
      tab('Old', { tab_type: 1, banners: [card(5)] }),
      tab('Ideas', { tab_type: 2, inspires: [card(0)] }),
      tab('No ideas', { tab_type: 2 }),
    ],
    ['tools', 'banners 1', 'inspiration 1'],
  ],
])('home shows %s', (_, tabs, expected) => {
  const entries = homeEntries(fillTabs(tabs, templates)).map((entry) => {
    if (entry.kind === 'section') return entry.tab.name;
    return 'cards' in entry ? `${entry.kind} ${entry.cards.length}` : entry.kind;
  });
  expect(entries).toEqual(expected);
});
