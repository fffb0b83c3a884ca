import type { PictureCalls } from './pictures';
import { answerCalls } from './worker-answers';

/** Such files have no transparent parts. */
async function isJpeg(file: Blob): Promise<boolean> {
  const [first] = new Uint8Array(await file.slice(0, 1).arrayBuffer());
  return first === 0xff;
}

const calls: PictureCalls = {
  async decode(file, { width, height, maxSide, ground }) {
    const picture = await createImageBitmap(file);
    const limits = [
      width && width / picture.width,
      height && height / picture.height,
      maxSide && maxSide / Math.max(picture.width, picture.height),
    ];
    const scale = Math.min(1, ...limits.filter((limit) => limit !== undefined));
    if (scale === 1 && (!ground || (await isJpeg(file)))) return picture;
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(picture.width * scale)),
      Math.max(1, Math.round(picture.height * scale)),
    );
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.imageSmoothingQuality = 'medium';
    context.fillStyle = ground ?? 'transparent';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    picture.close();
    return canvas.transferToImageBitmap();
  },

  async convert(file, quality, opening) {
    const picture = await calls.decode(file, opening);
    return { picture, jpeg: await calls.encode(await createImageBitmap(picture), 'image/jpeg', quality) };
  },

  async encode(picture, type, quality) {
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    // Unlike drawing, this copies nothing.
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
    return canvas.convertToBlob({ type, quality: quality / 100 });
  },
};

answerCalls(calls);
