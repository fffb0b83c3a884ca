import { beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { loaded } from '../../../common/load-state';
import { signal } from '../../../common/signals';
import { initAppDirectories } from '../../../data/directories';
import { makeDrawModel } from '../../../data/draw-model';
import { homeTabModel } from '../../../data/home-config';
import { appPrefs } from '../../../data/settings';
import { preferences } from '../../../platform/preferences';
import { renderPage } from '../../../ui/test-page';
import { ResultSheets, redraw, StylePanel } from './index';
import { trialResults } from './trial-results';

const world = vi.hoisted(() => ({ catalog: {} as Record<string, unknown> }));
const card = (id: string) => ({ id, name: id, url: photo });
vi.mock('../../../net/api/lists', async (load) => ({
  ...(await load<object>()),
  fetchDiyConfig: async () => ({ styles: [card('Clay'), card('Ink')], themes: [card('Space'), card('Winter')] }),
}));
vi.mock('../../catalog', () => ({ homeCatalog: world.catalog, templateUses: undefined }));

const photo = 'assets/images/history_sample36.jpg';
const sunset = makeDrawModel({ id: 1, name: 'Sunset', generateCount: 4 });
const snow = makeDrawModel({ id: 2, name: 'Snow' });

beforeAll(async () => {
  await initAppDirectories();
  await preferences.load();
  // Otherwise the slider would explain itself first.
  await appPrefs.prepareGuideShown.set(true);
  const sky = { ...homeTabModel.read({ tab_name: 'Sky', tab_id: 'sky' }), models: [sunset, snow] };
  const content = { tabs: [], aiPhotoTabs: [], aiFilterTabs: [sky] };
  Object.assign(world.catalog, {
    content: signal(loaded(content)),
    recommended: signal(loaded([])),
    templateById: () => undefined,
  });
});

async function openPage(template = sunset) {
  const request = vi.fn(() => new Promise<never>(() => undefined));
  const page = trialResults(template, photo, { request });
  const screen = await renderPage(() => (
    <div style={{ position: 'absolute', inset: 0, overflow: 'clip' }}>
      <p>The picture</p>
      <StylePanel page={page} />
      <ResultSheets page={page} />
    </div>
  ));
  /** What the newest draw was made from. */
  const drawn = () => page.results.entries.peek().at(-1)?.draw.peek();
  return { page, screen, drawn };
}

test('the style panel is pulled up and down; a style draws the same photo once, then shows it', async () => {
  const { page, screen, drawn } = await openPage();
  const header = screen.getByRole('button', { name: 'More Styles' });
  await userEvent.dragAndDrop(header, screen.getByText('The picture'));
  await expect.poll(() => [page.sheet.value, page.covered.value]).toEqual(['styles', 1]);
  await userEvent.click(screen.getByRole('button', { name: 'Snow' }));
  expect(drawn()).toMatchObject({ taskType: 'moreStyle', values: { template: snow, photo } });
  await expect.poll(() => [page.sheet.value, page.covered.value, page.lift.value]).toEqual([undefined, 0, 0]);

  await userEvent.dblClick(header);
  await expect.poll(() => page.covered.value).toBe(1);
  await userEvent.click(screen.getByRole('button', { name: 'Sunset' }));
  expect(page.results.selected.peek()).toBe(page.results.entries.peek()[0]);
  expect(page.results.entries.peek().length).toBe(5);
});

test('a redraw takes other values, each of which can be taken back', async () => {
  const { page, screen, drawn } = await openPage();
  void redraw(page);
  const button = (name: string) => screen.getByRole('button', { name, exact: true });
  await userEvent.click(button('DARK'));
  await userEvent.click(button('Male'));
  await userEvent.click(button('Male'));
  await userEvent.type(screen.getByRole('slider'), '{ArrowRight}{ArrowRight}');
  await userEvent.click(button('Generate'));
  expect(drawn()).toMatchObject({ taskType: 'redraw', count: 4 });
  expect(drawn()?.values).toMatchObject({ template: sunset, photo, strength: 60, skin: 3, gender: undefined });
  await expect.element(button('Generate')).not.toBeInTheDocument();
});

test('a picture of the lab is drawn again in another theme', async () => {
  const { page, screen, drawn } = await openPage(makeDrawModel({ id: 40000, modelType: 5 }));
  void redraw(page);
  await userEvent.click(screen.getByRole('button', { name: 'Winter' }));
  await expect.element(screen.getByRole('button', { name: 'Demo' })).toHaveAttribute('aria-pressed', 'true');
  await userEvent.click(screen.getByRole('button', { name: 'Draw', exact: true }));
  await expect.poll(drawn).toMatchObject({ taskType: 'redraw', values: { styleId: 'Clay', themeId: 'Winter' } });
});
