import { appLogWarning } from '../../../common/logger';
import type { Disposable } from '../../../common/scope';
import { signal } from '../../../common/signals';
import { decodePhoto } from '../../../media/decode-photo';
import { CheckNotLoaded } from '../../../media/faces/photo-checks';
import { checkFacesInImage, cropImageToFile } from '../../../media/faces/selfies';
import { files, type Path } from '../../../platform/files';
import { removeFaces } from '../faces';

/** Why a photo teaches nothing about a face. */
export type Fault = 'failed' | 'noFaces' | 'multipleFaces';

export interface Selfie {
  /** The face cut out of the photo, or a refused photo as it is. */
  path: Path;
  fault?: Fault;
}

export const mostSelfies = 9;

/** What the button below the photos does. */
export function mainAction(selfies: readonly Selfie[]): 'pick' | 'create' | undefined {
  if (selfies.some(({ fault }) => !fault)) return 'create';
  return selfies.length < mostSelfies ? 'pick' : undefined;
}

/** Only the cut-out face is written; a refused photo is shown from where the user has it. */
async function check(photo: File): Promise<Selfie> {
  const picture = await decodePhoto(photo);
  try {
    const found = await checkFacesInImage(picture);
    if (found.state === 'notLoaded') throw new CheckNotLoaded('The detection could not be loaded');
    if (found.state !== 'ok') return { path: files.mount(photo), fault: found.state };
    return { path: await cropImageToFile(picture, found.face) };
  } finally {
    picture.close();
  }
}

/** The photos from which the backend is to learn a face. */
export class Selfies implements Disposable {
  readonly photos = signal<readonly Selfie[]>([]);

  /**
   * Takes as many as there is room for. Gives what has kept photos from being looked at, if anything has. One after the
   * other, since a dozen large photos open at once don't fit into a phone's memory.
   */
  async add(photos: readonly File[]): Promise<unknown> {
    let problem: unknown;
    for (const photo of photos.slice(0, mostSelfies - this.photos.peek().length)) {
      try {
        this.photos.value = [...this.photos.peek(), await check(photo)];
      } catch (error) {
        appLogWarning(`${photo.name} could not be looked at`, error);
        problem = error;
        if (error instanceof CheckNotLoaded) break;
      }
    }
    return problem;
  }

  async remove(selfie: Selfie): Promise<void> {
    this.photos.value = this.photos.peek().filter((one) => one !== selfie);
    if (!selfie.fault) await removeFaces([selfie.path]);
  }

  get faces(): Path[] {
    return this.photos.peek().flatMap(({ path, fault }) => (fault ? [] : [path]));
  }

  /** The profile has them now. */
  release(): void {
    this.photos.value = [];
  }

  dispose(): void {
    void removeFaces(this.faces);
  }
}
