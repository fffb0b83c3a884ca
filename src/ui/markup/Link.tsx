import type { KeyboardEvent, MouseEvent, PointerEvent, ReactNode } from 'react';
import { systemClock } from '../../common/clock';
import type { MarkupElement } from '../../l10n/markup';
import { read, readWord } from './attributes';
import { alignmentOf } from './boxes';
import styles from './Link.module.css';

/** What the user did to a link, and all that the link says. */
export interface MarkupEvent {
  kind: 'tap' | 'longPress';
  tag: string;
  attributes: ReadonlyMap<string, string>;
}
export type OnMarkupEvent = (event: MarkupEvent) => void;

const longPress = 500;

const cursors = {
  none: 'none',
  basic: 'default',
  click: 'pointer',
  forbidden: 'not-allowed',
  wait: 'wait',
  progress: 'progress',
  contextMenu: 'context-menu',
  help: 'help',
  text: 'text',
  verticalText: 'vertical-text',
  cell: 'cell',
  precise: 'crosshair',
  move: 'move',
  grab: 'grab',
  grabbing: 'grabbing',
  noDrop: 'no-drop',
  alias: 'alias',
  copy: 'copy',
  allScroll: 'all-scroll',
  resizeLeftRight: 'ew-resize',
  resizeUpDown: 'ns-resize',
  resizeUpLeftDownRight: 'nwse-resize',
  resizeUpRightDownLeft: 'nesw-resize',
  resizeUp: 'n-resize',
  resizeDown: 's-resize',
  resizeLeft: 'w-resize',
  resizeRight: 'e-resize',
  resizeUpLeft: 'nw-resize',
  resizeUpRight: 'ne-resize',
  resizeDownLeft: 'sw-resize',
  resizeDownRight: 'se-resize',
  resizeColumn: 'col-resize',
  resizeRow: 'row-resize',
  zoomIn: 'zoom-in',
  zoomOut: 'zoom-out',
  defer: 'inherit',
};

/** The link under the finger; there is never more than one. */
const press = { end: () => {}, wasLong: false };

interface LinkProps {
  element: MarkupElement;
  /** Keeps its words together on one line, as long as they fit there. */
  whole: boolean;
  onEvent: OnMarkupEvent | undefined;
  children: ReactNode;
}

export function Link({ element: { tag, attributes }, whole, onEvent, children }: LinkProps) {
  const style = {
    cursor: read(attributes, ['cursor'], readWord(cursors)),
    verticalAlign: whole ? alignmentOf(attributes) : undefined,
  };
  return (
    <span
      className={styles.link}
      data-whole={whole || undefined}
      style={style}
      title={attributes.get('title') || undefined}
      {...(onEvent && gestures(attributes, (kind) => onEvent({ kind, tag, attributes })))}
    >
      {children}
    </span>
  );
}

function gestures(attributes: ReadonlyMap<string, string>, tell: (kind: MarkupEvent['kind']) => void) {
  const hearsLongPress = attributes.has('long-press');
  const hearsTap = attributes.has('tap') || !hearsLongPress;
  const endPress = () => press.end();
  return {
    role: 'link',
    tabIndex: 0,
    onClick(event: MouseEvent) {
      // What lies around the link may be tapped too, but not with this tap.
      event.stopPropagation();
      if (hearsTap && !press.wasLong) tell('tap');
    },
    onKeyDown: (event: KeyboardEvent) => event.key === 'Enter' && tell(hearsTap ? 'tap' : 'longPress'),
    onPointerDown({ currentTarget }: PointerEvent) {
      press.end();
      press.wasLong = false;
      if (!hearsLongPress) return;
      press.end = systemClock.after(longPress, () => {
        press.wasLong = currentTarget.isConnected;
        if (press.wasLong) tell('longPress');
      });
    },
    onPointerUp: endPress,
    onPointerLeave: endPress,
    onPointerCancel: endPress,
  };
}
