interface Node {
  readonly next: Map<number, Node>;
  isEnd: boolean;
}

export interface WordMatch {
  word: string;
  /** Where it begins in the text. */
  start: number;
}

const newNode = (): Node => ({ next: new Map(), isEnd: false });

/** Finds any of many words in a text, in one walk through it. */
export class WordTrie {
  readonly #root = newNode();

  constructor(words: Iterable<string>) {
    for (const word of words) {
      if (word) this.#add(word);
    }
  }

  #add(word: string): void {
    let node = this.#root;
    for (const char of word) {
      const code = char.codePointAt(0) as number;
      let next = node.next.get(code);
      if (!next) {
        next = newNode();
        node.next.set(code, next);
      }
      node = next;
    }
    node.isEnd = true;
  }

  /** The words in a text, none overlapping another; of those that begin at one place the longest or the shortest. */
  *find(text: string, length: 'longest' | 'shortest'): Generator<WordMatch, void> {
    for (let start = 0; start < text.length; ) {
      const end = this.#endOfWord(text, start, length === 'shortest');
      if (end !== undefined) yield { word: text.slice(start, end), start };
      start = end ?? start + widthAt(text, start);
    }
  }

  #endOfWord(text: string, start: number, isFirstEnough: boolean): number | undefined {
    let node = this.#root;
    let found: number | undefined;
    for (let at = start; at < text.length; ) {
      const code = text.codePointAt(at) as number;
      const next = node.next.get(code);
      if (!next) break;
      node = next;
      at += code > 0xffff ? 2 : 1;
      if (!node.isEnd) continue;
      found = at;
      if (isFirstEnough) break;
    }
    return found;
  }
}

const widthAt = (text: string, index: number) => ((text.codePointAt(index) as number) > 0xffff ? 2 : 1);
