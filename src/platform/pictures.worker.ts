import type { PictureCalls } from './pictures';
import { answerCalls } from './worker-answers';

const calls: PictureCalls = {
  async decode(file, { width, height, maxSide }) {
    const picture = await createImageBitmap(file);
    const limits = [
      width && width / picture.width,
      height && height / picture.height,
      maxSide && maxSide / Math.max(picture.width, picture.height),
    ];
    const scale = Math.min(1, ...limits.filter((limit) => limit !== undefined));
    if (scale === 1) return picture;
    try {
      return await createImageBitmap(picture, {
        resizeWidth: Math.max(1, Math.round(picture.width * scale)),
        resizeHeight: Math.max(1, Math.round(picture.height * scale)),
        resizeQuality: 'medium',
      });
    } finally {
      picture.close();
    }
  },

  async encode(picture, type, quality) {
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    if (type === 'image/jpeg') {
      // Without a ground, what is transparent would turn black.
      context.fillStyle = 'white';
      context.fillRect(0, 0, picture.width, picture.height);
    }
    context.drawImage(picture, 0, 0);
    return canvas.convertToBlob({ type, quality: quality / 100 });
  },
};

answerCalls(calls);
