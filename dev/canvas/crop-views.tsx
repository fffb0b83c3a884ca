import { useState } from 'react';
import { CropPanel } from '../../src/editor/crop/CropPanel';
import { CropPhoto } from '../../src/editor/crop/CropPhoto';
import { CropTool } from '../../src/editor/crop/CropTool';
import { CropView } from '../../src/editor/crop/crop-view';
import { ImageEditor } from '../../src/editor/crop/image-editor';
import { RatioBar } from '../../src/editor/crop/RatioBar';
import { cropRatios } from '../../src/editor/crop/ratio-pairs';
import { useCropTool } from '../../src/editor/crop/use-crop-tool';
import type { Source } from '../../src/platform/pictures';
import { State } from '../State';
import { Result, useTrialPhoto } from '../trial-photos';

const sizes = [
  { width: Number.POSITIVE_INFINITY, height: Number.POSITIVE_INFINITY },
  { width: 768, height: 768 },
  { width: 1080, height: 1920 },
  { width: 768, height: 960 },
  { width: 960, height: 768 },
  { width: 1280, height: 720 },
];

/** In its place on a page. */
function TrialTool({ photo }: { photo: Source }) {
  const [editor] = useState(() => new ImageEditor(photo, { margins: () => ({ x: 30, y: 12 }) }));
  const tool = useCropTool(editor, cropRatios);
  return (
    <div style={{ display: 'flex', height: 600 }}>
      <CropTool tool={tool} corners={<button onClick={tool.open}>Cut</button>}>
        <div style={{ height: 160, background: 'var(--panel)' }}>What belongs to the photo</div>
      </CropTool>
    </div>
  );
}

export default function CropViews() {
  const { photo, count, choice } = useTrialPhoto();
  const [views] = useState(() => [new CropView(), new CropView(), new CropView()] as const);
  const [isMirrored, mirror] = useState(false);
  const [isSwapped, swap] = useState(false);
  const [ratio, setRatio] = useState(2);
  const [taps, setTaps] = useState('');
  const [result, setResult] = useState<ImageBitmap>();
  const [single, ...pair] = views;
  return (
    <>
      {choice}
      <State name="CropTool">{photo && <TrialTool key={count} photo={photo} />}</State>
      <State name="CropPhoto">
        <div style={{ height: 360 }}>{photo && <CropPhoto view={single} photo={photo} isMirrored={isMirrored} />}</div>
        <button onClick={() => mirror(!isMirrored)}>Mirror</button>{' '}
        <button onClick={async () => setResult(await single.exportCanvasImage({ width: 1140, height: 1080 }))}>
          Export
        </button>
        <Result picture={result} name="crop" />
      </State>
      <State name="CropPanel">
        <CropPanel
          slots={[
            { photo, view: pair[0] },
            { photo: isSwapped ? undefined : 'assets/images/history_sample35.jpg', view: pair[1] },
          ]}
          isSwapped={isSwapped}
          onTap={(isFirst) => setTaps(`${taps} ${isFirst ? 'first' : 'second'}`)}
          placeholder={() => <div style={{ height: '100%', background: 'var(--panel)' }} />}
          label={(isFirst) => <div style={{ textAlign: 'center' }}>{isFirst ? 'First' : 'Second'}</div>}
          below={(isFirst) => <div style={{ padding: 8 }}>{isFirst ? 'Below the first' : 'Below the second'}</div>}
        />
        <button onClick={() => swap(!isSwapped)}>Swap</button> <output>{taps}</output>
      </State>
      <State name="RatioBar: to choose from, and only to be seen">
        <RatioBar sizes={sizes} selected={ratio} onSelect={setRatio} />
        <RatioBar sizes={sizes} selected={ratio} />
      </State>
    </>
  );
}
