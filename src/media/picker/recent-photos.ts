import { appLogError } from '../../common/logger';
import { type Signal, signal } from '../../common/signals';
import { deleteUsedPhoto, listUsedPhotos, recordUsedPhoto, type UsedPhoto } from '../../data/used-photos';
import { files, type Path } from '../../platform/files';
import type { SamplePhoto } from './samples';

type Extra = { kind: 'sample'; sample: SamplePhoto } | { kind: 'demo'; url: string };
export type RecentPhoto = { kind: 'used'; path: Path; id: number } | Extra;

/** The template's own pictures take the places of the first samples. */
export const offeredPhotos = (samples: readonly SamplePhoto[], demos: readonly string[]): Extra[] => [
  ...demos.map((url) => ({ kind: 'demo', url }) as const),
  ...samples.slice(demos.length).map((sample) => ({ kind: 'sample', sample }) as const),
];

/** The photos that the user has picked before, then those that the app offers. */
export class RecentPhotos {
  readonly items: Signal<readonly RecentPhoto[]>;

  constructor(private readonly offered: readonly Extra[]) {
    this.items = signal(offered);
  }

  async load(): Promise<void> {
    const used = await listUsedPhotos().catch((error) => {
      appLogError('The recent photos could not be read', error);
      return [];
    });
    const present = await Promise.all(used.map(isPresent));
    const photos = used.filter((_, place) => present[place]);
    this.items.value = [...photos.map(({ id, path }) => ({ kind: 'used', id, path }) as const), ...this.offered];
  }

  async add(path: Path): Promise<void> {
    await recordUsedPhoto(path).catch((error) => appLogError('The photo could not be noted', error));
  }

  async remove(id: number): Promise<void> {
    await deleteUsedPhoto(id).catch((error) => appLogError('The photo could not be forgotten', error));
    await this.load();
  }
}

/** Forgets a photo whose file is gone. */
async function isPresent({ id, path }: UsedPhoto): Promise<boolean> {
  const isThere = await files.exists(path);
  if (!isThere) void deleteUsedPhoto(id).catch(() => undefined);
  return isThere;
}
