import { systemClock } from '../common/clock';
import type { Off } from '../common/scope';
import { uniqueTime } from '../common/unique-time';

/** A file of ours, in the browser's private file system. */
export type Path = string;

/** ".jpg", or nothing when the name has no ending. */
export const endingOf = (path: Path): string => /\.\w+$/.exec(path)?.[0] ?? '';

/** Where a file lies that a write with `keepsEarlier` has replaced. */
export const earlier = (path: Path): Path => `${path}.earlier`;

type Content = Blob | Uint8Array<ArrayBuffer> | string | ReadableStream<Uint8Array>;

/** Everything the app stores as files. Folders come into being with the first file in them. */
interface Files {
  /** Whether the browser has what the rest needs. */
  areSupported(): Promise<boolean>;
  /** Asks the browser to keep the files also when the disk is nearly full. */
  askToKeep(): Promise<boolean>;
  temporaryDir(): Promise<Path | null>;
  supportDir(): Promise<Path | null>;
  externalDir(): Promise<Path | null>;
  exists(path: Path): Promise<boolean>;
  size(path: Path): Promise<number>;
  readBytes(path: Path): Promise<Uint8Array<ArrayBuffer>>;
  readText(path: Path): Promise<string>;
  readStream(path: Path): Promise<ReadableStream<Uint8Array>>;
  /** The file itself, read from the disk only as far as it is used. */
  open(path: Path): Promise<File>;
  /**
   * The data is on the disk when this answers. A write that fails or is cut off leaves the old file, or none. With
   * `keepsEarlier`, the old file stays beside the new one, or alone when the write is cut off.
   */
  write(path: Path, data: Content, options?: { keepsEarlier: boolean }): Promise<void>;
  /** Tells whenever the file at the path has been written anew. */
  onWritten(path: Path, listener: () => void): Off;
  /** Ends when no write is under way. */
  idle(): Promise<void>;
  /** Removes what is left of writes that were cut off when an earlier page closed. */
  removeLeftovers(): Promise<void>;
  copy(from: Path, to: Path): Promise<void>;
  /** For files only; replaces an existing one. */
  rename(from: Path, to: Path): Promise<void>;
  remove(path: Path, options?: { recursive: boolean }): Promise<void>;
  /** Not recursive; an absent folder is empty. */
  list(folder: Path): Promise<{ name: string; isFolder: boolean }[]>;
  makeDir(path: Path): Promise<void>;
  /** Gives a file that the user has picked a path, without copying it. That holds until the page loads again. */
  mount(file: File): Path;
  /** An address for pictures and players; release it when they are gone. */
  objectUrl(path: Path): Promise<{ url: string; release(): void }>;
}

type MovableHandle = FileSystemFileHandle & { move(to: FileSystemDirectoryHandle, name: string): Promise<void> };

/** Files lie here while they are written, so that every file at its own place is whole. */
const unfinished = '.unfinished';
/** Begins the names of this page's own. A page at an insecure address gets no ids, nor any files. */
const ownMark = crypto.randomUUID?.();
const writes = new Set<Promise<void>>();
const written = new EventTarget();
const mounted = new Map<Path, File>();

async function folderOf(steps: readonly string[], create: boolean): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory();
  for (const step of steps) folder = await folder.getDirectoryHandle(step, { create });
  return folder;
}

/** Splits "/data/.storage/x" into the steps to its folder and its own name. */
function locate(path: Path): { steps: string[]; name: string } {
  const steps = path.split('/').filter(Boolean);
  const name = steps.pop();
  if (!name) throw new TypeError(`"${path}" names no file.`);
  return { steps, name };
}

async function handleOf(path: Path, create = false): Promise<FileSystemFileHandle> {
  const { steps, name } = locate(path);
  return (await folderOf(steps, create)).getFileHandle(name, { create });
}

async function writeWhole(path: Path, data: Content, keepsEarlier: boolean): Promise<void> {
  const { steps, name } = locate(path);
  const folder = await folderOf(steps, true);
  const workshop = await folderOf([unfinished], true);
  const draft = (await workshop.getFileHandle(`${ownMark}.${crypto.randomUUID()}`, { create: true })) as MovableHandle;
  try {
    const writer = await draft.createWritable();
    if (data instanceof ReadableStream) await data.pipeTo(writer);
    else {
      await writer.write(data);
      await writer.close();
    }
    if (keepsEarlier && (await files.exists(path))) await files.rename(path, earlier(path));
    await draft.move(folder, name);
  } catch (error) {
    await discard(workshop, draft.name);
    throw error;
  }
}

