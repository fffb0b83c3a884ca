import { temporaryDirectory } from '../../data/directories';
import { appPrefs } from '../../data/settings';
import { digests } from '../../platform/digests';
import { download } from '../../platform/downloader';
import { files, type Path } from '../../platform/files';

/** Keeps one version of each picture that greets the user, so that it shows at once. The old one stays until the new one is there. */
export async function cacheOpenScreenFile(
  index: number,
  kind: 'composite' | 'origin',
  url: string,
  version: string,
): Promise<void> {
  const pathOf = async (of: string): Promise<Path> =>
    `${temporaryDirectory()}/open_screen/${index}/${kind}_${await digests.digest('sha1', of)}.jpg`;
  const path = await pathOf(version);
  if (await files.exists(path)) return;
  await download(url, path);
  const stored = appPrefs.openScreenVersion(index, kind);
  const before = stored.get();
  await stored.set(version);
  if (before !== undefined && before !== version) await files.remove(await pathOf(before)).catch(() => undefined);
}
