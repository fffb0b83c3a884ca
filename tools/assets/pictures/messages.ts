/*
 * Draws the pictures that go with messages: a torn print, a print that crumbles, a phone's photo
 * settings and a ringing bell. Each function returns the body of one SVG, and all four run once
 * while the list at the end is built. Ids such as `drop` and `photo` occur in several bodies,
 * which works because each body becomes a picture of its own. The two prints share the landscape
 * from the kit, stretched to fit their paper.
 */
import { spark } from '../logo.ts';
import { type AssetFile, picture } from '../picture.ts';
import { box, landscape, pointingHand, shade, shadow } from './kit.ts';

/** Lies on a light sheet: a print torn in two. */
function failed(): string {
  const paper = shade('#FFFFFF', '#E4E2EE');
  const badge = shade('#FF7A7F', '#E02936');
  // The torn edge from top to bottom as polygon points. Both halves use this one line, so they fit
  // together.
  const tear = '100 0 92 22 104 40 90 62 102 82 92 102 100 124';
  // Only the first letter of `move` counts: `left` gives the clip `l` and `right` gives `r`, the
  // names that the pieces ask for below.
  const half = (points: string, move: string) => `<clipPath id="${move[0]}"><polygon points="${points}"/></clipPath>`;
  // The landscape is 160 x 120; scaled by 1.075 and 0.8 it fills the photo's 172 x 96.
  const print = `<g clip-path="url(#photo)"><g transform="translate(14 14) scale(1.075 .8)">${landscape()}</g></g>`;
  // The filter sits on the outer group and the clip on the inner one, so the shadow follows the
  // torn edge. On a single element the clip would apply after the filter and cut the shadow off.
  const piece = (clip: string, move: string) =>
    `<g transform="${move}" filter="url(#drop)"><g clip-path="url(#${clip})">${box(0, 0, 200, 124, 16, `fill="${paper.fill}"`)}${print}</g></g>`;
  // The polygons reach at least 20 beyond the paper, so that nothing but the tear cuts it. For the
  // left half the replacement puts a point above the paper in front of the tear's first point.
  return `<defs>${paper.defs}${badge.defs}${shadow('drop', 5, 6, 0.28, '#1B1240')}
      ${half(`-20 -20 ${tear.replace('100 0', '100 -20 100 0')} 100 160 -20 160`, 'left')}
      ${half(`220 -20 100 -20 ${tear} 100 160 220 160`, 'right')}
      <clipPath id="photo">${box(14, 14, 172, 96, 8, '')}</clipPath></defs>
    ${piece('l', 'translate(14 40) rotate(-7 60 60)')}${piece('r', 'translate(30 30) rotate(8 140 60)')}
    <g filter="url(#drop)"><circle cx="122" cy="152" r="25" fill="${badge.fill}" stroke="#fff" stroke-width="5"/></g>
    <path d="M122 139V154" stroke="#fff" stroke-width="6.5" stroke-linecap="round"/><circle cx="122" cy="164" r="3.8" fill="#fff"/>`;
}

