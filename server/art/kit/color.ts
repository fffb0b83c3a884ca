/** A color in linear light; values above 1 glow. */
export type Color = readonly [red: number, green: number, blue: number];

const toLinear = (value: number) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);
export const toScreen = (value: number) => (value <= 0.0031308 ? value * 12.92 : 1.055 * value ** (1 / 2.4) - 0.055);

const fine = 65535;
const bytes = Uint8ClampedArray.from({ length: fine + 1 }, (_, at) => 255 * toScreen(at / fine));
/** Light from 0 to 1 as a byte for the screen. */
export const byteOf = (light: number): number => bytes[Math.round(clamp(light) * fine)] as number;

/** `toLinear` for the 256 values of a byte. */
export const linearOfByte = Float32Array.from({ length: 256 }, (_, byte) => toLinear(byte / 255));

/** Reads "#f80" or "#ff8800". */
export function color(hex: string, strength = 1): Color {
  const digits = hex.length === 4 ? [...hex.slice(1)].map((digit) => digit + digit).join('') : hex.slice(1);
  const part = (at: number) => toLinear(Number.parseInt(digits.slice(at, at + 2), 16) / 255) * strength;
  return [part(0), part(2), part(4)];
}

export const mix = (a: Color, b: Color, share: number): Color => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];
export const scale = (a: Color, by: number): Color => [a[0] * by, a[1] * by, a[2] * by];
export const plus = (a: Color, b: Color): Color => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const times = (a: Color, b: Color): Color => [a[0] * b[0], a[1] * b[1], a[2] * b[2]];

/** The color at a place between 0 and 1 of a row of colors, each with its place. */
export function gradient(stops: readonly (readonly [place: number, color: Color])[], at: number): Color {
  let previous = stops[0];
  for (const stop of stops) {
    if (at <= stop[0] && previous) {
      const width = stop[0] - previous[0];
      return width <= 0 ? stop[1] : mix(previous[1], stop[1], Math.max(0, (at - previous[0]) / width));
    }
    previous = stop;
  }
  return previous?.[1] ?? [0, 0, 0];
}

export const clamp = (value: number, low = 0, high = 1) => Math.max(low, Math.min(high, value));
export function smooth(from: number, to: number, value: number): number {
  const share = clamp((value - from) / (to - from));
  return share * share * (3 - 2 * share);
}
