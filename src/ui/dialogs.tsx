import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useId,
  useRef,
} from 'react';
import { type ReadonlySignal, signal, useValue } from '../common/signals';
import { useTexts } from '../l10n/texts';
import { fieldInUse } from '../navigation/escape-key';
import { useMayLeave } from '../navigation/NavigatorView';
import { appRouter } from '../navigation/routes';
import styles from './dialogs.module.css';
import { LottieView } from './LottieView';

/** `close(true)` confirms, `close(false)` declines, `close()` gives no result; callers act on `true` only. */
export type Close<Result> = (result?: Result) => void;
type Draw<Result> = (close: Close<Result>) => ReactNode;

interface DialogOptions {
  /** A tap beside the dialog closes it without a result. */
  barrierDismissible?: boolean;
  barrierColor?: string;
  /** Keeps the dialog clear of the system's bars. */
  useSafeArea?: boolean;
  name?: string;
}

/** Shows a dialog above the whole app, from any code, and gives the value that it was closed with. */
export function showAppDialog<Result = boolean>(
  view: Draw<Result>,
  { barrierDismissible = true, barrierColor = '#0000008a', useSafeArea = true, name = '' }: DialogOptions = {},
): Promise<Result | undefined> {
  return appRouter.show<Result>(
    (close) => (
      <Modal kind="dialog" barrier={barrierColor} safe={useSafeArea} dismiss={barrierDismissible ? close : undefined}>
        {view(close)}
      </Modal>
    ),
    { name },
  );
}

interface PopupOptions {
  barrierColor?: string;
  duration?: number;
  name?: string;
}

/** Shows a popup over the full screen that moves its own content; a tap beside it does nothing. */
export function showPopupRoute<Result = boolean>(
  view: Draw<Result>,
  { barrierColor = '#00000080', duration = 200, name = '' }: PopupOptions = {},
): Promise<Result | undefined> {
  return appRouter.show<Result>(
    (close) => (
      <Modal kind="popup" barrier={barrierColor}>
        {view(close)}
      </Modal>
    ),
    { duration, name },
  );
}

interface SheetOptions {
  barrierDismissible?: boolean;
  barrierColor?: string;
  /** The sheet follows a finger that pulls it down, and closes when let go far enough. */
  dragToClose?: boolean;
  name?: string;
}

/** Shows a sheet that comes up from the lower edge. */
export function showBottomSheet<Result = boolean>(
  view: Draw<Result>,
  { barrierDismissible = true, barrierColor = '#0000008a', dragToClose = true, name = '' }: SheetOptions = {},
): Promise<Result | undefined> {
  return appRouter.show<Result>(
    (close) => (
      <Modal kind="sheet" barrier={barrierColor} dismiss={barrierDismissible ? close : undefined}>
        <Draggable close={dragToClose ? close : undefined}>{view(close)}</Draggable>
      </Modal>
    ),
    { duration: 300, name },
  );
}

interface LoadingOptions {
  message?: string;
  /** Of something large that is fetched first, from 0 to 1. */
  progress?: ReadonlySignal<number>;
  /** The back key may close the overlay. */
  backAllowed?: boolean;
  /** Called once, however the overlay was closed; work that can be cancelled ends here. */
  onClosed?: () => void;
}

/** Covers the app while something runs. The function that it gives closes this overlay, at most once. */
export function showLoadingDialog({ onClosed, ...options }: LoadingOptions = {}): () => void {
  let closeOverlay: Close<undefined> = () => undefined;
  void showAppDialog<undefined>(
    (close) => {
      closeOverlay = close;
      return <LoadingOverlay {...options} />;
    },
    { barrierDismissible: false },
  ).then(onClosed);
  return () => closeOverlay();
}

/** Waits for a piece of work, and covers the app when that takes longer than a moment. Gives nothing when the user has gone back. */
export async function waitFor<T>(work: Promise<T>): Promise<T | undefined> {
  const moment = new Promise<'late'>((resolve) => setTimeout(() => resolve('late'), 100));
  if ((await Promise.race([work, moment])) !== 'late') return work;
  let leave = (): void => undefined;
  const left = new Promise<undefined>((resolve) => {
    leave = () => resolve(undefined);
  });
  const close = showLoadingDialog({ onClosed: leave });
  return Promise.race([work, left]).finally(close);
}

const nothingToFetch = signal(1);

