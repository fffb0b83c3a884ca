/*
 * Draws a head from the side as one string of SVG paths, colored by the given skin, hair, line and
 * lip colors. Two small local helpers write the paths, one for any look and one for plain lines,
 * and the result depends on nothing but the colors.
 */
import type { HeadColors } from './drawn.ts';

/** The set has no head that is seen from the side; this one is ours, on the same grid. */
export function profileSvg({ skin, hair, line, lips }: HeadColors): string {
  // `look` carries the fill and stroke attributes, so every path must pass a fill or SVG paints it
  // black.
  const path = (d: string, look: string) => `<path d="${d}" ${look} stroke-linecap="round" stroke-linejoin="round"/>`;
  const drawn = (d: string, width = 9) => path(d, `fill="none" stroke="${line}" stroke-width="${width}"`);
  // The order is the layering. The face covers the top of the neck, and the ear must follow the
  // hair, whose shape runs right across the ear's place.
  return [
    path(
      'M430 640C440 740 410 840 350 900L640 900C604 850 596 790 606 720Z',
      `fill="${skin}" stroke="${line}" stroke-width="9"`,
    ),
    path(
      'M470 180C610 170 688 250 696 350C698 392 702 420 716 452C732 488 760 522 756 544C752 560 736 560 728 570C724 584 740 592 740 606C740 616 730 618 728 625C738 634 738 650 726 657C718 668 724 682 718 702C706 742 640 752 580 738C500 716 440 680 420 620L300 560C260 380 320 190 470 180Z',
      `fill="${skin}" stroke="${line}" stroke-width="9"`,
    ),
    path('M700 428C672 424 652 436 644 452C658 476 684 480 700 466C706 454 706 440 700 428Z', 'fill="#fffaf4"'),
    path('M700 428C686 428 678 438 678 450C680 464 690 470 700 466C706 454 706 440 700 428Z', `fill="${line}"`),
    drawn('M636 446C650 428 676 418 704 426', 10),
    drawn('M634 392C654 372 680 370 704 378', 12),
    drawn('M734 546C726 538 716 542 712 550', 7),
    path('M738 612C718 622 700 616 686 598', `fill="none" stroke="${lips}" stroke-width="9"`),
    path(
      'M716 344C700 372 640 372 600 344C590 420 560 470 520 500C528 560 520 640 470 700C430 756 330 770 262 742C292 700 250 640 236 560C196 380 250 130 470 118C620 108 730 200 716 344Z',
      `fill="${hair}"`,
    ),
    path(
      'M470 468C434 452 404 478 412 520C418 560 446 588 472 578C494 566 500 488 470 468Z',
      `fill="${skin}" stroke="${line}" stroke-width="8"`,
    ),
    drawn('M468 500C446 494 436 510 442 530', 6),
  ].join('');
}
