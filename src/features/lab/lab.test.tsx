import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { initAppDirectories } from '../../data/directories';
import { renderPage } from '../../ui/test-page';
import { LabPanel } from './LabPanel';
import type { LabChoice } from './lab-lists';

const fetchDiyConfig = vi.hoisted(() => vi.fn());
vi.mock('../../net/api/lists', async (load) => ({ ...(await load<object>()), fetchDiyConfig }));

const cards = (...ids: string[]) => ids.map((id) => ({ id, name: id, url: 'assets/images/ic_plus_gray.png' }));
const themes = cards('Space', 'Forest');

beforeAll(initAppDirectories);
beforeEach(() => fetchDiyConfig.mockReset());

async function open(before?: Partial<LabChoice>) {
  const onDraw = vi.fn();
  const screen = await renderPage(() => <LabPanel before={before} onDraw={onDraw} />);
  const button = (name: string | RegExp) => screen.getByRole('button', { name });
  await expect.element(button('Demo')).toHaveAttribute('aria-pressed', 'true');
  return { onDraw, button };
}

test('what a picture was drawn with is chosen at first; a failed list is loaded again at a tap', async () => {
  fetchDiyConfig.mockRejectedValueOnce(new Error('offline'));
  fetchDiyConfig.mockResolvedValue({ styles: cards('Clay', 'Oil', 'Ink'), themes });
  const { onDraw, button } = await open({ styleId: 'Ink', themeId: 'gone' });
  await button(/tap/i).click();
  await expect.element(button('Ink')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(button('Space')).toHaveAttribute('aria-pressed', 'true');
  await button('Forest').click();
  await button('Draw').click();
  const photo = expect.stringContaining('img_diy_lab_face_demo.png');
  await vi.waitFor(() => expect(onDraw).toHaveBeenCalledExactlyOnceWith({ photo, styleId: 'Ink', themeId: 'Forest' }));
});

test('without styles nothing can be drawn', async () => {
  fetchDiyConfig.mockResolvedValue({ styles: [], themes });
  const { onDraw, button } = await open();
  await expect.element(button('Space')).toBeVisible();
  await expect.element(button('Draw')).toHaveAttribute('aria-disabled', 'true');
  await button('Draw').click({ force: true });
  expect(onDraw).not.toHaveBeenCalled();
});
