import { type ReactNode, useEffect, useRef } from 'react';
import { systemClock } from '../common/clock';
import type { Off } from '../common/scope';
import { signal, useValue } from '../common/signals';
import { useTexts } from '../l10n/texts';
import { LottieView } from './LottieView';
import { useContentSize } from './layout';
import styles from './toasts.module.css';

interface ToastRequest {
  view: ReactNode;
  position?: 'top' | 'center';
  /** Milliseconds on screen; without them it stays until it is dismissed. */
  duration?: number | undefined;
  fade?: number;
  /** Touches go through to what lies beneath. */
  ignorePointer?: boolean;
  dismissOnTap?: boolean;
  /** Reports a lasting condition; the page that put it there takes it away. */
  persistent?: boolean;
}
interface ShownToast extends ToastRequest {
  key: number;
  leaving: boolean;
}

const current = signal<ShownToast | undefined>(undefined);
const waiting: ToastRequest[] = [];
let stopTimer: Off = () => undefined;
let nextKey = 0;

/** Shows one toast after the other, above every page; any code may call it. */
export function enqueueToast(toast: ToastRequest): void {
  waiting.push(toast);
  if (!current.peek()) startNext();
}

/** Lets the toast on screen go; the next one follows. */
export function dismissCurrentToast(): void {
  const shown = current.peek();
  if (!shown || shown.leaving) return;
  stopTimer();
  current.value = { ...shown, leaving: true };
  stopTimer = systemClock.after(shown.fade ?? 350, startNext);
}

/** Lets the toast on screen go and forgets those that wait. */
export function dismissAllToasts(): void {
  waiting.length = 0;
  dismissCurrentToast();
}

export function isPersistentToastShown(): boolean {
  const shown = current.peek();
  return shown?.persistent === true && !shown.leaving;
}

function startNext(): void {
  const next = waiting.shift();
  const shown = next && { ...next, key: nextKey++, leaving: false };
  current.value = shown;
  if (shown?.duration !== undefined) stopTimer = systemClock.after(shown.duration, dismissCurrentToast);
}

interface ToastViewProps {
  message: string;
  tone: 'error' | 'plain' | 'dark';
  icon?: string | undefined;
  iconSize?: number;
  trailingIcon?: string;
  onTrailingTap?: () => void;
}

export function ToastView({ message, tone, icon, iconSize = 22, trailingIcon, onTrailingTap }: ToastViewProps) {
  const texts = useTexts();
  const { isPhone, size } = useContentSize();
  return (
    <div
      className={styles.toast}
      data-tone={tone}
      style={isPhone ? undefined : { width: size.width, marginInline: 10 }}
    >
      {icon && <img src={icon} width={iconSize} height={iconSize} alt="" />}
      <p>{message}</p>
      {trailingIcon && (
        <button className={styles.close} onClick={onTrailingTap} aria-label={texts.cancel}>
          <img src={trailingIcon} width={iconSize} height={iconSize} alt="" />
        </button>
      )}
    </div>
  );
}

/** The red toast: something went wrong. */
export function showToast(message: string, duration = 1500): void {
  enqueueToast({
    view: <ToastView message={message} tone="error" />,
    duration,
    fade: 200,
    ignorePointer: true,
    dismissOnTap: true,
  });
}

interface IconToastOptions {
  duration?: number;
  icon?: string;
  iconSize?: number;
  tone?: 'plain' | 'dark';
}

/** Something worth knowing, on white where nothing else is said. */
export function showIconToast(
  message: string,
  { duration = 1500, icon, iconSize = 22, tone = 'plain' }: IconToastOptions = {},
): void {
  enqueueToast({
    view: <ToastView message={message} tone={tone} icon={icon} iconSize={iconSize} />,
    duration,
    fade: 200,
  });
}

/** The red toast that stays until the user or the page takes it away; in the place of any other. */
export function showPersistentToast(message: string): void {
  dismissCurrentToast();
  enqueueToast({
    view: (
      <ToastView
        message={message}
        tone="error"
        trailingIcon="/assets/images/ic_close_round.png"
        onTrailingTap={dismissCurrentToast}
      />
    ),
    persistent: true,
  });
}

function SaveSuccessToastView() {
  const texts = useTexts();
  return (
    <div className={styles.saved}>
      <LottieView src="/assets/lottie/save_success.json" loop={false} />
      <p>{texts.savedSuccessfullyTwoLines}</p>
    </div>
  );
}

/** A tick in the middle of the screen: the result is saved. */
export function showCenterToast(duration = 2000): void {
  enqueueToast({ view: <SaveSuccessToastView />, position: 'center', duration, ignorePointer: true });
}

export function ToastLayer(): ReactNode {
  const toast = useValue(current);
  const place = useRef<HTMLDivElement>(null);
  const dismissOnTap = toast?.dismissOnTap;
  useEffect(() => {
    if (!dismissOnTap) return;
    // Heard on the document, so that a toast which lets touches through still notices them.
    const end = new AbortController();
    const hear = ({ clientX: x, clientY: y }: MouseEvent) => {
      const box = place.current?.getBoundingClientRect();
      if (box && x >= box.left && x <= box.right && y >= box.top && y <= box.bottom) dismissCurrentToast();
    };
    document.addEventListener('click', hear, { capture: true, signal: end.signal });
    return () => end.abort();
  }, [dismissOnTap]);
  return (
    <div className={styles.layer} role="status" data-position={toast?.position ?? 'top'}>
      {toast && (
        <div
          key={toast.key}
          ref={place}
          className={styles.place}
          data-leaving={toast.leaving || undefined}
          style={{ animationDuration: `${toast.fade ?? 350}ms`, pointerEvents: toast.ignorePointer ? 'none' : 'auto' }}
        >
          <div className={styles.slide}>{toast.view}</div>
        </div>
      )}
    </div>
  );
}
