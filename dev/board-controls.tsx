import { useState } from 'react';
import { useValue } from '../src/common/signals';
import type { StrokeBoard } from '../src/editor/boards/stroke-board';
import type { Brush } from '../src/editor/strokes/stroke';

interface Props {
  board: StrokeBoard;
  brushes: Record<string, Brush>;
  widths: [number, number];
  hasOpacity?: boolean;
}

/** What a tool's panel will offer: brushes with their sizes, undo and redo. */
export function BoardControls({ board, brushes, widths: [min, max], hasOpacity = false }: Props) {
  const [brush, setBrush] = useState(board.brush);
  const photo = useValue(board.photo);
  const { kept, undone } = useValue(board.strokes);
  function choose(next: Brush): void {
    board.brush = next;
    setBrush(next);
  }
  return (
    <>
      <div style={{ display: 'flex', gap: 14, marginBlock: 8 }}>
        {Object.entries(brushes).map(([name, { kind, erases }]) => (
          <label key={name}>
            <input
              type="radio"
              checked={kind === brush.kind && erases === brush.erases}
              onChange={() => choose({ ...brush, kind, erases })}
            />{' '}
            {name}
          </label>
        ))}
        <button disabled={!kept.length} onClick={() => board.undo()}>
          Undo
        </button>
        <button disabled={!undone.length} onClick={() => board.redo()}>
          Redo
        </button>
        <button onClick={() => board.clear()}>Clear</button>
        <button onClick={() => board.canvas.zoomIn(2)}>Zoom in</button>
      </div>
      <input
        type="range"
        aria-label="width"
        min={min}
        max={max}
        value={brush.width}
        onChange={({ target }) => choose({ ...brush, width: Number(target.value) })}
      />
      {hasOpacity && (
        <input
          type="range"
          aria-label="opacity"
          min={0.2}
          max={0.6}
          step={0.01}
          value={brush.opacity}
          onChange={({ target }) => choose({ ...brush, opacity: Number(target.value) })}
        />
      )}
      <div>
        <output aria-label="state">{`${photo.kind}, ${kept.length} strokes, ${undone.length} undone`}</output>
      </div>
    </>
  );
}
