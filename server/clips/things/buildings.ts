import { box, dot, full, group, line, shape, soft, thin } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

const pane = (isDark: boolean, day = '#a8d8ee') => (isDark ? '#ffd070' : day);
const snowOn = (season: Pose['season'], d: string) => (season === 'winter' ? soft(shape(d, '#f6fafe')) : '');

/** Smoke that rises from a chimney. */
const smoke = (x: number, y: number, beat: number) =>
  [0, 1, 2]
    .map((at) => {
      const age = (at + beat) / 3;
      return `<circle cx="${x + 26 * Math.sin(age * 5) + age * 20}" cy="${y - age * 120}" r="${12 + age * 26}" fill="#f2f4f8" opacity="${0.6 * (1 - age)}"/>`;
    })
    .join('');

function house({ beat, tint = '#b9835a', light, season }: Pose): string {
  const logs = [232, 268, 304, 340, 376].map((y) => line(`M64 ${y}H396`, '#00000022', 5)).join('');
  const window = (x: number) =>
    thin(box(x - 6, 256, 72, 72, '#fff8ec', 8)) +
    box(x, 262, 60, 60, pane(light.isDark)) +
    line(`M${x + 30} 262V322M${x} 292H${x + 60}`, '#fff8ec', 6) +
    (light.isDark ? dot(x + 30, 292, 66, '#ffd07033') : '');
  const roof = 'M20 206L230 30L440 206L416 226H44Z';
  return (
    smoke(338, 36, beat) +
    soft(box(316, 40, 44, 110, '#a8604a')) +
    soft(box(60, 190, 340, 226, tint, 8)) +
    logs +
    full(shape(roof, '#a8483a')) +
    snowOn(
      season,
      'M14 208L230 20L446 208C430 226 410 206 396 214C370 226 350 196 326 200C300 204 270 168 230 150C190 168 160 204 134 200C110 196 90 226 64 214C50 206 30 226 14 208Z',
    ) +
    thin(box(196, 286, 74, 130, '#6a4632', 8)) +
    window(104) +
    window(302) +
    dot(256, 354, 6, '#f2d28a') +
    dot(230, 140, 24, pane(light.isDark))
  );
}

function castle({ tint = '#e6dcd2', light }: Pose): string {
  const slit = pane(light.isDark, '#5a6a8a');
  const tower = (x: number, y: number, wide: number, roof: string) => {
    const [middle, top] = [x + wide / 2, y - wide * 1.15];
    return (
      soft(box(x, y, wide, 600 - y, tint)) +
      soft(shape(`M${x - 14} ${y + 6}L${middle} ${top}L${x + wide + 14} ${y + 6}Z`, roof)) +
      thin(line(`M${middle} ${top}v-34`, '#6a5a50', 5) + shape(`M${middle} ${top - 34}l36 11l-36 12z`, '#f2b83e')) +
      box(middle - 11, y + 44, 22, 44, slit, 11)
    );
  };
  const wall =
    box(110, 380, 340, 220, tint) + [110, 166, 222, 278, 334, 390].map((x) => box(x, 352, 34, 40, tint)).join('');
  return (
    tower(230, 190, 100, '#5a6ab0') +
    tower(60, 270, 84, '#c8506a') +
    tower(416, 270, 84, '#c8506a') +
    soft(wall) +
    shape('M230 600V500C230 440 330 440 330 500V600Z', '#6a4632') +
    [160, 380].map((x) => box(x, 446, 26, 46, slit, 13)).join('')
  );
}

function lighthouse({ beat, light }: Pose): string {
  const turn = Math.cos(beat * 2 * Math.PI);
  const isLit = light.isDark || light.stars > 0;
  const beam = (side: number) =>
    `<path d="M700 142L${700 + side * 700 * turn} ${30 + 70 * Math.abs(turn)}V${250 - 60 * (1 - Math.abs(turn))}Z" fill="url(#beam)"/>`;
  const glow =
    '<radialGradient id="beam" gradientUnits="userSpaceOnUse" cx="700" cy="142" r="700"><stop stop-color="#fff2c0" stop-opacity=".85"/><stop offset="1" stop-color="#fff2c0" stop-opacity="0"/></radialGradient>';
  const tower =
    shape('M640 610L662 190H738L760 610Z', '#f6f0e6') +
    shape('M645 520L650 430H750L755 520ZM655 330L659 250H741L745 330Z', '#d0392f');
  return (
    glow +
    (isLit ? beam(1) + beam(-1) : '') +
    full(shape('M440 760C460 660 540 640 590 600C650 570 760 570 820 610C880 640 950 670 970 760Z', '#4a4f62')) +
    soft(tower) +
    thin(
      box(642, 176, 116, 16, '#2c3040') +
        box(668, 112, 64, 66, '#ffe9a8', 8) +
        shape('M656 114L700 66L744 114Z', '#d0392f'),
    ) +
    line('M684 112V176M716 112V176', '#2c3040', 4) +
    (isLit ? dot(700, 142, 60, '#fff2c055') : '')
  );
}

