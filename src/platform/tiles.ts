import { files, type Path } from './files';
import { pictures } from './pictures';

const side = 200;

function tileOf(picture: Path): Path {
  const cut = picture.lastIndexOf('/');
  return `${picture.slice(0, cut)}/.tiles${picture.slice(cut)}`;
}

async function makeTile(picture: Path, tile: Path): Promise<void> {
  const { width, height } = await pictures.size(picture);
  const whole = await pictures.decode(picture, width < height ? { width: side } : { height: side });
  try {
    const scale = side / Math.min(whole.width, whole.height);
    const [left, top] = [whole.width, whole.height].map((length) => (side - length * scale) / 2) as [number, number];
    const square = await pictures.draw({ width: side, height: side }, (canvas) =>
      canvas.drawImage(whole, left, top, whole.width * scale, whole.height * scale),
    );
    const isWritten = await pictures.writeJpeg(square, tile, 85);
    square.close();
    if (!isWritten) throw new Error(`There is no place for ${tile}`);
  } finally {
    whole.close();
  }
}

/** The middle of a picture, 200 x 200. It is made once and kept beside the picture. */
export async function openTile(picture: Path): Promise<File> {
  const tile = tileOf(picture);
  try {
    return await files.open(tile);
  } catch {
    await makeTile(picture, tile);
    return files.open(tile);
  }
}

/** Removes a picture and its tile, as far as they are there. */
export async function removePicture(picture: Path): Promise<void> {
  await Promise.allSettled([files.remove(picture), files.remove(tileOf(picture))]);
}
