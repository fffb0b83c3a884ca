export function greatestCommonDivisor(a: number, b: number): number {
  return b === 0 ? a : greatestCommonDivisor(b, a % b);
}

export const clamp = (value: number, low: number, high: number): number => Math.min(Math.max(value, low), high);
