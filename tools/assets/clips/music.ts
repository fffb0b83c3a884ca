import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { compose } from '../../../server/clips/sound.ts';
import { convert, inPassingFolder } from '../../art/clips/convert.ts';
import type { AssetFile } from '../picture.ts';

/** The music of shared clips. The app takes a copy below 128 KiB for a broken one. */
const shareMusic = () =>
  inPassingFolder(async (folder) => {
    const [full, small] = [join(folder, 'full.wav'), join(folder, 'small.m4a')];
    await writeFile(full, compose(14, 4));
    await convert(full, small, '-c:a aac -b:a 128k');
    return readFile(small);
  });

export const musicFiles: AssetFile[] = [{ path: 'videos/share_music.m4a', make: shareMusic }];
