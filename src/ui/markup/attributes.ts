import { parseHexColor } from '../hex-color';

/** What tags may say: how each kind of value is read. One that can't be read counts as not given. */
export type Attributes = ReadonlyMap<string, string>;

const colorNames = new Set(
  'black silver gray white maroon red purple fuchsia green lime olive yellow navy blue teal aqua'.split(' '),
);

export const readColor = (value: string): string | undefined => (colorNames.has(value) ? value : parseHexColor(value));

export function readNumber(value: string): number | undefined {
  const number = Number(value);
  return value.trim() && Number.isFinite(number) ? number : undefined;
}

export const readWord =
  <Word>(words: Record<string, Word>) =>
  (value: string): Word | undefined =>
    Object.hasOwn(words, value) ? words[value] : undefined;

/** Reads the first of the named attributes that holds such a value. */
export function read<T>(
  attributes: Attributes,
  names: readonly string[],
  reader: (value: string) => T | undefined,
): T | undefined {
  for (const name of names) {
    const value = reader(attributes.get(name) ?? '');
    if (value !== undefined) return value;
  }
  return undefined;
}

/** Reads values between commas and leaves out those that aren't any. */
export function readList<T>(attributes: Attributes, name: string, reader: (value: string) => T | undefined): T[] {
  const pieces = (attributes.get(name) ?? '').split(/\s*,[\s,]*/);
  return pieces.map(reader).filter((value) => value !== undefined);
}
