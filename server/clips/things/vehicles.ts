import { steeds } from './steeds.ts';
import { box, dot, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

/** A wheel whose spokes turn. */
const wheel = (x: number, y: number, r: number, beat: number, rim = '#dfe5ee') =>
  thin(dot(x, y, r, '#262a36')) +
  dot(x, y, r * 0.56, rim) +
  group(
    `rotate(${beat * 360} ${x} ${y})`,
    line(`M${x - r * 0.4} ${y}H${x + r * 0.4}M${x} ${y - r * 0.4}V${y + r * 0.4}`, '#6a7488', r * 0.14),
  );

const glass = (isDark: boolean) => (isDark ? '#7a96c8' : '#bfe6fa');
const lamp = (x: number, y: number, isDark: boolean) =>
  dot(x, y, 17, '#fff6d0') +
  (isDark ? `<path d="M${x + 8} ${y}L${x + 90} ${y - 50}V${y + 56}Z" fill="#fff0b0" opacity=".35"/>` : '');

function car({ beat, tint = '#e0382e', light, does }: Pose): string {
  // Nobody would be seen below a roof.
  const isOpen = does === 'ride';
  const screen = line('M444 136L412 74', '#dfe5ee', 12);
  const cabin = soft(shape('M150 130C176 60 210 34 270 30H340C390 32 420 70 448 128L430 150H150Z', tint));
  const windows =
    shape('M176 128C194 78 218 56 262 54V128ZM280 54H334C368 56 390 84 410 128H280Z', glass(light.isDark)) +
    line('M200 116L228 70M306 116L326 66', '#ffffff88', 8);
  const body = soft(
    shape(
      'M30 210C24 160 50 136 120 130H440C500 138 534 160 536 214C536 234 526 244 510 244H56C40 244 32 234 30 210Z',
      tint,
    ),
  );
  const bumpers = thin(box(24, 214, 60, 20, '#dfe5ee', 9) + box(484, 214, 56, 20, '#dfe5ee', 9));
  return (
    group(
      `translate(0 ${2 * wave(beat * 2)})`,
      (isOpen ? screen : cabin + windows) +
        body +
        bumpers +
        lamp(516, 178, light.isDark) +
        dot(42, 180, 11, '#ffb0a0') +
        line('M272 140V226M300 164H326', '#00000033', 5),
    ) +
    wheel(136, 240, 46, beat) +
    wheel(426, 240, 46, beat)
  );
}

function sportsCar({ beat, tint = '#e0281e', light, does }: Pose): string {
  const roof =
    soft(shape('M190 104C240 40 300 22 372 24C430 26 470 70 506 108Z', tint)) +
    shape('M226 100C262 58 300 42 346 42V100ZM362 42C414 44 442 74 470 102H362Z', glass(light.isDark)) +
    line('M262 92L292 58M388 92L408 60', '#ffffff88', 7);
  const body =
    shape(
      'M24 176C20 130 60 104 150 98H470C560 104 640 130 664 172C670 196 660 208 640 208H52C34 208 26 196 24 176Z',
      tint,
    ) + shape('M30 190H662Q662 208 640 208H52Q34 208 30 190Z', '#20222e');
  return (
    group(
      `translate(0 ${1.5 * wave(beat * 2)})`,
      thin(line('M60 104V70M110 100V70', '#20222e', 11) + box(14, 52, 140, 20, tint, 9)) +
        (does === 'ride' ? line('M494 110L452 60', '#dfe5ee', 11) : roof) +
        soft(body) +
        thin(shape('M250 130H350L330 164H270Z', '#20222e')) +
        shape('M566 130Q620 138 644 160L590 154Z', '#fff6d0') +
        (light.isDark ? '<path d="M640 156L690 130V200Z" fill="#fff0b0" opacity=".5"/>' : '') +
        dot(38, 146, 10, '#ffb0a0'),
    ) +
    wheel(150, 196, 50, beat, '#ffd25a') +
    wheel(536, 196, 50, beat, '#ffd25a')
  );
}

function tractor({ beat, tint = '#d8402f', light }: Pose): string {
  return (
    thin(line('M420 150V50', '#3a4256', 15)) +
    `<circle cx="${424 + 8 * wave(beat)}" cy="${24 - beat * 10}" r="${13 + beat * 12}" fill="#fff" opacity="${0.6 * (1 - beat)}"/>` +
    group(
      `translate(0 ${2 * wave(beat * 2)})`,
      soft(box(250, 140, 260, 110, tint, 22) + shape('M40 190C50 110 240 90 280 190L270 250H120Z', tint)) +
        soft(box(96, 96, 30, 84, '#2c3040', 12) + box(96, 146, 100, 32, '#2c3040', 14)) +
        thin(line('M262 148L232 100', '#3a4256', 10) + line('M214 108L252 92', '#20222e', 12)) +
        line('M440 166V226M466 166V226M492 166V226', '#00000044', 8) +
        lamp(506, 166, light.isDark),
    ) +
    wheel(150, 262, 108, beat, '#ffd25a') +
    wheel(440, 306, 64, beat, '#ffd25a')
  );
}

function bus({ beat, tint = '#f2a43e', light }: Pose): string {
  const panes = [50, 152, 254, 356].map((x) => box(x, 70, 86, 84, glass(light.isDark), 12)).join('');
  const body = soft(box(20, 30, 580, 250, tint, 40) + box(20, 186, 580, 36, '#fff6e8', 0));
  return (
    group(
      `translate(0 ${2 * wave(beat * 2)})`,
      body + panes + box(466, 70, 118, 108, glass(light.isDark), 16) + lamp(584, 238, light.isDark),
    ) +
    wheel(140, 284, 48, beat) +
    wheel(474, 284, 48, beat)
  );
}

function truck({ beat, tint = '#3f8f5a', light }: Pose): string {
  const load = soft(box(10, 40, 370, 230, '#f2ead8', 14)) + line('M60 90H330M60 150H330M60 210H330', '#d8ccb4', 8);
  const cab = soft(
    shape('M396 270V90C396 76 406 66 420 66H500C520 66 532 76 540 94L572 176C590 182 600 196 600 214V270Z', tint),
  );
  return (
    group(
      `translate(0 ${2 * wave(beat * 2)})`,
      load +
        cab +
        shape('M424 94H492C504 94 512 100 516 110L540 172H424Z', glass(light.isDark)) +
        lamp(584, 228, light.isDark),
    ) + [96, 206, 488].map((x) => wheel(x, 278, 46, beat)).join('')
  );
}

function fireTruck({ beat, tint = '#d8281e', light }: Pose): string {
  const rungs = Array.from({ length: 12 }, (_, at) => `M${40 + at * 34} 44V74`).join('');
  const ladder = thin(line(`M20 44H430M20 74H430${rungs}`, '#dfe5ee', 9));
  const flash = wave(beat * 2) > 0 ? '#6ac8ff' : '#2a6ae0';
  return (
    group(
      `translate(0 ${2 * wave(beat * 2)})`,
      ladder +
        soft(box(10, 90, 400, 180, tint, 16)) +
        [34, 126, 218, 310]
          .map(
            (x) =>
              box(x, 116, 76, 76, '#dfe5ee', 8) + line(`M${x + 8} 136H${x + 68}M${x + 8} 158H${x + 68}`, '#aab4c4', 6),
          )
          .join('') +
        soft(
          shape('M404 270V90C404 70 416 60 430 60H510C530 60 544 72 552 94L584 170C600 178 608 194 608 214V270Z', tint),
        ) +
        shape('M436 92H500C512 92 520 98 524 110L548 168H436Z', glass(light.isDark)) +
        box(10, 212, 594, 20, '#fff6e8', 0) +
        thin(box(448, 36, 62, 26, flash, 12)) +
        lamp(590, 246, light.isDark),
    ) + [104, 220, 500].map((x) => wheel(x, 278, 46, beat)).join('')
  );
}

/** A train is longer than the picture is wide, and so are its rails. */
const rails = (foot: number) =>
  thin(Array.from({ length: 24 }, (_, at) => box(at * 47, foot - 8, 26, 16, '#8a6a4c', 4)).join('')) +
  line(`M0 ${foot - 9}H1100`, '#b4bccb', 7);

function train({ beat, tint = '#d8402f', light }: Pose): string {
  const pane = light.isDark ? '#ffd98a' : '#cdeaf8';
  const coach = (x: number) =>
    soft(box(x, 70, 330, 170, '#f2ead8', 22) + box(x, 168, 330, 44, tint, 0)) +
    [26, 98, 170, 242].map((at) => box(x + at, 96, 56, 54, pane, 10)).join('') +
    [60, 120, 220, 280].map((at) => wheel(x + at, 252, 25, beat, '#8a94a6')).join('');
  const puffs = [0, 1, 2, 3]
    .map((at) => {
      const age = (at + beat) / 4;
      return `<circle cx="${1010 - age * 260}" cy="${34 - age * 20}" r="${12 + age * 34}" fill="#fff" opacity="${0.75 * (1 - age)}"/>`;
    })
    .join('');
  const cab =
    soft(box(710, 60, 130, 180, tint, 16) + box(700, 50, 150, 24, '#3a4256', 10)) + box(732, 92, 84, 58, pane, 10);
  const boiler =
    soft(box(820, 120, 220, 120, tint, 48)) +
    thin(
      box(990, 60, 36, 70, '#3a4256', 8) +
        box(900, 96, 44, 36, '#f2c24a', 16) +
        shape('M1030 210L1092 254H1010Z', '#3a4256'),
    );
  return (
    rails(288) +
    puffs +
    line('M320 236H380M680 236H720', '#3a4256', 12) +
    coach(10) +
    coach(360) +
    cab +
    boiler +
    dot(1040, 168, 17, '#fff4c0') +
    [760, 840, 920, 1000].map((x) => wheel(x, 246, 34, beat, '#f2c24a')).join('')
  );
}

function fastTrain({ beat, tint = '#2f6ad0', light }: Pose): string {
  const pane = light.isDark ? '#ffd98a' : '#2c4258';
  const windows = Array.from({ length: 15 }, (_, at) => box(24 + at * 50, 108, 34, 40, pane, 10)).join('');
  const nose = 'M0 70H790C900 74 1010 130 1080 206C1092 224 1080 238 1056 238H0Z';
  const blur = line(`M${20 + 30 * wave(beat)} 262H${700 + 30 * wave(beat)}`, '#ffffff55', 6);
  return (
    rails(268) +
    thin(box(10, 226, 1000, 30, '#3a4256', 8)) +
    soft(shape(nose, '#f6f8fb') + shape('M0 168H960C1010 176 1050 196 1076 206C1084 216 1080 222 1066 224H0Z', tint)) +
    windows +
    line('M372 74V234M744 74V234', '#c8d0dc', 5) +
    shape('M850 92C910 106 950 128 974 150H868Q852 150 850 138Z', '#2c4258') +
    dot(1030, 204, 11, '#fff4c0') +
    blur
  );
}

function bicycle({ beat, tint = '#2f9a94' }: Pose): string {
  const wheels = [90, 330]
    .map(
      (x) =>
        `<circle cx="${x}" cy="200" r="72" fill="none" stroke="#2a2e3c" stroke-width="12"/>${group(`rotate(${beat * 360} ${x} 200)`, line(`M${x - 66} 200H${x + 66}M${x} 134V266M${x - 46} 154L${x + 46} 246M${x + 46} 154L${x - 46} 246`, '#aab4c4', 3))}`,
    )
    .join('');
  return (
    wheels +
    thin(
      line('M90 200L150 90H280L190 204H90M150 90L190 204M280 90L330 200M280 90L270 46H306', tint, 13) +
        line('M120 74H176', '#5a3a2a', 18),
    ) +
    dot(190, 204, 16, '#3a4256')
  );
}

function motorcycle({ beat, tint = '#d8362c', light }: Pose): string {
  return (
    wheel(96, 220, 62, beat) +
    wheel(396, 220, 62, beat) +
    thin(line('M396 220L340 80L372 56M96 220L220 210', '#8a94a6', 17)) +
    soft(
      shape('M60 130C110 110 160 130 200 130L300 96C340 90 360 110 350 150L290 220H180C150 190 110 170 60 130Z', tint),
    ) +
    soft(box(70, 104, 140, 34, '#2c3040', 16)) +
    soft(dot(236, 210, 40, '#aab4c4')) +
    lamp(366, 104, light.isDark)
  );
}

/** A reindeer pulls it. */
function sleigh(pose: Pose): string {
  const { tint = '#c8302c' } = pose;
  const deer = steeds.deer.draw({ ...pose, does: 'run', tint: undefined });
  return (
    group('translate(430 22) scale(.74)', deer) +
    line('M330 250Q470 290 640 240', '#6a3a20', 7) +
    thin(line('M30 388H390Q440 386 436 340M110 330V388M300 330V388', '#e8b33a', 15)) +
    soft(
      shape(
        'M40 150C20 90 70 70 96 110C120 180 160 216 230 220H330C350 190 390 180 404 210C414 300 370 340 300 344H130C60 340 40 260 40 150Z',
        tint,
      ),
    ) +
    line('M62 150C70 270 110 312 160 314H300C350 312 374 280 380 236', '#ffd25a', 8)
  );
}

function helicopter({ beat, tint = '#f2a43e' }: Pose): string {
  const blade = Math.abs(wave(beat * 2)) * 260 + 20;
  const tail =
    soft(shape('M300 150L30 120V150L300 220Z', tint) + shape('M30 70L70 130H20Z', tint)) +
    line(`M30 ${134 - 30 * wave(beat * 2)}V${134 + 30 * wave(beat * 2)}`, '#5a6478', 9);
  return (
    tail +
    thin(line('M400 70V100', '#5a6478', 16)) +
    line(`M${400 - blade} 66H${400 + blade}`, '#5a6478', 11) +
    soft(
      shape(
        'M260 170C270 110 340 90 420 90C510 90 580 150 580 210C580 250 530 270 440 270C330 270 250 240 260 170Z',
        tint,
      ),
    ) +
    shape('M440 112C500 116 552 160 556 204H440Z', '#cdeaf8') +
    box(330, 124, 76, 62, '#cdeaf8', 14) +
    thin(line('M330 270V310M470 270V310M290 316H530', '#5a6478', 11))
  );
}

function plane({ tint = '#3f8fd8' }: Pose): string {
  const body =
    shape('M60 140L20 30H74L140 120Z', tint) +
    shape(
      'M40 150C120 110 420 110 540 124C600 132 626 154 620 168C600 196 420 206 200 196C120 192 60 180 40 150Z',
      '#f4f6fa',
    ) +
    shape('M60 170C200 196 480 196 618 166C600 196 420 206 200 196C120 192 80 182 60 170Z', tint);
  return (
    soft(shape('M300 130L210 20H260L400 130Z', '#c4cedc')) +
    soft(body) +
    [200, 240, 280, 320, 360, 400, 440].map((x) => dot(x, 146, 9, '#4a6a8a')).join('') +
    shape('M534 130Q580 134 596 148H540Z', '#4a6a8a') +
    soft(shape('M270 172L170 286H226L400 172Z', '#dfe5ee'))
  );
}

function rocket({ beat, tint = '#e8503a' }: Pose): string {
  const flame = shape(
    `M112 470C90 540 ${128 + 8 * wave(beat * 3)} 570 150 ${630 + 8 * wave(beat * 2)}C${172 + 8 * wave(beat * 3)} 570 210 540 188 470Z`,
    '#ff9a2c',
  );
  const core = shape(`M128 470C120 520 140 540 150 ${576 + 12 * wave(beat * 3)}C160 540 180 520 172 470Z`, '#fff2a8');
  const body =
    shape('M150 10C220 80 240 190 232 300L212 470H88L68 300C60 190 80 80 150 10Z', '#f2f4f8') +
    shape('M150 10C190 50 212 100 222 150H78C88 100 110 50 150 10Z', tint);
  return (
    soft(flame) +
    core +
    soft(shape('M84 330L20 440V500L96 450ZM216 330L280 440V500L204 450Z', tint)) +
    soft(body) +
    thin(dot(150, 230, 42, '#8a94a6')) +
    dot(150, 230, 30, '#5ac8f0') +
    line('M134 220Q142 206 156 206', '#fff', 7) +
    thin(box(96, 452, 108, 26, '#6a7488', 10))
  );
}

function ufo({ beat, tint = '#aab6cc' }: Pose): string {
  const lamps = [80, 150, 230, 310, 380]
    .map((x, at) => dot(x, 206 - Math.abs(x - 230) * 0.1, 13, (Math.floor(beat * 5) + at) % 2 ? '#ffd25a' : '#7af0ff'))
    .join('');
  const beam =
    '<linearGradient id="beam" x2="0" y2="1"><stop stop-color="#b8ffea" stop-opacity=".6"/><stop offset="1" stop-color="#b8ffea" stop-opacity="0"/></linearGradient><path d="M170 230L90 470H370L290 230Z" fill="url(#beam)"/>';
  return (
    beam +
    soft(shape('M130 130C130 50 180 14 230 14C280 14 330 50 330 130Z', '#9ae4f6')) +
    soft(oval(230, 178, 220, 62, tint)) +
    lamps +
    oval(190, 66, 24, 15, '#ffffff88')
  );
}

const panels = (tint: string) =>
  shape('M200 6C320 6 388 90 388 190C388 280 300 350 250 400H150C100 350 12 280 12 190C12 90 80 6 200 6Z', '#ffe6b8') +
  shape('M200 6C250 6 286 90 286 190C286 290 250 350 226 400H174C150 350 114 290 114 190C114 90 150 6 200 6Z', tint) +
  shape(
    'M200 6C320 6 388 90 388 190C388 280 300 350 250 400H240C290 340 340 280 340 190C340 90 290 20 200 6ZM200 6C80 6 12 90 12 190C12 280 100 350 150 400H160C110 340 60 280 60 190C60 90 110 20 200 6Z',
    tint,
  );

function balloon({ tint = '#e8503a' }: Pose): string {
  const riders =
    dot(184, 452, 15, '#f0b791') +
    dot(218, 450, 15, '#c98a5c') +
    shape('M169 450a15 15 0 0 1 30 0z', '#6b351d') +
    shape('M203 448a15 15 0 0 1 30 0z', '#231c24');
  return (
    thin(line('M130 370L164 470M270 370L236 470M200 400V470', '#6a4a34', 5)) +
    soft(panels(tint)) +
    thin(box(152, 466, 96, 78, '#b07a44', 14) + line('M156 486H244M156 510H244', '#8a5a30', 6)) +
    riders
  );
}

const rolls = { lives: 'land' as const, does: 'drive' as const };
const flies = { lives: 'air' as const, does: 'fly' as const };

export const vehicles = {
  car: {
    ...rolls,
    box: [620, 290],
    tall: 0.23,
    wide: 0.54,
    place: 'city',
    saddle: 0.24,
    seat: -0.01,
    isHull: true,
    draw: car,
  },
  sportsCar: {
    ...rolls,
    box: [690, 250],
    tall: 0.19,
    wide: 0.61,
    place: 'road',
    saddle: 0.24,
    seat: -0.02,
    isHull: true,
    draw: sportsCar,
  },
  tractor: { ...rolls, box: [530, 372], tall: 0.32, place: 'field', saddle: 0.6, seat: -0.09, draw: tractor },
  bus: { ...rolls, box: [690, 334], tall: 0.25, wide: 0.58, place: 'city', draw: bus },
  truck: { ...rolls, box: [690, 326], tall: 0.25, wide: 0.58, place: 'road', draw: truck },
  fireTruck: { ...rolls, box: [690, 326], tall: 0.26, wide: 0.58, place: 'city', draw: fireTruck },
  train: { ...rolls, box: [1100, 300], tall: 0.16, place: 'mountains', draw: train },
  fastTrain: { ...rolls, box: [1100, 280], tall: 0.15, place: 'mountains', draw: fastTrain },
  bicycle: { ...rolls, box: [420, 280], tall: 0.2, place: 'garden', saddle: 0.72, seat: -0.045, draw: bicycle },
  motorcycle: { ...rolls, box: [490, 290], tall: 0.2, place: 'road', saddle: 0.62, seat: -0.05, draw: motorcycle },
  sleigh: {
    ...rolls,
    box: [890, 400],
    tall: 0.25,
    wide: 0.6,
    place: 'arctic',
    saddle: 0.36,
    seat: -0.14,
    isHull: true,
    draw: sleigh,
  },
  helicopter: { ...flies, box: [680, 330], tall: 0.24, place: 'city', draw: helicopter },
  plane: { ...flies, box: [640, 300], tall: 0.22, place: 'clouds', isStill: true, draw: plane },
  rocket: { ...flies, box: [300, 640], tall: 0.46, place: 'space', rises: true, draw: rocket },
  ufo: { ...flies, box: [460, 480], tall: 0.32, place: 'field', hour: 'night', draw: ufo },
  balloon: {
    lives: 'air',
    kin: ['#3f8fd8', '#f2a83e'],
    box: [400, 560],
    tall: 0.42,
    place: 'mountains',
    isStill: true,
    rises: true,
    draw: balloon,
  },
} satisfies Partial<Record<string, Thing>>;
