import { TemplateId } from '../data/codes';
import { endingOf, files, type Path } from '../platform/files';
import { pictures } from '../platform/pictures';
import type { Rect, Size } from '../platform/window';

/** The mark's width divided by its height. */
const ratio = 2.82421875;

/** Where the app's mark stands in a picture: it covers 1.5 % of it, but never more than 60 % of its width. */
export function watermarkBox({ width, height }: Size): Rect {
  const markWidth = width * Math.min(Math.sqrt((0.015 * ratio * height) / width), 0.6);
  const markHeight = markWidth / ratio;
  const left = (width - markWidth) / 2;
  const top = ((height - markHeight) * 8) / 9;
  return { left, top, right: left + markWidth, bottom: top + markHeight };
}

/** Where a mark stands that isn't alone: in a lower corner, as far from the edges as a share of its longer side. */
export function cornerBox(picture: Size, mark: Size, corner: 'left' | 'right', share: number): Rect {
  const longSide = picture.width * (picture.width > picture.height ? 0.25 : 0.3125);
  const scale = longSide / Math.max(mark.width, mark.height);
  const [width, height, free] = [mark.width * scale, mark.height * scale, share * longSide];
  const left = corner === 'left' ? free : picture.width - free - width;
  return { left, top: picture.height - free - height, right: left + width, bottom: picture.height - free };
}

interface Mark {
  image: string;
  place(picture: Size, mark: Size): Rect;
}

const own = 'assets/images/watermark_new.png';
const usualMarks: readonly Mark[] = [{ image: own, place: watermarkBox }];
/** A partner wants it to be said that a machine has drawn the picture. */
const partnerMarks: readonly Mark[] = [
  { image: own, place: (picture, mark) => cornerBox(picture, mark, 'right', 0.1) },
  { image: 'assets/images/watermark_ai.png', place: (picture, mark) => cornerBox(picture, mark, 'left', 0.2) },
];
/** Of templates that don't have the usual one. */
const otherMarks: Readonly<Record<number, readonly Mark[]>> = {
  105: partnerMarks,
  106: partnerMarks,
  [TemplateId.magicBrush]: [],
};

/** Draws a mark as large as its box allows, at the lower edge of that. */
function drawMark(canvas: OffscreenCanvasRenderingContext2D, mark: ImageBitmap, box: Rect): void {
  const [width, height] = [box.right - box.left, box.bottom - box.top];
  const scale = Math.min(width / mark.width, height / mark.height);
  const left = box.left + (width - mark.width * scale) / 2;
  canvas.drawImage(mark, left, box.bottom - mark.height * scale, mark.width * scale, mark.height * scale);
}

/**
 * A copy of a drawn picture that says where it comes from. It lies beside the picture and is made once. Where the
 * template's pictures have no mark, it is the picture itself.
 */
export async function addWatermarkCopy(path: Path, templateId: number): Promise<Path> {
  const marks = otherMarks[templateId] ?? usualMarks;
  if (!marks.length) return path;
  const ending = endingOf(path);
  const copy = `${path.slice(0, path.length - ending.length)}_watermark${ending}`;
  if (await files.exists(copy)) return copy;
  const picture = await pictures.decode(path);
  try {
    const images = await Promise.all(marks.map(({ image }) => pictures.decode(image)));
    const marked = await pictures.draw(picture, (canvas) => {
      canvas.drawImage(picture, 0, 0);
      for (const [index, { place }] of marks.entries()) {
        const image = images[index] as ImageBitmap;
        drawMark(canvas, image, place(picture, image));
        image.close();
      }
    });
    if (!(await pictures.writeJpeg(marked, copy, 80))) throw new Error(`There is no place for ${copy}`);
    return copy;
  } finally {
    picture.close();
  }
}