/** A print whose right side crumbles away. */
function unsaved(): string {
  const paper = shade('#FFFFFF', '#D9D4EA');
  // 14 x 16 and 10 x 16 give 224 x 160, the size of the paper in `#print`; change them together.
  const [columns, rows, cell] = [14, 10, 16];
  // The fraction left of a large sine, from 0 up to but not including 1. It depends on the seed
  // alone, so the print crumbles the same way on every run. Rounding down keeps it positive: -2.3
  // gives 0.7.
  const random = (seed: number) => {
    const value = Math.sin(seed * 127.1 + 11.7) * 43758.5453;
    return value - Math.floor(value);
  };
  const clips: string[] = [];
  const pieces: string[] = [];
  let solid = '';
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) {
      // A number of its own for each cell, 0 to 139. It names the cell's clip, and the offsets
      // added below give the cell further random values.
      const seed = column * rows + row;
      const [x, y] = [column * cell, row * cell];
      // The further right, the more pieces are loose, and the further they have flown.
      const loose = (column - 7 + random(seed) * 2.6) / 5;
      // Columns 0 to 5 always stay, since even the highest random value leaves them below the
      // limit. Columns 6 and 7 are mixed, and from column 8 on every cell is loose, as 1 / 5 is
      // already 0.2.
      if (loose < 0.12) {
        // Squares that only touched could show hairlines between them, so each overlaps its
        // neighbours by 0.4.
        solid += `M${x} ${y}h${cell + 0.4}v${cell + 0.4}h${-cell - 0.4}Z`;
        continue;
      }
      // Some pieces are gone altogether: about 6 to 23 percent in column 8, 38 to 55 percent in
      // the last.
      if (random(seed + 500) < loose * 0.32) continue;
      // `loose` is at least 0.12 here; a negative value would give NaN with this exponent.
      const away = loose ** 1.6;
      // Pieces fly 16 to 46 to the right and between 24 up and 2 down, times `away`, so nearly all
      // of them rise.
      const [dx, dy] = [away * (16 + 30 * random(seed + 900)), -away * (6 + 26 * random(seed + 300)) + away * 8];
      const size = 1 - 0.38 * Math.min(1, loose);
      const turn = (random(seed + 40) - 0.4) * 70 * loose;
      const [cx, cy] = [x + cell / 2, y + cell / 2];
      clips.push(`<clipPath id="c${seed}">${box(x, y, cell, cell, 2.5, '')}</clipPath>`);
      // Read from the right: the cell's middle goes to the origin, is shrunk and turned there, and
      // is then set down at its new place. The clip belongs to the `use` and so travels with the
      // piece. Without the lower limit the opacity would sink to about 0.14 at the far right.
      pieces.push(
        `<g transform="translate(${(cx + dx).toFixed(1)} ${(cy + dy).toFixed(1)}) rotate(${turn.toFixed()}) scale(${size.toFixed(2)}) translate(${-cx} ${-cy})"
          opacity="${Math.max(0.25, 1 - 0.5 * loose).toFixed(2)}"><use href="#print" clip-path="url(#c${seed})"/></g>`,
      );
    }
  }
  // The whole print is defined once; the solid part and each loose piece show it through their own
  // clips.
  return `<defs>${paper.defs}${shadow('drop', 6, 9, 0.5)}${clips.join('')}
      <clipPath id="solid"><path d="${solid}"/></clipPath><clipPath id="photo">${box(11, 11, 202, 138, 8, '')}</clipPath>
      <g id="print">${box(0, 0, 224, 160, 15, `fill="${paper.fill}"`)}
        <g clip-path="url(#photo)"><g transform="translate(11 11) scale(1.263 1.15)">${landscape()}</g></g></g></defs>
    <g transform="translate(26 50) rotate(-5 112 80)">
      <g filter="url(#drop)"><g clip-path="url(#solid)"><use href="#print"/></g></g>${pieces.join('')}
    </g>
    <path d="${spark(262, 34, 11)}" fill="#F3B8FF"/><path d="${spark(288, 62, 6)}" fill="#B79BFF"/>`;
}

