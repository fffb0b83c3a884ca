import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { colorOf } from '../../words/colors.ts';
import type { Spot, Writing } from '../../words/writing.ts';
import type { Face } from '../base/faces.ts';
import { lettered, missingIn } from '../base/letters.ts';
import { type Area, crop, drawnMask, type Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown, typical } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import { ofHex } from '../tools/colours.ts';

const [printed, written] = [800, 700];
/** Longer texts are easier to read in print, and so are names in capitals. */
const mostByHand = 42;
const isByHand = (text: string) =>
  text.length <= mostByHand && /^[\p{Script=Latin}\p{M}\p{P}\p{N}\s+&]+$/u.test(text) && /\p{Ll}{2}/u.test(text);
/** From one line to the next, in heights of the letters. */
const leading = 1.08;
/** In shares of the photo: how wide a text may be, how tall its letters are at most, and at least. */
const [widest, largest, smallest] = [0.84, 0.16, 0.018];
/** How much lighter or darker than what lies behind them letters have to be. */
const contrast = 0.46;

const handOf = (text: string, language?: string) =>
  isByHand(text) ? { weight: written, language, isByHand: true } : { weight: printed, language };

interface Block {
  lines: string[];
  /** How tall the letters are, in pixels. */
  tall: number;
}

/** Where a text may be broken: between words, also those of scripts without spaces. */
function wordsOf(text: string): string[] {
  const joined = /[\u0e00-\u0e7f\u3040-\u30ff\u3400-\u9fff]/.test(text);
  if (!joined) return text.split(/(?<=\s)/);
  const words: string[] = [];
  for (const { segment, isWordLike } of new Intl.Segmenter('th', { granularity: 'word' }).segment(text))
    if (isWordLike || !words.length) words.push(segment);
    else words[words.length - 1] += segment;
  return words;
}

/** Breaks a text into lines that are as alike in width as its words allow. */
function broken(words: readonly string[], count: number, widthOf: (line: string) => number): string[] {
  const wide = (from: number, to: number) => widthOf(words.slice(from, to).join('').trim());
  /** For each number of words: the widest line of the best way to set them, and where its last line begins. */
  let best = words.map((_, at) => ({ width: wide(0, at + 1), begins: [0] }));
  for (let line = 1; line < count; line++)
    best = words.map((_, at) => {
      let found = { width: Number.POSITIVE_INFINITY, begins: [0] };
      for (let from = line; from <= at; from++) {
        const before = best[from - 1] as typeof found;
        const width = Math.max(before.width, wide(from, at + 1));
        if (width < found.width) found = { width, begins: [...before.begins, from] };
      }
      return found;
    });
  const { begins } = best.at(-1) as (typeof best)[0];
  return begins.map((from, at) =>
    words
      .slice(from, begins[at + 1])
      .join('')
      .trim(),
  );
}

/** Sets a text as large as it fits into a room. */
function set(text: string, room: Size, mostTall: number, language?: string): Block {
  const words = wordsOf(text);
  const known = new Map<string, number>();
  const widthOf = (line: string) => {
    const width = known.get(line) ?? lettered(line, 100, handOf(text, language)).width / 100;
    known.set(line, width);
    return width;
  };
  let best: Block = { lines: [text], tall: 0 };
  for (let count = 1; count <= Math.min(words.length, 6); count++) {
    const lines = broken(words, count, widthOf);
    const tall = Math.min(
      mostTall,
      room.width / Math.max(...lines.map(widthOf)),
      room.height / ((count - 1) * leading + 1),
    );
    // Fewer lines read better than slightly larger letters.
    if (tall > best.tall * 1.12) best = { lines, tall };
  }
  return best;
}

/** How far heads and chins reach down from the upper edge, and the free room above and below them. */
function roomAround(faces: readonly Face[], height: number): Record<'top' | 'bottom', number> {
  const tops = faces.map(({ top, bottom }) => top - (bottom - top) * 0.45);
  const ends = faces.map(({ top, bottom }) => bottom + (bottom - top) * 0.12);
  return { top: Math.min(height, ...tops), bottom: height - Math.max(0, ...ends) };
}

/** Nearly white or nearly black, with a touch of the photo's own colour. */
function inkFor(photo: Photo, isLight: boolean): Seen {
  const some: Seen[] = [];
  const step = 3 * Math.ceil(photo.data.length / 3 / 4000);
  for (let at = 0; at < photo.data.length; at += step) some.push(seen(photo.data, at));
  const [, red, yellow] = typical(some, 6).reduce((a, b) => (Math.hypot(b[1], b[2]) > Math.hypot(a[1], a[2]) ? b : a));
  const most = Math.max(0.001, Math.hypot(red, yellow));
  const share = Math.min(most, isLight ? 0.022 : 0.07) / most;
  return [isLight ? 0.98 : 0.27, red * share, yellow * share];
}

