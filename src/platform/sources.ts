import { files } from './files';

export const isOnWeb = (source: string): boolean => /^https?:\/\//.test(source);

/** The address of a picture or clip on the web or among the app's own files; nothing for one in the private file system. */
export function addressOf(source: string): string | undefined {
  if (isOnWeb(source)) return source;
  const path = source.replace(/^asset:\/\//, '');
  // What else has an address there is no file of the app: the backend may answer in its place.
  return path.startsWith('assets/') && new URL(path, 'https://app').pathname.startsWith('/assets/')
    ? `/${path}`
    : undefined;
}

/** Opens any source for a picture or player. Release the address when that is gone. */
export async function openSource(source: string): Promise<{ url: string; release(): void }> {
  const url = addressOf(source);
  return url === undefined ? files.objectUrl(source) : { url, release: () => undefined };
}

/** Reads any source, for work on what is in it. */
export async function readSource(source: string): Promise<Blob> {
  const address = addressOf(source);
  if (address === undefined) return files.open(source);
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`There is nothing at "${source}".`);
  return answer.blob();
}
