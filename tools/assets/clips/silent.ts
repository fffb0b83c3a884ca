import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Size } from '../../../server/art/kit/picture.ts';
import { convert, inPassingFolder } from '../../art/clips/convert.ts';
import { type Scene, shoot } from '../../art/clips/film.ts';
import type { AssetFile } from '../picture.ts';

interface Shot {
  clip: Buffer;
  still: Buffer;
}

const film = (scene: Scene, size: Size, seconds: number): Promise<Shot> =>
  inPassingFolder(async (folder) => {
    const [full, small, still] = [join(folder, 'full.mp4'), join(folder, 'small.mp4'), join(folder, 'still.webp')];
    await shoot({ seconds, mood: { chord: [220] }, scene, still: 0 }, size, full, still);
    await convert(full, small, '-an -c:v libx264 -preset veryslow -crf 27 -pix_fmt yuv420p -movflags +faststart');
    return { clip: await readFile(small), still: await readFile(still) };
  });

interface Silent {
  scene: Scene;
  size: Size;
  seconds: number;
  clip: string;
  /** Shows until the clip plays. */
  still?: string;
}

/** A loop without sound, and its still. */
export function clipFiles({ scene, size, seconds, clip, still }: Silent): AssetFile[] {
  let shot: Promise<Shot> | undefined;
  const once = () => {
    shot ??= film(scene, size, seconds);
    return shot;
  };
  return [
    { path: clip, make: async () => (await once()).clip },
    ...(still ? [{ path: still, make: async () => (await once()).still }] : []),
  ];
}
