/*
 * Holds the stickers as lists of SVG layers and turns each list into a Draw function that hands it
 * to clay. The shapes are drawn around the point 160 160 of a square of 320 units, and a later
 * layer covers an earlier one, so the order within a list is part of the drawing. A layer is
 * either a plain SVG string or an object with flat, which is used here for painted details such as
 * faces, highlights and sprinkles. Small helpers above the table build the parts that repeat, and
 * the last statement makes the finished functions available by name.
 */
import type { Size } from '../../../server/art/kit/picture.ts';
import type { Draw } from '../covers/compose.ts';
import { clay, type Layer } from './clay.ts';

/**
 * Calls draw once for each step of a full circle and joins the results into one string. A count of
 * 6 gives turns of 0, 60, 120, 180, 240 and 300 degrees; 360 is left out because it would fall on
 * the first. The callback has to apply the turn itself, and gets the index too for things that
 * change from step to step.
 */
const around = (count: number, draw: (turn: number, at: number) => string) =>
  Array.from({ length: count }, (_, at) => draw((at / count) * 360, at)).join('');

/** Two eyes, red cheeks and a smile. */
const face = (x: number, y: number, scale = 1): Layer => ({
  flat: `<g transform="translate(${x} ${y}) scale(${scale})">
    <ellipse cx="-44" cy="14" rx="13" ry="9" fill="#ff6f7d" opacity=".55"/><ellipse cx="44" cy="14" rx="13" ry="9" fill="#ff6f7d" opacity=".55"/>
    <ellipse cx="-26" cy="-4" rx="7.500" ry="9.500" fill="#3a2024"/><ellipse cx="26" cy="-4" rx="7.500" ry="9.500" fill="#3a2024"/>
    <circle cx="-24" cy="-8" r="2.800" fill="#fff"/><circle cx="28" cy="-8" r="2.800" fill="#fff"/>
    <path d="M-13 12Q0 27 13 12" stroke="#3a2024" stroke-width="5.500" fill="none" stroke-linecap="round"/></g>`,
});
/** Where the light catches something smooth. */
const shine = (x: number, y: number, rx: number, ry: number, turn = -35): Layer => ({
  flat: `<ellipse rx="${rx}" ry="${ry}" transform="translate(${x} ${y}) rotate(${turn})" fill="#fff" opacity=".6"/>`,
});
/**
 * Gives a stroke with round ends and no fill. One path may hold several separate strokes, as the
 * two stems of the cherries do. The result is a plain string, so it can stand as a layer of its
 * own, as in the balloons, or be put inside a flat layer, as with the closed eye of the moon.
 */
const line = (path: string, color: string, width: number) =>
  `<path d="${path}" stroke="${color}" stroke-width="${width}" fill="none" stroke-linecap="round" stroke-linejoin="round"/>`;

/**
 * The two halves mirror each other about x = 160. sets.ts holds the same outline for its coloured
 * hearts, so a new shape here needs the same change there.
 */
const heart = 'M160 272C60 202 34 152 48 108C64 62 128 56 160 104C192 56 256 62 272 108C286 152 260 202 160 272Z';
/**
 * Shared by the star sticker and the small star beside the moon, so an edit shows in both. There
 * it is scaled by .3 and then moved by 186 62, which brings its middle from 160 160 to 234 110.
 * The outline must stay around 160 160 for the face to sit well on it.
 */
const star =
  'M160 34Q172 34 178 50L200 108L262 112Q282 116 268 134L220 174L236 234Q238 256 218 246L160 212L102 246Q82 256 84 234L100 174L52 134Q38 116 58 112L120 108L142 50Q148 34 160 34Z';
/**
 * One petal is drawn at the top and turned about the middle of the square in steps of 60 degrees.
 * Its inner end lies at y = 136, just 24 units from the middle, so the yellow disc of radius 46,
 * which comes later in the flower's list, hides where the petals meet.
 */
const petals = (fill: string) =>
  around(6, (turn) => `<ellipse cx="160" cy="82" rx="42" ry="54" fill="${fill}" transform="rotate(${turn} 160 160)"/>`);
