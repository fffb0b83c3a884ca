import { flap } from './birds.ts';
import { onAnimal } from './hats.ts';
import { dot, eye, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

const isGoing = ({ does }: Pose) => ['walk', 'run', 'dance', 'jump', 'swim'].includes(does);

function butterfly({ beat, tint = '#f2803e' }: Pose): string {
  const wing =
    soft(
      shape('M200 180C210 80 290 10 370 30C400 90 350 180 210 200Z', tint) +
        shape('M204 200C290 200 350 240 330 310C280 350 210 290 200 220Z', '#ffb84a'),
    ) +
    dot(316, 82, 20, '#fff2c8') +
    dot(272, 130, 12, '#fff2c8') +
    dot(278, 268, 15, '#7a3a8a') +
    line('M370 30C400 90 350 180 210 200', '#3a2030', 7);
  const wide = 0.45 + 0.55 * Math.abs(wave(beat / 2));
  const side = (way: number) => group(`translate(200 0) scale(${way * wide} 1) translate(-200 0)`, wing);
  return (
    side(1) +
    side(-1) +
    line('M194 140Q176 90 150 84M206 140Q224 90 250 84', '#3a2030', 5) +
    thin(line('M200 156V270', '#4a2c3a', 22) + dot(200, 144, 17, '#4a2c3a'))
  );
}

function ladybug({ beat, tint = '#e0322c' }: Pose): string {
  const spots = [
    [150, 130, 17],
    [206, 104, 15],
    [262, 136, 16],
    [176, 190, 15],
    [236, 192, 14],
  ].map(([x = 0, y = 0, r]) => dot(x, y, r as number, '#2c2420'));
  return (
    thin(line(`M140 214l${-6 + 8 * wave(beat)} 40M200 220v38M260 214l${6 - 8 * wave(beat)} 40`, '#2c2420', 13)) +
    soft(dot(324, 168, 50, '#2c2420')) +
    eye(342, 156, 13) +
    line('M340 124Q356 92 380 96M318 120Q322 86 346 74', '#2c2420', 6) +
    soft(shape('M80 214C76 110 140 62 206 62C270 62 318 120 312 214C250 234 140 234 80 214Z', tint)) +
    line('M206 64Q226 140 214 226', '#2c2420', 7) +
    spots.join('')
  );
}

/** A swarm: each goes its own round, and shines at its own time. */
function fireflies({ beat }: Pose): string {
  const glow =
    '<radialGradient id="glow"><stop stop-color="#fffbd0"/><stop offset=".18" stop-color="#f6ff7a" stop-opacity=".9"/><stop offset="1" stop-color="#d8ff5a" stop-opacity="0"/></radialGradient>';
  const lights = Array.from({ length: 24 }, (_, at) => {
    const [x, y] = [40 + ((at * 0.618) % 1) * 520, 50 + ((at * 0.381 + 0.07 * (at % 5)) % 1) * 600];
    const shine = 0.35 + 0.65 * Math.max(0, wave(beat, at * 0.17));
    const r = (16 + (at % 4) * 8) * (0.7 + 0.3 * shine);
    const spot = `cx="${x + 16 * wave(beat, at * 0.3)}" cy="${y + 12 * wave(beat, at * 0.21)}"`;
    return `<circle ${spot} r="${r}" fill="url(#glow)" opacity="${shine.toFixed(2)}"/>`;
  });
  return glow + lights.join('');
}

function bee({ beat }: Pose): string {
  const wing = '<path d="M190 130C150 40 210 0 240 30C262 60 240 110 216 140Z" fill="#dff2ff" opacity=".82"/>';
  return (
    flap(wing + group('translate(60 6)', wing), 210, 140, beat * 2, 0.4) +
    soft(oval(200, 190, 120, 76, '#f8c22e')) +
    line('M160 124Q140 190 160 256M216 116Q200 190 216 264', '#2c2420', 26) +
    soft(dot(310, 180, 52, '#2c2420')) +
    eye(326, 168, 12) +
    line('M330 132Q350 96 376 100M306 130Q312 92 336 82', '#2c2420', 6) +
    thin(shape('M84 176L44 190L84 204Z', '#2c2420'))
  );
}

function dragon({ beat, tint = '#3fa86a' }: Pose): string {
  const s = (late: number) => 16 * wave(beat, late);
  const spine = `M30 ${300 + s(0.6)}C110 ${210 + s(0.5)} 170 ${330 + s(0.4)} 260 ${270 + s(0.3)}S410 ${220 + s(0.1)} 520 ${190 + s(0)}`;
  const wing = (fill: string) =>
    soft(
      shape(
        'M330 240C300 120 220 40 120 10C150 60 150 90 140 130C180 120 200 140 210 176C250 166 290 190 330 240Z',
        fill,
      ) +
        line(
          'M330 240C290 130 210 50 120 10M330 240C270 160 200 130 140 130M330 240C280 200 240 176 210 176',
          '#c9822c',
          8,
        ),
    );
  const spikes = [90, 160, 230, 300, 370, 440]
    .map((x, at) => shape(`M${x - 16} ${262 + s(0.5 - at * 0.08) - at * 8}l16 -44l20 40Z`, '#f2b84a'))
    .join('');
  const tip = shape(`M40 ${282 + s(0.6)}L0 ${250 + s(0.7)}L10 ${330 + s(0.7)}L50 ${318 + s(0.6)}Z`, tint);
  const belly = `<path transform="translate(4 20)" opacity=".5" d="${spine}" fill="none" stroke="#fff0b8" stroke-width="12" stroke-linecap="round"/>`;
  const head = shape(
    'M500 190C490 130 550 108 600 120C640 130 690 160 690 190C690 220 640 232 590 232C540 236 506 226 500 190Z',
    tint,
  );
  return (
    flap(wing('#f2b84a'), 330, 240, beat, 0.25) +
    thin(spikes) +
    soft(line(spine, tint, 62) + tip) +
    belly +
    thin(line(`M300 ${288 + s(0.3)}l-14 50l22 10M430 ${256 + s(0.1)}l-8 54l24 8`, tint, 24)) +
    group(
      `translate(0 ${s(0)})`,
      thin(shape('M540 130L500 50L566 116ZM580 122L570 36L610 120Z', '#f2e2b8')) +
        soft(head) +
        eye(586, 160, 13) +
        dot(670, 176, 6, '#2b1a20') +
        line('M684 206Q640 222 600 210', '#2b1a20', 5) +
        line('M668 200Q690 240 660 262', '#f2b84a', 6),
    ) +
    flap(wing('#ffd06a'), 330, 240, beat, 0.25)
  );
}

function dinosaur(pose: Pose): string {
  const skin = pose.tint ?? '#6aa84a';
  const step = isGoing(pose) ? 26 * wave(pose.beat) : 0;
  const leg = (x: number, by: number, fill: string) =>
    thin(line(`M${x} 380L${x + 14 + by * 0.6} 440L${x - 6 + by} 496h30`, fill, 44));
  const bob = group.bind(undefined, `translate(0 ${-Math.abs(step) * 0.3}) rotate(${1.5 * wave(pose.beat)} 260 380)`);
  const body = shape(
    'M20 420C90 420 120 300 200 260C240 240 290 230 320 190C310 120 350 60 430 56C520 54 580 90 580 130C580 160 540 170 490 170C440 172 430 190 426 230C420 330 380 420 280 424C200 428 110 440 20 420Z',
    skin,
  );
  const belly = shape('M290 404C370 390 404 320 414 240C380 280 330 300 290 330C270 350 262 390 290 404Z', '#e4ecb0');
  const spikes = [
    [60, 398],
    [116, 350],
    [170, 288],
    [230, 240],
    [296, 200],
  ]
    .map(([x = 0, y = 0]) => shape(`M${x - 20} ${y + 20}l10 -46l34 30Z`, '#f2a43e'))
    .join('');
  const teeth = shape('M470 168l10 16l10 -17l10 16l10 -18l10 15l10 -18Z', '#fffaf0');
  return (
    leg(300, -step, '#4f8436') +
    bob(
      thin(spikes) +
        soft(body + belly) +
        teeth +
        eye(444, 98, 14) +
        dot(556, 112, 6, '#2b1a20') +
        thin(line(`M400 270l44 ${20 + 6 * wave(pose.beat)}l8 22`, skin, 22)),
    ) +
    leg(240, step, skin)
  );
}

function turtle(pose: Pose): string {
  const skin = '#8ab858';
  const row = 14 * wave(pose.beat);
  const fins =
    pose.does === 'swim'
      ? soft(
          group(`rotate(${row} 330 250)`, shape('M330 240C370 290 400 340 390 380C340 370 300 320 290 270Z', skin)) +
            group(`rotate(${-row} 130 260)`, shape('M150 260C110 300 70 310 50 300C70 260 110 240 150 240Z', skin)),
        )
      : thin(line(`M150 270l${-10 + row} 44M300 270l${10 - row} 44`, skin, 46));
  const shell = shape(
    'M80 260C80 140 150 80 226 80C310 80 370 150 370 260C300 290 150 290 80 260Z',
    pose.tint ?? '#4f7a3e',
  );
  const plates = line(
    'M226 84V150M226 150L160 196L130 264M226 150L292 196L320 264M160 196H292M130 130L160 196M322 134L292 196',
    '#a8c46a',
    9,
  );
  return (
    fins +
    soft(shape('M340 220C370 150 470 140 474 200C470 250 400 262 350 256Z', skin)) +
    soft(shell) +
    plates +
    eye(436, 186, 11) +
    line('M470 214Q450 226 432 220', '#3a5a2c', 5)
  );
}

function frog(pose: Pose): string {
  const skin = pose.tint ?? '#5fb04a';
  const hop = pose.does === 'jump' ? 20 * Math.abs(wave(pose.beat)) : 0;
  const blow = 1 + 0.05 * wave(pose.beat);
  const thigh = (side: number) =>
    group(
      side > 0 ? 'translate(0 0)' : 'matrix(-1 0 0 1 400 0)',
      soft(shape(`M120 220C40 210 20 300 70 ${330 + hop}C110 ${346 + hop} 150 320 150 280Z`, skin)) +
        thin(line(`M70 ${340 + hop}h-44M70 ${340 + hop}l-30 14`, skin, 18)),
    );
  const eyes = [136, 264]
    .map((x) => soft(dot(x, 96, 44, skin)) + dot(x, 92, 27, '#fff8e0') + dot(x, 94, 15, '#1c2418'))
    .join('');
  return (
    thigh(1) +
    thigh(-1) +
    soft(
      shape(
        'M200 90C300 90 340 160 330 230C320 310 270 344 200 344C130 344 80 310 70 230C60 160 100 90 200 90Z',
        skin,
      ) + group(`translate(200 270) scale(${blow}) translate(-200 -270)`, oval(200, 270, 92, 62, '#e2eeb0')),
    ) +
    thin(line('M150 330v18M250 330v18', skin, 30)) +
    eyes +
    line('M120 186Q200 236 280 186', '#2c4a24', 8) +
    onAnimal(pose.worn, 200, 96, 0.34)
  );
}

function snail({ beat, tint = '#d88a4a' }: Pose): string {
  const long = 8 * wave(beat);
  return (
    soft(
      shape(
        `M30 300C100 270 300 290 340 240C350 190 ${380 + long} 170 ${410 + long} 200C${430 + long} 240 ${400 + long} 310 340 320H60C30 320 20 310 30 300Z`,
        '#e8cfa4',
      ),
    ) +
    thin(line(`M${392 + long} 196L${380 + long} 130M${412 + long} 200L${430 + long} 138`, '#e8cfa4', 11)) +
    dot(380 + long, 126, 10, '#2b1a20') +
    dot(430 + long, 134, 10, '#2b1a20') +
    soft(dot(200, 190, 112, tint)) +
    line('M200 190C200 160 236 160 240 194C244 236 176 246 158 200C142 140 220 104 272 140', '#8a4a20', 15)
  );
}

function crocodile(pose: Pose): string {
  const skin = pose.tint ?? '#5a8a4a';
  const wag = 14 * wave(pose.beat);
  const teeth = Array.from({ length: 8 }, (_, at) => shape(`M${486 + at * 20} 152l9 16l9 -16Z`, '#fffaf0')).join('');
  const spikes = Array.from({ length: 11 }, (_, at) =>
    shape(`M${70 + at * 32} ${150 - Math.sin(at / 4) * 36}l14 -26l16 26Z`, '#3f6a34'),
  ).join('');
  const legs = thin(line(`M190 210l${-14 + wag * 0.4} 50h26M360 210l${14 - wag * 0.4} 50h26`, skin, 34));
  return (
    legs +
    thin(spikes) +
    soft(
      shape(
        `M6 ${190 + wag}C90 170 130 120 240 110C340 104 420 110 470 130L650 140C670 150 664 164 640 164L480 168C460 220 380 230 270 230C170 230 90 220 6 ${190 + wag}Z`,
        skin,
      ) + shape('M470 176L640 176C650 196 560 206 470 206Z', '#86ac62'),
    ) +
    teeth +
    soft(dot(470, 112, 26, skin)) +
    eye(474, 106, 11)
  );
}

function snake({ beat, tint = '#6ab04a' }: Pose): string {
  const s = 10 * wave(beat);
  const body = `M20 ${250 + s}C70 ${190 - s} 110 ${300 + s} 170 ${250 - s}S270 ${200 + s} 320 ${250 - s}S420 220 410 140`;
  return (
    soft(line(body, tint, 44) + oval(416, 110, 46, 36, tint)) +
    line(body, '#f2d24a55', 12) +
    eye(430, 98, 10) +
    line(`M458 120l30 ${4 + s * 0.4}l14 -8M488 ${124 + s * 0.4}l14 8`, '#d8362c', 5)
  );
}

function bat({ beat, tint = '#5a4a6a' }: Pose): string {
  const wing = shape(
    'M230 120C290 40 380 20 450 60C420 90 420 120 410 150C380 130 350 140 340 170C310 150 280 160 250 200Z',
    tint,
  );
  const side = (mirror: string) => group(mirror, flap(soft(wing), 230, 130, beat, 0.1));
  return (
    side('scale(1)') +
    side('matrix(-1 0 0 1 460 0)') +
    soft(oval(230, 160, 46, 58, tint) + shape('M196 116L190 56L226 96ZM264 116L270 56L234 96Z', tint)) +
    eye(212, 140, 12) +
    eye(248, 140, 12) +
    shape('M218 172l7 14l7 -14M230 172l7 14l7 -14', '#fff')
  );
}

function seal({ beat, tint = '#7a8698' }: Pose): string {
  const s = 5 * wave(beat);
  const body = shape(
    `M20 330C60 300 120 300 180 270C220 230 240 180 250 130C260 60 370 50 392 120C410 190 380 260 370 330C360 360 120 364 60 356C40 370 10 380 0 366C0 350 6 340 20 330Z`,
    tint,
  );
  const fin = shape('M300 270C330 320 340 360 320 376C280 370 260 330 262 290Z', '#5c687a');
  const snout =
    oval(360, 150 + s, 40, 28, '#e2e6ec') +
    oval(374, 138 + s, 12, 8, '#2b1a20') +
    line(`M348 ${156 + s}l-44 6M350 ${164 + s}l-42 16M378 ${158 + s}l30 8`, '#ffffff', 4);
  return soft(body) + soft(fin) + snout + eye(316, 112 + s, 14) + eye(372, 106 + s, 12);
}

function crab({ beat, tint = '#e8502e' }: Pose): string {
  const s = 8 * wave(beat);
  const half = (side: string) =>
    group(
      side,
      thin(
        line(`M120 210L60 ${190 + s}L30 240M126 236L70 ${240 - s}L50 290M140 256L96 ${280 + s}L86 320`, tint, 17) +
          line(`M130 170C70 150 60 110 76 ${80 + s}`, tint, 22),
      ) +
        soft(
          shape(
            `M76 ${96 + s}C30 80 40 20 84 10C76 30 84 44 92 50C96 36 110 24 124 26C130 60 110 96 76 ${96 + s}Z`,
            tint,
          ),
        ),
    );
  return (
    half('scale(1)') +
    half('matrix(-1 0 0 1 440 0)') +
    thin(line('M190 150V110M250 150V110', tint, 11)) +
    soft(oval(220, 210, 112, 72, tint)) +
    dot(190, 100, 19, '#fff') +
    dot(250, 100, 19, '#fff') +
    dot(192, 100, 10, '#1c2030') +
    dot(252, 100, 10, '#1c2030') +
    line('M190 232Q220 252 250 232', '#7a1c10', 7)
  );
}

const size = { lives: 'land' as const, isAlive: true };

export const creatures = {
  butterfly: {
    ...size,
    kin: ['#4a9ae8', '#b86ae0'],
    box: [400, 360],
    tall: 0.22,
    lives: 'air',
    place: 'garden',
    does: 'fly',
    draw: butterfly,
  },
  bee: { ...size, box: [400, 290], tall: 0.14, lives: 'air', place: 'garden', does: 'fly', draw: bee },
  ladybug: { ...size, box: [400, 260], tall: 0.13, place: 'garden', does: 'walk', draw: ladybug },
  firefly: {
    ...size,
    box: [600, 700],
    tall: 0.62,
    wide: 0.3,
    lives: 'air',
    place: 'forest',
    hour: 'night',
    isSwarm: true,
    draw: fireflies,
  },
  dragon: { ...size, box: [700, 460], tall: 0.3, lives: 'air', place: 'clouds', does: 'fly', draw: dragon },
  dinosaur: { ...size, box: [600, 520], tall: 0.42, place: 'jungle', does: 'walk', draw: dinosaur },
  turtle: { ...size, box: [490, 390], tall: 0.22, place: 'beach', draw: turtle },
  frog: { ...size, box: [400, 370], tall: 0.2, place: 'lake', isDressy: true, draw: frog },
  snail: { ...size, box: [450, 330], tall: 0.16, place: 'garden', draw: snail },
  crocodile: { ...size, box: [680, 280], tall: 0.17, place: 'river', draw: crocodile },
  snake: { ...size, box: [520, 300], tall: 0.2, place: 'jungle', draw: snake },
  bat: { ...size, box: [460, 240], tall: 0.17, lives: 'air', place: 'forest', hour: 'night', does: 'fly', draw: bat },
  seal: { ...size, box: [420, 390], tall: 0.28, place: 'arctic', draw: seal },
  crab: { ...size, box: [440, 330], tall: 0.2, place: 'beach', draw: crab },
} satisfies Partial<Record<string, Thing>>;
