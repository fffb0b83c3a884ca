import { uniqueTime } from '../../../common/unique-time';
import { temporaryDirectory } from '../../../data/directories';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';

/** Where the photo stands in a picture, as shares of its width. */
const inset = { side: 0.3, border: 0.0083, gap: 0.04 };

/** Writes a copy of a picture, in its own size, that has the photo in a round inset. Gives the file. */
export async function drawInset(picture: Path, photo: Path): Promise<Path> {
  const [ground, small] = await Promise.all([pictures.decode(picture), pictures.decode(photo)]);
  try {
    const drawn = await pictures.draw(ground, (canvas) => {
      canvas.drawImage(ground, 0, 0);
      const [radius, gap] = [(inset.side / 2) * ground.width, inset.gap * ground.width];
      const [x, y] = [gap + radius, ground.height - gap - radius];
      canvas.beginPath();
      canvas.arc(x, y, radius, 0, 2 * Math.PI);
      canvas.fillStyle = '#ffffff';
      canvas.fill();
      canvas.beginPath();
      canvas.arc(x, y, radius - inset.border * ground.width, 0, 2 * Math.PI);
      canvas.clip();
      const scale = (2 * radius) / Math.min(small.width, small.height);
      const [width, height] = [small.width * scale, small.height * scale];
      canvas.drawImage(small, x - width / 2, y - height / 2, width, height);
    });
    const file = `${temporaryDirectory()}/composites/diylab_compare_${uniqueTime()}.jpg`;
    if (!(await pictures.writeJpeg(drawn, file, 80))) throw new Error(`There is no place for ${file}`);
    return file;
  } finally {
    ground.close();
    small.close();
  }
}
