import type { Cloth } from './drawn.ts';

const shape = (path: string, fill: string, line: string) =>
  `<path d="${path}" fill="${fill}" stroke="${line}" stroke-width="8" stroke-linejoin="round"/>`;

/** What people wear on their heads, in the head's own units. */
export const hats = {
  fedora: (c: Cloth) =>
    shape(
      'M236 300C226 170 270 60 360 44C420 34 440 74 500 70C560 66 600 36 650 66C720 110 742 210 744 290Z',
      c.main,
      c.line,
    ) +
    shape('M232 300C230 270 230 245 234 222C390 262 600 256 738 210C743 236 745 262 744 290Z', c.second, c.line) +
    shape(
      'M120 352C160 290 240 268 330 270C470 296 610 284 730 244C800 246 850 268 872 300C800 306 740 326 660 342C500 374 300 376 220 366C180 362 150 360 120 352Z',
      c.main,
      c.line,
    ),
  crown: (c: Cloth) =>
    shape(
      'M280 220L252 40L350 130L410 -10L488 110L570 -14L624 124L724 26L700 212C580 250 400 256 280 220Z',
      c.accent,
      c.line,
    ) +
    `<circle cx="410" cy="176" r="17" fill="#c22f4a"/><circle cx="492" cy="180" r="20" fill="#2f7fc2"/><circle cx="576" cy="172" r="17" fill="#c22f4a"/>`,
  beanie: (c: Cloth) =>
    shape('M222 330C196 150 330 64 490 66C650 68 760 150 744 316Z', c.main, c.line) +
    shape(
      'M206 330C196 290 200 262 214 250C380 280 600 272 752 236C768 262 768 296 758 322C600 362 380 364 206 330Z',
      c.second,
      c.line,
    ),
  phones: (c: Cloth) =>
    `<path d="M262 500C200 60 760 40 742 420" fill="none" stroke="${c.line}" stroke-width="52"/><path d="M262 500C200 60 760 40 742 420" fill="none" stroke="${c.main}" stroke-width="36"/>` +
    shape('M196 470C190 420 240 410 280 420C310 430 322 600 300 640C270 660 210 650 200 610Z', c.accent, c.line),
  band: (c: Cloth) => shape('M218 330C360 352 600 346 738 300L740 350C600 398 350 404 222 384Z', c.main, c.line),
} satisfies Record<string, (c: Cloth) => string>;

export type HatName = keyof typeof hats;
