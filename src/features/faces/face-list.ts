import { appLog, appLogError } from '../../common/logger';
import { merged } from '../../common/once';
import { type ReadonlySignal, type Signal, signal } from '../../common/signals';
import { uniqueTime } from '../../common/unique-time';
import { storedFacesDirectory } from '../../data/directories';
import { deleteFaceHistoryRow, demoFacePath, type FaceHistoryEntry, upsertFaceHistory } from '../../data/face-history';
import { copyDiyLabFaces } from '../../media/faces/stored-faces';
import { files, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';

const demoAsset = 'assets/images/img_diy_lab_face_demo.png';

/** The faces that the user may draw with; one of them is chosen. */
export class FaceList {
  readonly #faces: Signal<readonly FaceHistoryEntry[]> = signal<readonly FaceHistoryEntry[]>([]);
  readonly #selected: Signal<FaceHistoryEntry | undefined> = signal<FaceHistoryEntry | undefined>(undefined);

  /** Begins with a certain face, as far as it is still there. */
  constructor(private readonly first?: Path) {}

  get faces(): ReadonlySignal<readonly FaceHistoryEntry[]> {
    return this.#faces;
  }

  get selected(): ReadonlySignal<FaceHistoryEntry | undefined> {
    return this.#selected;
  }

  select(face: FaceHistoryEntry | undefined): void {
    this.#selected.value = face;
  }

  /** One after the other, so that the newest answer stays. */
  readonly load = merged(() => this.#load());

  /** Without a face of their own, users try things out with one of ours. */
  async #load(): Promise<void> {
    let faces = await copyDiyLabFaces();
    if (!faces.length) {
      await upsertFaceHistory(await demoFacePath(), demoAsset);
      faces = await copyDiyLabFaces();
    }
    const chosen = this.#selected.peek()?.localPath ?? this.first;
    this.#faces.value = faces;
    this.select(faces.find(({ localPath }) => localPath === chosen) ?? faces[0]);
  }

  /** Gives the chosen face, which comes first from now on. One whose file has gone is forgotten, and another chosen. */
  async take(): Promise<Path | undefined> {
    const path = this.#selected.peek()?.localPath;
    if (path === undefined) return undefined;
    if (!(await files.exists(path))) {
      await this.load();
      return undefined;
    }
    upsertFaceHistory(path).catch((error) => appLogError('The face did not move to the front', error));
    return path;
  }

  /** Keeps a face, which is used up, and chooses it. */
  async add(picture: ImageBitmap): Promise<void> {
    const path: Path = `${storedFacesDirectory()}/${uniqueTime()}.jpg`;
    if (!(await pictures.writeJpeg(picture, path, 80))) throw new Error(`Save image fail: ${path}`);
    appLog(`save image success: ${path}`);
    await upsertFaceHistory(path);
    await this.load();
    // Not the first one: after a journey to the west, the clock may put it behind others.
    this.select(this.#faces.peek().find(({ localPath }) => localPath === path));
  }

  async remove(face: FaceHistoryEntry): Promise<void> {
    await deleteFaceHistoryRow(face.id);
    const place = this.#faces.peek().indexOf(face);
    const left = this.#faces.peek().filter((other) => other !== face);
    this.#faces.value = left;
    if (this.#selected.peek() === face) this.select(left[Math.min(place, left.length - 1)]);
    files.remove(face.localPath).catch((error) => appLogError('The file of a face was not removed', error));
  }
}
