export interface ZipEntry {
  name: string;
  isFolder: boolean;
  /** Fails when the content isn't what was packed. */
  read(): Promise<Uint8Array<ArrayBuffer>>;
}

/** Lists what is in an archive. Refuses it whole when it is damaged or one of its names leads outside. */
export async function readZip(archive: Blob): Promise<ZipEntry[]> {
  const { BlobReader, Uint8ArrayWriter, ZipReader } = await import('@zip.js/zip.js');
  const reader = new ZipReader(new BlobReader(archive), {
    filenameValidation: 'strict',
    checkSignature: true,
    useWebWorkers: false,
  });
  const entries = await reader.getEntries();
  return entries.map((entry) => ({
    name: entry.filename,
    isFolder: entry.directory,
    async read() {
      if (entry.directory) throw new TypeError(`"${entry.filename}" is a folder.`);
      return entry.getData(new Uint8ArrayWriter());
    },
  }));
}