async function discard(folder: FileSystemDirectoryHandle, name: string): Promise<void> {
  // The system holds a file a moment longer than its writer. What stays after all goes with the next start.
  for (let attempt = 0; attempt < 10; attempt++) {
    try {
      return await folder.removeEntry(name);
    } catch {
      await systemClock.sleep(20);
    }
  }
}

/** A file that is replaced while it is read, as by the last write of a page that closes, fails; the new one is as good. */
async function readWhole(path: Path, failed?: File): Promise<ArrayBuffer> {
  const file = await files.open(path);
  try {
    return await file.arrayBuffer();
  } catch (error) {
    if (file.lastModified === failed?.lastModified) throw error;
    return readWhole(path, file);
  }
}

const isMissing = (error: unknown): boolean => error instanceof DOMException && error.name === 'NotFoundError';

export const files: Files = {
  async areSupported() {
    try {
      await navigator.storage.getDirectory();
      return 'createWritable' in FileSystemFileHandle.prototype && 'move' in FileSystemFileHandle.prototype;
    } catch {
      return false;
    }
  },

  askToKeep: () => navigator.storage.persist().catch(() => false),

  temporaryDir: async () => '/cache',
  supportDir: async () => '/data',
  externalDir: async () => null,

  async exists(path) {
    if (mounted.has(path)) return true;
    const { steps, name } = locate(path);
    try {
      const folder = await folderOf(steps, false);
      await folder.getFileHandle(name).catch((error) => {
        if (isMissing(error)) throw error;
        return folder.getDirectoryHandle(name);
      });
      return true;
    } catch (error) {
      if (isMissing(error)) return false;
      throw error;
    }
  },

  size: async (path) => (await files.open(path)).size,
  readBytes: async (path) => new Uint8Array(await readWhole(path)),
  readText: async (path) => new TextDecoder().decode(await readWhole(path)),
  readStream: async (path) => (await files.open(path)).stream(),
  open: async (path) => mounted.get(path) ?? (await handleOf(path)).getFile(),

  async write(path, data, { keepsEarlier } = { keepsEarlier: false }) {
    const write = writeWhole(path, data, keepsEarlier);
    writes.add(write);
    await write.finally(() => writes.delete(write));
    written.dispatchEvent(new Event(path));
  },

  onWritten(path, listener) {
    written.addEventListener(path, listener);
    return () => written.removeEventListener(path, listener);
  },

  async idle() {
    // Whoever has just decided to write gets the chance to begin.
    do await Promise.allSettled([...writes, new Promise((resolve) => setTimeout(resolve))]);
    while (writes.size);
  },

  async removeLeftovers() {
    const others = (await files.list(unfinished)).filter(({ name }) => !name.startsWith(ownMark));
    // What can't be removed is being written in another frame.
    await Promise.all(others.map(({ name }) => files.remove(`${unfinished}/${name}`).catch(() => undefined)));
  },

  copy: async (from, to) => files.write(to, await files.open(from)),

  async rename(from, to) {
    const { steps, name } = locate(to);
    await ((await handleOf(from)) as MovableHandle).move(await folderOf(steps, true), name);
  },

  async remove(path, { recursive } = { recursive: false }) {
    const { steps, name } = locate(path);
    await (await folderOf(steps, false)).removeEntry(name, { recursive });
  },

  async list(path) {
    try {
      const folder = await folderOf(path.split('/').filter(Boolean), false);
      const found: { name: string; isFolder: boolean }[] = [];
      for await (const [name, { kind }] of folder.entries()) found.push({ name, isFolder: kind === 'directory' });
      return found;
    } catch (error) {
      if (isMissing(error)) return [];
      throw error;
    }
  },

  async makeDir(path) {
    await folderOf(path.split('/').filter(Boolean), true);
  },

  mount(file) {
    const path = `/picked/${uniqueTime()}/${file.name}`;
    mounted.set(path, file);
    return path;
  },

  async objectUrl(path) {
    const url = URL.createObjectURL(await files.open(path));
    return { url, release: () => URL.revokeObjectURL(url) };
  },
};
