import { blur } from '../../../server/art/kit/blur.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';

/** Letters as single strokes on a field of 4 by 6, like bent glass tubes. */
const tubes: Record<string, string> = {
  R: 'M0 6V0H3Q4 0 4 1.5T3 3H0M2 3L4 6',
  E: 'M4 0H0V6H4M0 3H3',
  T: 'M0 0H4M2 0V6',
  O: 'M2 0Q4 0 4 3T2 6Q0 6 0 3T2 0',
  W: 'M0 0L1 6L2 2L3 6L4 0',
  A: 'M0 6L2 0L4 6M.8 4H3.2',
  V: 'M0 0L2 6L4 0',
};

/** A word in neon on a transparent ground. */
export async function neonSign(
  size: Size,
  lines: readonly (readonly [text: string, color: string])[],
): Promise<Picture> {
  const rows = lines.map(([text, stroke], row) => {
    const wide = text.length * 5.4 - 1.4;
    const letters = [...text]
      .map((letter, at) => `<path d="${tubes[letter]}" transform="translate(${at * 5.4 - wide / 2} ${row * 8.6})"/>`)
      .join('');
    return { stroke, letters };
  });
  const draw = (width: number, tint?: string) =>
    Picture.fromSvg(
      `<g fill="none" stroke-linecap="round" stroke-linejoin="round" stroke-width="${width}">${rows.map(({ stroke, letters }) => `<g stroke="${tint ?? stroke}">${letters}</g>`).join('')}</g>`,
      size,
      `-16 -3 32 ${lines.length * 8.6 + 3.4}`,
    );
  const glow = blur(await draw(1.5), size.width * 0.02);
  return glow.over(await draw(0.95)).over(await draw(0.36, '#ffffff'));
}
