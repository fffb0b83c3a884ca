import { type CropView, withWindows } from '../../../editor/crop/crop-view';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import type { Size } from '../../../platform/window';
import { writeInput } from './photo-clip';

/** Of the window in which a photo of a pair is seen. */
const windowRatio = 0.81;
const half: Size = { width: Math.round(1024 * windowRatio), height: 1024 };
const coverSize: Size = { width: 1280, height: 960 };

/** Both photos as their windows show them: side by side for the clip, and run into each other for its cover. */
export const writePair = (left: CropView, right: CropView, stamp: number): Promise<{ picture: Path; cover: Path }> =>
  withWindows([left, right], half, async (halves) => {
    const [first, second] = halves as [ImageBitmap, ImageBitmap];
    const picture = await writeInput(await sideBySide(first, second), 'photo', stamp, 90);
    return { picture, cover: await writeInput(await runTogether(first, second), 'cover', stamp, 90) };
  });

const sideBySide = (left: ImageBitmap, right: ImageBitmap) =>
  pictures.draw({ width: half.width * 2, height: half.height }, (context) => {
    context.drawImage(left, 0, 0);
    context.drawImage(right, half.width, 0);
  });

/** The right one fades in where both overlap. */
async function runTogether(left: ImageBitmap, right: ImageBitmap): Promise<ImageBitmap> {
  const { width, height } = coverSize;
  const wide = height * windowRatio;
  const faded = await pictures.draw(coverSize, (context) => {
    context.drawImage(right, width - wide, 0, wide, height);
    const fade = context.createLinearGradient(width - wide, 0, wide, 0);
    fade.addColorStop(0, 'transparent');
    fade.addColorStop(1, 'black');
    context.globalCompositeOperation = 'destination-in';
    context.fillStyle = fade;
    context.fillRect(0, 0, width, height);
  });
  try {
    return await pictures.draw(coverSize, (context) => {
      context.drawImage(left, 0, 0, wide, height);
      context.drawImage(faded, 0, 0);
    });
  } finally {
    faded.close();
  }
}
