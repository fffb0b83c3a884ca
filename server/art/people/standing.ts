/*
 * Builds a small full-length figure as a single `front` string, with no `back`. Limbs are given
 * for the left side only and mirrored, while trousers and shirt are drawn whole.
 */
import type { Cloth, Drawn } from './drawn.ts';

/** A whole small figure in a shirt and trousers, from the neck down to the shoes at about 490, 2190. */
export function standing({ main, second, accent, skin, line }: Cloth): Drawn {
  const shape = (d: string, fill: string) =>
    `<path d="${d}" fill="${fill}" stroke="${line}" stroke-width="7" stroke-linejoin="round" stroke-linecap="round"/>`;
  // The matrix maps x to 976 - x, a mirror about 488: a shoe tip at 270 reappears at 706.
  const both = (d: string, fill: string) =>
    `${shape(d, fill)}<g transform="matrix(-1 0 0 1 976 0)">${shape(d, fill)}</g>`;
  // Clothes overlap the parts before them: the trousers end at 2090 over shoes that start at 2060,
  // and the sleeves cover the wrists.
  return {
    front: [
      both('M352 2060C350 2110 286 2130 270 2172C264 2194 276 2204 300 2204H470V2060Z', accent),
      shape('M312 1400C300 1600 330 1850 338 2090H474L486 1610L502 2090H638C646 1850 676 1600 664 1400Z', second),
      both('M186 1330C160 1360 158 1420 186 1450C214 1462 244 1440 246 1400L250 1330Z', skin),
      both('M318 866C240 880 196 930 186 1030L160 1340C186 1362 236 1364 262 1346L306 1080Z', main),
      shape(
        'M292 838C350 950 626 950 684 838C706 862 724 900 722 960L690 1200C684 1300 690 1380 694 1440C600 1466 376 1466 282 1440C286 1380 292 1300 286 1200L254 960C252 900 270 862 292 838Z',
        main,
      ),
      `<path d="M280 856C340 978 636 978 696 856M488 1640V1500" fill="none" stroke="${line}" stroke-width="6" stroke-linecap="round"/>`,
    ].join(''),
  };
}