/**
 * Returns a whole list of layers from the back: the darker tails, the left loop, the right loop,
 * the knot and two highlights. The knot has to come after the loops and tails because it covers
 * the place where they all meet. The highlights come last so that nothing hides them, and they lie
 * on the upper part of each loop.
 */
const bow = (fill: string, dark: string): Layer[] => [
  `<path d="M148 172L92 262Q118 258 128 276L176 186ZM172 172L228 262Q202 258 192 276L144 186Z" fill="${dark}"/>`,
  `<path d="M160 150C126 92 52 78 40 108C30 136 30 168 42 196C56 222 128 204 160 162Z" fill="${fill}"/>`,
  `<path d="M160 150C194 92 268 78 280 108C290 136 290 168 278 196C264 222 192 204 160 162Z" fill="${fill}"/>`,
  `<rect x="134" y="126" width="52" height="58" rx="22" fill="${fill}"/>`,
  shine(74, 116, 16, 7, -18),
  shine(212, 118, 14, 6, -38),
];
/**
 * Gives an attribute to be put inside an opening tag, with a leading space to part it from what
 * stands before it. Scaling by -1 flips the shape to negative x and the translate brings it back
 * into the square, so x becomes 320 - x: a wing that starts at 166 starts at 154 on the other
 * side.
 */
const wing = (mirror: boolean) => (mirror ? ' transform="translate(320 0) scale(-1 1)"' : '');
/**
 * Draws the right half as written and then its mirror image, in a single string and so in a single
 * layer. The callback must place the text it receives inside a tag; without it, both halves would
 * land on the same spot.
 */
const both = (draw: (mirror: string) => string) => draw(wing(false)) + draw(wing(true));

