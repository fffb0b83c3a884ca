import { useEffect, useRef, useState } from 'react';
import { decodePhoto } from '../../src/media/decode-photo';
import { detectBodies, detectFacesShared, meshInFaceBox } from '../../src/media/faces/detect';
import type { Point } from '../../src/platform/detection';
import type { Source } from '../../src/platform/pictures';
import type { Rect } from '../../src/platform/window';
import { State } from '../State';

async function timed<Result>(run: Promise<Result>): Promise<[Result, string]> {
  const start = performance.now();
  return [await run, `${Math.round(performance.now() - start)} ms`];
}

/** Draws what was found over the photo, with lines as wide as they look on a small one. */
async function inspect(photo: Source, canvas: HTMLCanvasElement): Promise<string> {
  const picture = await decodePhoto(photo);
  try {
    Object.assign(canvas, { width: picture.width, height: picture.height });
    const context = canvas.getContext('2d') as CanvasRenderingContext2D;
    const unit = picture.width / 300;
    const frame = ({ left, top, right, bottom }: Rect, color: string) => {
      context.strokeStyle = color;
      context.strokeRect(left, top, right - left, bottom - top);
    };
    const dots = (points: readonly Point[], color: string, size: number) => {
      context.fillStyle = color;
      for (const [x, y] of points) context.fillRect(x - size / 2, y - size / 2, size, size);
    };
    context.lineWidth = 2 * unit;
    context.drawImage(picture, 0, 0);

    const [faces, faceTime] = await timed(detectFacesShared(picture));
    const [bodies, bodyTime] = await timed(detectBodies(picture));
    const [meshes, meshTime] = await timed(Promise.all((faces ?? []).map((face) => meshInFaceBox(picture, face))));
    for (const body of bodies ?? []) frame(body, '#00aaff');
    (faces ?? []).forEach((face, place) => {
      const size = (face.right - face.left) / 100;
      const mesh = meshes[place]?.landmarks ?? [];
      frame(face, '#dd40ff');
      dots(mesh.slice(0, 468), '#ffffffb0', size);
      dots(mesh.slice(468), '#ff3300', size);
      dots(face.points, '#00ff66', 2 * size);
    });
    return `${faces?.length} faces ${faceTime}, ${bodies?.length} persons ${bodyTime}, mesh ${meshTime}`;
  } finally {
    picture.close();
  }
}

let last: Promise<unknown> = Promise.resolve();

function Inspected({ photo }: { photo: Source }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [result, setResult] = useState('…');
  useEffect(() => {
    // One after the other, so that the times are those of one photo.
    last = last
      .then(async () => canvas.current && setResult(await inspect(photo, canvas.current)))
      .catch((error) => setResult(String(error)));
  }, [photo]);
  return (
    <figure style={{ margin: 0 }}>
      <canvas ref={canvas} style={{ width: '100%' }} />
      <figcaption>{result}</figcaption>
    </figure>
  );
}

const samples = [1, 3, 17, 19, 21, 33, 36, 39].map((number) => `assets/images/history_sample${number}.jpg`);

export default function Detection() {
  const [own, setOwn] = useState<File[]>([]);
  return (
    <>
      <State name="A photo of one's own: faces, their points and meshes, persons">
        <input type="file" accept="image/*" multiple onChange={({ target }) => setOwn([...(target.files ?? [])])} />
        {own.map((photo) => (
          <Inspected key={photo.name} photo={photo} />
        ))}
      </State>
      <State name="Samples">
        <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 8 }}>
          {samples.map((photo) => (
            <Inspected key={photo} photo={photo} />
          ))}
        </div>
      </State>
    </>
  );
}
