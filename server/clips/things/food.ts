import { steam, still } from './objects.ts';
import { box, dot, full, line, oval, shape, soft, thin } from './svg.ts';
import type { Thing } from './thing.ts';

const seeds = [
  [90, 70],
  [150, 46],
  [214, 56],
  [270, 82],
  [180, 84],
  [126, 92],
] as const;
const burger = () =>
  soft(shape('M24 226H336C336 268 300 278 270 278H90C60 278 24 268 24 226Z', '#e0a052')) +
  soft(box(20, 182, 320, 52, '#7a4428', 24)) +
  thin(shape('M16 176H344L300 204L262 180L214 214L160 180L112 208L70 180L40 198Z', '#ffc83e')) +
  thin(line('M24 164Q44 140 64 162T106 162T148 162T190 162T232 162T274 162T336 162', '#6ab648', 22)) +
  thin(box(40, 132, 280, 20, '#e0402e', 10)) +
  full(shape('M22 138C20 50 100 16 180 16C260 16 340 50 338 138Q180 150 22 138Z', '#e8a452')) +
  seeds.map(([x, y]) => oval(x, y, 10, 6, '#fff0cc')).join('');

const nigiri = (x: number, fish: string) =>
  soft(box(x, 92, 120, 60, '#fdfcf6', 28)) +
  soft(shape(`M${x - 10} 104C${x} 56 ${x + 120} 56 ${x + 130} 104Q${x + 60} 84 ${x - 10} 104Z`, fish)) +
  line(`M${x + 26} 78l14 14M${x + 58} 72l14 14M${x + 90} 76l12 12`, '#ffffff99', 6);
const sushi = () =>
  nigiri(36, '#ff8a5a') +
  nigiri(186, '#f0485a') +
  thin(box(336, 74, 86, 78, '#2c4a3c', 20)) +
  oval(379, 78, 38, 17, '#fdfcf6') +
  oval(379, 78, 17, 8, '#ff8a5a') +
  soft(box(8, 146, 444, 26, '#c08a54', 8)) +
  thin(box(50, 168, 36, 24, '#a06c3c', 4) + box(374, 168, 36, 24, '#a06c3c', 4));

const dumpling = (x: number, y: number) =>
  soft(
    shape(
      `M${x - 58} ${y + 30}C${x - 64} ${y - 40} ${x + 64} ${y - 40} ${x + 58} ${y + 30}Q${x} ${y + 52} ${x - 58} ${y + 30}Z`,
      '#fdf4e2',
    ),
  ) +
  line(
    `M${x - 34} ${y - 8}q10 12 6 22M${x - 10} ${y - 16}q6 14 0 28M${x + 16} ${y - 14}q0 14 -8 26M${x + 38} ${y - 4}q-4 12 -12 20`,
    '#d8c4a0',
    5,
  );

const sprinkles = ['#5ab4f0', '#ffd25a', '#ffffff', '#7ad08a'];
const donut = () =>
  full(dot(160, 160, 146, '#dca05c')) +
  soft(
    shape(
      'M160 26C244 26 292 90 290 158C294 190 270 206 268 232C244 270 220 262 198 284C170 300 140 280 116 284C82 270 66 250 54 226C26 200 34 180 30 154C30 84 84 26 160 26Z',
      '#f77fae',
    ),
  ) +
  Array.from({ length: 22 }, (_, at) => {
    const turn = at * 2.4;
    const far = 76 + (at % 3) * 19;
    const [x, y] = [160 + Math.cos(turn) * far, 158 + Math.sin(turn) * far];
    return line(`M${x} ${y}l${10 * Math.cos(at * 1.7)} ${10 * Math.sin(at * 1.7)}`, sprinkles[at % 4] as string, 9);
  }).join('') +
  dot(160, 160, 48, '#b87838') +
  dot(160, 166, 40, '#6a4020');

const banana = () =>
  soft(shape('M60 30C70 150 150 220 306 214C322 232 316 250 296 258C130 296 20 190 34 40Z', '#ffd83e')) +
  line('M54 60C66 170 150 246 300 236', '#e0ac24', 8) +
  thin(line('M46 40L48 14', '#7a5a24', 20) + dot(306, 236, 13, '#6a4a20'));

