import { useRef } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page as tab } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NavigatorView } from '../navigation/NavigatorView';
import { page } from '../navigation/page-table';
import { appRouter, homeRoute, searchRoute } from '../navigation/routes';
import { hostWindow } from '../platform/window';
import { useFlight } from './flight';
import './theme.css';

const thing = {};
const source = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="90" height="160"/>')}`;

function Place({ name, side, fit }: { name: string; side: number; fit: 'contain' | 'cover' }) {
  const place = useRef<HTMLDivElement>(null);
  useFlight(place, thing, fit);
  return (
    <div ref={place} data-testid={name} style={{ width: side, height: side }}>
      <img src={source} alt="" style={{ width: '100%', height: '100%' }} />
    </div>
  );
}

/** Its own picture never comes. */
function Slow() {
  const place = useRef<HTMLDivElement>(null);
  useFlight(place, thing, 'contain');
  return (
    <div ref={place} style={{ height: 320 }}>
      <div data-state="loading" />
    </div>
  );
}

test.each([
  ['on a phone', 412],
  ['in a wide window', 1412],
])('%s a picture flies to the next page and back, to where it will stand', async (_, width) => {
  await tab.viewport(width, 915);
  onTestFinished(() => tab.viewport(412, 915));
  const pages = new Map([
    page(homeRoute, () => <Place name="small" side={80} fit="cover" />),
    page(searchRoute, () => <Place name="large" side={320} fit="contain" />),
  ]);
  appRouter.go(homeRoute);
  const screen = await render(<NavigatorView navigator={appRouter} pages={pages} failedPage="Failed" />);
  await expect.poll(() => document.querySelector('img')?.naturalWidth).toBe(90);
  const flying = () => document.querySelector<HTMLImageElement>('body > img');
  /** What is seen of it at the start and the end of its way. */
  const ways = () =>
    flying() &&
    [0, 299].map((time) => {
      const image = flying() as HTMLImageElement;
      for (const move of image.getAnimations()) move.currentTime = time;
      const { left, top, width } = hostWindow.placeOf(image);
      const scale = width / image.offsetWidth;
      const cut = getComputedStyle(image).clipPath.replace('inset(', '').split(' round')[0] ?? '';
      const [y = 0, x = y] = cut.split(' ').map(Number.parseFloat);
      return [left + x * scale, top + y * scale, width - 2 * x * scale].map((length) => Math.abs(Math.round(length)));
    });

  void appRouter.push(searchRoute);
  await expect.poll(ways).toEqual([
    [0, 0, 80],
    [70, 0, 180],
  ]);
  await expect.poll(flying).toBeNull();
  await expect.element(screen.getByTestId('large')).toBeVisible();
  await expect.element(screen.getByTestId('small')).not.toBeVisible();

  await appRouter.back();
  await expect.poll(ways).toEqual([
    [70, 0, 180],
    [0, 0, 80],
  ]);
  await expect.poll(flying).toBeNull();
  await expect.element(screen.getByTestId('small')).toBeVisible();
});

test('a picture that stands in for a slow one goes when its page is left', async () => {
  // Else the wait would also end by itself.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  onTestFinished(() => clock.mockRestore());
  const pages = new Map([page(homeRoute, () => <Place name="small" side={80} fit="cover" />), page(searchRoute, Slow)]);
  appRouter.go(homeRoute);
  await render(<NavigatorView navigator={appRouter} pages={pages} failedPage="Failed" />);
  await expect.poll(() => document.querySelector('img')?.naturalWidth).toBe(90);
  const flying = () => document.querySelector('body > img');
  void appRouter.push(searchRoute);
  await expect.poll(flying).not.toBeNull();
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(flying()).not.toBeNull();
  await appRouter.back();
  await expect.poll(flying).toBeNull();
});
