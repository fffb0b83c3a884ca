import {
  Activity,
  Component,
  type CSSProperties,
  createContext,
  memo,
  type ReactNode,
  Suspense,
  use,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react';
import { appLogError } from '../common/logger';
import type { Disposable } from '../common/scope';
import { useValue } from '../common/signals';
import { followEscapeKey } from './escape-key';
import styles from './NavigatorView.module.css';
import type { Layer, Navigator } from './navigator';
import type { PageTable } from './page-table';
import type { AnyRoute } from './route';

const LayerContext = createContext<Layer | undefined>(undefined);

interface NavigatorViewProps {
  navigator: Navigator;
  pages: PageTable;
  /** Stands in the place of a page that failed while it was drawn. */
  failedPage: ReactNode;
}

/** Draws the stack. A covered page keeps its state and its DOM but sleeps: its effects are off until it shows again. */
export function NavigatorView({ navigator, pages, failedPage }: NavigatorViewProps): ReactNode {
  const open = useValue(navigator.layers);
  const [leaving, setLeaving] = useState<readonly Layer[]>([]);
  const [arrived, setArrived] = useState<readonly Layer[]>([]);
  const [seen, setSeen] = useState(open);
  if (seen !== open) {
    setSeen(open);
    setLeaving([...leaving, ...seen.filter((layer) => !open.includes(layer))]);
  }

  const top = open.at(-1);
  const cover = open.findLast((layer) => layer.content.kind === 'page' && arrived.includes(layer));
  const drawn = [...open, ...leaving].sort((a, b) => a.key - b.key);
  useRelease(drawn);
  useEffect(() => followEscapeKey(navigator), [navigator]);
  const isPopupComing = top?.content.kind === 'popup' && !arrived.includes(top);
  const views = drawn.map((layer) => {
    const isOpen = open.includes(layer);
    const isCovered = isOpen && cover !== undefined && layer.key < cover.key;
    const whenStill = () =>
      isOpen
        ? setArrived((now) => [...now.filter((other) => open.includes(other)), layer])
        : setLeaving((now) => now.filter((other) => other !== layer));
    const phase = isOpen ? 'open' : layer.key < (top?.key ?? 0) ? 'replaced' : 'leaving';
    return (
      <LayerView
        key={layer.key}
        {...{ layer, phase, isCovered, whenStill }}
        isTop={layer === top}
        isShielded={isPopupComing && layer === open.at(-2)}
      >
        {layer.content.kind === 'page' ? (
          <PageView pages={pages} failedPage={failedPage} {...layer.content} />
        ) : (
          layer.content.view
        )}
      </LayerView>
    );
  });
  // The second tap on what closed a layer must not reach what lies beneath, nor a popup that the first one opened.
  const isUncovering = leaving.some(({ key }) => key > (top?.key ?? 0));
  // Nor does it take the focus from a field in that popup.
  const shield = <div key="shield" className={styles.shield} onMouseDown={(event) => event.preventDefault()} />;
  return [...views, (isUncovering || isPopupComing) && shield];
}

interface PageViewProps {
  pages: PageTable;
  failedPage: ReactNode;
  route: AnyRoute;
  props: object;
}

const PageView = memo(({ pages, failedPage, route, props }: PageViewProps) => {
  const View = pages.get(route);
  if (!View) throw new Error(`No page for ${route.path}`);
  return (
    <FailureGuard instead={failedPage}>
      <Suspense>
        <View {...props} />
      </Suspense>
    </FailureGuard>
  );
});

/** Keeps one page that fails from taking the whole app with it. */
class FailureGuard extends Component<{ instead: ReactNode; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    appLogError('A page failed', error);
  }

  override render() {
    return this.state.failed ? this.props.instead : this.props.children;
  }
}

interface LayerViewProps {
  layer: Layer;
  phase: 'open' | 'replaced' | 'leaving';
  isTop: boolean;
  /** No finger reaches it: a popup is on its way above it. */
  isShielded: boolean;
  isCovered: boolean;
  /** Called when the animation of the phase has ended. */
  whenStill: () => void;
  children: ReactNode;
}

function LayerView({ layer, phase, isTop, isShielded, isCovered, whenStill, children }: LayerViewProps) {
  const { content } = layer;
  const element = useRef<HTMLDivElement>(null);
  const still = useEffectEvent(whenStill);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every phase has its own animation
  useEffect(() => {
    let current = true;
    const moves = element.current?.getAnimations() ?? [];
    void Promise.allSettled(moves.map((move) => move.finished)).then(() => current && still());
    return () => {
      current = false;
    };
  }, [phase]);
  return (
    <div
      ref={element}
      className={styles[content.kind]}
      style={content.kind === 'popup' ? ({ '--popup-motion': `${content.duration}ms` } as CSSProperties) : undefined}
      data-phase={phase}
      // The browser styles all of an inert page anew, for which the popup needn't wait.
      inert={!isTop && !isShielded}
      aria-hidden={isShielded || undefined}
    >
      <Activity mode={isCovered ? 'hidden' : 'visible'}>
        <LayerContext value={layer}>{children}</LayerContext>
      </Activity>
    </div>
  );
}

/** Releases the state objects of layers that are no longer drawn, after React has removed their views. */
function useRelease(drawn: readonly Layer[]): void {
  const before = useRef(drawn);
  useEffect(() => {
    const gone = before.current.filter((layer) => !drawn.includes(layer));
    before.current = drawn;
    for (const layer of gone) layer.scope.dispose();
  });
}

function useLayer(): Layer {
  const layer = use(LayerContext);
  if (!layer) throw new Error('Only a page or a popup can use this.');
  return layer;
}

/** Creates a state object with the page and disposes it when the page has gone, not when it is covered. */
export function usePageState<T extends Disposable>(create: () => T): T {
  const layer = useLayer();
  const id = useId();
  return layer.scope.keep(id, create);
}

/** Aborts when the page has gone; for work that nobody needs after that. */
export const usePageSignal = (): AbortSignal => useLayer().scope.signal;

/** Asks before the system's back closes this layer; false keeps it. */
export function useMayLeave(mayLeave: () => boolean | Promise<boolean>): void {
  const layer = useLayer();
  const ask = useEffectEvent(mayLeave);
  useEffect(() => {
    layer.mayLeave = () => ask();
    return () => {
      layer.mayLeave = undefined;
    };
  }, [layer]);
}

/** What Escape closes within a page. */
export function useEscape(closeOwn: () => void): void {
  const layer = useLayer();
  const close = useEffectEvent(closeOwn);
  useEffect(() => {
    layer.closeOwn = () => close();
    return () => {
      layer.closeOwn = undefined;
    };
  }, [layer]);
}

/** Closes the page or popup that asks, without asking `useMayLeave`; does nothing once it has gone. */
export const useClose = (): (() => void) => useLayer().close;
