import { type CSSProperties, createElement, Fragment, type ReactNode, useMemo } from 'react';
import { type MarkupNode, parseMarkup } from '../l10n/markup';
import { alignmentOf, boxes } from './markup/boxes';
import { Link, type OnMarkupEvent } from './markup/Link';
import { signs } from './markup/signs';
import { mergeStyles, textStyles } from './markup/text-styles';
import styles from './TagText.module.css';

interface TagTextProps {
  /** May hold tags, as many of the app's texts do. */
  text: string;
  className?: string | undefined;
  style?: CSSProperties | undefined;
  /** What doesn't fit into so many lines is cut off with an ellipsis. */
  maxLines?: number;
  /** Hears taps on links. */
  onMarkupEvent?: OnMarkupEvent;
}

const unstyled: CSSProperties = {};

/** Shows a text with its tags: colours, gradients, signs and links. */
export function TagText({ text, className = '', style, maxLines, onMarkupEvent }: TagTextProps) {
  const nodes = useMemo(() => parseMarkup(text), [text]);
  return (
    <span
      className={`${styles.text} ${className}`}
      data-clamped={maxLines !== undefined || undefined}
      style={{ WebkitLineClamp: maxLines, ...style }}
    >
      {together(draw(nodes, unstyled, onMarkupEvent))}
    </span>
  );
}

/** The style grows on the way in and is put on the words alone, so that an inner tag can also take something away. */
function draw(nodes: readonly MarkupNode[], style: CSSProperties, onEvent: OnMarkupEvent | undefined): ReactNode[] {
  return nodes.flatMap((node) => drawNode(node, style, onEvent));
}

/** As children whose places never change, so that they need no keys. */
const together = (drawn: ReactNode[]): ReactNode => createElement(Fragment, null, ...drawn);

function drawNode(node: MarkupNode, style: CSSProperties, onEvent: OnMarkupEvent | undefined): ReactNode | ReactNode[] {
  if (typeof node === 'string') return style === unstyled ? node : <span style={style}>{node}</span>;

  const { tag, attributes, children = [] } = node;
  const look = textStyles.get(tag)?.(attributes);
  if (look) return draw(children, mergeStyles(style, look), onEvent);

  const box = boxes.get(tag)?.(attributes);
  if (box) {
    return (
      <span className={styles.box} style={{ verticalAlign: alignmentOf(attributes), ...box }}>
        {together(draw(children, unstyled, onEvent))}
      </span>
    );
  }

  if (tag === 'a' && children.length) {
    const isPlain = children.length === 1 && typeof children[0] === 'string' && !attributes.get('title');
    return (
      <Link element={node} whole={!isPlain} onEvent={onEvent}>
        {together(draw(children, isPlain ? style : unstyled, onEvent))}
      </Link>
    );
  }

  const content = draw(children, style, onEvent);
  const Sign = signs.get(tag);
  return Sign ? <Sign attributes={attributes}>{together(content)}</Sign> : content;
}
