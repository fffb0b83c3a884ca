import { useRef, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { appRouter, homeRoute, searchRoute } from '../navigation/routes';
import { files } from '../platform/files';
import { AppImage } from './AppImage';
import { BackAppBar } from './BackAppBar';
import { LoadMoreScrollArea } from './LoadMoreScrollArea';
import { NearBox } from './NearBox';
import { PagedTabBody } from './PagedTabBody';
import { renderPage } from './test-page';
import { ValueSlider } from './ValueSlider';
import { useVisibility } from './visibility';

test('a picture that could not be loaded comes when it is there and the user taps', async () => {
  const path = '/cache/late.svg';
  await files.remove(path).catch(() => undefined);
  const screen = await renderPage(() => <AppImage source={path} alt="Late" style={{ width: 100, height: 100 }} />);
  await expect.poll(() => document.querySelector('[data-state=failed]')).not.toBeNull();
  await files.write(
    path,
    new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>'], { type: 'image/svg+xml' }),
  );
  document.querySelector('[data-state=failed] svg')?.dispatchEvent(new Event('click', { bubbles: true }));
  await expect.element(screen.getByRole('img', { name: 'Late' })).toBeVisible();
  await expect.poll(() => document.querySelector('[data-state=shown]')).not.toBeNull();

  // A file that is written anew shows at once.
  await files.write(
    path,
    new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="7" height="7"/>'], { type: 'image/svg+xml' }),
  );
  await expect.poll(() => document.querySelector('img')?.naturalWidth).toBe(7);
});

test('a page closes only when it agrees, and knows who asks', async () => {
  const onBack = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(false).mockResolvedValue(true);
  const screen = await renderPage(() => 'Below');
  void appRouter.show(() => <BackAppBar title="Title" onBack={onBack} />);
  const button = screen.getByRole('button', { name: 'Back' });
  await button.click();
  await appRouter.back();
  expect(appRouter.layers.peek()).toHaveLength(2);
  await button.click();
  await expect.poll(() => appRouter.layers.peek().length).toBe(1);
  expect(onBack.mock.calls).toEqual([[false], [true], [false]]);
});

test('a double tap on the title brings the chosen tab back to its beginning, and no other', async () => {
  const screen = await renderPage(() => (
    <div>
      <BackAppBar title="Title" />
      {[true, false].map((inert) => (
        <div key={`${inert}`} className="list" inert={inert} style={{ height: 50, overflow: 'auto' }}>
          <div style={{ height: 500 }} />
        </div>
      ))}
    </div>
  ));
  const lists = [...document.querySelectorAll('.list')];
  for (const list of lists) list.scrollTop = 300;
  await screen.getByText('Title').dblClick();
  await expect.poll(() => lists.map(({ scrollTop }) => scrollTop)).toEqual([300, 0]);
});

test('a long list keeps what was seen lately, and what lies further back comes again', async () => {
  const names = Array.from({ length: 150 }, (_, index) => `Box ${index}`);
  const screen = await renderPage(() => (
    <div data-list style={{ height: '100vh', overflow: 'auto' }}>
      {names.map((name) => (
        <div key={name} style={{ height: '10vh' }}>
          <NearBox>{name}</NearBox>
        </div>
      ))}
    </div>
  ));
  const list = document.querySelector('[data-list]') as HTMLElement;
  for (let place = 0; place < names.length; place += 10) {
    list.scrollTop = (place * innerHeight) / 10;
    await expect.element(screen.getByText(`Box ${place}`, { exact: true })).toBeVisible();
  }
  expect(list.textContent).toContain('Box 100');
  await expect.poll(() => list.textContent).not.toContain('Box 20');
  list.scrollTop = 0;
  await expect.element(screen.getByText('Box 0', { exact: true })).toBeVisible();
});

test('a list asks for more near its end, and not again while that is loading', async () => {
  let finish = () => {};
  const loadMore = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        finish = resolve;
      }),
  );
  await renderPage(() => (
    <LoadMoreScrollArea loadMore={loadMore}>
      <div style={{ height: innerHeight + 1000 }} />
    </LoadMoreScrollArea>
  ));
  const list = document.querySelector('[data-scrolls]') as HTMLElement;
  const scrollTo = async (left: number) => {
    const scrolled = new Promise((resolve) => list.addEventListener('scroll', resolve, { once: true }));
    list.scrollTop = 1000 - left;
    await scrolled;
    return loadMore.mock.calls.length;
  };
  expect(await scrollTo(300)).toBe(0);
  expect(await scrollTo(200)).toBe(1);
  expect(await scrollTo(100)).toBe(1);
  finish();
  expect(await scrollTo(50)).toBe(2);
});

