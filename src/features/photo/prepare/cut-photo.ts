import { uniqueTime } from '../../../common/unique-time';
import { temporaryDirectory } from '../../../data/directories';
import type { PhotoDrawValues } from '../../../data/photo-draw';
import { type CropView, withWindows } from '../../../editor/crop/crop-view';
import type { ImageEditor } from '../../../editor/crop/image-editor';
import { drawFreeCut } from '../../../editor/crop/pixel-cap';
import { files, type Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import type { Size } from '../../../platform/window';

/** The photo as the user wants it drawn. */
export type CutPhoto = Pick<PhotoDrawValues, 'photo' | 'size' | 'isFreeSize'>;

const newCroppedImagePath = (): Path => `${temporaryDirectory()}/cropped_image/${uniqueTime()}.jpg`;

async function write(picture: ImageBitmap, isFreeSize: boolean): Promise<CutPhoto> {
  const { width, height } = picture;
  const photo = newCroppedImagePath();
  if (!(await pictures.writeJpeg(picture, photo, 90))) throw new Error('There is no place for the photo.');
  return { photo, size: { width, height }, isFreeSize };
}

/** What the frame shows, at the size that was chosen for it. */
export const cutToSize = async (editor: ImageEditor, size: Size): Promise<CutPhoto> =>
  write(await editor.exportEditorImage(size), false);

/** What is kept of the photo, whatever its shape. One that is neither cut nor too large or small stays as it is. */
export async function cutFreely(editor: ImageEditor, photo: Path): Promise<CutPhoto> {
  const cut = await drawFreeCut(editor);
  if (cut) return write(cut, true);
  // The picker forgets its copy some photos later.
  const copy = newCroppedImagePath();
  await files.copy(photo, copy);
  return { photo: copy, size: editor.editorImageSize() as Size, isFreeSize: true };
}

const halfOfCouple: Size = { width: 516, height: 774 };

/** Both photos as their frames show them, side by side. */
export const cutCouple = (views: readonly CropView[]): Promise<CutPhoto> =>
  withWindows(views, halfOfCouple, async (halves) => write(await composeCoupleImages(halves), false));

/** Puts pictures side by side, all as high as the highest. */
function composeCoupleImages(images: readonly ImageBitmap[]): Promise<ImageBitmap> {
  const height = Math.max(...images.map((image) => image.height));
  const widths = images.map((image) => Math.floor((image.width * height) / image.height));
  const width = widths.reduce((sum, each) => sum + each, 0);
  return pictures.draw({ width, height }, (context) => {
    let x = 0;
    for (const [index, image] of images.entries()) {
      context.drawImage(image, x, 0, widths[index] ?? 0, height);
      x += widths[index] ?? 0;
    }
  });
}
