import { useEffect, useState } from 'react';
import { useValue } from '../../src/common/signals';
import { CanvasView } from '../../src/editor/CanvasView';
import type { EditorSnapshot } from '../../src/editor/crop/artwork';
import { type CropLook, cropLook, fixedCropLook, innerCropLook } from '../../src/editor/crop/crop-overlay';
import type { Mode } from '../../src/editor/crop/editor-stage';
import { ImageEditor } from '../../src/editor/crop/image-editor';
import { fitUnderPixelCap } from '../../src/editor/crop/pixel-cap';
import {
  anyRatio,
  type CropRatioRange,
  fixedRatio,
  lyingRatio,
  photosRatio,
  standingRatio,
} from '../../src/editor/crop/ratio-range';
import { dress } from '../../src/features/decorate/dress';
import { packLayout } from '../../src/features/decorate/pack-layout';
import { PackPictures } from '../../src/features/decorate/pack-pictures';
import { resourcePacks } from '../../src/net/resource-packs';
import type { Source } from '../../src/platform/pictures';
import { wholeOf } from '../../src/platform/rects';
import type { Size } from '../../src/platform/window';
import { Result, useTrialPhoto } from '../trial-photos';
import styles from '../views.module.css';

const modes: Mode[] = ['crop', 'doodle', 'frame', 'normal'];
const ranges = {
  any: anyRatio,
  '1:2 to 2:1': { min: 0.5, max: 2 },
  '1:1': fixedRatio(1),
  '9:16': fixedRatio(9 / 16),
  '3:2': fixedRatio(1.5),
  "the photo's": photosRatio,
  lying: lyingRatio,
  standing: standingRatio,
};
/** `&look=` chooses one. */
const looks: Record<string, CropLook> = {
  inner: innerCropLook,
  outer: { ...cropLook, border: 'outer' },
  fixed: fixedCropLook,
};
type RangeName = keyof typeof ranges;

const packs = ['10000', '10001', '20001', '20002'];

/** Dresses the photo with a pack, as the page does that decorates. */
async function wear(editor: ImageEditor, photo: Source, code: string): Promise<Mode> {
  const resourceUrl = `${location.origin}/media/packs/${code}.zip`;
  const pack = await resourcePacks.load({ code, name: code, resourceUrl, coverImageUrl: '' });
  if (!pack) throw new Error('There is no such pack.');
  const pictures = new PackPictures(photo);
  await dress(editor, pack, pictures);
  pictures.dispose();
  return packLayout.read(pack.content).pieces.some(({ type }) => type === 'FRAME') ? 'frame' : 'normal';
}

/** Crop window, scale and strokes, as they change. */
function Numbers({ editor }: { editor: ImageEditor }) {
  const [text, setText] = useState('');
  useEffect(() => {
    const timer = setInterval(() => {
      const { left, top, right, bottom } = editor.editorCropRect() ?? wholeOf({ width: 0, height: 0 });
      const crop = [left, top, right - left, bottom - top].map((value) => value.toFixed(1)).join(', ');
      const strokes = editor.requestEditorSnapshot()?.doodles.length ?? 0;
      setText(`crop ${crop} · scale ${editor.scale?.toFixed(3)} · strokes ${strokes}`);
    }, 100);
    return () => clearInterval(timer);
  }, [editor]);
  return <output aria-label="numbers">{text}</output>;
}

interface ControlsProps {
  editor: ImageEditor;
  photo: Source;
  mode: Mode;
  setMode(mode: Mode): void;
  reopen(range: CropRatioRange): void;
}

