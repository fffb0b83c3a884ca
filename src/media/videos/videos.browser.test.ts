import { beforeAll, expect, test, vi } from 'vitest';
import { initAppDirectories } from '../../data/directories';
import { ffmpeg } from '../../platform/ffmpeg';
import { files, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { cutVideo } from './cut';
import { readMovieTracks } from './movie-tracks';
import { probeVideo, type VideoMeta } from './probe';
import { readReport } from './report';
import { videoThumbnail } from './thumbnail';

const folder = '/cache/trial "clips" über 1';
const still = `${folder}/still.png`;
const sound = `${folder}/sound.raw`;
const clip = `${folder}/clip.mp4`;
const encoding = ['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p'];

const make = (name: string, ...args: string[]): Promise<void> =>
  ffmpeg.run([...args, `${folder}/${name}`], { duration: 1 });

beforeAll(async () => {
  await initAppDirectories();
  const picture = await pictures.draw({ width: 640, height: 360 }, (canvas) => {
    canvas.fillStyle = 'red';
    canvas.fillRect(0, 0, 320, 360);
  });
  await pictures.writePng(picture, still);
  await files.write(sound, new Uint8Array(80_000));
  const seen = ['-loop', '1', '-framerate', '30', '-t', '10', '-i', still];
  const heard = ['-f', 's8', '-ar', '8000', '-ac', '1', '-i', sound];
  await make('clip.mp4', ...seen, ...heard, ...encoding);
});

test.each<[string, string[], Partial<VideoMeta> | undefined]>([
  ['plain.mp4', ['-c', 'copy'], { width: 640, height: 360, fps: 30, hasSound: true, duration: 10_000 }],
  ['mute.mov', ['-c', 'copy', '-an'], { width: 640, hasSound: false }],
  ['turned.mp4', ['-t', '2', '-c', 'copy', '-metadata:s:v:0', 'rotate=90'], { width: 360, height: 640 }],
  ['cinema.mp4', ['-t', '2', '-r', '24000/1001', ...encoding], { fps: 24 }],
  ['screen.mp4', ['-t', '4', '-vf', 'select=lt(mod(n\\,30)\\,4)', '-vsync', 'vfr', ...encoding], { fps: 30 }],
  ['pieces.mp4', ['-t', '2', '-c', 'copy', '-movflags', 'frag_keyframe+empty_moov'], { width: 640, fps: 30 }],
  ['other.mkv', ['-t', '2', '-c', 'copy'], { width: 640, fps: 30, hasSound: true }],
  ['song.m4a', ['-vn', '-c', 'copy'], undefined],
])('%s tells what it is, with and without FFmpeg', async (name, args, expected) => {
  await make(name, '-i', clip, ...args);
  const file = `${folder}/${name}`;
  const video = await probeVideo(file);
  expect(video).toEqual(expected && expect.objectContaining(expected));
  const own = await readMovieTracks(await files.open(file));
  const reported = readReport(await ffmpeg.probe(file));
  expect(own === undefined).toBe(/pieces|mkv/.test(name));
  if (own && video) {
    const [picture] = reported;
    expect(own[0]).toMatchObject({
      ...picture,
      seconds: expect.closeTo(picture?.seconds ?? 0, 3),
      rate: expect.closeTo(picture?.rate ?? 0, 1),
    });
  }
});

test('a recording that doesn’t know its length is measured', async () => {
  const light = ['-s', '64x36', '-c:v', 'libvpx', '-deadline', 'realtime'];
  await make('live.webm', '-i', clip, '-t', '3', ...light, '-an', '-live', '1');
  expect(Math.abs(((await probeVideo(`${folder}/live.webm`))?.duration ?? 0) - 3000)).toBeLessThan(100);
});

test.each([
  ['a text', 'Not a clip at all, but long enough to look like something.'],
  ['nothing', ''],
  ['the beginning of a clip', undefined],
])('%s is no clip', async (_, content) => {
  const file = files.mount(new File([content ?? (await files.open(clip)).slice(0, 500)], 'clip.mp4'));
  expect(await probeVideo(file)).toBeUndefined();
});

const part = (to: string, length = 3000) => ({ start: 1500, length, to: `${folder}/${to}` });
const load = async (file: Path): Promise<VideoMeta> => (await probeVideo(file)) as VideoMeta;

test('three seconds are cut out of ten, out of a picked file as it is', async () => {
  const picked = new File([await files.open(clip)], `it's "my" clip 1.mp4`);
  const progress: number[] = [];
  const job = { video: await load(files.mount(picked)), ...part('cut.mp4') };
  const size = await cutVideo(job, { onProgress: (share) => progress.push(share) });
  expect(size).toEqual({ width: 640, height: 360 });
  const { duration, fps, hasSound, ...cut } = await load(job.to);
  expect(Math.abs(duration - 3000)).toBeLessThan(100);
  expect({ fps, hasSound }).toEqual({ fps: 24, hasSound: true });
  expect(cut).toMatchObject(size);
  expect(progress).toEqual(progress.toSorted((a, b) => a - b));
  expect(progress.at(-1)).toBeCloseTo(1);
});

test('odd sides become even, turned clips stay upright', async () => {
  await make('odd.mkv', '-i', clip, '-t', '2', '-vf', 'scale=501:301', '-c:v', 'png', '-an');
  const odd = { video: await load(`${folder}/odd.mkv`), ...part('even.mp4', 500) };
  expect(await cutVideo(odd)).toEqual({ width: 500, height: 300 });
  expect(await load(odd.to)).toMatchObject({ width: 500, height: 300 });
  const turned = { video: await load(`${folder}/turned.mp4`), ...part('upright.mp4', 500) };
  await cutVideo(turned);
  expect(await load(turned.to)).toMatchObject({ width: 360, height: 640 });
});

test('a cancelled cut leaves no file and harms no other', async () => {
  const video = await load(clip);
  const end = new AbortController();
  const cancelled = cutVideo(
    { video, ...part('cancelled.mp4') },
    { signal: end.signal, onProgress: () => end.abort('enough') },
  );
  const next = cutVideo({ video, ...part('next.mp4', 100) });
  await expect(cancelled).rejects.toBe('enough');
  await next;
  expect(await files.exists(`${folder}/cancelled.mp4`)).toBe(false);
  expect(await files.exists(`${folder}/next.mp4`)).toBe(true);
});

test('a cut that fails gives the reason, one that hangs is ended', async () => {
  const video = await load(clip);
  const broken = cutVideo({ video: { ...video, file: still }, ...part('broken.xyz') });
  await expect(broken).rejects.toThrow('Unable to find a suitable output format');
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const hanging = cutVideo({ video, ...part('hanging.mp4') }, { onProgress: () => vi.advanceTimersByTime(60_000) });
  await expect(hanging).rejects.toThrow('FFmpeg hangs.');
  vi.useRealTimers();
  await cutVideo({ video, ...part('again.mp4', 100) });
});

test('a clip can still be cut after very many jobs', async () => {
  for (let job = 0; job < 130; job++) await make('short.mp4', '-i', clip, '-t', '0.1', '-c', 'copy');
  await cutVideo({ video: await load(clip), ...part('late-cut.mp4', 100) });
});

test('a part behind the end of the clip is no result', async () => {
  const late = cutVideo({ video: await load(clip), ...part('late.mp4'), start: 20_000 });
  await expect(late).rejects.toThrow('no pictures');
  expect(await files.exists(`${folder}/late.mp4`)).toBe(false);
});

test('the first frame becomes a picture', async () => {
  const path = await videoThumbnail(clip);
  expect(path).toMatch(/^\/data\/\.gallery\/t_\d{13}\.png$/);
  const picture = await pictures.decode(path as Path);
  expect([picture.width, picture.height]).toEqual([640, 360]);
  expect(pictures.pixels(picture)[0]).toBeGreaterThan(200);
  expect(await videoThumbnail('')).toBeUndefined();
  await expect(videoThumbnail(`${folder}/song.m4a`)).rejects.toThrow();
});
