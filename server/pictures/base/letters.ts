import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { Font } from 'fontkit';

const require = createRequire(import.meta.url);

const packages = join(import.meta.dirname, '../../../node_modules/@fontsource-variable');

/** Those who write it expect its signs in their own form, and some exist in one of the typefaces only. */
const asian: Readonly<Record<string, string>> = {
  zh: 'noto-sans-sc',
  'zh-Hant': 'noto-sans-tc',
  ja: 'noto-sans-jp',
  ko: 'noto-sans-kr',
};

/** A typeface comes in pieces, each with some of its letters. */
interface Piece {
  file: string;
  ranges: readonly (readonly [from: number, to: number])[];
}

function piecesOf(typeface: string): Piece[] {
  const ranges: Record<string, string> = JSON.parse(readFileSync(join(packages, typeface, 'unicode.json'), 'utf8'));
  return Object.entries(ranges).map(([name, list]) => ({
    file: join(packages, typeface, 'files', `${typeface}-${name.replaceAll(/[[\]]/g, '')}-wght-normal.woff2`),
    ranges: list.split(',').map((range) => {
      const [from = 0, to = from] = range
        .slice(2)
        .split('-')
        .map((end) => Number.parseInt(end, 16));
      return [from, to];
    }),
  }));
}

const known = new Map<string, unknown>();
function once<T>(name: string, make: () => T): T {
  if (!known.has(name)) known.set(name, make());
  return known.get(name) as T;
}

/** Whoever only starts the server needs no fonts. */
const fontkit = () => once('fontkit', () => require('fontkit') as typeof import('fontkit'));
const fontOf = (file: string, weight: number) =>
  once(`${file} ${weight}`, () => (fontkit().create(readFileSync(file)) as Font).getVariation({ wght: weight }));

function fontWith(letter: string, typefaces: readonly string[], weight: number): Font | undefined {
  const code = letter.codePointAt(0) as number;
  for (const typeface of typefaces)
    for (const { file, ranges } of once(typeface, () => piecesOf(typeface))) {
      if (!ranges.some(([from, to]) => code >= from && code <= to)) continue;
      const font = fontOf(file, weight);
      if (font.hasGlyphForCodePoint(code)) return font;
    }
  return undefined;
}

function typefacesFor(text: string, language = '', isByHand = false): string[] {
  const written = /[\u3040-\u30ff]/.test(text) ? 'ja' : /[\uac00-\ud7af]/.test(text) ? 'ko' : language;
  return [
    ...new Set([
      isByHand ? 'dancing-script' : 'figtree',
      'figtree',
      'noto-sans-thai',
      asian[written] ?? 'noto-sans-sc',
      ...Object.values(asian),
    ]),
  ];
}

/** Marks belong to the letter before them. */
const letters = new Intl.Segmenter('th', { granularity: 'grapheme' });

/** Pieces of a text that one font has all letters of; letters that none has stand by themselves. */
function runsOf(text: string, weight: number, language?: string, isByHand?: boolean) {
  const typefaces = typefacesFor(text, language, isByHand);
  const runs: { text: string; font: Font | undefined }[] = [];
  for (const { segment } of letters.segment(text.normalize('NFC'))) {
    const last = runs.at(-1);
    const font = fontWith(segment, typefaces, weight);
    if (last && last.font === font) last.text += segment;
    else runs.push({ text: segment, font });
  }
  return runs;
}

/** Letters that can't be drawn in any typeface here. */
export const missingIn = (text: string): string =>
  runsOf(text, 400)
    .filter(({ font }) => !font)
    .map((run) => run.text)
    .join('');

interface Setting {
  weight?: number | undefined;
  /** Between the letters, in pixels. */
  spacing?: number | undefined;
  /** Of whoever reads it. */
  language?: string | undefined;
  /** As if written with a brush, where the letters are Latin ones. */
  isByHand?: boolean | undefined;
}

/**
 * The shapes of a line of text, for an SVG: it begins at 0, on the base line. The fonts come with the app, since a machine may
 * have none that fits.
 */
export function lettered(
  text: string,
  tall: number,
  { weight = 400, spacing = 0, language, isByHand }: Setting = {},
): { path: string; width: number } {
  let [path, width] = ['', 0];
  for (const { text: run, font } of runsOf(text, weight, language, isByHand)) {
    if (!font) continue;
    const scale = tall / font.unitsPerEm;
    const { glyphs, positions } = font.layout(run);
    for (const [at, { xAdvance, xOffset, yOffset }] of positions.entries()) {
      const [x, y] = [width + xOffset * scale, -yOffset * scale];
      path += glyphs[at]?.path.transform(scale, 0, 0, -scale, x, y).toSVG() ?? '';
      width += xAdvance * scale + spacing;
    }
  }
  return { path, width: Math.max(0, width - spacing) };
}
