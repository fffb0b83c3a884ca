export function greatestCommonDivisor(a: number, b: number): number {
  return b === 0 ? a : greatestCommonDivisor(b, a % b);
}

export const clamp = (value: number, low: number, high: number): number => Math.min(Math.max(value, low), high);

/** The next lower multiple of a step. */
export const floorTo = (step: number, length: number): number => Math.floor(length / step) * step;

/** Reads a number without a fraction; gives nothing when the text is anything else. */
export const wholeNumber = (text: string | undefined): number | undefined =>
  text !== undefined && /^\s*[+-]?\d+\s*$/.test(text) ? Number(text) : undefined;

/** A large count with three digits, in the way of a locale: 12345 is "12.3K". */
export function formatCompactCount(count: number, locale: string): string {
  if (count < 1000) return String(count);
  const [unit, suffix] =
    count < 1e6 ? ([1e3, 'K'] as const) : count < 1e9 ? ([1e6, 'M'] as const) : ([1e9, 'B'] as const);
  const part = count / unit;
  const digits = part < 10 ? 2 : part < 100 ? 1 : 0;
  const format = new Intl.NumberFormat(locale, { minimumFractionDigits: digits, maximumFractionDigits: digits });
  return (digits ? format.format(part) : String(Math.trunc(part))) + suffix;
}
