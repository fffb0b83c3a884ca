export function greatestCommonDivisor(a: number, b: number): number {
  return b === 0 ? a : greatestCommonDivisor(b, a % b);
}

export const clamp = (value: number, low: number, high: number): number => Math.min(Math.max(value, low), high);

/** Reads a number without a fraction; gives nothing when the text is anything else. */
export const wholeNumber = (text: string | undefined): number | undefined =>
  text !== undefined && /^\s*[+-]?\d+\s*$/.test(text) ? Number(text) : undefined;

/**
 * A count as people read it: 999, 1,000.
 * @public
 */
export const formatCount = (count: number): string => count.toLocaleString('en-US');