function FillingList() {
  const [rows, setRows] = useState(1);
  return (
    <LoadMoreScrollArea loadMore={async () => setRows((now) => now + 1)}>
      <div style={{ height: rows * 200 }}>{rows} rows</div>
    </LoadMoreScrollArea>
  );
}

test('a list that is too short to scroll fills up by itself', async () => {
  const screen = await renderPage(FillingList);
  await expect.element(screen.getByText(`${Math.ceil(innerHeight / 200)} rows`)).toBeVisible();
});

function Pages({ onPage }: { onPage: (page: number) => void }) {
  const [page, setPage] = useState(0);
  const turn = (next: number) => {
    onPage(next);
    setPage(next);
  };
  return (
    <>
      <button onClick={() => setPage(2)}>Jump</button>
      <div style={{ height: 200 }}>
        <PagedTabBody page={page} onPage={turn} pages={['One', 'Two', 'Three']} />
      </div>
    </>
  );
}

test('a jump over several pages reports none of those in between', async () => {
  const onPage = vi.fn();
  const screen = await renderPage(() => <Pages onPage={onPage} />);
  await screen.getByRole('button', { name: 'Jump' }).click();
  await expect.element(screen.getByText('Three')).toBeInViewport();
  expect(onPage).not.toHaveBeenCalled();
  document.querySelector('[data-scrolls]')?.scrollTo({ left: 0 });
  await expect.poll(() => onPage.mock.lastCall).toEqual([0]);
});

function Watched({ seen }: { seen: string[] }) {
  const box = useRef<HTMLDivElement>(null);
  useVisibility(box, (visibility) => seen.push(visibility));
  return (
    <div id="list" style={{ height: '100%', overflow: 'auto' }}>
      <div ref={box} style={{ height: 200 }} />
      <div style={{ height: 3000 }} />
    </div>
  );
}

test('what is scrolled away or lies beneath another page is invisible', async () => {
  const seen: string[] = [];
  await renderPage(() => <Watched seen={seen} />);
  const list = document.getElementById('list') as HTMLElement;
  await expect.poll(() => seen.at(-1)).toBe('fullyVisible');
  list.scrollTop = 100;
  await expect.poll(() => seen.at(-1)).toBe('partiallyVisible');
  list.scrollTop = 1000;
  await expect.poll(() => seen.at(-1)).toBe('invisible');
  list.scrollTop = 0;
  await expect.poll(() => seen.at(-1)).toBe('fullyVisible');
  void appRouter.push(searchRoute);
  await expect.poll(() => seen.at(-1)).toBe('invisible');
  appRouter.popUntil(homeRoute.path);
  await expect.poll(() => seen.at(-1)).toBe('fullyVisible');
});

function Strength({ onChange, onChangeEnd }: { onChange: (value: number) => void; onChangeEnd: () => void }) {
  const [value, setValue] = useState(0);
  const change = (next: number) => {
    onChange(next);
    setValue(next);
  };
  return (
    <>
      <ValueSlider name="Strength" value={value} onChange={change} onChangeEnd={onChangeEnd} />
      <button onClick={() => setValue(0)}>Reset</button>
    </>
  );
}

test('a slider that was set back takes the same value again, and tells when the browser ends the touch', async () => {
  const [onChange, onChangeEnd] = [vi.fn(), vi.fn()];
  const screen = await renderPage(() => <Strength onChange={onChange} onChangeEnd={onChangeEnd} />);
  const slider = screen.getByRole('slider');
  for (let round = 0; round < 2; round++) {
    await slider.fill('50');
    await screen.getByRole('button').click();
  }
  expect(onChange.mock.calls).toEqual([[50], [50]]);
  slider.element().dispatchEvent(new PointerEvent('pointercancel', { bubbles: true }));
  expect(onChangeEnd).toHaveBeenCalledWith(0);
});
