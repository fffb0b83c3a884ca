import { expect, test, vi } from 'vitest';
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

test('a file that has gone is a fault; the browser alone would wait for it without a word', async () => {
  const path = '/cache/trial-gone.webm';
  await files.write(path, await recordClip());
  const player = videoPlayers.create(path);
  await player.initialize();
  await files.remove(path);
  // So short a clip the browser would have read already.
  vi.spyOn(player.element, 'currentTime', 'set').mockReturnValue();
  vi.spyOn(player.element, 'seeking', 'get').mockReturnValue(true);
  const seek = player.seek(200);
  await vi.waitFor(() => expect(player.state.peek().error).toBeDefined());
  player.dispose();
  await seek;
});

/** A tenth of a second of silence. */
function silence(): Blob {
  const [rate, length] = [8000, 800];
  const head = new DataView(new ArrayBuffer(44));
  const write = (at: number, text: string) => {
    for (const [index, letter] of [...text].entries()) head.setUint8(at + index, letter.charCodeAt(0));
  };
  write(0, 'RIFF');
  head.setUint32(4, 36 + length, true);
  write(8, 'WAVEfmt ');
  head.setUint32(16, 16, true);
  for (const at of [20, 22, 32]) head.setUint16(at, 1, true);
  for (const at of [24, 28]) head.setUint32(at, rate, true);
  head.setUint16(34, 8, true);
  write(36, 'data');
  head.setUint32(40, length, true);
  return new Blob([head, new Uint8Array(length).fill(128)]);
}

test('a clip of which the browser only knows the sound counts as one that it cannot play', async () => {
  const path = '/cache/trial-blind.mp4';
  await files.write(path, silence());
  const player = videoPlayers.create(path);
  await expect(player.initialize()).rejects.toThrow('no picture');
  expect(player.state.peek()).toMatchObject({ initialized: false, error: expect.any(String) });
  player.dispose();
});
