import { useState } from 'react';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { backend } from '../../../tests/backend';
import { recordClip } from '../../../tests/clip';
import { initAppDirectories } from '../../data/directories';
import { appRouter, homeRoute, searchRoute } from '../../navigation/routes';
import { files } from '../../platform/files';
import { renderPage } from '../../ui/test-page';
import { PooledVideoPreview } from './PooledVideoPreview';
import { PreviewPlayer } from './PreviewPlayer';

const clip = '/cache/trial-clip.webm';
const otherClip = '/cache/other-trial-clip.webm';

beforeAll(async () => {
  await initAppDirectories();
  await files.write(clip, await recordClip());
  await files.write(otherClip, await recordClip('red'));
});
beforeEach(() => backend.reset());

/** The names of the cards whose clips move. */
const playing = () =>
  [...document.querySelectorAll('video')].filter((video) => !video.paused).map((video) => video.closest('li')?.id);

const Card = ({ name, source = clip }: { name: string; source?: string }) => (
  <li id={name} style={{ height: 200 }}>
    <PooledVideoPreview source={source} placeholder={<b>{name}</b>} />
  </li>
);

test('a few clips play, those in sight and never more; none behind another page', async () => {
  await renderPage(() => (
    <ul id="list" style={{ height: 800, overflow: 'auto', margin: 0 }}>
      {[...'abcdefgh'].map((name) => (
        <Card key={name} name={name} />
      ))}
    </ul>
  ));
  await expect.poll(playing).toHaveLength(3);
  const [first, ...others] = playing();
  const list = document.getElementById('list') as HTMLElement;
  list.scrollTo({ top: 200 * 'abcd'.indexOf(first ?? '') + 10 });
  await expect.poll(() => playing().length === 3 && !playing().includes(first)).toBe(true);
  expect(playing()).toEqual(expect.arrayContaining(others));
  void appRouter.push(searchRoute);
  await expect.poll(() => document.querySelectorAll('video').length).toBe(0);
  appRouter.popUntil(homeRoute.path);
  await expect.poll(playing).toHaveLength(3);
});

function Changing() {
  const [source, setSource] = useState(clip);
  return (
    <>
      <button onClick={() => setSource(otherClip)}>Other</button>
      <Card name="card" source={source} />
    </>
  );
}

test('a card that is given another clip plays that one', async () => {
  const screen = await renderPage(Changing);
  await expect.poll(playing).toEqual(['card']);
  const before = document.querySelector('video');
  await screen.getByRole('button').click();
  await expect.poll(playing).toEqual(['card']);
  expect(document.querySelector('video')).not.toBe(before);
});

test('a clip that can not be had leaves the still, and is tried again when the list has moved or the network is back', async () => {
  const path = '/config/stickers';
  await backend.answer({ path, status: 404, body: '', times: 3 });
  const screen = await renderPage(() => (
    <ul id="list" style={{ height: 800, overflow: 'auto' }}>
      <Card name="card" source={`${location.origin}${path}?${crypto.randomUUID()}`} />
      <li style={{ height: 700 }} />
    </ul>
  ));
  await expect.poll(async () => (await backend.requests(path)).length).toBe(1);
  await expect.element(screen.getByText('card')).toBeVisible();
  expect(playing()).toEqual([]);
  document.getElementById('list')?.scrollTo({ top: 1 });
  await expect.poll(async () => (await backend.requests(path)).length).toBe(2);
  await expect
    .poll(async () => {
      // It does nothing before the failed attempt has ended.
      dispatchEvent(new Event('online'));
      return (await backend.requests(path)).length;
    })
    .toBeGreaterThan(2);
});

test('a tap on the play button starts a clip and stops the others', async () => {
  const screen = await renderPage(() =>
    [...'abc'].map((name) => (
      <li key={name} id={name} style={{ height: 200 }}>
        <PreviewPlayer source={clip} placeholder={<b>{name}</b>} autoPlay={name !== 'c'} />
      </li>
    )),
  );
  await expect.poll(playing).toEqual(['a', 'b']);
  await screen.getByRole('button', { name: 'Play' }).click();
  await expect.poll(playing).toEqual(['c']);
});