function tower({ light }: Pose): string {
  const iron = light.isDark ? '#e8a850' : '#8a6a4c';
  const frame =
    shape(
      'M192 40H208L222 300L250 500L344 796H262C256 700 230 660 200 660C170 660 144 700 138 796H56L150 500L178 300Z',
      iron,
    ) +
    box(128, 494, 144, 22, iron) +
    box(160, 300, 80, 18, iron) +
    line('M200 44V8', iron, 6);
  return (
    thin(frame) +
    line(
      'M156 520L238 640M244 520L162 640M172 330L230 480M228 330L170 480M182 140L216 290M218 140L184 290M110 700L160 660M290 700L240 660',
      light.isDark ? '#fff0b8' : '#5f4630',
      5,
    )
  );
}

/** One arch of a long bridge. */
function bridge({ tint = '#b8a894' }: Pose): string {
  const stones = [0, 1, 2, 3, 4, 5, 6]
    .map((at) => line(`M${40 + at * 70} ${at % 2 ? 66 : 54}h34`, '#00000018', 7))
    .join('');
  return (
    soft(shape('M0 40H500V420H430V250C430 130 340 110 250 110C160 110 70 130 70 250V420H0Z', tint)) +
    stones +
    soft(box(-10, 10, 520, 34, '#d4c8b6', 2))
  );
}

function windmill({ beat, tint = '#f2e8d6', light }: Pose): string {
  const sail = (turn: number) =>
    group(
      `rotate(${turn + beat * 90} 220 190)`,
      line('M220 190V10', '#6a4632', 10) +
        thin(box(226, 16, 50, 140, '#fbf4e6') + line('M226 50H276M226 84H276M226 118H276', '#b89a78', 4)),
    );
  return (
    soft(shape('M140 580L170 190H270L300 580Z', tint)) +
    soft(shape('M156 196C156 130 190 100 220 100C250 100 284 130 284 196Z', '#c8503c')) +
    box(200, 300, 42, 52, pane(light.isDark), 20) +
    thin(box(190, 470, 60, 110, '#6a4632', 26)) +
    [0, 90, 180, 270].map(sail).join('') +
    thin(dot(220, 190, 18, '#4a3020'))
  );
}

function temple({ tint = '#c23c30', light }: Pose): string {
  const roof = (y: number, reach: number) =>
    shape(
      `M${300 - reach - 40} ${y + 52}C${300 - reach * 0.7} ${y + 44} ${300 - reach * 0.4} ${y + 16} 300 ${y}C${300 + reach * 0.4} ${y + 16} ${300 + reach * 0.7} ${y + 44} ${300 + reach + 40} ${y + 52}L${300 + reach} ${y + 74}H${300 - reach}Z`,
      '#3f5260',
    );
  const floors = [0, 1, 2, 3]
    .map((at) => {
      const [y, reach] = [90 + at * 132, 110 + at * 34];
      const doors = [-1, 0, 1]
        .map((side) => box(286 + side * reach * 0.5, y + 84, 28, 52, pane(light.isDark, '#f2e2c0'), 3))
        .join('');
      return soft(box(300 - reach * 0.82, y + 60, reach * 1.64, 86, tint, 2)) + doors + soft(roof(y, reach));
    })
    .join('');
  return (
    thin(line('M300 100V14M284 60H316M288 40H312', '#e0b03c', 9)) + soft(box(80, 620, 440, 36, '#b4ac9e')) + floors
  );
}

function pyramid(): string {
  const rows = [130, 190, 250, 310, 370]
    .map((y) => line(`M${400 - (y - 40) * 0.92} ${y}H${400 + (y - 40) * 0.92}`, '#00000014', 5))
    .join('');
  return shape('M400 30L790 440H10Z', '#e0b26a') + shape('M400 30L790 440H520Z', '#b07f42') + rows;
}

function tent({ tint = '#f28a3a', light }: Pose): string {
  const glow = light.isDark ? '<path d="M230 40L100 300H360Z" fill="#ffd98a" opacity=".55"/>' : '';
  return (
    soft(shape('M230 30L450 300H10Z', tint)) +
    shape('M230 60L160 300H300Z', light.isDark ? '#ffe2a0' : '#7a4a2c') +
    glow +
    thin(line('M230 30L250 4M230 30L210 4M10 300L-6 312M450 300L466 312', '#6a4632', 7))
  );
}

const still = { lives: 'land' as const, isStill: true, stands: 'behind' as const };

export const buildings = {
  house: { ...still, isStill: false, box: [460, 420], tall: 0.4, place: 'village', does: 'play', draw: house },
  castle: { ...still, box: [560, 600], tall: 0.5, place: 'mountains', draw: castle },
  lighthouse: {
    lives: 'water',
    stands: 'behind',
    box: [1400, 760],
    tall: 0.62,
    wide: 0.46,
    place: 'sea',
    hour: 'night',
    does: 'play',
    draw: lighthouse,
  },
  tower: { ...still, box: [400, 800], tall: 0.6, place: 'city', draw: tower },
  bridge: { ...still, box: [500, 420], tall: 0.24, deck: 0.93, place: 'river', draw: bridge },
  windmill: { ...still, isStill: false, box: [440, 590], tall: 0.5, place: 'flowers', does: 'play', draw: windmill },
  temple: { ...still, box: [600, 660], tall: 0.52, place: 'mountains', draw: temple },
  pyramid: { ...still, box: [800, 440], tall: 0.3, place: 'desert', draw: pyramid },
  tent: { ...still, box: [460, 310], tall: 0.24, place: 'forest', draw: tent },
} satisfies Partial<Record<string, Thing>>;
