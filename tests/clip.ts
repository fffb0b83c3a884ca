/** Records a short clip of one color, for tests in a browser. */
export async function recordClip(color = 'teal', ms = 300): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = 32;
  canvas.height = 48;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  const recorder = new MediaRecorder(canvas.captureStream(30), { mimeType: 'video/webm' });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => pieces.push(data);
  const stopped = new Promise((resolve) => {
    recorder.onstop = resolve;
  });
  recorder.start();
  const timer = setInterval(() => {
    context.fillStyle = color;
    context.fillRect(0, 0, canvas.width, canvas.height);
  }, 20);
  setTimeout(() => recorder.stop(), ms);
  await stopped;
  clearInterval(timer);
  return new Blob(pieces, { type: 'video/webm' });
}
