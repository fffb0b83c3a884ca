import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { makeClip } from '../../server/clips/clip-maker.ts';
import { runFfmpeg } from '../../server/clips/ffmpeg.ts';
import { ways } from '../../server/clips/ways.ts';
import { videoStyles } from '../../server/content/video-styles.ts';
import type { Bench } from './run.ts';

const media = (file: string) => join(import.meta.dirname, '../../server/media', file);
const astronaut = join(import.meta.dirname, '../assets/photos/astronaut.webp');

const asksForHd = (id: string) =>
  videoStyles.some(({ template }) => template.is_custom && `${template.model_id}` === id);

/** The longest clip of each kind, two at once, as the backend makes them; in HD where a user can ask for it. */
export default async function measure({ print }: Bench): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  const video = join(folder, 'video.mp4');
  copyFileSync(media('films/desert-train.mp4'), join(folder, 'film.mp4'));
  await runFfmpeg(folder, ['-stream_loop', '9', '-i', 'film.mp4', '-t', '10', '-c', 'copy', 'video.mp4']);
  try {
    for (const [id, way] of Object.entries(ways)) {
      const isDrawn = way?.kind === 'drawn';
      const isPair = way?.kind === 'hug' || way?.kind === 'together' || way?.kind === 'change';
      const isHd = asksForHd(id);
      const seconds = isDrawn ? 10 : 8;
      const input = isDrawn ? { video } : { picture: isPair ? media('covers/best-friends.webp') : astronaut };
      const start = performance.now();
      const make = (copy: number) =>
        makeClip({ ...input, way, isPair, isHd, sentence: '', seconds, target: join(folder, `${id}-${copy}.mp4`) });
      await Promise.all([make(1), make(2)]);
      const name = way && 'style' in way ? way.style : way && 'to' in way ? way.to : way?.kind;
      print(
        `${name}, ${seconds} s${isHd ? ' in HD' : ''}, two at once: seconds (at most 23)`,
        ((performance.now() - start) / 1000).toFixed(1),
      );
    }
  } finally {
    rmSync(folder, { recursive: true });
  }
}
