import { useEffect, useMemo, useState } from 'react';
import { CanvasView } from '../../src/editor/CanvasView';
import { fitted } from '../../src/editor/core/view';
import { cropLook, innerCropLook } from '../../src/editor/crop/crop-overlay';
import type { Mode } from '../../src/editor/crop/editor-stage';
import { ImageEditor } from '../../src/editor/crop/image-editor';
import { anyRatio, fixedRatio, lyingRatio, photosRatio, standingRatio } from '../../src/editor/crop/ratio-range';
import { resourcePacks } from '../../src/net/resource-packs';
import type { Source } from '../../src/platform/pictures';
import { wholeOf } from '../../src/platform/rects';
import { Result, useTrialPhoto } from '../trial-photos';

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
type RangeName = keyof typeof ranges;

const packs = ['10000', '10001', '20001', '20002'];

interface Layout {
  width: number;
  height: number;
  children: { type: string; image: string; rect: [number, number, number, number]; locked?: boolean }[];
}

/** Dresses the photo with a pack: its stickers fit the canvas, or lie on its frame. */
async function dress(editor: ImageEditor, code: string): Promise<void> {
  const pack = await resourcePacks.load({
    name: code,
    resourceUrl: `${location.origin}/media/packs/${code}.zip`,
  } as never);
  if (!pack) return;
  const layout = pack.content as Layout;
  const hasFrame = layout.children.some(({ type }) => type === 'FRAME');
  const canvas = wholeOf(document.querySelector('canvas')?.getBoundingClientRect() ?? layout);
  const { x, y, scale } = hasFrame ? { x: 0, y: 0, scale: 1 } : fitted(wholeOf(layout), canvas, false);
  editor.editorClearStickers();
  editor.editorClearFrame();
  editor.changeEditorMode(hasFrame ? 'frame' : 'normal');
  for (const { type, image, rect, locked = false } of layout.children) {
    const source = `${pack.folder}/${image}`;
    const [left, top, width, height] = rect.map((value) => value * scale) as typeof rect;
    if (type === 'FRAME') await editor.editorSetupFrame(source);
    else {
      const sticker = { source, size: { width, height }, position: { x: x + left, y: y + top }, isLocked: locked };
      await editor.editorAddSticker(sticker, { isOnFrame: true });
    }
  }
}

function Controls({ editor }: { editor: ImageEditor }) {
  const [mode, setMode] = useState<Mode>('crop');
  const [range, setRange] = useState<RangeName>('any');
  const [result, setResult] = useState<ImageBitmap>();
  const [note, setNote] = useState('');

  useEffect(() => {
    const timer = setInterval(() => {
      const { left = 0, top = 0, right = 0, bottom = 0 } = editor.editorCropRect() ?? {};
      setNote([left, top, right - left, bottom - top].map((value) => value.toFixed(1)).join(', '));
    }, 200);
    return () => clearInterval(timer);
  }, [editor]);

  function choose(next: Mode): void {
    editor.changeEditorMode(next);
    setMode(next);
  }

  const addSticker = () =>
    editor.editorAddSticker(
      { source: `${location.origin}/media/stickers/star.webp`, size: { width: 120, height: 120 } },
      { isSelected: true },
    );

  const actions: Record<string, () => unknown> = {
    Apply() {
      if (mode === 'crop') editor.applyEditorCrop();
      else editor.applyEditorFrame();
      setMode('normal');
    },
    Reset: () => editor.resetEditorCrop(),
    Fit: () => editor.fitEditorView(),
    Sticker: addSticker,
    'Clear stickers': () => editor.editorClearStickers(),
    ...Object.fromEntries(
      packs.map((code) => [`Pack ${code}`, () => dress(editor, code).then(() => setMode('frame'))]),
    ),
    'Clear frame': () => editor.editorClearFrame(),
    Undo: () => editor.undoEditorDoodle(),
    Export: async () => setResult(await editor.exportEditorImage()),
    'Export 720 x 1280': async () => setResult(await editor.exportEditorImage({ width: 720, height: 1280 })),
  };

  return (
    <>
      <select aria-label="mode" value={mode} onChange={({ target }) => choose(target.value as Mode)}>
        {modes.map((one) => (
          <option key={one}>{one}</option>
        ))}
      </select>{' '}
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
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: '4px 14px', marginBlock: 8 }}>
        {Object.entries(actions).map(([name, run]) => (
          <button key={name} style={{ padding: 0, textDecoration: 'underline' }} onClick={() => void run()}>
            {name}
          </button>
        ))}
      </div>
      <output>{note}</output>
      <Result picture={result} name="result" />
    </>
  );
}

function Editor({ photo }: { photo: Source }) {
  const isInner = new URLSearchParams(location.search).has('inner');
  const editor = useMemo(
    () =>
      new ImageEditor(photo, {
        mode: 'crop',
        look: isInner ? innerCropLook : cropLook,
        margins: () => ({ x: 30, y: 30 }),
      }),
    [photo, isInner],
  );
  return (
    <>
      <div style={{ height: 520, marginInline: -16 }}>
        <CanvasView canvas={editor} name="editor" />
      </div>
      <Controls key={String(photo)} editor={editor} />
    </>
  );
}

export default function EditorSection() {
  const { photo, choice } = useTrialPhoto();
  return (
    <>
      {choice}
      {photo && <Editor photo={photo} />}
    </>
  );
}
