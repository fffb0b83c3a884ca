import { expect, test } from 'vitest';
import { homeConfig } from './home-config';

const banner = {
  id: 'b1',
  cover_image_url: 'https://media/b.webp',
  cover_image_blur_hash: 'LEHV6n',
  click_action_type: 0,
  action_args: '{"model_id": "123", "nav_id": 7}',
};
const withBanner = (changes: object) => ({
  last_update_time: 1,
  model_url: 'https://media/models.json',
  tabs: [{ tab_name: 'Featured', tab_id: 'featured', banners: [{ ...banner, ...changes }] }],
});

test('what is left out has its usual value', () => {
  const config = homeConfig.read({ last_update_time: 5.9, model_url: 'u', tabs: [{ tab_name: 'New', tab_id: 'n' }] });
  expect(config).toMatchObject({ lastUpdateTime: 5, switchFlag: false, aiPhotoTabs: undefined });
  expect(config.tabs[0]).toMatchObject({ modelIdList: [], selectCoverImageIndexes: [], layout: 0, models: [] });
});

test('a document that was written reads the same again', () => {
  const config = homeConfig.read(withBanner({ material_width_height_ratio: '3:4' }));
  expect(config.tabs[0]?.banners?.[0]).toMatchObject({
    materialRatio: 0.75,
    actionArgs: { modelId: '123', navId: 7, url: undefined },
  });
  expect(homeConfig.read(homeConfig.write(config))).toEqual(config);
});

test.each([
  [{ action_args: { model_id: '123' } }, 'tabs[0].banners[0].action_args: a text expected, found object'],
  [{ action_args: '{"model_id": 123}' }, 'tabs[0].banners[0].action_args.model_id: a text expected, found number'],
  [{ action_args: 'model' }, /^tabs\[0\]\.banners\[0\]\.action_args: .*JSON/],
  [{ action_args: '[]' }, 'tabs[0].banners[0].action_args: an object expected, found a list'],
  [{ material_width_height_ratio: 0.75 }, 'tabs[0].banners[0].material_width_height_ratio: ratio format error'],
])('one wrong card fails the document: %j', (changes, message) => {
  expect(() => homeConfig.read(withBanner(changes))).toThrow(message);
});