const carrot = () =>
  thin(line('M70 84Q30 60 20 20M78 78Q66 40 76 8M86 86Q110 50 130 40', '#5fa84c', 19)) +
  soft(
    shape('M60 82C90 50 140 60 160 92C220 130 290 190 338 250C260 230 150 200 92 168C56 150 40 110 60 82Z', '#f5832c'),
  ) +
  line('M118 84L98 108M176 128L156 150M228 164L214 180', '#c85f18', 7);

const beer = () =>
  thin(line('M226 130Q310 130 304 200Q300 262 226 258', '#f6e8c0', 26)) +
  soft(box(50, 90, 186, 230, '#f6b02e', 22)) +
  line('M92 150V280M143 150V280M194 150V280', '#ffd878', 15) +
  soft(
    dot(70, 84, 38, '#fffdf6') +
      dot(128, 62, 46, '#fffdf6') +
      dot(190, 72, 42, '#fffdf6') +
      dot(220, 98, 28, '#fffdf6') +
      box(46, 84, 194, 40, '#fffdf6', 20),
  );

const wine = () =>
  thin(line('M130 230V370', '#dce8f0', 13) + oval(130, 376, 72, 13, '#dce8f0')) +
  '<path d="M40 20H220C232 140 200 236 130 236C60 236 28 140 40 20Z" fill="#e8f4fa" opacity=".55"/>' +
  soft(shape('M38 104H222C216 180 184 226 130 226C76 226 44 180 38 104Z', '#a8203c')) +
  line('M66 50Q62 120 84 160', '#ffffff99', 9);

const taco = () =>
  soft(shape('M20 214C20 90 110 20 200 20C290 20 380 90 380 214Z', '#e8a844')) +
  thin(
    line('M44 150Q60 96 96 104T142 62T196 56T252 62T300 100T352 150', '#6ab648', 26) +
      [90, 150, 214, 276, 326]
        .map((x, at) => dot(x, [112, 66, 50, 72, 120][at] as number, 16, at % 2 ? '#a8582c' : '#e0402e'))
        .join(''),
  ) +
  soft(shape('M10 226C14 130 100 74 200 74C300 74 386 130 390 226Q200 244 10 226Z', '#f6c860')) +
  [
    [90, 170],
    [150, 130],
    [210, 180],
    [270, 130],
    [320, 186],
  ]
    .map(([x = 0, y = 0]) => dot(x, y, 7, '#d89a3c'))
    .join('');

const served = { ...still, stands: 'table' as const, place: 'cafe' as const };

/** What lies on a table. */
export const food = {
  burger: { ...served, box: [360, 286], tall: 0.17, draw: burger },
  sushi: { ...served, box: [460, 196], tall: 0.15, draw: sushi },
  taco: { ...served, box: [400, 244], tall: 0.14, draw: taco },
  donut: { ...served, box: [320, 320], tall: 0.17, draw: donut },
  banana: { ...served, place: 'kitchen', box: [340, 290], tall: 0.15, draw: banana },
  carrot: { ...served, place: 'garden', box: [350, 262], tall: 0.14, draw: carrot },
  beer: { ...served, box: [320, 330], tall: 0.2, draw: beer },
  wine: { ...served, box: [260, 392], tall: 0.23, draw: wine },
  dumplings: {
    lives: 'land',
    stands: 'table',
    place: 'kitchen',
    box: [420, 290],
    tall: 0.16,
    draw: ({ beat }) =>
      steam(beat, [130, 210, 290], 74) +
      dumpling(140, 112) +
      dumpling(280, 112) +
      dumpling(210, 128) +
      soft(box(30, 152, 360, 116, '#d8a464', 18)) +
      thin(line('M34 190H386M34 232H386', '#b07c40', 9)) +
      dot(210, 211, 9, '#8a5a30'),
  },
} satisfies Partial<Record<string, Thing>>;
