import { useEffect, useEffectEvent, useState } from 'react';
import { useValue } from '../../src/common/signals';
import { newMaskBoard } from '../../src/editor/boards/mask-board';
import { MagnifiedCanvas } from '../../src/editor/viewers/MagnifiedCanvas';
import { type PhotoPage, PhotoPages } from '../../src/editor/viewers/PhotoPages';
import { PhotoView } from '../../src/editor/viewers/PhotoView';
import { PhotoPager } from '../../src/editor/viewers/photo-pager';
import { closeLook, faceChoice, PhotoViewer } from '../../src/editor/viewers/photo-viewer';
import { decodePhoto } from '../../src/media/decode-photo';
import { detectFacesShared } from '../../src/media/faces/detect';
import { type FaceSides, measureSides } from '../../src/media/faces/sides';
import { usePageState } from '../../src/navigation/NavigatorView';
import type { Source } from '../../src/platform/pictures';
import type { Rect } from '../../src/platform/window';
import { State } from '../State';
import { useTrialPhoto } from '../trial-photos';

const frame = { height: 520, marginInline: -16 };

const noFaces: readonly Rect[] = [];

function useFaces(photo: Source) {
  const [faces, setFaces] = useState(noFaces);
  const [sides, setSides] = useState<ReadonlyMap<Rect, FaceSides>>();
  useEffect(() => {
    let isOld = false;
    const find = async () => {
      const picture = await decodePhoto(photo);
      const found = await detectFacesShared(picture).finally(() => picture.close());
      if (isOld) return;
      setFaces(found ?? noFaces);
      const measured = await measureSides(photo, found ?? noFaces);
      if (!isOld) setSides(measured);
    };
    setFaces(noFaces);
    setSides(undefined);
    find().catch(() => undefined);
    return () => {
      isOld = true;
    };
  }, [photo]);
  return { faces, sides };
}

/** Where the photo's corner lies, and how wide one of its pixels is. */
function Place({ of }: { of: () => PhotoViewer }) {
  const [text, setText] = useState('');
  const tell = useEffectEvent(() => {
    const { x, y, scale } = of().view;
    setText(`${x.toFixed(0)}, ${y.toFixed(0)}, ${scale.toFixed(3)}`);
  });
  useEffect(() => {
    const timer = setInterval(tell, 100);
    return () => clearInterval(timer);
  }, []);
  return <output aria-label="place">{text}</output>;
}

function Single({ photo, kind }: { photo: Source; kind: typeof closeLook }) {
  const viewer = usePageState(() => new PhotoViewer(kind));
  const { faces, sides } = useFaces(photo);
  const region = useValue(viewer.region);
  return (
    <>
      <div style={frame}>
        <PhotoView viewer={viewer} photo={photo} regions={faces} sides={sides} />
      </div>
      <output>
        {faces.length} faces, chosen: {region ? faces.indexOf(region) + 1 : 'none'}
      </output>
      <br />
      <Place of={() => viewer} />
    </>
  );
}

const samples = [1, 3, 17, 19, 21, 33].map((number) => `assets/images/history_sample${number}.jpg`);

function Pages({ photo }: { photo: Source }) {
  const pager = usePageState(() => new PhotoPager());
  const [taps, setTaps] = useState(0);
  const page = useValue(pager.page);
  const pages: PhotoPage[] = [
    ...[photo, ...samples].map((one) => ({ photo: one })),
    { photo: '/cache/absent.jpg' },
    {
      photo,
      isStill: true,
      above: (
        <div style={{ position: 'absolute', inset: 0, display: 'grid', placeItems: 'center', background: '#0008' }}>
          <button style={{ padding: 16 }} onClick={() => setTaps(taps + 1)}>
            A button on a page: {taps}
          </button>
        </div>
      ),
    },
  ];
  return (
    <>
      <div style={frame}>
        <PhotoPages pager={pager} pages={pages} />
      </div>
      <output>
        Page {page + 1} of {pages.length}
      </output>{' '}
      <button onClick={() => pager.turnTo(0)}>First</button>{' '}
      <button onClick={() => pager.turnTo(pages.length - 1)}>Last</button>
      <br />
      <Place of={() => pager.viewerOf(page)} />
    </>
  );
}

/** Paints on a photo, with a lens over the finger. */
function Magnified({ photo }: { photo: Source }) {
  const board = usePageState(() => newMaskBoard(photo));
  const { kind } = useValue(board.photo);
  return (
    <>
      <div style={frame}>
        <MagnifiedCanvas canvas={board.canvas} name="magnified" />
      </div>
      <output>Photo: {kind}</output>
    </>
  );
}

export default function Viewers() {
  const { photo, choice } = useTrialPhoto();
  if (!photo) return choice;
  return (
    <>
      {choice}
      <State name="PhotoView: a close look, faces to choose from">
        <Single photo={photo} kind={closeLook} />
      </State>
      <State name="PhotoView: a choice of faces">
        <Single photo={photo} kind={faceChoice} />
      </State>
      <State name="PhotoPages">
        <Pages photo={photo} />
      </State>
      <State name="MagnifiedCanvas">
        <Magnified photo={photo} />
      </State>
    </>
  );
}
