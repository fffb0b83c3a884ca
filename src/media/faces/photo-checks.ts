import { texts } from '../../l10n/texts';
import type { ResultToolType } from '../../navigation/routes';
import type { FaceBox } from '../../platform/detection';
import { clipped } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { track } from '../../tracking/events';
import { showIconToast } from '../../ui/toasts';
import { selectMainBoxes } from './boxes';
import { detectBodies, detectFacesShared } from './detect';

/** What a photo shows, in pixels of the size given with it. */
export interface PhotoContent extends Size {
  nsfw: boolean;
}
interface PhotoWithFaces extends PhotoContent {
  faces: FaceBox[];
}
interface PhotoWithBodies extends PhotoContent {
  bodies: Rect[];
}

/** What looks at photos could not be loaded. That says nothing about the photo. */
export class CheckNotLoaded extends Error {}

async function foundBy<Found>(detection: Promise<Found | null>): Promise<Found> {
  const found = await detection;
  if (!found) throw new CheckNotLoaded('The detection could not be loaded');
  return found;
}

/** The faces in a photo. Throws `CheckNotLoaded` when it can't tell. */
export const facesIn = (photo: ImageBitmap): Promise<FaceBox[]> => foundBy(detectFacesShared(photo));

/** The main persons in a photo. Throws `CheckNotLoaded` when it can't tell. */
export async function personsIn(photo: ImageBitmap): Promise<Rect[]> {
  const persons = selectMainBoxes(await foundBy(detectBodies(photo)), photo);
  // Of drawn people often only the face is found.
  return persons.length ? persons : selectMainBoxes((await facesIn(photo)).map(personWith(photo)), photo);
}

/** From above the hair down to the photo's lower edge, as wide as shoulders. */
const personWith =
  (photo: Size) =>
  ({ left, top, right, bottom }: Rect): Rect => {
    const [width, height] = [right - left, bottom - top];
    return clipped({ left: left - width, top: top - height / 2, right: right + width, bottom: photo.height }, photo);
  };

/** Decides whether a picked photo will do. */
export interface PhotoCheck<Content extends PhotoContent> {
  /**
   * Gives what the photo shows, or nothing when that isn't what is needed. Leaves the picture open. Throws
   * `CheckNotLoaded` when it can't tell.
   */
  examine(photo: ImageBitmap): Promise<Content | undefined>;
  /** Tells the user why a photo was refused. To be called only while the picker is still there. */
  explain(): void;
}

export const faceCheck: PhotoCheck<PhotoWithFaces> = {
  async examine(photo) {
    const faces = await facesIn(photo);
    if (!faces.length) return undefined;
    if (faces.length > 1) track('NU_multi_face', { general_record: 1 });
    return { width: photo.width, height: photo.height, nsfw: false, faces };
  },
  explain() {
    track('NU_nopeople_popup', { position: 'FR' });
    showIconToast(texts.value.noFaceDetected);
  },
};

/** How events on refused photos name the tools. */
export const toolCodes: Record<ResultToolType, string> = {
  workbench: 'other',
  makeup: 'FR',
  'ai-hair': 'AH',
  'ai-muscle': 'AM',
  expression: 'EX',
  'body-contour': 'BC',
  enhancer: 'EH',
  'dress-up': 'DU',
  removal: 'RE',
  inpaint: 'IP',
  background: 'BG',
  'chat-edit': 'CE',
};

export const bodyCheckFor = (tool: ResultToolType): PhotoCheck<PhotoWithBodies> => ({
  async examine(photo) {
    const bodies = await personsIn(photo);
    if (!bodies.length) return undefined;
    return { width: photo.width, height: photo.height, nsfw: false, bodies };
  },
  explain() {
    track('NU_nobody_popup', { position: toolCodes[tool] });
    showIconToast(texts.value.noBodyDetected);
  },
});
