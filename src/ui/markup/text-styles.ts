import type { CSSProperties } from 'react';
import { wholeNumber } from '../../common/numbers';
import { type Attributes, read, readColor, readNumber, readWord } from './attributes';

const lines = { none: 'none', del: 'line-through', underline: 'underline', overline: 'overline' };
const lineStyles = { double: 'double', dashed: 'dashed', dotted: 'dotted', solid: 'solid', wavy: 'wavy' } as const;
const fontStyles = { normal: 'normal', italic: 'italic' };
const weights = { bold: 700, normal: 400 };

/** The nearest of the nine weights, on a scale from 0 to 900: 400 is the fifth of them, 500. */
const toFontWeight = (weight: number): number => 100 * (Math.min(8, Math.max(0, Math.round((8 * weight) / 900))) + 1);

/** `names` are those of the tag itself, for its short form: "<weight=700>". */
function weightStyle(attributes: Attributes, names: readonly string[], usual?: number): CSSProperties {
  const weight = read(attributes, [...names, 'weight'], wholeNumber) ?? usual;
  const named = read(attributes, [...names, 'weight'], readWord(weights));
  return { fontWeight: weight === undefined ? named : toFontWeight(weight) };
}

function lineStyle(attributes: Attributes, names: readonly string[], usual?: keyof typeof lines): CSSProperties {
  const bare = Object.keys(lines).find((word) => attributes.has(word)) ?? usual ?? '';
  return {
    textDecorationLine: read(attributes, [...names, 'decor'], readWord(lines)) ?? readWord(lines)(bare),
    textDecorationStyle: read(attributes, ['style'], readWord(lineStyles)),
    textDecorationColor: read(attributes, ['color'], readColor),
    textDecorationThickness: read(attributes, ['thickness'], readNumber),
  };
}

function fullStyle(attributes: Attributes, usual?: 'italic'): CSSProperties {
  return {
    color: read(attributes, ['color'], readColor),
    backgroundColor: read(attributes, ['background'], readColor),
    fontSize: read(attributes, ['size'], readNumber),
    fontFamily: attributes.get('font-family') || undefined,
    ...weightStyle(attributes, []),
    fontStyle: read(attributes, ['font-style'], readWord(fontStyles)) ?? usual,
    lineHeight: read(attributes, ['height'], readNumber),
    textDecorationLine: read(attributes, ['decor'], readWord(lines)),
    textDecorationStyle: read(attributes, ['decor-style'], readWord(lineStyles)),
    textDecorationColor: read(attributes, ['decor-color'], readColor),
    textDecorationThickness: read(attributes, ['thickness'], readNumber),
  };
}

const bold = (attributes: Attributes) => weightStyle(attributes, ['b', 'bold', 'strong'], 700);
const underlined = (attributes: Attributes) => lineStyle(attributes, ['u', 'ins'], 'underline');

/** The tags that change how their words look. */
export const textStyles = new Map<string, (attributes: Attributes) => CSSProperties>([
  ['style', (attributes) => fullStyle(attributes)],
  ['font-style', (attributes) => fullStyle(attributes)],
  ['i', (attributes) => fullStyle(attributes, 'italic')],
  ['weight', (attributes) => weightStyle(attributes, [])],
  ['b', bold],
  ['bold', bold],
  ['strong', bold],
  ['text-decor', (attributes) => lineStyle(attributes, ['text-decor'])],
  ['del', (attributes) => lineStyle(attributes, ['del'], 'del')],
  ['u', underlined],
  ['ins', underlined],
  ['color', (attributes) => ({ color: read(attributes, ['color'], readColor) })],
  ['size', (attributes) => ({ fontSize: read(attributes, ['size'], readNumber) })],
]);

/** The inner style wins where it says something. */
export function mergeStyles(outer: CSSProperties, inner: CSSProperties): CSSProperties {
  const said = Object.entries(inner).filter(([, value]) => value !== undefined);
  return { ...outer, ...Object.fromEntries(said) };
}
