/** How one query parameter is written in a location and read from it. */
export interface QueryType<T> {
  read(text: string | undefined, name: string): T;
  write(value: T): string | undefined;
}

function required<T>(parse: (text: string) => T): QueryType<T> {
  return {
    read(text, name) {
      if (text === undefined) throw new Error(`The location lacks "${name}".`);
      return parse(text);
    },
    write: String,
  };
}

function parseNumber(text: string): number {
  const value = Number(text);
  if (text.trim() === '' || Number.isNaN(value)) throw new Error(`Invalid number "${text}".`);
  return value;
}

function parseBool(text: string): boolean {
  if (text === 'true' || text === 'false') return text === 'true';
  throw new Error(`Cannot convert "${text}" into a bool.`);
}

export const text = required((value) => value);
export const real = required(parseNumber);
export const int = required((value) => {
  const whole = parseNumber(value);
  if (!Number.isInteger(whole)) throw new Error(`Invalid whole number "${value}".`);
  return whole;
});
export const bool = required(parseBool);

export function oneOf<const T extends string>(names: readonly T[]): QueryType<T> {
  return required((value) => {
    const found = names.find((name) => name === value);
    if (!found) throw new Error(`"${value}" is none of ${names.join(', ')}.`);
    return found;
  });
}

type Optional<T> = QueryType<T> & { isOptional: true };

/** A parameter that may be missing; then it has the fallback's value. */
export function optional<T>(type: QueryType<T>): Optional<T | undefined>;
export function optional<T>(type: QueryType<T>, fallback: T): Optional<T>;
export function optional<T>(type: QueryType<T>, fallback?: T): Optional<T | undefined> {
  return {
    isOptional: true,
    read: (value, name) => (value === undefined ? fallback : type.read(value, name)),
    write: (value) => (value === undefined ? undefined : type.write(value)),
  };
}
