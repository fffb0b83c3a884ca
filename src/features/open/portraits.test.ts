import { expect, test, vi } from 'vitest';
import { loaded } from '../../common/load-state';
import { signal } from '../../common/signals';
import { makeDrawModel } from '../../data/draw-model';
import { homeTabModel } from '../../data/home-config';
import { groupIdArg, PageArgs } from '../../navigation/page-args';
import { openSet } from '../portraits';
import { portrait } from './portraits';

const setOf = (id: string, ...portraits: string[]) =>
  homeTabModel.read({ tab_name: id, tab_id: id, model_id_list: portraits });

vi.mock('../portraits', () => ({ openSet: vi.fn() }));
vi.mock('../catalog', () => ({
  homeCatalog: {
    get content() {
      return signal(loaded({ aiPhotoTabs: [setOf('snow', '1', '2'), setOf('moon', '2', '3')] }));
    },
  },
}));

test.each([
  [1, undefined, 'snow'],
  [2, 'moon', 'moon'],
  [3, 'a mixed section of home', 'moon'],
  [4, 'snow', undefined],
])('portrait %d, tapped in %s, opens the set %s', async (id, groupId, expected) => {
  vi.mocked(openSet).mockClear();
  await portrait.open(makeDrawModel({ id }), new PageArgs().set(groupIdArg, groupId));
  expect(vi.mocked(openSet).mock.lastCall?.[0].tabId).toBe(expected);
});
