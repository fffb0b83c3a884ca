import { expect, test } from 'vitest';
import { recordClip } from '../../tests/clip';
import { files } from './files';
import { videoPlayers } from './video-player';

test('every seek ends, also before the clip is there and after it has gone', async () => {
  const path = '/cache/trial-seek.webm';
  await files.write(path, await recordClip());
  const player = videoPlayers.create(path);
  await player.seek(0);
  await player.initialize();
  await player.seek(100);
  expect(player.position.peek()).toBe(100);
  const late = player.seek(200);
  player.dispose();
  await late;
  await player.seek(0);
});
