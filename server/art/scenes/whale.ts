/*
 * Draws a whale as SVG in coordinates of its own, with two sine waves of `second` moving the fins,
 * the tail and the whole body. The markup is then placed in the picture and handed to `relief`,
 * which gives it light and depth.
 */
import type { Picture, Size } from '../kit/picture.ts';
import { type ReliefLight, relief } from '../kit/relief.ts';

export interface Swim {
  /** The middle of the whale, in shares of the picture, and its length in widths. */
  x: number;
  y: number;
  long: number;
  second: number;
  colors?: readonly [back: string, belly: string, line: string];
  lean?: number;
}

/** A whale that swims to the right; its tail and fins beat with the seconds. */
export function whale(size: Size, swim: Swim, light: ReliefLight): Promise<Picture> {
  const { width, height } = size;
  const { x, y, long, second, lean = 0 } = swim;
  const [back, belly, line] = swim.colors ?? ['#4a6a9a', '#dfe6f0', '#24365a'];
  // One beat takes about 2.9 seconds.
  const beat = Math.sin(second * 2.2);
  // Follows `beat` by 0.9 radians, about 0.4 seconds, so the tail and the tilt trail behind the
  // fins.
  const late = Math.sin(second * 2.2 - 0.9);
  // Treats the drawing as 620 units long: `long` 0.5 in a picture 1240 wide gives a scale of 1.
  const unit = (long * width) / 620;
  const grooves = [0, 1, 2, 3, 4, 5]
    .map(
      (row) =>
        `M${548 - row * 12} ${184 + row * 7}C${470 - row * 8} ${214 + row * 5} 380 ${216 + row * 5} ${300 + row * 8} ${208 + row * 4}`,
    )
    .join('');
  // Later shapes cover earlier ones: the tail and one fin lie behind the body, the other fin
  // before it. Only the outer points of the fins move, and the tail turns about its root, so they
  // stay attached.
  const body = `
    <g transform="rotate(${-14 * late} 96 166)"><path d="M96 158C60 140 26 104 -6 92C-18 122 2 154 40 168C2 184 -16 214 -8 246C28 236 62 196 98 178Z" fill="${back}"/></g>
    <path d="M330 224C300 262 ${276 + 10 * beat} ${300 + 22 * beat} ${236 + 8 * beat} ${312 + 30 * beat}C${232 + 8 * beat} 280 262 236 296 214Z" fill="${back}"/>
    <path d="M84 168C160 128 240 74 360 66C470 60 556 92 574 146C584 188 544 222 474 232C360 246 200 232 84 176Z" fill="${back}"/>
    <path d="M575 158C568 204 520 228 464 233C370 243 270 236 196 214C300 214 470 208 575 158Z" fill="${belly}"/>
    <path d="${grooves}" stroke="${line}" stroke-opacity=".35" stroke-width="3" fill="none"/>
    <path d="M575 158C540 178 500 186 462 182" stroke="${line}" stroke-width="4.5" fill="none" stroke-linecap="round"/>
    <circle cx="478" cy="160" r="8.5" fill="${line}"/><circle cx="481" cy="157" r="2.6" fill="#fff"/>
    <path d="M420 216C400 262 ${372 - 12 * beat} ${308 - 26 * beat} ${326 - 10 * beat} ${330 - 36 * beat}C${320 - 10 * beat} 290 348 242 386 216Z" fill="${back}"/>
    <g fill="#ffffff" fill-opacity=".28"><circle cx="330" cy="94" r="6"/><circle cx="352" cy="84" r="4"/><circle cx="300" cy="108" r="5"/><circle cx="396" cy="90" r="5"/><circle cx="268" cy="128" r="4"/></g>`;
  // Transforms apply from right to left: the middle goes to the origin first, so scaling and
  // tilting happen around it.
  const put = `<g transform="translate(${x * width} ${(y + 0.008 * beat) * height}) rotate(${lean + 2 * late}) scale(${unit}) translate(-290 -160)">${body}</g>`;
  return relief(put, size, light, { depth: 1.5 });
}
