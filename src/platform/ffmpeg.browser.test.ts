import { expect, test, vi } from 'vitest';
import { ffmpeg } from './ffmpeg';
import { files } from './files';

const end = vi.hoisted(() => new AbortController());
vi.mock('@ffmpeg/ffmpeg', async (original) => {
  end.abort('enough');
  return original();
});

test('a job that is cancelled while FFmpeg is fetched does not run', async () => {
  await files.write('/cache/trial-ffmpeg', 'no clip');
  await expect(ffmpeg.probe('/cache/trial-ffmpeg', end.signal)).rejects.toBe('enough');
});
