/*
 * Builds SVG markup for clothes on a shared grid: each entry of `outfits` turns a set of colors
 * into a `front` string and, for some, a `back` string as well. The strings are joined shapes, and
 * SVG paints them in the order written, so later pieces cover the edges of earlier ones and the
 * order of the terms matters. Many garments close their own neckline with the common `body`
 * outline and add the common `arms` lines. The helpers keep no state, and the fur draws its
 * randomness from a fixed seed.
 */
import { seeded } from '../kit/random.ts';
import type { Cloth, Drawn } from './drawn.ts';
import { standing } from './standing.ts';

/**
 * Starts with a curve instead of a move, so it only works inside a path whose pen already stands
 * at the right of the neck, 662 845. It runs down the right side, along the bottom at 2400 and up
 * the left side back to 318 850. A garment therefore writes just its neckline in front of it and
 * `Z` behind it.
 */
const body =
  'C690 884 762 896 812 926 C872 960 898 1030 912 1120 C932 1260 948 1500 956 2400 L18 2400 C26 1500 38 1260 58 1120 C72 1030 98 958 160 924 C212 896 286 886 318 850';
/**
 * Every piece starts with its own `M`, so the string can be glued to the end of another path, as
 * the shirt does. The pieces are open lines meant for `strokes`; a fill would close each one into
 * a patch.
 */
const arms =
  'M196 1190C206 1320 232 1500 236 2400M776 1186C768 1320 746 1500 742 2400M196 1190C214 1216 236 1232 262 1240M776 1186C760 1212 742 1226 720 1234M84 1420C120 1440 150 1446 182 1440M890 1420C856 1440 828 1444 796 1438';

/**
 * A width of 0 draws no outline, which the skin patches use so that no edge shows where the cloth
 * ends.
 */
const shape = (path: string, fill: string, line: string, width = 7) =>
  `<path d="${path}" fill="${fill}" stroke="${line}" stroke-width="${width}" stroke-linejoin="round" stroke-linecap="round"/>`;
/**
 * `fill="none"` is needed because SVG otherwise fills even an open path with black.
 */