function LoadingOverlay({ message, progress = nothingToFetch, backAllowed = true }: LoadingOptions) {
  const texts = useTexts();
  const fetched = useValue(progress);
  useMayLeave(() => backAllowed);
  return (
    <div className={styles.loading} role="status" aria-busy aria-label={message ?? texts.loading}>
      <LottieView src="/assets/lottie/loading_stars.json" className={styles.stars} />
      {message && <p>{message}</p>}
      {fetched > 0 && fetched < 1 && <p className={styles.progress}>{Math.round(100 * fetched)}%</p>}
    </div>
  );
}

interface ModalProps {
  kind: 'dialog' | 'popup' | 'sheet';
  barrier: string;
  safe?: boolean;
  dismiss?: (() => void) | undefined;
  children: ReactNode;
}

function Modal({ kind, barrier, safe = false, dismiss, children }: ModalProps) {
  const box = useRef<HTMLDivElement>(null);
  const isForDialog = useRef(false);
  const titleId = useId();
  useEffect(() => {
    // A screen reader announces the dialog by its heading, or by what it says.
    const title = box.current?.querySelector('h1, h2, p');
    if (!title) return;
    title.id ||= titleId;
    box.current?.setAttribute('aria-labelledby', title.id);
  }, [titleId]);
  useEffect(() => {
    const opener = document.activeElement;
    // A sheet that is still below the screen would be scrolled up at once, in place of sliding in.
    if (!box.current?.contains(opener)) box.current?.focus({ preventScroll: true });
    return () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    };
  }, []);
  function hear({ key, target }: KeyboardEvent): void {
    const buttons = box.current?.querySelectorAll('button') ?? [];
    // Where there is only one answer, Enter gives it.
    if (key === 'Enter' && target === box.current && buttons.length === 1) buttons[0]?.click();
  }
  return (
    <div
      className={styles.barrier}
      data-safe={safe || undefined}
      style={{ background: barrier }}
      // Whoever marks words with a mouse may let it go out here, which the browser takes for a click.
      // While one writes, a tap only ends that.
      onPointerDown={({ target, currentTarget }) => {
        isForDialog.current = target !== currentTarget || fieldInUse() !== undefined;
      }}
      onClick={({ target, currentTarget }) => target === currentTarget && !isForDialog.current && dismiss?.()}
    >
      <div ref={box} className={styles[kind]} role="dialog" aria-modal tabIndex={-1} onKeyDown={hear}>
        {children}
      </div>
    </div>
  );
}

/** Follows a finger downwards; let go past a third of its height, or quickly, it closes. */
function Draggable({ close, children }: { close: (() => void) | undefined; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  const start = useRef<{ y: number; at: number } | undefined>(undefined);

  function move(by: number): void {
    if (!box.current) return;
    // At the finger it moves at once; let go, it glides back.
    box.current.style.transition = start.current ? 'none' : '';
    box.current.style.translate = by > 0 ? `0 ${by}px` : '';
  }

  function begin(event: PointerEvent): void {
    const inScroller = (event.target as Element).closest('[data-scrolls], input, textarea, [role="slider"]');
    if (close && !inScroller) start.current = { y: event.clientY, at: event.timeStamp };
  }

  function drop(): void {
    start.current = undefined;
    move(0);
  }

  function follow(event: PointerEvent): void {
    if (!start.current) return;
    // A mouse that was let go beside the sheet has come back.
    if (!event.buttons) {
      drop();
      return;
    }
    const by = event.clientY - start.current.y;
    // From here on it is a pull, no longer a tap on the button beneath the finger.
    if (by > 8) event.currentTarget.setPointerCapture(event.pointerId);
    move(by);
  }

  function end(event: PointerEvent): void {
    if (!start.current) return;
    const by = event.clientY - start.current.y;
    const speed = by / Math.max(1, event.timeStamp - start.current.at);
    start.current = undefined;
    if (by > (box.current?.offsetHeight ?? 0) / 3 || (by > 40 && speed > 0.7)) close?.();
    else move(0);
  }

  return (
    <div
      ref={box}
      className={styles.draggable}
      style={{ touchAction: close ? 'pan-x' : undefined } as CSSProperties}
      onPointerDown={begin}
      onPointerMove={follow}
      onPointerUp={end}
      onPointerCancel={drop}
    >
      {children}
    </div>
  );
}
