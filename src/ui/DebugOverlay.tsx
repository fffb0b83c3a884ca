import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { logSinks } from '../common/logger';
import { signal, useValue } from '../common/signals';
import styles from './DebugOverlay.module.css';
import { DebugIcon } from './icons';

/** The app's latest log lines, and whether the button that opens them shows. */
export const debugConsole = {
  lines: signal<readonly { key: number; text: string }[]>([]),
  buttonVisible: signal(new URLSearchParams(location.search).has('log')),
};
const capacity = 500;

/** A button that floats above every page and opens the log. It shows while the debug console asks for it: `/?log`. */
export function DebugOverlay() {
  const isVisible = useValue(debugConsole.buttonVisible);
  const [offset, setOffset] = useState({ right: 20, bottom: 100 });
  const [isOpen, setOpen] = useState(false);
  const dragged = useRef(false);

  useEffect(() => {
    const keep = (text: string) => {
      const lines = debugConsole.lines.peek();
      debugConsole.lines.value = [...lines.slice(1 - capacity), { key: (lines.at(-1)?.key ?? 0) + 1, text }];
    };
    logSinks.add(keep);
    return () => {
      logSinks.delete(keep);
    };
  }, []);

  function move({ movementX, movementY, buttons }: PointerEvent): void {
    if (!buttons) return;
    dragged.current = true;
    setOffset(({ right, bottom }) => ({ right: right - movementX, bottom: bottom - movementY }));
  }

  if (!isVisible) return null;
  return (
    <div className={styles.layer}>
      {isOpen && <DebugLogPanel />}
      <button
        className={styles.button}
        style={offset}
        aria-label="Log"
        onPointerDown={(event) => {
          dragged.current = false;
          event.currentTarget.setPointerCapture(event.pointerId);
        }}
        onPointerMove={move}
        onClick={() => !dragged.current && setOpen(!isOpen)}
      >
        <DebugIcon />
      </button>
    </div>
  );
}

function DebugLogPanel() {
  const lines = useValue(debugConsole.lines);
  return (
    <section className={styles.panel}>
      <h2>Log</h2>
      <ol>
        {lines.toReversed().map(({ key, text }) => (
          <li key={key}>{text}</li>
        ))}
      </ol>
    </section>
  );
}
