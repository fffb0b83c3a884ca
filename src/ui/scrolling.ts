import { type ReadonlySignal, signal } from '../common/signals';

const moving = signal(false);

/** Whether any list is on the move. What costs time can wait until it rests. */
export const isScrolling: ReadonlySignal<boolean> = moving;

if (typeof document !== 'undefined') {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const rest = () => {
    moving.value = false;
  };
  const move = () => {
    moving.value = true;
    clearTimeout(timer);
    timer = setTimeout(rest, 100);
  };
  document.addEventListener('scroll', move, { capture: true, passive: true });
}
