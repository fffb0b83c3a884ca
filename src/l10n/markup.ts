/** A piece of a marked-up text: plain words, or a tag with what it encloses. */
export type MarkupNode = string | MarkupElement;
export interface MarkupElement {
  tag: string;
  attributes: ReadonlyMap<string, string>;
  /** None when the tag closes itself. */
  children?: MarkupNode[];
}

interface OpenTag {
  tag: string;
  attributes: ReadonlyMap<string, string>;
  /** The tag as it was written: what is shown when nothing closes it. */
  written: string;
  children: MarkupNode[];
}

const tagStart = /<(\/?)([a-z][^\s/>=]*)/iy;
const attributeGap = /(?:\s|\/(?!>))*/y;
const attributeName = /[^\s/>][^\s/>=]*/y;
const attributeValue = /\s*=\s*(?:(["'])((?:\\.|(?!\1)[^\\])*)(?:\1|\\?$)|((?:\\.|[^\s/>\\])*))/sy;
const tagEnd = /(\/?)>/y;
/** Words up to the next tag; a closing tag without a name is nothing. */
const words = /[^<\\]+|\\(.?)|<\/[^a-z]|</isy;

/**
 * Reads a text with tags, such as `Tap <color=#B02CFF>here</color>`. It never fails: tags that nothing closes and those
 * that are cut off stay in the text as they were written, a closing tag too many is left out.
 */
export function parseMarkup(source: string): MarkupNode[] {
  const text = source.replace(/\r\n?/g, '\n');
  const root: MarkupNode[] = [];
  const open: OpenTag[] = [];
  let position = 0;

  function take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = position;
    const found = pattern.exec(text);
    if (found) position = pattern.lastIndex;
    return found;
  }

  function add(node: MarkupNode): void {
    const siblings = open.at(-1)?.children ?? root;
    const last = siblings.at(-1);
    if (typeof node === 'string' && typeof last === 'string') siblings[siblings.length - 1] = last + node;
    else if (node !== '') siblings.push(node);
  }

  function readAttributes(tag: string): Map<string, string> {
    const attributes = new Map<string, string>();
    // "<color=red>" is short for "<color color=red>".
    let name: string | undefined = text[position] === '=' ? tag : undefined;
    while (true) {
      if (name !== undefined) {
        const [, , quoted, bare] = take(attributeValue) ?? [];
        const value = (quoted ?? bare ?? '').replace(/\\(.?)/gs, '$1');
        if (!attributes.has(name)) attributes.set(name, value);
      }
      take(attributeGap);
      name = take(attributeName)?.[0].toLowerCase();
      if (name === undefined) return attributes;
    }
  }

  /** Turns the innermost open tag back into words. */
  function giveUp(): void {
    const { written, children } = open.pop() as OpenTag;
    add(written);
    children.forEach(add);
  }

  function close(tag: string): void {
    const depth = open.findLastIndex((candidate) => candidate.tag === tag);
    if (depth < 0) return;
    while (open.length > depth + 1) giveUp();
    const { attributes, children } = open.pop() as OpenTag;
    add({ tag, attributes, children });
  }

  while (position < text.length) {
    const start = position;
    const [, isClosing, name] = take(tagStart) ?? [];
    if (name === undefined) {
      const [found = '', escaped] = take(words) ?? [];
      add(escaped ?? (found.startsWith('</') ? '' : found));
      continue;
    }
    const tag = name.toLowerCase();
    const attributes = readAttributes(tag);
    const end = take(tagEnd);
    if (!end) {
      add(text.slice(start));
      break;
    }
    if (isClosing) close(tag);
    else if (end[1]) add({ tag, attributes });
    else open.push({ tag, attributes, written: text.slice(start, position), children: [] });
  }
  while (open.length) giveUp();
  return root;
}
