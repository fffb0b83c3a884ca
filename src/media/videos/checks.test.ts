import { expect, test } from 'vitest';
import { checkVideo } from './checks';

const size = { width: 1080, height: 1920 };
const good = { ...size, file: '/picked/1/clip.mp4', duration: 5000, fps: 30, hasSound: true, isAv1: false };
const tooShort = 'The video duration should not be less than 2 seconds.';
const tooLong = 'The video duration should not be more than 18000 seconds.';
const tooSlow = 'The video frame rate should not be less than 12.';
const tooSmall = 'The longest edge of the video should not be less than 480.';
const tooLarge = 'The longest edge of the video should not be more than 8192.';
const unsupported = 'Unsupported Video Format';
const tooNarrow = 'Video aspect ratio must be 9:21 to 21:9.';

test.each([
  [{}, undefined],
  [{ duration: 2000 }, undefined],
  [{ duration: 1999 }, tooShort],
  [{ duration: 18_000_000 }, undefined],
  [{ duration: 18_000_001 }, tooLong],
  [{ fps: 12 }, undefined],
  [{ fps: 11 }, tooSlow],
  [{ width: 480, height: 270 }, undefined],
  [{ width: 270, height: 479 }, tooSmall],
  [{ width: 8192, height: 4096 }, undefined],
  [{ width: 8193, height: 4096 }, tooLarge],
  [{ width: 1080, height: 2520 }, undefined],
  [{ width: 2360, height: 1000 }, tooNarrow],
  [{ isAv1: true }, unsupported],
  [{ duration: 100, fps: 1, width: 10, height: 1 }, tooShort],
])('a clip with %o: %s', (facts, refusal) => {
  expect(checkVideo({ ...good, ...facts })).toBe(refusal);
});

test('a file without a moving picture is of no use', () => {
  expect(checkVideo(undefined)).toBe(unsupported);
});
