import { files, type Path } from '../platform/files';

let temporary: Path | undefined;
let support: Path | undefined;

/** Asks the platform where the app may keep its files. Start-up does this first. */
export async function initAppDirectories(): Promise<void> {
  const [forNow, forGood] = [await files.temporaryDir(), await files.supportDir()];
  if (forNow === null) throw new Error('Unable to get temporary directory');
  if (forGood === null) throw new Error('Unable to get application support directory');
  temporary = forNow;
  support = forGood;
  void files.askToKeep();
  await files.removeLeftovers();
}

function within(base: Path | undefined, folder: string): Path {
  if (base === undefined) throw new Error('Not init.');
  return base + folder;
}

/** For files that may be cleared. */
export const temporaryDirectory = (): Path => within(temporary, '');
/** Pictures that are built for saving, such as copies with a watermark. */
export const buildDirectory = (): Path => within(temporary, '/.build');
/** For files that stay until the app is removed. */
export const supportDirectory = (): Path => within(support, '');
/** Pictures from the network. */
export const imagesDirectory = (): Path => within(support, '/.images');
/** Results. */
export const galleryDirectory = (): Path => within(support, '/.gallery');
/** Faces that the user may draw with again. */
export const storedFacesDirectory = (): Path => within(support, '/diy_lab_faces');

/** Within it, each page with editing tools has a folder for all its files, which goes with the page. */
export const editorsDirectory = (): Path => within(temporary, '/editors');

const workFolders = ['magic', 'eraser', 'composites_watermark', 'composites', 'cropped_image', 'editors'];

/** Removes what editing tools left behind in earlier runs. Never fails. */
export async function clearTempWorkDirs(): Promise<void> {
  const base = await files.temporaryDir();
  await Promise.all(workFolders.map((folder) => clearDirectoryFiles(`${base}/${folder}`)));
}

/** Removes all files below a folder and keeps the folders. Never fails. */
export async function clearDirectoryFiles(folder: Path): Promise<void> {
  const found = await files.list(folder).catch(() => []);
  const clear = async ({ name, isFolder }: { name: string; isFolder: boolean }) => {
    const path = `${folder}/${name}`;
    if (isFolder) await clearDirectoryFiles(path);
    else await files.remove(path).catch(() => undefined);
  };
  await Promise.all(found.map(clear));
}