/** The phone's settings, where the app may see all photos; a title lies over the lowest part. */
function allowPhotos(): string {
  const body = shade('#5C5D69', '#2C2D34');
  const screen = shade('#23242A', '#17181B');
  const tile = shade('#B48CFF', '#6A48F0');
  // The chosen row covers 104 to 131. The tick at 117.5 is placed by hand on its middle and has to
  // move with it.
  const row = (y: number, width: number, isChosen = false) => `
    ${box(48, y, 204, 27, 9, `fill="${isChosen ? '#3D3A57' : '#2B2C33'}"`)}
    ${box(62, y + 10, width, 7, 3.5, `fill="${isChosen ? '#E9E4FF' : '#6D6E7A'}"`)}`;
  // The phone is taller than the picture. The mask shows it fully down to 132, just below the
  // chosen row, and lets it vanish by 168. Tick and hand are drawn outside the masked group and
  // don't fade.
  return `<defs>${body.defs}${screen.defs}${tile.defs}${shadow('drop', 4, 5, 0.45)}
      <linearGradient id="fade" x1="0" y1="0" x2="0" y2="200" gradientUnits="userSpaceOnUse">
        <stop offset=".66" stop-color="#fff"/><stop offset=".84" stop-color="#fff" stop-opacity="0"/></linearGradient>
      <mask id="foot"><rect width="300" height="200" fill="url(#fade)"/></mask></defs>
    <g mask="url(#foot)">
      ${box(28, 4, 244, 260, 34, `fill="${body.fill}"`)}${box(34, 10, 232, 250, 28, `fill="${screen.fill}"`)}
      ${box(128, 17, 44, 8, 4, 'fill="#000"')}
      ${box(48, 36, 30, 30, 9, `fill="${tile.fill}"`)}
      <path d="M54 59l6-7 4 4 4-6 5 9Z" fill="#fff" stroke="#fff" stroke-width="2" stroke-linejoin="round"/>
      <circle cx="59" cy="45" r="2.6" fill="#fff"/>
      ${box(88, 41, 78, 8, 4, 'fill="#D9D9E2"')}${box(88, 55, 50, 6, 3, 'fill="#6D6E7A"')}
      ${row(73, 66)}${row(104, 96, true)}${row(135, 50)}
    </g>
    <circle cx="234" cy="117.5" r="8.5" fill="#8E77F8"/>
    <path d="M230.2 117.8l2.7 2.7 5.1-5.6" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/>
    <g filter="url(#drop)">${pointingHand(240, 123, 0.26)}</g>`;
}

/** Lies on a white panel: a bell that rings. */
function bell(): string {
  const brass = shade('#B48CFF', '#4A21D8', '#7C5CF5');
  const clapper = shade('#7C4DFF', '#3A12B0');
  const badge = shade('#FF7A9C', '#F0285A');
  const wave = (d: string) => `<path d="${d}" fill="none" stroke="#CFC0FF" stroke-width="6" stroke-linecap="round"/>`;
  // The clapper comes before the brass, which hides its upper half. Both swing by 8 degrees, while
  // waves and badge stay upright.
  return `<defs>${brass.defs}${clapper.defs}${badge.defs}${shadow('drop', 5, 7, 0.22, '#2A1260')}</defs>
    ${wave('M24 44C14 58 12 74 16 90')}${wave('M136 44C146 58 148 74 144 90')}
    <g transform="rotate(8 80 40)"><circle cx="80" cy="122" r="15" fill="${clapper.fill}"/>
    <path filter="url(#drop)" d="M80 22A9 9 0 0 1 89 31C108 36 118 52 118 72C118 92 124 99 131 106A8 8 0 0 1 125 120H35A8 8 0 0 1 29 106C36 99 42 92 42 72C42 52 52 36 71 31A9 9 0 0 1 80 22Z" fill="${brass.fill}"/>
    <path d="M56 74C56 60 62 50 72 46" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="7" stroke-linecap="round"/></g>
    <circle cx="112" cy="40" r="17" fill="${badge.fill}" stroke="#fff" stroke-width="5"/>`;
}

/**
 * The viewBox also crops: the torn print shows only 10 to 195 of its height.
 */
export const messageFiles: AssetFile[] = [
  picture('images/img_tip_save_fail.webp', { body: allowPhotos(), viewBox: '0 0 300 200', width: 900, height: 600 }),
  picture('images/img_failed.png', { body: failed(), viewBox: '0 10 250 185', width: 324, height: 240 }),
  picture('images/ic_notification.png', { body: bell(), viewBox: '4 12 152 132', width: 345, height: 300 }),
  picture('images/ic_unsaved.png', { body: unsaved(), viewBox: '0 0 318 240', width: 596, height: 450 }),
];