const strokes = (path: string, line: string, width = 6) =>
  `<path d="${path}" fill="none" stroke="${line}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

/** The skin that an open collar or a dress shows. */
const chest = (c: Cloth) =>
  shape(`M318 850 L662 845 ${body} Z`, c.skin, c.skin, 0) +
  strokes('M330 968 C380 986 430 996 470 1000M648 964 C606 984 560 996 526 1000', c.line, 5);

/**
 * Ribs stand 34 apart and `to` is included: `knit(372, 600)` draws seven, at 372, 406 and so on to
 * 576, since 610 is past the end. If `from` is greater than `to`, the path is empty.
 */
const knit = (from: number, to: number) => {
  let path = '';
  for (let x = from; x <= to; x += 34) path += `M${x} 830 C${x - 4} 860 ${x - 2} 890 ${x + 2} 912`;
  return path;
};

export const outfits = {
  standing,

  // The skin patch reaches down to 990 while the neckline dips to 972, so the shirt painted over
  // it leaves no gap. The extra stroke repeats the neckline about 30 lower, as the edge of a
  // collar band.
  tee: (c: Cloth): Drawn => ({
    front:
      shape(`M318 850 L662 845 L640 990 L340 990 Z`, c.skin, c.skin, 0) +
      shape(`M318 850 C350 940 420 972 490 972 C560 972 630 935 662 845 ${body} Z`, c.main, c.line) +
      strokes('M300 868 C338 965 420 1002 492 1002 C566 1002 650 960 684 862', c.line, 6) +
      strokes(arms, c.line),
  }),

  // The collar comes after the body and arms to hide the plain neckline, and the ribs come last
  // because the collar's fill would cover them.
  sweater: (c: Cloth): Drawn => ({
    front:
      shape(`M318 850 C380 940 600 940 662 845 ${body} Z`, c.main, c.line) +
      strokes(arms, c.line) +
      shape(
        'M346 775 C400 815 540 815 602 765 C600 815 622 850 668 868 C640 965 350 980 300 880 C335 860 352 820 346 775 Z',
        c.main,
        c.line,
      ) +
      strokes(knit(372, 600), c.line, 4),
  }),

  // `h1` draws a line one unit long, which the round caps turn into a dot, so the two become
  // buttons. The collar flaps follow the front so that they lie on top of its open V, with the
  // skin from `chest` showing between them.
  shirt: (c: Cloth): Drawn => ({
    front:
      chest(c) +
      shape(`M318 850 C360 960 430 1080 500 1190 C550 1080 620 950 662 845 ${body} Z`, c.main, c.line) +
      strokes(`M500 1190 L496 2400M524 1380h1M523 1640h1${arms}`, c.line) +
      shape('M318 832 C290 860 285 890 300 930 L392 1092 L462 1000 C400 950 350 890 318 832 Z', c.main, c.line) +
      shape('M660 826 C700 850 706 880 694 922 L618 1086 L548 1000 C600 945 640 890 660 826 Z', c.main, c.line),
  }),

  // Layers go from the inside out: shirt, tie, collar, jacket halves, lapels. The jacket is split
  // down the middle and so can't use `body`, but its outer edges repeat the same coordinates, such
  // as 58 1120 and 912 1120. A change to `body` has to be copied here by hand.
  suit: (c: Cloth): Drawn => ({
    front:
      shape('M318 850C380 920 600 920 662 845L720 1180L500 1700L260 1180Z', c.second, c.line) +
      shape('M470 985 L530 985 L545 1060 L560 1500 L500 1600 L446 1500 L458 1060 Z', c.accent, c.line) +
      shape('M330 840 L300 900 L400 1030 L492 965 C420 930 360 890 330 840 Z', c.second, c.line) +
      shape('M655 838 L690 892 L600 1030 L510 965 C570 930 630 890 655 838 Z', c.second, c.line) +
      shape(
        'M300 880 C230 900 190 910 160 924 C98 958 72 1030 58 1120 C38 1260 26 1500 18 2400 L480 2400 L486 1640 L330 1250 Z',
        c.main,
        c.line,
      ) +
      shape(
        'M694 872 C750 898 786 910 812 926 C872 960 898 1030 912 1120 C932 1260 948 1500 956 2400 L494 2400 L500 1640 L650 1250 Z',
        c.main,
        c.line,
      ) +
      shape('M300 880 L240 1080 L300 1120 L262 1180 L486 1640 L352 1240 Z', c.main, c.line) +
      shape('M694 872 L752 1070 L692 1112 L730 1170 L500 1640 L628 1240 Z', c.main, c.line) +
      strokes(arms, c.line),
  }),

  // The inner edge of each lapel repeats the curve of the coat half under it, for example 500 1500
  // to 312 900 on the left. Move both together, or the lapel comes away from the opening.
  coat: (c: Cloth): Drawn => ({
    back: shape('M250 900 C210 760 290 700 370 690 L620 690 C710 710 760 770 730 890 Z', c.main, c.line),
    front:
      shape('M318 850C380 940 600 940 662 845L720 1180L500 1700L260 1180Z', c.second, c.line) +
      shape(
        'M260 740 C200 820 190 900 230 960 C130 930 74 1000 58 1120 C38 1260 26 1500 18 2400 L520 2400 L500 1500 C420 1300 330 1100 312 900 Z',
        c.main,
        c.line,
      ) +
      shape(
        'M712 735 C780 815 790 890 756 955 C840 930 898 1020 912 1120 C932 1260 948 1500 956 2400 L520 2400 L506 1500 C580 1300 650 1100 672 890 Z',
        c.main,
        c.line,
      ) +
      shape(
        'M260 740 C190 830 170 930 190 1010 L290 1080 L250 1150 L500 1500 C420 1300 330 1100 312 900 C300 840 285 790 260 740 Z',
        c.main,
        c.line,
      ) +
      shape(
        'M712 735 C790 820 810 920 790 1000 L700 1070 L742 1140 L506 1500 C580 1300 650 1100 672 890 C684 830 696 780 712 735 Z',
        c.main,
        c.line,
      ) +
      strokes(`M540 1600h1M540 1850h1${arms}`, c.line),
  }),

  // The accent shirt is painted first and shows only above the neckline of the main piece. The two
  // hood halves meet at 500 1075, and the cords come after them so that they hang over the hood.
  hoodie: (c: Cloth): Drawn => ({
    back: shape('M215 930 C170 760 270 660 380 670 L600 665 C720 670 800 770 762 920 Z', c.second, c.line),
    front:
      shape('M318 868 C360 955 430 985 492 985 C560 985 630 950 664 862 L690 1060 L300 1060 Z', c.accent, c.line, 6) +
      shape(`M318 850 C360 960 430 1010 500 1020 C570 1010 630 950 662 845 ${body} Z`, c.main, c.line) +
      shape(
        'M318 800 C240 830 210 880 232 950 C320 1010 420 1060 500 1075 C430 1010 350 920 318 800 Z',
        c.main,
        c.line,
      ) +
      shape(
        'M662 795 C740 825 766 875 746 945 C660 1005 570 1060 500 1075 C570 1010 640 920 662 795 Z',
        c.main,
        c.line,
      ) +
      strokes('M440 1045 C436 1120 430 1180 434 1260M566 1042 C572 1110 576 1160 572 1230', c.accent, 13) +
      strokes(arms, c.line),
  }),

  // Both rings come from `fur` with the same seed, so they have the same pattern of hairs at
  // different sizes: a large one for the back and a flat one over the neckline.
  parka: (c: Cloth): Drawn => ({
    back: fur([470, 560], [420, 470], c.accent),
    front:
      shape(`M318 850 C380 960 600 960 662 845 ${body} Z`, c.main, c.line) +
      strokes(`M494 1000 L490 2400M60 1420 C200 1470 380 1490 490 1490 C640 1490 800 1470 930 1420${arms}`, c.line) +
      fur([488, 905], [262, 84], c.accent),
  }),

  // The straps are two strokes 34 wide, painted before the dress so that its top edge covers their
  // lower ends at 1190.
  dress: (c: Cloth): Drawn => ({
    front:
      chest(c) +
      strokes('M236 905 C250 1010 268 1110 290 1190M742 900 C730 1010 716 1110 694 1190', c.main, 34) +
      shape(
        'M176 1300 C220 1220 270 1170 330 1160 C400 1160 450 1200 494 1240 C540 1196 590 1160 650 1158 C710 1170 760 1220 792 1300 C780 1500 770 1800 772 2400 L202 2400 C204 1800 194 1500 176 1300 Z',
        c.main,
        c.line,
      ),
  }),

  /** A sports top that leaves the arms bare; the second color's lines model the muscles. */
  tank: (c: Cloth): Drawn => ({
    front:
      chest(c) +
      strokes(
        'M318 1010C400 1060 470 1066 492 1030C520 1066 600 1056 672 1000M150 1010C130 1060 130 1120 152 1160M826 1010C846 1060 846 1120 824 1160M92 1190C112 1230 120 1290 112 1350M882 1190C862 1230 856 1290 864 1350',
        c.second,
        7,
      ) +
      shape(
        'M262 890C250 990 230 1100 196 1190C206 1320 232 1500 236 2400H742C746 1500 768 1320 776 1186C742 1100 726 990 716 886L640 862C640 1010 590 1080 490 1084C392 1080 344 1010 338 866Z',
        c.main,
        c.line,
      ) +
      strokes('M196 1190C206 1320 232 1500 236 2400M776 1186C768 1320 746 1500 742 2400', c.line),
  }),

  // The band that starts on the left is painted second and so crosses over the other. It ends at
  // 1560, exactly where the sash begins, and the sash is painted later to finish that edge.
  kimono: (c: Cloth): Drawn => ({
    back: shape('M250 905 C250 800 310 760 370 745 L610 740 C690 765 730 800 730 895 Z', c.second, c.line),
    front:
      shape(`M318 850 C360 960 430 1080 500 1190 C550 1080 620 950 662 845 ${body} Z`, c.main, c.line) +
      shape('M676 800 C664 900 610 1020 520 1160 L452 1090 C540 980 596 890 622 786 Z', c.second, c.line) +
      shape('M304 804 C330 950 460 1150 730 1560 L830 1560 C620 1280 430 1040 362 796 Z', c.second, c.line) +
      shape('M60 1560 L920 1560 L930 1900 L50 1900 Z', c.accent, c.line) +
      strokes(arms, c.line),
  }),

  // The front seam starts at 1040, under the collar: the lowest pleats reach about 1070, so
  // `pleats` has to come last to hide the seam's end and the neckline.
  ruff: (c: Cloth): Drawn => ({
    front:
      shape(`M318 850 C380 940 600 940 662 845 ${body} Z`, c.main, c.line) +
      strokes(`M494 1040 L490 2400${arms}`, c.line) +
      pleats(c),
  }),

  // The cape in `back` spreads from -260 to 1180 at the bottom, wider than the body's 18 to 956,
  // so it shows on both sides. The shoulder piece in `front` covers the neckline.
  hero: (c: Cloth): Drawn => ({
    back: shape(
      'M180 960 C230 840 330 800 400 800 L600 800 C700 800 790 850 830 960 L1180 2400 L-260 2400 Z',
      c.second,
      c.line,
    ),
    front:
      shape(`M318 850 C380 950 600 950 662 845 ${body} Z`, c.main, c.line) +
      shape(
        'M318 830 C250 860 180 890 120 940 C240 1010 380 1060 500 1064 C620 1060 760 1010 850 946 C790 890 720 860 662 826 C600 940 380 950 318 830 Z',
        c.second,
        c.line,
      ) +
      shape(
        'M500 1150 L552 1262 L672 1276 L584 1362 L606 1486 L500 1424 L394 1486 L416 1362 L328 1276 L448 1262 Z',
        c.accent,
        c.line,
      ) +
      strokes(arms, c.line),
  }),

  // The neck ring is last because it has to cover the neckline. The chest panel precedes its own
  // details for the same reason.
  space: (c: Cloth): Drawn => ({
    front:
      shape(`M318 850 C380 940 600 940 662 845 ${body} Z`, c.main, c.line) +
      strokes('M30 1150 C110 1190 180 1190 240 1150M930 1150 C860 1190 790 1190 730 1150', c.line) +
      shape(
        'M300 1210 L690 1210 C710 1210 720 1220 720 1240 L712 1560 L290 1560 L280 1240 C280 1220 284 1210 300 1210 Z',
        c.second,
        c.line,
      ) +
      shape('M340 1270 h110 v90 h-110 Z', c.accent, c.line) +
      strokes(`M520 1290 h130M520 1340 h90M350 1450 h290${arms}`, c.line) +
      shape(
        'M196 870 C230 990 750 990 784 866 C812 900 808 980 770 1010 C660 1080 320 1080 208 1012 C170 984 168 900 196 870 Z',
        c.second,
        c.line,
      ),
  }),
} satisfies Record<string, (c: Cloth) => Drawn>;

/**
 * `satisfies` checks every entry above but keeps the exact keys, so a new garment becomes a valid
 * name here without further work.
 */
export type OutfitName = keyof typeof outfits;

/** A ring of fur: many short hairs round a center. */
function fur([x, y]: [number, number], [across, down]: [number, number], fill: string): string {
  // A fixed seed gives the same ring on every call, so a repeated drawing doesn't shimmer.
  const random = seeded(9);
  let hairs = `<ellipse cx="${x}" cy="${y}" rx="${across}" ry="${down}" fill="${fill}"/>`;
  for (let hair = 0; hair < 620; hair++) {
    // Each hair takes five random numbers in a fixed order. One more or one fewer would change all
    // the hairs after it.
    const turn = random() * 2 * Math.PI;
    // Roots lie between 0.8 and 1.04 of the radius and tips at 1.23 at most, so the hairs break up
    // the smooth edge of the ellipse.
    const from = 0.8 + 0.24 * random();
    const to = from + 0.1 + 0.09 * random();
    // The turn changes by -0.048 to 0.112 radians, more often forward than back, so the fur leans
    // one way without looking combed.
    const swirl = turn + (random() - 0.3) * 0.16;
    const tint = random() > 0.55 ? '#ffffff' : '#5a4638';
    // The extra `60 * (reach - 1)` pulls points outside the ellipse down and lifts those inside.
    // With `down` at 84, a tip at reach 1.2 straight below the center lies 100.8 + 12 = 112.8
    // under it.
    const at = (angle: number, reach: number) =>
      `${Math.round(x + Math.cos(angle) * across * reach)} ${Math.round(y + Math.sin(angle) * (down * reach + 60 * (reach - 1)))}`;
    // Each hair is a broad stroke in the fur's color with a faint thin one on the same track.
    // Later hairs cover parts of earlier ones, which gives the ring depth.
    hairs += `<path d="M${at(turn, from)}L${at(swirl, to)}" stroke="${fill}" stroke-width="15" stroke-linecap="round"/><path d="M${at(turn, from)}L${at(swirl, to)}" stroke="${tint}" stroke-opacity=".16" stroke-width="5" stroke-linecap="round"/>`;
  }
  return hairs;
}

/** The pleated collar of an old portrait. */
function pleats(c: Cloth): string {
  let out = '';
  for (let fold = 0; fold < 30; fold++) {
    // Thirty folds stand 12 degrees apart, and the 0.1 turns the whole ring slightly.
    const turn = (fold / 30) * 2 * Math.PI + 0.1;
    const [x, y] = [488 + Math.cos(turn) * 275, 905 + Math.sin(turn) * 105];
    // Turning each ellipse by its own angle points its long axis outward. Fold 0 has its center at
    // 762, 915 and is turned by 6 degrees.
    out += `<ellipse cx="${Math.round(x)}" cy="${Math.round(y)}" rx="62" ry="26" transform="rotate(${Math.round((turn * 180) / Math.PI)} ${Math.round(x)} ${Math.round(y)})" fill="${c.second}" stroke="${c.line}" stroke-width="5"/>`;
  }
  // The plain ellipse goes under the folds, so gaps between them show the collar's color.
  return `<ellipse cx="488" cy="905" rx="290" ry="112" fill="${c.second}"/>${out}`;
}
