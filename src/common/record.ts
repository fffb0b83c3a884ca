/** Reads a value that came from outside. */
export interface Reader<T> {
  read(value: unknown): T;
}

/** Also writes it back in the same form. */
export interface Codec<T> extends Reader<T> {
  write(value: T): unknown;
}

/** Says which field of which record was wrong, and how. */
export class RecordError extends Error {
  override readonly name = 'RecordError';
  readonly problem: string;

  constructor(
    readonly path: string,
    problem: string,
  ) {
    super(path ? `${path}: ${problem}` : problem);
    this.problem = problem;
  }
}

function fail(expected: string, value: unknown): never {
  const found = value === null ? 'null' : Array.isArray(value) ? 'a list' : typeof value;
  throw new RecordError('', value === undefined ? `${expected} is missing` : `${expected} expected, found ${found}`);
}

/** The error that came from further inside, with the place in front. */
function placed(place: string, error: unknown): RecordError {
  if (!(error instanceof RecordError)) return new RecordError(place, String((error as Error)?.message ?? error));
  const separator = error.path === '' || error.path.startsWith('[') ? '' : '.';
  return new RecordError(`${place}${separator}${error.path}`, error.problem);
}

function plain<T>(expected: string, isRight: (value: unknown) => value is T): Codec<T> {
  return { read: (value) => (isRight(value) ? value : fail(expected, value)), write: (value) => value };
}

export const text = plain('a text', (value) => typeof value === 'string');
export const bool = plain('a truth value', (value) => typeof value === 'boolean');
export const real = plain('a number', (value) => typeof value === 'number');
/** A whole number; a fraction is cut off. */
export const int: Codec<number> = { read: (value) => Math.trunc(real.read(value)), write: (value) => value };
export const json: Codec<unknown> = { read: (value) => value, write: (value) => value };

export function listOf<T>(item: Codec<T>): Codec<T[]> {
  return {
    read(value) {
      if (!Array.isArray(value)) fail('a list', value);
      return value.map((element, index) => {
        try {
          return item.read(element);
        } catch (error) {
          throw placed(`[${index}]`, error);
        }
      });
    },
    write: (values) => values.map(item.write),
  };
}

/** One of the names that stand on the wire for the members of a type. */
export function oneOf<const T extends string>(...names: readonly T[]): Codec<T> {
  return {
    read(value) {
      const known = names.find((name) => name === value);
      if (known !== undefined) return known;
      throw new RecordError('', `\`${value}\` is not one of the supported values: ${names.join(', ')}`);
    },
    write: (value) => value,
  };
}

/** A value that is written in one form and used in another. */
export function converted<T>(read: (value: unknown) => T, write: (value: T) => unknown): Codec<T> {
  return { read, write };
}

/** A truth value that a table keeps as 1 or 0. */
export const flag = converted<boolean>((value) => value === true || Number(value) >= 1, Number);

/** A value that stands as JSON within a text. */
export function jsonText<T>(inner: Codec<T>): Codec<T> {
  return converted(
    (value) => inner.read(JSON.parse(text.read(value))),
    (value) => JSON.stringify(inner.write(value)),
  );
}

/** Texts by their names. Numbers count as their decimal text; what else is there is left out. */
export const textMap = converted(
  (value): Readonly<Record<string, string>> => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) fail('an object', value);
    const known = Object.entries(value as object).filter(([, part]) => ['string', 'number'].includes(typeof part));
    return Object.fromEntries(known.map(([name, part]) => [name, String(part)]));
  },
  (value) => value,
);

export interface Field<T> {
  readonly key: string;
  readonly codec: Codec<T>;
  readonly isRequired: boolean;
  readonly fallback?: T;
}

/** A field that must be there. */
export const required = <T>(key: string, codec: Codec<T>): Field<T> => ({ key, codec, isRequired: true });

/** A field that may be absent or null; it then has the fallback's value. */
export function optional<T>(key: string, codec: Codec<T>): Field<T | undefined>;
export function optional<T>(key: string, codec: Codec<T>, fallback: T): Field<T>;
export function optional<T>(key: string, codec: Codec<T>, fallback?: T): Field<T | undefined> {
  return { key, codec: codec as Codec<T | undefined>, isRequired: false, fallback };
}

// biome-ignore lint/suspicious/noExplicitAny: a record has fields of any type
type Fields = Record<string, Field<any>>;
type ValueOf<F extends Fields> = { [Name in keyof F]: F[Name] extends Field<infer T> ? T : never };
export type Infer<C> = C extends Codec<infer T> ? T : never;

/** A record of a JSON object: names of our own on this side, the exact keys on the other. Unknown keys do no harm. */
export function record<F extends Fields>(fields: F): Codec<ValueOf<F>> {
  const entries = Object.entries(fields);
  return {
    read(value) {
      if (typeof value !== 'object' || value === null || Array.isArray(value)) fail('an object', value);
      const source = value as Record<string, unknown>;
      const read: Record<string, unknown> = {};
      for (const [name, { key, codec, isRequired, fallback }] of entries) {
        const isAbsent = source[key] === undefined || source[key] === null;
        try {
          read[name] = isAbsent && !isRequired ? fallback : codec.read(source[key]);
        } catch (error) {
          throw placed(key, error);
        }
      }
      return read as ValueOf<F>;
    },
    write: (value) =>
      Object.fromEntries(
        entries.map(([name, { key, codec }]) => [key, value[name] === undefined ? null : codec.write(value[name])]),
      ),
  };
}
