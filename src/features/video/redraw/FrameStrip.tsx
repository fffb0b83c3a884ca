import { type PointerEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useValue } from '../../../common/signals';
import { usePageState } from '../../../navigation/NavigatorView';
import type { Path } from '../../../platform/files';
import { haptics } from '../../../platform/haptics';
import { PlaceholderShimmer } from '../../../ui/PlaceholderShimmer';
import { movedTo, type StripView, viewOf, withEndAt, withStartAt } from './clip-window';
import styles from './FrameStrip.module.css';
import { StripFrames } from './strip-frames';
import type { ClipTimeline, Edge } from './timeline';

interface FrameStripProps {
  clip: Path;
  timeline: ClipTimeline;
  /** An edge is being dragged. */
  onDrag(edge: Edge): void;
  /** The user has let go of the part. */
  onSettled(): void;
}

const settling = 200;
/** A scroll without an event for so long has ended. */
const scrollRest = 120;

/**
 * A clip's pictures in a row, and the chosen part over them. Its edges can be dragged; when the row is scrolled, the part
 * keeps its place on the screen and the film passes below.
 */
export function FrameStrip({ clip, timeline, onDrag, onSettled }: FrameStripProps) {
  const { scale } = timeline;
  const frames = usePageState(() => new StripFrames(clip));
  const window = useValue(timeline.window);
  const steps = useValue(timeline.history);
  const film = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [view, setView] = useState<StripView>(() => viewOf(window, scale));
  /** Whoever moves the row now: a finger, or we. */
  const mover = useRef<'nobody' | 'finger' | 'edge' | 'we'>('nobody');
  const rest = useRef(0);
  const perMs = (width / scale.span) * view.zoom;

  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setWidth(entry?.contentRect.width ?? 0));
    if (film.current) observer.observe(film.current);
    return () => observer.disconnect();
  }, []);

  // The row is as long as the zoom says before it can be scrolled there.
  useLayoutEffect(() => {
    if (mover.current !== 'finger' && film.current) film.current.scrollLeft = view.scroll * perMs;
  }, [view, perMs]);

  /** Brings the part to the middle. */
  const settle = useEffectEvent(() => {
    const to = viewOf(timeline.window.peek(), scale);
    const from = view;
    mover.current = 'we';
    const start = performance.now();
    const step = () => {
      const share = Math.min(1, (performance.now() - start) / settling);
      setView({
        zoom: from.zoom + (to.zoom - from.zoom) * share,
        scroll: from.scroll + (to.scroll - from.scroll) * share,
      });
      if (share < 1) rest.current = requestAnimationFrame(step);
      else mover.current = 'nobody';
    };
    rest.current = requestAnimationFrame(step);
  });
  useEffect(() => () => cancelAnimationFrame(rest.current), []);

  // What was taken back is shown in the middle too.
  const count = useRef(steps.length);
  useEffect(() => {
    if (steps.length < count.current) settle();
    count.current = steps.length;
  }, [steps]);

  function finish(): void {
    settle();
    if (!timeline.commit()) return;
    haptics.light();
    onSettled();
  }

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  function scrolled(): void {
    if (mover.current !== 'finger' || !film.current || perMs === 0) return;
    const scroll = film.current.scrollLeft / perMs;
    const moved = timeline.window.peek().start + scroll - view.scroll;
    timeline.window.value = movedTo(moved, timeline.window.peek(), scale.duration);
    setView({ zoom: view.zoom, scroll });
    clearTimeout(timer.current);
    timer.current = setTimeout(scrollEnded, scrollRest);
  }
  const isTouched = useRef(false);
  const scrollEnded = useEffectEvent(() => {
    if (isTouched.current || mover.current !== 'finger') return;
    mover.current = 'nobody';
    finish();
  });
  function touch(isDown: boolean): void {
    isTouched.current = isDown;
    if (isDown && mover.current !== 'we') mover.current = 'finger';
    else if (!isDown) timer.current = setTimeout(scrollEnded, scrollRest);
  }

  /** Where a finger has taken an edge. */
  const grip = useRef<{ x: number; at: number }>(undefined);
  const handle = (edge: Edge) => {
    const at = edge === 'start' ? window.start : window.start + window.length;
    const move = edge === 'start' ? withStartAt : withEndAt;
    return (
      <div
        className={styles.handle}
        data-edge={edge}
        style={{ translate: `${(at - view.scroll + scale.lead) * perMs}px` }}
        onPointerDown={(event: PointerEvent<HTMLDivElement>) => {
          if (mover.current !== 'nobody' || !event.isPrimary) return;
          mover.current = 'edge';
          event.currentTarget.setPointerCapture(event.pointerId);
          grip.current = { x: event.clientX, at };
        }}
        onPointerMove={({ clientX }) => {
          if (!grip.current) return;
          const to = grip.current.at + (clientX - grip.current.x) / perMs;
          timeline.window.value = move(to, timeline.window.peek(), scale.duration);
          onDrag(edge);
        }}
        onLostPointerCapture={() => {
          grip.current = undefined;
          if (mover.current === 'edge') finish();
        }}
      />
    );
  };
  const tileWidth = scale.tile * perMs;
  const left = view.scroll - scale.lead;
  const [first, last] = [
    Math.max(0, Math.floor(left / scale.tile) - 1),
    Math.min(scale.tiles - 1, Math.ceil((left + scale.span / view.zoom) / scale.tile)),
  ];
  frames.middle = window.start + window.length / 2;

  return (
    <div className={styles.strip}>
      <div
        ref={film}
        className={styles.film}
        data-scrolls
        onScroll={scrolled}
        onWheel={() => {
          if (mover.current === 'nobody') mover.current = 'finger';
        }}
        onPointerDown={() => touch(true)}
        onPointerUp={() => touch(false)}
        onPointerCancel={() => {
          // The browser scrolls from here on; it ends with the last event.
          isTouched.current = false;
        }}
      >
        <div className={styles.row} style={{ width: (scale.duration + 2 * scale.lead) * perMs }}>
          {width > 0 &&
            Array.from({ length: Math.max(0, last - first + 1) }, (_, place) => {
              const index = first + place;
              return (
                <div
                  key={index}
                  className={styles.tile}
                  style={{ width: tileWidth + 1, translate: `${scale.lead * perMs + index * tileWidth}px` }}
                >
                  <Tile frames={frames} time={Math.trunc((index + 0.5) * scale.tile)} />
                </div>
              );
            })}
        </div>
      </div>
      <div
        className={styles.part}
        style={{
          width: window.length * perMs,
          translate: `${(window.start - view.scroll + scale.lead) * perMs}px`,
        }}
      />
      {handle('start')}
      {handle('end')}
      <output className={styles.length}>{Math.floor(window.length / 1000)}s</output>
    </div>
  );
}

function Tile({ frames, time }: { frames: StripFrames; time: number }) {
  const picture = useValue(frames.at(time));
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => frames.want(time), [frames, time]);
  useLayoutEffect(() => {
    if (picture) canvas.current?.getContext('2d')?.drawImage(picture, 0, 0);
  }, [picture]);
  return picture ? <canvas ref={canvas} width={picture.width} height={picture.height} /> : <PlaceholderShimmer />;
}
