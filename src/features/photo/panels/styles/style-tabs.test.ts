import { expect, test } from 'vitest';
import { type DrawModel, makeDrawModel } from '../../../../data/draw-model';
import { type HomeTabModel, homeTabModel } from '../../../../data/home-config';
import { firstTabFor, groupOf, hasMoreStyles, styleTabsFor } from './style-tabs';

const style = (id: number, given: Partial<DrawModel> = {}) => makeDrawModel({ id, name: `${id}`, ...given });
const [sunset, rain, snow] = [style(0), style(1), style(2)];
const clip = style(3, { type: 2 });
const [pair, otherPair] = [style(4, { modelType: 2 }), style(5, { modelType: 2 })];
const face = style(6, { modelType: 6 });

const tab = (name: string, models: DrawModel[], more = {}): HomeTabModel => ({
  ...homeTabModel.read({ tab_name: name, tab_id: name, ...more }),
  models,
});
const content = {
  tabs: [tab('Couples', [pair, otherPair])],
  aiFilterTabs: [
    tab('Free', [sunset]),
    tab('Sky', [sunset, otherPair, snow], { more_style_title: 'Skies' }),
    tab('Party', [rain], { is_special_group: true }),
    tab('Featured', [sunset]),
    tab('Nothing', []),
    tab('Hidden', [rain], { layout: 8 }),
    tab('Wide', [rain], { layout: 6 }),
  ],
  aiPhotoTabs: [tab('Portraits', [face])],
};
const sources = { content, recommended: [snow, clip], favorites: [pair, rain, clip], group: undefined };
const texts = { recommend: 'For you' };

/** The tabs by title, each with its templates. */
const seen = (template: DrawModel, more = {}) =>
  styleTabsFor(template, { ...sources, ...more }, texts).map(
    ({ kind, title, models }) => `${title || kind}: ${models.map(({ id }) => id)}`,
  );

test.each([
  ['a photo', sunset, {}, ['favorites: 1', 'Party: 1', 'For you: 2', 'Free: 0', 'Skies: 0,2', 'Wide: 1']],
  ['a couple', pair, {}, ['favorites: 4', 'Couples: 4,5']],
  ['a couple of a group', pair, { group: tab('Wedding', [pair]) }, ['favorites: 4', 'Wedding: 4']],
  ['a stored face', face, {}, ['Portraits: 6']],
  [
    'a photo without a configuration',
    sunset,
    { content: { tabs: [], aiFilterTabs: [], aiPhotoTabs: [] }, recommended: [] },
    ['favorites: 1'],
  ],
])('styles for %s', (_, template, more, expected) => {
  expect(seen(template, more)).toEqual(expected);
});

test('the first tab to show is the one with the style among its like', () => {
  const tabs = styleTabsFor(sunset, sources, texts);
  expect(tabs[firstTabFor(sunset, tabs)]?.title).toBe('Skies');
  expect(firstTabFor(style(9), tabs)).toBe(0);
});

test.each([
  ['a photo', sunset, undefined, true],
  ['the lab', style(9, { modelType: 5 }), undefined, false],
  ['a couple that is listed', pair, undefined, true],
  ['a couple that is nowhere', style(9, { modelType: 2 }), undefined, false],
  ['the same from a group', style(9, { modelType: 2 }), 'Sky', true],
])('whether %s has more styles', (_, template, groupId, expected) => {
  expect(hasMoreStyles(template, { content, group: groupOf(content, groupId) })).toBe(expected);
});
