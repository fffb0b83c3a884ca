import { expect, test } from 'vitest';
import { planCut } from './cut-plan';

const job = { start: 1500, length: 5000, to: '/data/cut.mp4' };
const clip = { file: '/picked/1/my "best" clip.mp4', width: 1920, height: 1080, fps: 30 };

test('a large, fast clip is scaled and slowed down', () => {
  const { args } = planCut({ video: clip, ...job });
  expect(args.join(' ')).toBe(
    '-ss 0:00:01.500 -t 0:00:05.000 -i /picked/1/my "best" clip.mp4 -vf scale=1024:576 -r 24 ' +
      '-c:v libx264 -crf 25 -preset ultrafast -pix_fmt yuv420p -loglevel warning -hide_banner -y /data/cut.mp4',
  );
  expect(args).toContain(clip.file);
});

test.each([
  [0, '0:00:00.000'],
  [83_456, '0:01:23.456'],
  [3_723_004, '1:02:03.004'],
  [36_000_000, '10:00:00.000'],
])('a part from %i ms begins at %s', (start, time) => {
  expect(planCut({ video: clip, ...job, start }).args[1]).toBe(time);
});

test.each([
  [1920, 1080, '1024:576'],
  [1280, 720, '1024:576'],
  [1080, 1920, '576:1024'],
  [2000, 1500, '1024:768'],
  [1100, 1000, '1024:928'],
  [1025, 1024, '1024:1024'],
  [1077, 1436, '768:1024'],
  [641, 481, '640:480'],
  [1024, 1024, undefined],
  [640, 480, undefined],
])('%i x %i is scaled to %s', (width, height, scale) => {
  const { args, size } = planCut({ video: { ...clip, width, height, fps: 24 }, ...job });
  expect(args.find((arg) => arg.startsWith('scale='))).toBe(scale && `scale=${scale}`);
  expect(`${size.width}:${size.height}`).toBe(scale ?? `${width}:${height}`);
  expect(args).not.toContain('-r');
});
