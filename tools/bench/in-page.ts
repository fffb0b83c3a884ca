// Runs in the pages of benches that use single modules of the app.

/** The best times of two jobs in milliseconds. They take turns, since other work on the machine slows both down. */
export async function compare(...jobs: [() => Promise<void>, () => Promise<void>]): Promise<[number, number]> {
  const best: [number, number] = [Infinity, Infinity];
  for (let round = 0; round < 9; round++) {
    for (const place of [0, 1] as const) {
      const start = performance.now();
      await jobs[place]();
      best[place] = Math.min(best[place], performance.now() - start);
    }
  }
  return best;
}

/** The longest time for which the page could do nothing else during a job. */
export async function longestStop(run: () => Promise<void>): Promise<number> {
  let longest = 0;
  let last = performance.now();
  const channel = new MessageChannel();
  channel.port1.onmessage = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    channel.port2.postMessage('');
  };
  channel.port2.postMessage('');
  await run();
  channel.port1.close();
  return longest;
}

/** A photo of 12 megapixels with the grain that a camera leaves, on its canvas and as a JPEG. */
export async function makePhoto(): Promise<{ canvas: OffscreenCanvas; photo: Blob }> {
  const canvas = new OffscreenCanvas(4000, 3000);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  const sample = await (await fetch('/assets/images/history_sample36.jpg')).blob();
  context.drawImage(await createImageBitmap(sample), 0, 0, 4000, 3000);
  const grain = context.getImageData(0, 0, 4000, 3000);
  for (let i = 0; i < grain.data.length; i++) (grain.data[i] as number) += ((i * 7919) % 13) - 6;
  context.putImageData(grain, 0, 0);
  return { canvas, photo: await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.92 }) };
}