function Controls({ editor, photo, mode, setMode, reopen }: ControlsProps) {
  const [range, setRange] = useState<RangeName>('any');
  const [result, setResult] = useState<ImageBitmap>();
  const [failure, setFailure] = useState('');

  function choose(next: Mode): void {
    editor.changeEditorMode(next);
    setMode(next);
  }

  const sizeOfCrop = (): Size => {
    const { left, top, right, bottom } = editor.editorCropRect() ?? wholeOf({ width: 1, height: 1 });
    return { width: right - left, height: bottom - top };
  };
  async function exportAs(size?: Size): Promise<void> {
    setResult(undefined);
    setResult(await editor.exportEditorImage(size));
  }

  const actions: Record<string, () => unknown> = {
    Apply() {
      if (mode === 'crop') editor.applyEditorCrop();
      else editor.applyEditorFrame();
      setMode('normal');
    },
    Reset: () => editor.resetEditorCrop(),
    Fit: () => editor.fitEditorView(),
    Undo: () => editor.undoEditorDoodle(),
    Sticker: () =>
      editor.editorAddSticker(
        { source: `${location.origin}/media/stickers/star.webp`, size: { width: 120, height: 120 } },
        { isSelected: true },
      ),
    'Broken sticker': () => editor.editorAddSticker({ source: '/cache/absent.png', size: { width: 9, height: 9 } }),
    'Clear stickers': () => editor.editorClearStickers(),
    ...Object.fromEntries(packs.map((code) => [`Pack ${code}`, async () => setMode(await wear(editor, photo, code))])),
    'Clear frame': () => editor.editorClearFrame(),
    Reopen: () => reopen(ranges[range]),
    Export: () => exportAs(),
    'Export 720 x 1280': () => exportAs({ width: 720, height: 1280 }),
    'Export small': () => exportAs(fitUnderPixelCap(sizeOfCrop())),
  };

  async function run(action: () => unknown): Promise<void> {
    setFailure('');
    try {
      await action();
    } catch (error) {
      setFailure(String(error));
    }
  }

  return (
    <>
      <div style={{ display: 'flex', gap: 12, marginBlock: 12 }}>
        <select aria-label="mode" value={mode} onChange={({ target }) => choose(target.value as Mode)}>
          {modes.map((one) => (
            <option key={one}>{one}</option>
          ))}
        </select>
        <select
          aria-label="ratio"
          value={range}
          onChange={({ target }) => {
            setRange(target.value as RangeName);
            editor.setCropRatioRange(ranges[target.value as RangeName]);
          }}
        >
          {Object.keys(ranges).map((one) => (
            <option key={one}>{one}</option>
          ))}
        </select>
      </div>
      <div className={styles.openers}>
        {Object.entries(actions).map(([name, action]) => (
          <button key={name} onClick={() => void run(action)}>
            {name}
          </button>
        ))}
        {failure && <output role="alert">{failure}</output>}
      </div>
      <Result picture={result} name="result" />
    </>
  );
}

function Editor({ photo }: { photo: Source }) {
  const [mode, setMode] = useState<Mode>('crop');
  const [editor, setEditor] = useState(() => open('crop'));
  const { kind } = useValue(editor.photo);

  function open(inMode: Mode, range?: CropRatioRange, snapshot?: EditorSnapshot): ImageEditor {
    const look = looks[new URLSearchParams(location.search).get('look') ?? ''] ?? cropLook;
    const margins = () => ({ x: 30, y: 30 });
    return new ImageEditor(photo, { mode: inMode, range: range ?? anyRatio, look, margins, snapshot });
  }

  useEffect(() => () => editor.dispose(), [editor]);

  return (
    <>
      <div style={{ height: '56vh', marginInline: -16 }}>
        <CanvasView canvas={editor} name="editor" />
      </div>
      {kind === 'loaded' ? <Numbers editor={editor} /> : <output>{kind}</output>}
      <Controls
        {...{ editor, photo, mode, setMode }}
        reopen={(range) => setEditor(open(mode, range, editor.requestEditorSnapshot()))}
      />
    </>
  );
}

export default function EditorSection() {
  const { photo, count, choice } = useTrialPhoto();
  return (
    <>
      {choice}
      {photo && <Editor key={count} photo={photo} />}
    </>
  );
}
