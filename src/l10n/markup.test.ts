import { expect, test } from 'vitest';
import { type MarkupNode, parseMarkup } from './markup';

/** The tree on one line: "b{color=red}(words)". */
const show = (nodes: readonly MarkupNode[]): string =>
  nodes
    .map((node) => {
      if (typeof node === 'string') return JSON.stringify(node);
      const attributes = [...node.attributes].map(([name, value]) => `${name}=${value}`).join(' ');
      return `${node.tag}${attributes && `{${attributes}}`}${node.children ? `(${show(node.children)})` : ''}`;
    })
    .join(' ');

test.each([
  ['', ''],
  ['a & b\r\nc', '"a & b\\nc"'],
  ['<color=#B02CFF>DRAG</color> IT', 'color{color=#B02CFF}("DRAG") " IT"'],
  ['<icon=south_west color=white />', 'icon{icon=south_west color=white}'],
  ['<a href=terms><u>Terms</u></a>', 'a{href=terms}(u("Terms"))'],
  [`<B Title="a \\"b\\"" x='1 > 0' bare>T</b>`, 'b{title=a "b" x=1 > 0 bare=}("T")'],
  ['<a href = terms href=other>T</a>', 'a{href=terms}("T")'],
  // An address needs quotes, or it ends at its first slash.
  ['<img src=asset://x height=15/>', 'img{src=asset: x= height=15}'],
  ["<img src='asset://x' height=15/>", 'img{src=asset://x height=15}'],
  // Escapes, and signs that open no tag.
  ['a \\<b> \\\\ c\\', '"a <b> \\\\ c"'],
  ['1 < 2 <> <3 </', '"1 < 2 <> <3 </"'],
  ['a</>b</1c', '"abc"'],
  // Broken tags stay as they were written.
  ['x <b>y', '"x <b>y"'],
  ['<b><i=1>y</b></i>', 'b("<i=1>y")'],
  ['x</b> y', '"x y"'],
  ['x <b y="1>z</b>', '"x <b y=\\"1>z</b>"'],
  ['x <b', '"x <b"'],
  ['<one>a<two>b</two>', '"<one>a" two("b")'],
])('reads %j', (text, tree) => expect(show(parseMarkup(text))).toBe(tree));
