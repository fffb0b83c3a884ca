import { memo, type PointerEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useValue } from '../../../common/signals';
import { usePageState } from '../../../navigation/NavigatorView';
import type { Path } from '../../../platform/files';
import { haptics } from '../../../platform/haptics';
import { heldHandlers } from '../../../ui/held';
import { PlaceholderShimmer } from '../../../ui/PlaceholderShimmer';
import { movedTo, type StripScale, type StripView, viewOf, withEndAt, withStartAt } from './clip-window';
import styles from './FrameStrip.module.css';
import { StripFrames } from './strip-frames';
import type { ClipTimeline, Edge } from './timeline';

interface FrameStripProps {
  clip: Path;
  timeline: ClipTimeline;
  /** An edge is being dragged; the start also when the whole part moves. */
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
  const steps = useValue(timeline.history);
  const film = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [view, setView] = useState<StripView>(() => viewOf(timeline.window.peek(), scale));
  /** Whoever moves the row now: a finger, or we. */
  const mover = useRef<'nobody' | 'finger' | 'edge' | 'we'>('nobody');
  const [isTouched, hasScrolled] = [useRef(false), useRef(false)];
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
  const settle = useEffectEvent((from = view) => {
    const to = viewOf(timeline.window.peek(), scale);
    // Whoever scrolls leaves the part where it was.
    if (to.zoom === from.zoom && Math.abs(to.scroll - from.scroll) < 1) {
      free();
      return;
    }
    mover.current = 'we';
    const start = performance.now();
    const step = () => {
      const share = Math.min(1, (performance.now() - start) / settling);
      setView({
        zoom: from.zoom + (to.zoom - from.zoom) * share,
        scroll: from.scroll + (to.scroll - from.scroll) * share,
      });
      if (share < 1) rest.current = requestAnimationFrame(step);
      else free();
    };
    rest.current = requestAnimationFrame(step);
  });
  /** A finger that came down meanwhile has the row now. */
  function free(): void {
    mover.current = isTouched.current ? 'finger' : 'nobody';
  }
  useEffect(() => () => cancelAnimationFrame(rest.current), []);

  // What was taken back is shown in the middle too.
  const count = useRef(steps.length);
  useEffect(() => {
    if (steps.length < count.current) settle();
    count.current = steps.length;
  }, [steps]);

  function finish(from?: StripView): void {
    settle(from);
    if (timeline.commit()) haptics.light();
    onSettled();
  }

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  function follow(scroll: number): StripView {
    const window = timeline.window.peek();
    timeline.window.value = movedTo(window.start + scroll - view.scroll, window, scale.duration);
    const now = { zoom: view.zoom, scroll };
    setView(now);
    return now;
  }
  function scrolled(): void {
    if (mover.current !== 'finger' || !film.current || perMs === 0) return;
    hasScrolled.current = true;
    const scroll = film.current.scrollLeft / perMs;
    // The browser moves the film, and the part stays: there is nothing to draw until a picture or an end comes into sight.
    const start = timeline.window.peek().start + scroll - view.scroll;
    const isAtEnd = movedTo(start, timeline.window.peek(), scale.duration).start !== start;
    if (isAtEnd || Math.abs(scroll - view.scroll) > scale.tile / 2) {
      frames.holdBack();
      follow(scroll);
    }
    // The preview shows where the part has come to.
    onDrag('start');
    awaitRest();
  }
  function awaitRest(): void {
    clearTimeout(timer.current);
    timer.current = setTimeout(scrollEnded, scrollRest);
  }
  const scrollEnded = useEffectEvent(() => {
    if (isTouched.current || mover.current !== 'finger') return;
    mover.current = 'nobody';
    // A mere tap changes nothing.
    if (!hasScrolled.current) return;
    hasScrolled.current = false;
    finish(film.current && perMs > 0 ? follow(film.current.scrollLeft / perMs) : view);
  });
  /** The row may move now. When it doesn't, at its end for one, it is free again. */
  function take(): void {
    if (mover.current === 'nobody') mover.current = 'finger';
    awaitRest();
  }
  function touch(isHeld: boolean): void {
    isTouched.current = isHeld;
    take();
  }