/** Writes on a photo, where no face is, in letters that can be read there. */
export async function withWriting(
  photo: Photo,
  faces: readonly Face[],
  { text, spot, color }: Writing,
  language?: string,
): Promise<Photo> {
  const { width: w, height: h } = photo;
  const words = text
    .replaceAll(/\p{Extended_Pictographic}[\u{1f3fb}-\u{1f3ff}\ufe0f\u200d]*/gu, '')
    .replaceAll(/\s+/g, ' ')
    .trim();
  const missing = missingIn(words);
  if (!words || missing) throw new Refusal('These letters are not known here:', missing || text);
  const free = roomAround(faces, h);
  // Above heads nobody is written over; in the middle there may be a face.
  const isMiddleFree = faces.every((face) => face.bottom < h * 0.4 || face.top > h * 0.6);
  const wanted = spot === 'middle' && !isMiddleFree ? undefined : spot;
  const place: Spot = wanted ?? (free.top > h * 0.22 && faces.length ? 'top' : 'bottom');
  const margin = Math.min(w, h) * 0.07;
  const high = place === 'middle' ? h * 0.4 : clamp(free[place] - margin, h * 0.13, h * 0.32);
  const { lines, tall } = set(
    words,
    { width: w * widest, height: high },
    Math.min(w, h) * largest * (isByHand(words) ? 1.35 : 1),
    language,
  );
  if (tall < Math.min(w, h) * smallest) throw new Refusal('Choose a shorter text.');

  const block = ((lines.length - 1) * leading + 1) * tall;
  const top = place === 'top' ? margin : place === 'bottom' ? h - margin - block : (h - block) / 2;
  const [from, to] = [Math.max(0, Math.floor(top - tall * 1.6)), Math.min(h, Math.ceil(top + block + tall * 1.6))];
  const area: Area = { left: 0, top: from, width: w, height: to - from };
  const ground = await crop(photo, area);
  const drawn = lines.map((line, at) => {
    const { path, width } = lettered(line, tall, handOf(words, language));
    return `<path transform="translate(${(w - width) / 2} ${top - from + tall * (0.84 + at * leading)})" d="${path}"/>`;
  });
  const letters = await drawnMask(drawn.join(''), area);
  const near = soften(letters, w, area.height, tall * 0.45);

  const behind: number[] = [];
  for (let at = 0; at < near.length; at += 13)
    if ((near[at] as number) > 0.1) behind.push(seen(ground.data, at * 3)[0]);
  behind.sort((a, b) => a - b);
  const share = (part: number) => behind[Math.floor((behind.length - 1) * part)] ?? 0.5;
  const behindMost = share(0.5);
  let ink = color ? ofHex(colorOf[color]) : inkFor(photo, share(0.12) < 0.74);
  const isLight = ink[0] > (color ? behindMost : 0.5);
  if (color) {
    // Gold on white is a deeper gold.
    const short = Math.max(0, contrast * 0.7 - Math.abs(ink[0] - behindMost));
    ink = [clamp(ink[0] + Math.min(0.16, short) * (isLight ? 1 : -1), 0.1, 0.97), ink[1], ink[2]];
  }
  // What lies behind gives way as far as the letters need it.
  const apart = color ? contrast * 0.4 : contrast;
  const worst = share(isLight ? 0.9 : 0.1);
  const most = isLight ? ink[0] - apart : ink[0] + apart;
  const give = clamp(isLight ? (worst - most) / worst : (most - worst) / (1 - worst), 0, 0.7);

  const data = photo.data.slice();
  const shade = soften(letters, w, area.height, tall * 0.06);
  const begin = from * w;
  for (let at = 0; at < letters.length; at++) {
    const veil = give * smooth(0, 0.4, near[at] as number);
    const cover = letters[at] as number;
    const dark = isLight ? 0.3 * Math.min(1, (shade[at] as number) * 1.4) : 0;
    if (veil < 0.004 && cover < 0.004 && dark < 0.004) continue;
    const own = seen(ground.data, at * 3);
    const light = isLight ? own[0] * (1 - veil) * (1 - dark) : own[0] + (1 - own[0]) * veil;
    const below = shown([light, own[1] * (1 - veil * 0.4), own[2] * (1 - veil * 0.4)]);
    const above = cover > 0 ? shown(ink) : below;
    for (let part = 0; part < 3; part++)
      data[(begin + at) * 3 + part] = (below[part] as number) * (1 - cover) + (above[part] as number) * cover;
  }
  return { ...photo, data };
}
