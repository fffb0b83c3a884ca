import { temporaryDirectory } from '../../data/directories';
import { appPrefs } from '../../data/settings';
import { digests } from '../../platform/digests';
import { download } from '../../platform/downloader';
import { files, type Path } from '../../platform/files';

type Kind = 'composite' | 'origin';

const pathOf = async (index: number, kind: Kind, version: string): Promise<Path> =>
  `${temporaryDirectory()}/open_screen/${index}/${kind}_${await digests.digest('sha1', version)}.jpg`;

/** Keeps one version of each picture that greets the user, so that it shows at once. The old one stays until the new one is there. */
export async function cacheOpenScreenFile(index: number, kind: Kind, url: string, version: string): Promise<void> {
  const path = await pathOf(index, kind, version);
  if (await files.exists(path)) return;
  await download(url, path);
  const stored = appPrefs.openScreenVersion(index, kind);
  const before = stored.get();
  await stored.set(version);
  if (before !== undefined && before !== version) {
    await files.remove(await pathOf(index, kind, before)).catch(() => undefined);
  }
}

/** Where the picture lies, if it has been kept. */
export async function openScreenFile(index: number, kind: Kind, version: string): Promise<Path | undefined> {
  const path = await pathOf(index, kind, version);
  return (await files.exists(path)) ? path : undefined;
}
