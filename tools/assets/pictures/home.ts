/*
 * Draws the two large tiles of the home page and the pale shapes that stand in for its head while
 * it loads. Each picture is built as a string of SVG and handed to picture() with its viewBox and
 * pixel size. A tile is a coloured ground with real holes in it: masks cut the windows out, white
 * frames go round the holes, and an icon lies on top. The ids inside a tile are fixed, so one SVG
 * can hold only one tile.
 */
import { spark } from '../logo.ts';
import { type AssetFile, picture } from '../picture.ts';
import { box, shade, shadow } from './kit.ts';

/** The large tiles' pixels at their widest. */
const [width, height] = [591, 432];

/**
 * Order in a list of windows is depth: a later window lies above the earlier ones.
 */
interface Window {
  /** Middle of the preview that lies below the tile. */
  at: [x: number, y: number];
  /**
   * Measured before the turn, so a tilted window reaches further to the sides than half its width.
   */
  size: [width: number, height: number];
  /** Degrees. */
  turn: number;
}

/**
 * The radius grows along with the sides, which keeps the rounded corners parallel at every `grow`.
 * A window at 317.5, 126 of 184 x 246 grown by 3 becomes a box at 222.5, 0 of 190 x 252 with
 * radius 21.
 */
const onWindow = ({ at: [x, y], size: [w, h], turn }: Window, grow: number, look: string) =>
  box(
    x - w / 2 - grow,
    y - h / 2 - grow,
    w + 2 * grow,
    h + 2 * grow,
    18 + grow,
    `${look} transform="rotate(${turn} ${x} ${y})"`,
  );

/** A tile with openings through which the previews below it show, each in a white frame. */
function tile(windows: Window[], lights: [string, string], behind: string, before: string): string {
  const ground = shade(lights[0], '#17171C', lights[1]);
  const openings = windows.map((each) => onWindow(each, 0, 'fill="#000"')).join('');
  // The stroke of 6 runs along an outline grown by 3, so it covers 0 to 6 outside the hole.
  // Cutting the upper windows out at 6 ends a lower frame just where the upper frame begins.
  const frames = windows.map((each, at) => {
    const isCovered = windows.slice(at + 1).map((upper) => onWindow(upper, 6, 'fill="#000"'));
    return `<mask id="frame${at}"><rect width="${width}" height="${height}" fill="#fff"/>${isCovered.join('')}</mask>
      <g mask="url(#frame${at})">${onWindow(each, 3, 'fill="none" stroke="#fff" stroke-width="6"')}</g>`;
  });
  // Black in the mask removes the ground, `behind` and the bodies that cast the shadows wherever a
  // window is. Those bodies are grown by 4, so the rim that remains hides under the frame of 6.
  return `<defs>${ground.defs}${shadow('drop', 8, 12, 0.5)}
      <mask id="openings"><rect width="${width}" height="${height}" fill="#fff"/>${openings}</mask></defs>
    <g mask="url(#openings)">${box(0, 0, width, height, 36, `fill="${ground.fill}"`)}${behind}
      <g filter="url(#drop)">${windows.map((each) => onWindow(each, 4, 'fill="#000"')).join('')}</g></g>
    ${frames.join('')}${before}`;
}

/**
 * The icon is drawn in small units and enlarged 4.6 times. Its parts inherit gradient fill and
 * stroke from the group, so each has to switch off the one it doesn't want.
 */
const sign = (content: string) => {
  const glass = shade('#FFFFFF', '#BBA4FF');
  return `<defs>${glass.defs}</defs><g transform="translate(34 36) scale(4.6)" fill="${glass.fill}" stroke="${glass.fill}">${content}</g>`;
};

const photoTile = tile(
  [
    { at: [317.5, 126], size: [184, 246], turn: 0 },
    { at: [461, 191], size: [186, 242], turn: 14.9 },
  ],
  ['#5B3FA6', '#2C2347'],
  `<path d="${spark(196, 300, 16)}" fill="#A78BFF" opacity=".7"/>`,
  sign(`<path d="M15.5 4.5H7.5a4 4 0 0 0-4 4v9a4 4 0 0 0 4 4h10a4 4 0 0 0 4-4v-6.5" fill="none" stroke-width="2.2" stroke-linecap="round"/>
    <path d="M6.5 18l4-4.2a1.5 1.5 0 0 1 2.2 0l4.8 5H7a.5.5 0 0 1-.5-.8Z" stroke="none"/>
    <path d="${spark(20.5, 5.5, 4.8)}" stroke="none"/>`),
);

/**
 * The play button below repeats this middle, 423, 133, as plain numbers; move both together.
 */
const clip: Window = { at: [423, 133], size: [150, 198], turn: 10.3 };
const videoTile = tile(
  [clip],
  ['#8A3A9E', '#39214A'],
  [0.14, 0.26]
    .map((opacity, at) => {
      // Two paler cards fan out to the lower left: 359, 147 turned by 3, then 391, 140 turned by
      // 6.5. A third step would land on the clip itself.
      const back = {
        ...clip,
        at: [clip.at[0] - 64 + at * 32, clip.at[1] + 14 - at * 7] as [number, number],
        turn: 3 + at * 3.5,
      };
      return onWindow(back, 2, `fill="#fff" opacity="${opacity}"`);
    })
    .join(''),
  `<circle cx="423" cy="133" r="32" fill="#0E0E0E" fill-opacity=".5" stroke="#fff" stroke-width="4"/>
  <path d="M414 119.5v27a3 3 0 0 0 4.6 2.5l21-13.5a3 3 0 0 0 0-5l-21-13.5a3 3 0 0 0-4.6 2.5Z" fill="#fff"/>${sign(
    `<rect x="3" y="6.5" width="13.5" height="13.5" rx="4" fill="none" stroke-width="2.2"/>
    <path d="M19 11.5l2.7-1.9a.8.8 0 0 1 1.3.7v6a.8.8 0 0 1-1.3.7L19 15.1Z" stroke-width="1" stroke-linejoin="round"/>
    <path d="${spark(9.8, 13.2, 3.8)}" stroke="none"/>`,
  )}`,
);

/** The page's head while it loads; see-through, so that a shimmer can run over it. */
const loadingHead = `
  <linearGradient id="fade" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".16"/>
    <stop offset=".65" stop-color="#fff" stop-opacity=".12"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>
  <rect width="430" height="365" fill="url(#fade)"/>
  <g fill="#fff">${box(115, 212, 200, 24, 12, 'opacity=".24"')}${box(145, 248, 140, 12, 6, 'opacity=".18"')}
    ${box(150, 280, 130, 42, 21, 'opacity=".24"')}${box(195, 341, 16, 5, 2.5, 'opacity=".3"')}
    ${box(216, 341, 6, 5, 2.5, 'opacity=".18"')}${box(227, 341, 6, 5, 2.5, 'opacity=".18"')}</g>`;

/**
 * The tiles are drawn one unit to a pixel, the loading head at two pixels to a unit.
 */
export const homeFiles: AssetFile[] = [
  picture('images/ic_main_photo.webp', { body: photoTile, viewBox: `0 0 ${width} ${height}`, width, height }),
  picture('images/ic_main_video.webp', { body: videoTile, viewBox: `0 0 ${width} ${height}`, width, height }),
  picture('images/preview.webp', { body: loadingHead, viewBox: '0 0 430 365', width: 860, height: 730 }),
];
