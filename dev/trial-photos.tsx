/*
 * Makes photos to try a section with, and shows what comes out of it. `useTrialPhoto` keeps the
 * chosen name, makes its photo in an effect and returns the photo, a count and the controls for
 * the section to place. `Result` stands at the other end: it turns a bitmap into a PNG that can be
 * seen and saved.
 */
import { useEffect, useState } from 'react';
import type { Source } from '../src/platform/pictures';
import { systemPicker } from '../src/platform/system-picker';

/** A photo with a fine grid whose fields tell where they are, so that every cut can be read off. */
async function grid(width: number, height: number, type = 'image/jpeg'): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  const step = 100;
  for (let y = 0; y < height; y += step) {
    for (let x = 0; x < width; x += step) {
      // Hue tells the column and lightness the row: in 4000 x 3000 the field at 2000, 1500 gets
      // hue 150 and lightness 47.5%.
      context.fillStyle = `hsl(${(x / width) * 300} 60% ${25 + (y / height) * 45}%)`;
      // A JPEG has each field filled. In a PNG the fields whose x + y is a multiple of 200 stay
      // clear: the one at 0, 0 is empty, the one at 100, 0 is filled.
      if (type === 'image/jpeg' || (x + y) % (2 * step)) context.fillRect(x, y, step, step);
      context.strokeStyle = '#ffffff';
      context.strokeRect(x + 0.5, y + 0.5, step, step);
      context.fillStyle = '#ffffff';
      context.font = '26px sans-serif';
      context.fillText(`${x / step}`, x + 8, y + 40);
      context.fillText(`${y / step}`, x + 8, y + 75);
    }
  }
  return canvas.convertToBlob({ type, quality: 0.95 });
}

async function threeFaces(): Promise<Blob> {
  const answer = await fetch('/assets/images/history_sample36.jpg');
  const portrait = await createImageBitmap(await answer.blob());
  const canvas = new OffscreenCanvas(1200, 1500);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  // Two squares of 600 fill the width of 1200; the third, of 900, has 150 free on both sides and
  // ends at 600 + 900 = 1500.
  context.drawImage(portrait, 0, 0, 600, 600);
  context.drawImage(portrait, 600, 0, 600, 600);
  context.drawImage(portrait, 150, 600, 900, 900);
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 });
}

const photos: Record<string, () => Source | Promise<Source>> = {
  portrait: () => 'assets/images/history_sample36.jpg',
  'three faces': threeFaces,
  'grid 4000 x 3000': () => grid(4000, 3000),
  'grid 1500 x 2000': () => grid(1500, 2000),
  'transparent 1600 x 1200': () => grid(1600, 1200, 'image/png'),
  '20000 x 100': () => grid(20_000, 100),
  '1 x 1': () => grid(1, 1),
  '100 megapixels': () => grid(11_600, 8700),
  damaged: () => new Blob(['no picture']),
  gone: () => '/cache/absent.jpg',
};

/** Lets a section be tried with any photo: `&photo=` names the first one. */
export function useTrialPhoto(): { photo: Source | undefined; count: number; choice: React.ReactNode } {
  const [name, setName] = useState(() => new URLSearchParams(location.search).get('photo') ?? 'portrait');
  // The count goes up with each photo that is set, even the same one again, so a section can tell
  // a new try from a mere redraw. At 0 none has come yet.
  const [{ photo, count }, setShown] = useState<{ photo?: Source | undefined; count: number }>({ count: 0 });
  const setPhoto = (next: Source | undefined) => setShown((last) => ({ photo: next, count: last.count + 1 }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice, another photo
  useEffect(() => {
    // Some photos take longer to make: after the 100 megapixels and then `1 x 1` are picked, the
    // large one may come last. The cleanup marks the older run, which then drops its photo.
    let isOld = false;
    const show = async () => {
      const made = await photos[name]?.();
      if (!isOld) setPhoto(made);
    };
    void show();
    return () => {
      isOld = true;
    };
  }, [name]);
  // If the picker gives null or undefined, the photo at hand is set again, which still raises the
  // count.
  const choice = (
    <>
      <select aria-label="photo" value={name} onChange={({ target }) => setName(target.value)}>
        {Object.keys(photos).map((one) => (
          <option key={one}>{one}</option>
        ))}
      </select>{' '}
      <button onClick={async () => setPhoto((await systemPicker.pickImage()) ?? photo)}>My own photo</button>
    </>
  );
  return { photo, count, choice };
}

/** Shows a result and offers it as a file. */
export function Result({ picture, name }: { picture: ImageBitmap | undefined; name: string }) {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    if (!picture) return;
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    canvas.getContext('2d')?.drawImage(picture, 0, 0);
    let made: string | undefined;
    let isOld = false;
    void canvas.convertToBlob({ type: 'image/png' }).then((blob) => {
      if (isOld) return;
      made = URL.createObjectURL(blob);
      setUrl(made);
    });
    // An address that was made is given back here; while the blob is still on its way, `isOld`
    // keeps one from being made at all. Clearing the state hides the old picture until the next is
    // ready.
    return () => {
      isOld = true;
      if (made) URL.revokeObjectURL(made);
      setUrl(undefined);
    };
  }, [picture]);
  if (!picture || !url) return null;
  return (
    <a href={url} download={`${name}.png`} style={{ display: 'block', marginTop: 16 }}>
      <img src={url} alt={name} style={{ width: '100%', border: '1px solid #888888' }} />
      {name}: {picture.width} x {picture.height}
    </a>
  );
}
