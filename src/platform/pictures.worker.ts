import type { PictureCalls } from './pictures';
import { answerCalls } from './worker-answers';

/** What stands before the turn in a photo's notes, in both orders of bytes. */
const turnMarks = ['\u0001\u0012\0\u0003\0\0\0\u0001\0', '\u0012\u0001\u0003\0\u0001\0\0\0'];

/** Whether a file is a JPEG, which has no transparent parts, and isn't stored lying on its side. */
async function isUprightJpeg(file: Blob): Promise<boolean> {
  const head = new TextDecoder('latin1').decode(await file.slice(0, 2 ** 16).arrayBuffer());
  const isTurned = turnMarks.some((mark) => {
    const place = head.indexOf(mark);
    return place >= 0 && head.charCodeAt(place + mark.length) > 1;
  });
  return head.startsWith('\u00ff') && !isTurned;
}

const calls: PictureCalls = {
  async decode(file, { width, height, maxSide, ground }) {
    const [picture, isUpright] = await Promise.all([createImageBitmap(file), isUprightJpeg(file)]);
    const limits = [
      width && width / picture.width,
      height && height / picture.height,
      maxSide && maxSide / Math.max(picture.width, picture.height),
    ];
    const scale = Math.min(1, ...limits.filter((limit) => limit !== undefined));
    // The browser only notes the turn of others, and forgets it when they are written.
    if (scale === 1 && isUpright) return picture;
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(picture.width * scale)),
      Math.max(1, Math.round(picture.height * scale)),
    );
    // In main memory: what the graphics chip keeps is lost when the system takes it away in the background.
    const context = canvas.getContext('2d', { willReadFrequently: true }) as OffscreenCanvasRenderingContext2D;
    context.imageSmoothingQuality = 'medium';
    context.fillStyle = ground ?? 'transparent';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    picture.close();
    return canvas.transferToImageBitmap();
  },

  convert: async (file, opening, quality) => calls.encode(await calls.decode(file, opening), 'image/jpeg', quality),

  async encode(picture, type, quality) {
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    // Unlike drawing, this copies nothing.
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
    return canvas.convertToBlob({ type, quality: quality / 100 });
  },

  async encodeWith(photo, picture, { left, top, right, bottom }, quality) {
    const whole = await calls.decode(photo, {});
    const canvas = new OffscreenCanvas(whole.width, whole.height);
    const context = canvas.getContext('2d');
    context?.drawImage(whole, 0, 0);
    whole.close();
    context?.drawImage(picture, left, top, right - left, bottom - top);
    return canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 });
  },

  async resize(picture, { width, height }) {
    try {
      return await createImageBitmap(picture, { resizeWidth: width, resizeHeight: height, resizeQuality: 'low' });
    } finally {
      picture.close();
    }
  },
};

answerCalls(calls);