  const left = view.scroll - scale.lead;
  const [first, last] = [
    Math.max(0, Math.floor(left / scale.tile) - 1),
    Math.min(scale.tiles - 1, Math.ceil((left + scale.span / view.zoom) / scale.tile)),
  ];
  const { start, length } = timeline.window.peek();
  frames.middle = start + length / 2;

  return (
    <div className={styles.strip}>
      <div
        ref={film}
        className={styles.film}
        data-scrolls
        onScroll={scrolled}
        onWheel={take}
        onKeyDown={take}
        {...heldHandlers(touch)}
      >
        <div className={styles.row} style={{ width: (scale.duration + 2 * scale.lead) * perMs }}>
          {width > 0 && <Tiles {...{ frames, scale, first, last, perMs }} />}
        </div>
      </div>
      <Part
        timeline={timeline}
        perMs={perMs}
        left={left}
        onGrip={() => {
          const isFree = mover.current === 'nobody';
          if (isFree) mover.current = 'edge';
          return isFree;
        }}
        onDrag={onDrag}
        onLetGo={() => mover.current === 'edge' && finish()}
      />
    </div>
  );
}

interface PartProps extends Pick<FrameStripProps, 'timeline' | 'onDrag'> {
  perMs: number;
  /** The time at the strip's left edge. */
  left: number;
  /** Gives false when the edge can't be taken now. */
  onGrip(): boolean;
  onLetGo(): void;
}

/** The chosen part. It is drawn apart from the film, which stays as it is while an edge is dragged. */
function Part({ timeline, perMs, left, onGrip, onDrag, onLetGo }: PartProps) {
  const { start, length } = useValue(timeline.window);
  /** Where a finger has taken an edge. */
  const grip = useRef<{ x: number; at: number }>(undefined);
  const handle = (edge: Edge) => {
    const at = edge === 'start' ? start : start + length;
    const move = edge === 'start' ? withStartAt : withEndAt;
    return (
      <div
        className={styles.handle}
        data-edge={edge}
        style={{ translate: `${(at - left) * perMs}px` }}
        onPointerDown={(event: PointerEvent<HTMLDivElement>) => {
          if (!event.isPrimary || !onGrip()) return;
          event.currentTarget.setPointerCapture(event.pointerId);
          grip.current = { x: event.clientX, at };
        }}
        onPointerMove={({ clientX }) => {
          if (!grip.current) return;
          const to = grip.current.at + (clientX - grip.current.x) / perMs;
          timeline.window.value = move(to, timeline.window.peek(), timeline.scale.duration);
          onDrag(edge);
        }}
        onLostPointerCapture={() => {
          grip.current = undefined;
          onLetGo();
        }}
      />
    );
  };
  return (
    <>
      <div className={styles.part} style={{ width: length * perMs, translate: `${(start - left) * perMs}px` }} />
      {handle('start')}
      {handle('end')}
      <output className={styles.length}>{Math.floor(length / 1000)}s</output>
    </>
  );
}

interface TilesProps {
  frames: StripFrames;
  scale: StripScale;
  first: number;
  last: number;
  perMs: number;
}

/** The film's pictures from one to another. */
const Tiles = memo(({ frames, scale: { tile, lead }, first, last, perMs }: TilesProps) =>
  Array.from({ length: Math.max(0, last - first + 1) }, (_, place) => {
    const index = first + place;
    return (
      <div
        key={index}
        className={styles.tile}
        style={{ width: tile * perMs + 1, translate: `${(lead + index * tile) * perMs}px` }}
      >
        <Tile frames={frames} time={Math.trunc((index + 0.5) * tile)} />
      </div>
    );
  }),
);

function Tile({ frames, time }: { frames: StripFrames; time: number }) {
  const picture = useValue(frames.at(time));
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => frames.want(time), [frames, time]);
  useLayoutEffect(() => {
    if (picture) canvas.current?.getContext('2d')?.drawImage(picture, 0, 0);
  }, [picture]);
  return picture ? <canvas ref={canvas} width={picture.width} height={picture.height} /> : <PlaceholderShimmer />;
}
