import { systemClock } from '../common/clock';
import { appLogError } from '../common/logger';
import { RecordError } from '../common/record';
import { digests } from '../platform/digests';
import { download } from '../platform/downloader';
import { files, type Path } from '../platform/files';
import { readSource } from '../platform/sources';
import { readZip } from '../platform/zip';
import type { ResourcePack } from './api/answers';

/** What lies in a pack and where; the editor knows how to read it. */
export interface PackLayout {
  folder: Path;
  content: object;
}

/** The packs that come with the app, by their code: where they lie and the folder that they get. */
const builtInPacks = {
  '10001': { asset: 'assets/template/local_template00_10001.zip', folder: '100011' },
  '10000': { asset: 'assets/template/local_template00_10000.zip', folder: '100001' },
};

/** It is unpacked last, so a folder that has it is complete. */
const layoutFile = 'metadata.json';

/** Brings packs for the picture editor to the disk, each once. */
export class ResourcePackService {
  readonly #loads = new Map<string, Promise<PackLayout | undefined>>();
  readonly builtIn = new Map<string, PackLayout>();

  /** Gives nothing when the pack can't be had; the next call then tries again. */
  load(pack: ResourcePack): Promise<PackLayout | undefined> {
    const { resourceUrl } = pack;
    const running = this.#loads.get(resourceUrl);
    if (running !== undefined) return running;
    const load = this.#load(pack).catch((error) => {
      appLogError(`The pack ${resourceUrl} was not loaded`, error);
      this.#loads.delete(resourceUrl);
      return undefined;
    });
    this.#loads.set(resourceUrl, load);
    return load;
  }

  /** Unpacks the packs that come with the app, if that isn't done yet. One that fails doesn't stop the other. */
  async installBundledTemplates(): Promise<void> {
    const installs = Object.entries(builtInPacks).map(async ([code, { asset, folder }]) => {
      try {
        this.builtIn.set(code, await prepare(await pathOf(folder), () => readSource(asset)));
      } catch (error) {
        appLogError(`The built-in pack ${code} was not installed`, error);
      }
    });
    await Promise.all(installs);
  }

  async #load({ name = 'null', resourceUrl }: ResourcePack): Promise<PackLayout> {
    const safeName = /^[\w-]*$/.test(name) ? name : await digests.digest('sha1', name);
    const folder = await pathOf(`${safeName}_vexa_${await digests.digest('sha1', resourceUrl)}`);
    const fetchPack = () => fetchArchive(resourceUrl, `${folder}.zip`);
    try {
      return await prepare(folder, fetchPack);
    } catch {
      await systemClock.sleep(100);
      return prepare(folder, fetchPack);
    }
  }
}

export const resourcePacks = new ResourcePackService();

async function pathOf(name: string): Promise<Path> {
  return `${(await files.externalDir()) ?? (await files.temporaryDir())}/res/${name}`;
}

/** Gives the layout of an unpacked folder; one without a usable layout is unpacked anew. */
async function prepare(folder: Path, archive: () => Promise<Blob>): Promise<PackLayout> {
  if (await files.exists(folder)) {
    try {
      return await readLayout(folder);
    } catch (error) {
      appLogError(`${folder} is not complete`, error);
      await files.remove(folder, { recursive: true });
    }
  }
  try {
    await unpack(await archive(), folder);
    return await readLayout(folder);
  } catch (error) {
    await files.remove(folder, { recursive: true }).catch(() => undefined);
    throw error;
  }
}

async function readLayout(folder: Path): Promise<PackLayout> {
  const content: unknown = JSON.parse(await files.readText(`${folder}/${layoutFile}`));
  if (typeof content === 'object' && content && !Array.isArray(content)) return { folder, content };
  throw new RecordError(layoutFile, 'an object expected');
}

async function unpack(archive: Blob, folder: Path): Promise<void> {
  const entries = await readZip(archive);
  const isLayout = ({ name }: { name: string }) => name === layoutFile;
  for (const entry of [...entries.filter((other) => !isLayout(other)), ...entries.filter(isLayout)]) {
    const path = `${folder}/${entry.name}`;
    if (entry.isFolder) await files.makeDir(path);
    else await files.write(path, await entry.read());
  }
}

async function fetchArchive(address: string, path: Path): Promise<Blob> {
  await download(address, path, { answerWithin: 30_000 });
  const archive = new Blob([await files.readBytes(path)]);
  await files.remove(path);
  return archive;
}
