import { beforeAll, expect, test } from 'vitest';
import { recordClip } from '../../../tests/clip';
import { appRouter, homeRoute, searchRoute } from '../../navigation/routes';
import { files } from '../../platform/files';
import { videoPlayers } from '../../platform/video-player';
import { renderPage } from '../../ui/test-page';
import { VideoView } from './VideoView';

const clip = '/cache/trial-clip.webm';

beforeAll(async () => {
  await files.write(clip, await recordClip());
});

async function startPlayer() {
  const player = videoPlayers.create(clip);
  player.setVolume(0);
  player.setLooping(true);
  await player.initialize();
  player.play();
  return player;
}

test('a clip rests behind another page; one that was paused stays so', async () => {
  const [playing, paused] = [await startPlayer(), await startPlayer()];
  // Sound without a picture would come from a page that nobody sees.
  expect(playing.element.paused).toBe(true);
  paused.pause();
  await renderPage(() => (
    <>
      <VideoView player={playing} />
      <VideoView player={paused} />
    </>
  ));
  const states = () => [playing, paused].map((player) => player.state.peek().playing);
  await expect.poll(states).toEqual([true, false]);
  void appRouter.push(searchRoute);
  await expect.poll(states).toEqual([false, false]);
  appRouter.popUntil(homeRoute.path);
  await expect.poll(states).toEqual([true, false]);
});

test('a picture moves to the popup that shows its player, and back, without a dark moment', async () => {
  const player = await startPlayer();
  let fades = 0;
  player.element.addEventListener('transitionrun', () => fades++);
  await renderPage(() => (
    <main id="first">
      <VideoView player={player} />
    </main>
  ));
  const place = () => [player.element.closest('main')?.id, player.state.peek().playing];
  await expect.poll(place).toEqual(['first', true]);
  void appRouter.show(() => (
    <main id="second">
      <VideoView player={player} />
    </main>
  ));
  await expect.poll(place).toEqual(['second', true]);
  appRouter.popUntil(homeRoute.path);
  await expect.poll(place).toEqual(['first', true]);
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  expect(fades, 'only when it comes').toBe(1);
});

test('a scrubber that watches the position moves with every frame', async () => {
  const player = await startPlayer();
  await renderPage(() => <VideoView player={player} />);
  const places = new Set<number>();
  let updates = 0;
  player.element.addEventListener('timeupdate', () => updates++);
  const off = player.position.subscribe((position) => places.add(position));
  await expect.poll(() => places.size - updates).toBeGreaterThan(5);
  off();
});

test('says why a clip can not be played', async () => {
  await files.write('/cache/broken.mp4', 'no clip');
  await expect(videoPlayers.create('/cache/broken.mp4').initialize()).rejects.toThrow(/DEMUXER/);
  const absent = videoPlayers.create('/cache/absent.mp4');
  await expect(absent.initialize()).rejects.toThrow();
  expect(absent.state.peek().error).toBeTruthy();
});
