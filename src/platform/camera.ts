/**
 * Opens a camera, tells a user's refusal from other failures, and turns a video element's current
 * picture into a JPEG file.
 */
export type Lens = 'back' | 'front';

/** Starts a camera. Whoever gets the stream stops its tracks. */
export async function startCamera(lens: Lens): Promise<MediaStream> {
  // Browsers leave `mediaDevices` undefined on pages without a secure context.
  if (!navigator.mediaDevices) throw new Error('This page may not use a camera.');
  const facingMode = lens === 'back' ? 'environment' : 'user';
  // The lens and size are wishes, not demands, so a device with one small camera still gives a
  // stream.
  return navigator.mediaDevices.getUserMedia({
    video: { facingMode, width: { ideal: 2560 }, height: { ideal: 1920 } },
  });
}

export const isRefusal = (error: unknown): boolean => error instanceof DOMException && error.name === 'NotAllowedError';

export async function hasSeveralCameras(): Promise<boolean> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ kind }) => kind === 'videoinput').length > 1;
}

/** What the camera sees at this moment. */
export async function takeFrame(video: HTMLVideoElement): Promise<File> {
  // Uses the stream's own pixels, not the element's size on the page. Both are 0 until the video's
  // metadata has loaded, and an empty canvas can't be converted.
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
  canvas.getContext('2d')?.drawImage(video, 0, 0);
  const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 });
  return new File([photo], 'photo.jpg', { type: photo.type });
}
