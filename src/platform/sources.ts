import { files } from './files';

export const isOnWeb = (source: string): boolean => /^https?:\/\//.test(source);

/** The address of a picture or clip on the web or among the app's own files; nothing for one in the private file system. */
export function addressOf(source: string): string | undefined {
  if (isOnWeb(source)) return source;
  if (source.startsWith('assets/')) return `/${source}`;
  if (source.startsWith('asset://')) return `/${source.slice('asset://'.length)}`;
  return undefined;
}

/** Opens any source for a picture or player. Release the address when that is gone. */
export async function openSource(source: string): Promise<{ url: string; release(): void }> {
  const url = addressOf(source);
  return url === undefined ? files.objectUrl(source) : { url, release: () => undefined };
}
