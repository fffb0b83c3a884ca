import { FFFSType, FFmpeg } from '@ffmpeg/ffmpeg';
import { once } from '../common/once';
import { files, type Path } from './files';

const load = once(async () => {
  const folder = crossOriginIsolated ? 'ffmpeg-threads' : 'ffmpeg';
  const engine = new FFmpeg();
  await engine.load({ coreURL: new URL(`/${folder}/ffmpeg-core.js`, location.href).href });
  await engine.createDir('/in');
  return engine;
});

/** Loaded with the first job and kept. */
export const ffmpeg = {
  /** FFmpeg's report on a file, or nothing when that holds neither pictures nor sound. */
  async probe(file: Path): Promise<unknown> {
    const engine = await load();
    await engine.mount(FFFSType.WORKERFS, { blobs: [{ name: 'file', data: await files.open(file) }] }, '/in');
    const [wanted, target] = [['-show_format', '-show_streams'], '/report.json'];
    // Its answer is -1 also when all went well.
    await engine.ffprobe(['-v', 'error', '-print_format', 'json', ...wanted, '-i', '/in/file', '-o', target]);
    const report = JSON.parse(String(await engine.readFile(target, 'utf8')));
    await engine.unmount('/in');
    return report.format && report;
  },
};