/** Each as layers from the back. */
const drawings: Record<string, Layer[]> = {
  heart: [`<path d="${heart}" fill="#ff3b5c"/>`, shine(98, 112, 26, 13)],
  star: [`<path d="${star}" fill="#ffab0a"/>`, face(160, 150)],
  flower: [petals('#ff86b4'), '<circle cx="160" cy="160" r="46" fill="#ffba2b"/>', face(160, 160, 0.68)],
  sunglasses: [
    line('M36 120L20 104M284 120L300 104', '#26222c', 12),
    '<path d="M34 112Q90 96 146 116Q160 108 174 116Q230 96 286 112Q294 118 290 142Q280 210 226 208Q182 206 170 142Q160 130 150 142Q138 206 94 208Q40 210 30 142Q26 118 34 112Z" fill="#2b2733"/>',
    {
      flat: '<path d="M48 126Q90 114 136 128Q134 190 94 194Q54 194 48 126ZM272 126Q230 114 184 128Q186 190 226 194Q266 194 272 126Z" fill="url(#g)"/><linearGradient id="g" x2="0" y2="1"><stop stop-color="#6a3df5"/><stop offset=".55" stop-color="#ff4f9a"/><stop offset="1" stop-color="#ffb04f"/></linearGradient><path d="M64 132L92 128L66 172ZM200 132L228 128L202 172Z" fill="#fff" opacity=".45"/>',
    },
  ],
  crown: [
    '<path d="M54 232L34 104Q32 90 46 98L104 146L148 62Q160 44 172 62L216 146L274 98Q288 90 286 104L266 232Q160 262 54 232Z" fill="#ffa914"/>',
    '<circle cx="160" cy="58" r="17" fill="#ff4f7e"/><circle cx="38" cy="96" r="14" fill="#46b6ff"/><circle cx="282" cy="96" r="14" fill="#46b6ff"/>',
    '<ellipse cx="160" cy="206" rx="20" ry="23" fill="#ff4f7e"/><ellipse cx="102" cy="204" rx="14" ry="16" fill="#46b6ff"/><ellipse cx="218" cy="204" rx="14" ry="16" fill="#46b6ff"/>',
    shine(153, 197, 6, 4),
  ],
  bow: bow('#ff6fa3', '#ea4a84'),
  butterfly: [
    both(
      (mirror) =>
        `<path d="M166 168C180 88 236 46 278 66C310 86 292 156 234 172C276 184 284 236 250 256C214 272 174 226 166 178Z" fill="#7a8cff"${mirror}/>`,
    ),
    {
      flat: both(
        (mirror) =>
          `<g${mirror}><path d="M196 138C210 104 240 82 262 90C276 104 262 138 222 152Z" fill="#c9d2ff"/><circle cx="232" cy="214" r="17" fill="#ffd5ea"/></g>`,
      ),
    },
    line('M152 96Q136 62 116 60M168 96Q184 62 204 60', '#4a3560', 7),
    '<rect x="145" y="92" width="30" height="150" rx="15" fill="#4a3560"/>',
  ],
  rainbow: [
    ...['#ff5a6e', '#ff9f3d', '#ffc83d', '#5fd07c', '#57a8ff'].map(
      (color, at) =>
        `<path d="M${40 + at * 21} 226A${120 - at * 21} ${120 - at * 21} 0 0 1 ${280 - at * 21} 226" stroke="${color}" stroke-width="22" fill="none"/>`,
    ),
    '<path d="M28 254C4 250 4 216 32 214C36 190 74 188 82 208C110 200 126 240 100 252Q64 262 28 254ZM220 254C196 250 196 216 224 214C228 190 266 188 274 208C302 200 318 240 292 252Q256 262 220 254Z" fill="#fff"/>',
  ],
  cloud: [
    '<path d="M84 236C34 236 24 174 72 164C68 104 134 92 158 128C184 84 256 104 248 162C300 168 292 236 242 236Q160 246 84 236Z" fill="#ffffff"/>',
    face(160, 186, 0.9),
  ],
  sun: [
    around(
      10,
      (turn) => `<path d="M138 76L154 26Q160 14 166 26L182 76Z" fill="#ff9d1f" transform="rotate(${turn} 160 160)"/>`,
    ),
    '<circle cx="160" cy="160" r="80" fill="#ffb31a"/>',
    face(160, 162, 1.1),
  ],
  moon: [
    '<path d="M196 40C112 54 74 122 90 192C106 258 190 290 262 236C206 236 170 204 164 154C158 108 168 68 196 40Z" fill="#ffd67a"/>',
    {
      flat: `${line('M108 172Q118 182 130 174', '#3a2024', 5.5)}<ellipse cx="120" cy="204" rx="11" ry="8" fill="#ff6f7d" opacity=".5"/>${line('M146 202Q152 214 164 212', '#3a2024', 5.5)}`,
    },
    `<path d="${star}" fill="#ffb52e" transform="translate(186 62) scale(.3)"/>`,
  ],
  balloons: [
    line('M106 176Q128 240 160 292M216 176Q196 240 160 292M162 156Q164 230 160 292', '#f4f1f6', 4),
    '<ellipse cx="98" cy="118" rx="54" ry="64" fill="#4fb4ff"/><path d="M98 176l-11 16h22Z" fill="#4fb4ff"/>',
    '<ellipse cx="224" cy="118" rx="54" ry="64" fill="#ffb02e"/><path d="M224 176l-11 16h22Z" fill="#ffb02e"/>',
    '<ellipse cx="161" cy="92" rx="58" ry="70" fill="#ff4f7e"/><path d="M161 156l-12 17h24Z" fill="#ff4f7e"/>',
    shine(138, 58, 20, 10, -50),
    shine(72, 92, 14, 7, -50),
    shine(240, 82, 12, 6, 50),
  ],
  gift: [
    '<rect x="64" y="142" width="192" height="134" rx="16" fill="#7a5cff"/>',
    '<rect x="142" y="142" width="36" height="134" fill="#ffba2b"/>',
    '<rect x="50" y="106" width="220" height="52" rx="16" fill="#8f74ff"/>',
    '<rect x="140" y="106" width="40" height="52" fill="#ffba2b"/>',
    '<path d="M160 106C120 112 76 92 86 62C98 36 146 50 160 100C174 50 222 36 234 62C244 92 200 112 160 106Z" fill="#ffba2b"/>',
    shine(74, 120, 14, 6, 0),
  ],
  cupcake: [
    '<path d="M76 178H244L222 272Q160 288 98 272Z" fill="#58c9c0"/>',
    { flat: line('M110 194L122 268M144 196L148 274M176 196L172 274M210 194L198 268', '#3aa79f', 6) },
    '<path d="M62 184C48 150 80 134 96 138C90 108 126 96 136 100C136 66 184 58 190 98C222 96 232 120 224 138C248 134 272 152 258 184Q160 212 62 184Z" fill="#ffb3d1"/>',
    {
      flat: [
        [110, 156, 30, '#fff'],
        [148, 130, -20, '#7a5cff'],
        [184, 158, 60, '#ffba2b'],
        [214, 138, 10, '#fff'],
        [140, 172, 80, '#4fb4ff'],
        [226, 174, -30, '#ff4f7e'],
        [86, 178, -50, '#ffba2b'],
      ]
        .map(
          ([x, y, turn, color]) =>
            `<rect x="-9" y="-3" width="18" height="6.500" rx="3" fill="${color}" transform="translate(${x} ${y}) rotate(${turn})"/>`,
        )
        .join(''),
    },
    '<circle cx="163" cy="64" r="25" fill="#f0283f"/>',
    shine(155, 55, 7, 4),
  ],
  icecream: [
    '<path d="M104 164H216L168 290Q160 302 152 290Z" fill="#f0a95a"/>',
    { flat: line('M124 176L172 268M152 174L186 236M196 176L148 268M168 174L134 236', '#c97d32', 4.5) },
    '<circle cx="120" cy="136" r="50" fill="#ff9cc2"/>',
    '<circle cx="202" cy="136" r="50" fill="#8fe0c4"/>',
    '<circle cx="161" cy="82" r="54" fill="#fff1cf"/>',
    '<circle cx="166" cy="26" r="17" fill="#f0283f"/>',
    face(161, 90, 0.72),
  ],
  cherries: [
    line('M104 188Q116 104 186 52M218 196Q214 112 186 52', '#4f9a45', 10),
    '<path d="M186 54C214 14 268 22 290 48C262 82 216 84 186 54Z" fill="#69c056"/>',
    '<circle cx="98" cy="222" r="56" fill="#f0283f"/><circle cx="224" cy="230" r="56" fill="#f0283f"/>',
    shine(76, 198, 15, 8),
    shine(202, 206, 15, 8),
  ],
  strawberry: [
    '<path d="M160 288C104 262 48 190 58 130C66 88 120 82 160 100C200 82 254 88 262 130C272 190 216 262 160 288Z" fill="#ff3d52"/>',
    {
      flat: [
        [102, 142],
        [218, 142],
        [160, 150],
        [128, 182],
        [192, 182],
        [98, 190],
        [222, 190],
        [160, 216],
        [132, 232],
        [188, 232],
      ]
        .map(([x, y]) => `<ellipse cx="${x}" cy="${y}" rx="4.500" ry="7" fill="#ffe38a"/>`)
        .join(''),
    },
    '<path d="M160 106C130 132 84 124 72 92C100 92 114 84 124 70C138 74 150 70 160 42C170 70 182 74 196 70C206 84 220 92 248 92C236 124 190 132 160 106Z" fill="#5fbf4f"/>',
  ],
  donut: [
    '<path fill-rule="evenodd" d="M160 44A116 116 0 1 0 160 276A116 116 0 1 0 160 44ZM160 122A38 38 0 1 1 160 198A38 38 0 1 1 160 122Z" fill="#e9a860"/>',
    '<path fill-rule="evenodd" d="M160 52C226 48 270 104 264 160C270 188 246 198 240 222C222 256 192 240 172 262C140 276 120 248 92 240C64 226 68 200 54 172C46 108 92 52 160 52ZM160 116A44 44 0 1 1 160 204A44 44 0 1 1 160 116Z" fill="#ff8fc0"/>',
    {
      flat: around(14, (turn, at) => {
        // Four colours go round 14 sprinkles, so the first two colours appear four times and the
        // others three times.
        const color = ['#fff', '#ffba2b', '#7a5cff', '#4fd0c4'][at % 4];
        // The transforms take effect from right to left: the sprinkle spins about its own centre,
        // moves out to its ring and is then carried around the middle. Odd ones sit at y = 74, 86
        // units from the middle, and even ones at y = 96, 64 units away, which clears the hole of
        // radius 44. Sprinkle 1 spins by 67 degrees, goes to the outer ring and is carried round
        // by about 25.7 degrees.
        return `<rect x="-10" y="-3.500" width="20" height="7" rx="3.500" fill="${color}" transform="rotate(${turn} 160 160) translate(160 ${at % 2 ? 74 : 96}) rotate(${at * 67})"/>`;
      }),
    },
  ],
  mushroom: [
    '<path d="M116 168C124 220 104 262 122 276Q160 290 198 276C216 262 196 220 204 168Z" fill="#fff2dc"/>',
    '<path d="M34 178C34 92 92 44 160 44C228 44 286 92 286 178C286 204 34 204 34 178Z" fill="#f5384b"/>',
    {
      flat: '<circle cx="160" cy="90" r="24" fill="#fff"/><circle cx="88" cy="128" r="18" fill="#fff"/><circle cx="232" cy="128" r="18" fill="#fff"/><circle cx="134" cy="154" r="11" fill="#fff"/><circle cx="196" cy="160" r="10" fill="#fff"/>',
    },
    face(160, 232, 0.72),
  ],
  bee: [
    '<ellipse cx="132" cy="84" rx="34" ry="52" fill="#e4f4ff" transform="rotate(-24 132 84)"/><ellipse cx="192" cy="82" rx="36" ry="54" fill="#e4f4ff" transform="rotate(18 192 82)"/>',
    '<path d="M262 180L294 188L264 204Z" fill="#3a2a30"/>',
    '<ellipse cx="164" cy="186" rx="110" ry="78" fill="#ffae1f"/>',
    {
      flat: '<clipPath id="b"><ellipse cx="164" cy="186" rx="109" ry="77"/></clipPath><g clip-path="url(#b)"><path d="M162 100Q186 186 162 272H194Q218 186 194 100ZM222 100Q244 186 222 272H252Q270 186 252 100Z" fill="#3a2a30"/></g>',
    },
    face(108, 184, 0.86),
    line('M90 116Q80 84 58 82M118 110Q114 78 98 66', '#3a2a30', 7),
  ],
  ghost: [
    '<path d="M64 274C56 180 62 48 160 48C258 48 264 180 256 274C244 288 228 256 208 258C188 260 184 286 160 286C136 286 132 260 112 258C92 256 76 288 64 274Z" fill="#fff"/>',
    face(160, 146, 1.1),
  ],
  flame: [
    '<path d="M160 288C84 288 56 232 70 178C80 140 104 128 106 88C132 100 142 120 142 142C164 116 170 72 150 30C214 56 262 128 254 196C250 252 214 288 160 288Z" fill="#ff5a1f"/>',
    '<path d="M162 286C118 286 102 248 116 214C124 194 140 186 144 164C186 186 216 216 208 250C202 274 186 286 162 286Z" fill="#ffb82a"/>',
  ],
  lightning: [
    '<path d="M188 28L70 172Q62 184 76 184H142L112 282Q110 298 124 286L250 134Q258 122 244 122H180L204 38Q206 20 188 28Z" fill="#ffb01a"/>',
  ],
  ears: [
    '<path d="M40 212C28 130 36 62 58 54C86 50 132 104 144 148C116 160 74 184 40 212ZM280 212C292 130 284 62 262 54C234 50 188 104 176 148C204 160 246 184 280 212Z" fill="#3a3440"/>',
    '<path d="M62 174C56 124 60 92 68 88C84 88 108 122 116 142C98 150 78 162 62 174ZM258 174C264 124 260 92 252 88C236 88 212 122 204 142C222 150 242 162 258 174Z" fill="#ff9dbb"/>',
  ],
};

/**
 * Wraps each list in a function, so clay runs when a sticker is asked for, at the size given, and
 * not while the module loads. The lists are built once, and each call passes the same array. The
 * keys are a contract with the other modules: packs.ts reads moon and star, and sets.ts reads
 * balloons, gift and cupcake, all behind casts, so a renamed key would not be caught by the type
 * checker there.
 */
export const stickerDraws: Record<string, Draw> = Object.fromEntries(
  Object.entries(drawings).map(([name, layers]) => [name, (size: Size) => clay(layers, size)]),
);
