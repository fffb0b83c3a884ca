/** One part of an MP4 or QuickTime file: its four letters and what is in it. */
interface Box {
  type: string;
  content: DataView;
}

function readHeader(view: DataView, place: number, rest: number) {
  const short = view.getUint32(place);
  const type = lettersAt(view, place + 4);
  const start = short === 1 ? 16 : 8;
  const length = short === 1 ? Number(view.getBigUint64(place + 8)) : short || rest;
  if (length < start) throw new RangeError('A box is shorter than its header.');
  return { type, start, length };
}

export const lettersAt = (view: DataView, place: number): string =>
  String.fromCharCode(...[0, 1, 2, 3].map((letter) => view.getUint8(place + letter)));

/** The boxes that lie side by side in another one. A damaged one throws a `RangeError`. */
export function boxesIn(view: DataView): Box[] {
  const boxes: Box[] = [];
  // QuickTime ends some lists with four zeros.
  for (let place = 0; place + 8 <= view.byteLength; ) {
    const { type, start, length } = readHeader(view, place, view.byteLength - place);
    boxes.push({ type, content: new DataView(view.buffer, view.byteOffset + place + start, length - start) });
    place += length;
  }
  return boxes;
}

/** What lies at the end of a path of boxes. */
export function contentOf(view: DataView, ...path: string[]): DataView {
  let found = view;
  for (const name of path) {
    const box = boxesIn(found).find(({ type }) => type === name);
    if (!box) throw new RangeError(`There is no "${name}".`);
    found = box.content;
  }
  return found;
}

/** The index of a film of several hours has some megabytes; a larger one is damaged. */
const mostIndex = 2 ** 26;

/** Finds the file's index, which may lie at its end: of all else, only headers are read. */
export async function readIndex(file: Blob): Promise<DataView | undefined> {
  for (let place = 0; place < file.size; ) {
    const header = new DataView(await file.slice(place, place + 16).arrayBuffer());
    const { type, start, length } = readHeader(header, 0, file.size - place);
    if (type === 'moov' && length <= mostIndex) {
      return new DataView(await file.slice(place + start, place + length).arrayBuffer());
    }
    place += length;
  }
  return undefined;
}
