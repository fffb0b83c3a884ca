import { leafTree, palm, pine } from './plants.ts';
import { box, dot, full, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

/** Hides where a mountain meets the ground. */
const mist = (wide: number, foot: number, fill: string) =>
  `<linearGradient id="mist" x2="0" y2="1"><stop stop-color="${fill}" stop-opacity="0"/><stop offset=".8" stop-color="${fill}" stop-opacity=".6"/><stop offset="1" stop-color="${fill}" stop-opacity="0"/></linearGradient>` +
  oval(wide / 2, foot - 50, wide / 2, 50, 'url(#mist)');

const star = 'M150 0L160 26L188 28L166 45L174 72L150 56L126 72L134 45L112 28L140 26Z';
const baubles = [
  [150, 128, '#f2503e'],
  [118, 190, '#ffd25a'],
  [184, 200, '#5ab4f0'],
  [150, 246, '#f2503e'],
  [96, 274, '#5ab4f0'],
  [208, 288, '#ffd25a'],
  [130, 326, '#f2503e'],
  [238, 352, '#f2503e'],
  [70, 350, '#ffd25a'],
  [176, 356, '#5ab4f0'],
] as const;
const christmasTree = () =>
  group('translate(0 20)', pine('summer', 2)) +
  baubles.map(([x, y, fill]) => thin(dot(x, y, 12, fill)) + dot(x, y, 19, `${fill}44`)).join('') +
  shape(star, '#ffe07a');

function flower({ beat, tint = '#f2608a' }: Pose): string {
  const leaves = shape(
    'M146 400C90 400 60 360 44 320C100 320 140 350 146 400ZM150 350C200 350 240 310 254 270C200 272 160 300 150 350Z',
    '#5fa84c',
  );
  const petals = [0, 45, 90, 135, 180, 225, 270, 315]
    .map((turn) => soft(group(`rotate(${turn} 150 144)`, oval(150, 78, 36, 62, tint))))
    .join('');
  return group(
    `rotate(${4 * wave(beat)} 150 500)`,
    thin(line('M150 498Q140 340 150 170', '#4f9440', 15) + leaves) + petals + soft(dot(150, 144, 38, '#ffc83e')),
  );
}

function mushroom({ tint = '#d8362c' }: Pose): string {
  const spots = [
    [130, 110, 22],
    [210, 70, 26],
    [290, 120, 20],
    [190, 150, 16],
    [250, 156, 13],
  ]
    .map(([x = 0, y = 0, r = 0]) => dot(x, y, r, '#fff6ea'))
    .join('');
  return (
    soft(shape('M160 180H250C250 260 264 320 280 350C250 374 160 374 130 350C150 320 162 260 160 180Z', '#f6ecd8')) +
    soft(shape('M40 190C40 90 120 20 206 20C292 20 372 90 372 190C300 214 110 214 40 190Z', tint)) +
    spots
  );
}

function cactus(): string {
  const thorns = [120, 180, 240, 300, 360]
    .map((y) => line(`M140 ${y}h-12M180 ${y}h12M160 ${y + 20}v10`, '#e8f2c0', 4))
    .join('');
  return (
    thin(line('M60 170V230Q60 270 110 270H150M260 110V190Q260 230 210 230H170', '#4a8f50', 46)) +
    soft(box(116, 40, 88, 380, '#56a05c', 44)) +
    thorns +
    thin(dot(160, 36, 18, '#f28ab0') + dot(140, 44, 12, '#f8b8d0') + dot(180, 44, 12, '#f8b8d0'))
  );
}

function volcano({ beat, light }: Pose): string {
  const puffs = Array.from({ length: 7 }, (_, at) => {
    const age = ((at + beat) % 7) / 7;
    return `<circle cx="${350 + Math.sin(at * 2.1) * 90 * age}" cy="${190 - age * 150}" r="${26 + age * 54}" fill="#6a5a66" opacity="${0.75 * (1 - age)}"/>`;
  }).join('');
  const sparks = Array.from({ length: 16 }, (_, at) => {
    const age = (at * 0.37 + beat) % 1;
    return dot(
      350 + Math.sin(at * 4.7) * 200 * age,
      210 - 330 * age + 420 * age * age,
      9 - age * 4,
      age > 0.5 ? '#ff7a2c' : '#ffe07a',
    );
  }).join('');
  const lava = shape(
    'M276 214Q350 240 424 214L430 236C410 250 420 330 440 370C420 380 400 340 392 300C380 330 384 440 360 470C336 450 340 350 320 290C310 330 300 360 280 364C280 320 300 260 270 232Z',
    '#ff6a24',
  );
  return (
    puffs +
    sparks +
    full(shape('M10 590C140 530 230 330 276 214Q350 236 424 214C470 330 560 530 690 590Q350 640 10 590Z', '#5a4650')) +
    soft(lava) +
    line('M350 240Q340 330 358 440M410 240Q404 300 428 350', '#ffd25a', 9) +
    dot(350, 214, 90, '#ff8a2c44') +
    mist(700, 620, light.haze[0])
  );
}

const fuji = ({ light }: Pose) =>
  full(
    shape(
      'M0 520C190 470 330 210 418 96Q500 74 582 96C670 210 810 470 1000 520Z',
      light.isDark ? '#4a5c94' : '#6f8ec4',
    ),
  ) +
  soft(
    shape(
      'M300 270C350 200 390 132 418 96Q500 74 582 96C610 132 650 200 700 270L652 246L618 300L576 240L536 320L494 244L452 306L414 240L368 292L350 244Z',
      '#fbfdff',
    ),
  ) +
  mist(1000, 560, light.haze[0]);

const cliff = [
  [0, 250, 150, 450],
  [84, 150, 130, 500],
  [170, 96, 84, 520],
  [448, 90, 90, 540],
  [510, 140, 130, 500],
  [590, 240, 110, 420],
] as const;
function waterfall({ beat, light }: Pose): string {
  const [water, foam] = light.isDark ? ['#5f86c8', '#c4d8f6'] : ['#7cc8ee', '#ffffff'];
  const threads = Array.from({ length: 15 }, (_, at) => {
    const x = 246 + at * 14.6;
    const down = ((at * 0.37 + beat) % 1) * 130;
    return `<path d="M${x} 92Q${x + (x - 348) * 0.06} 300 ${x + (x - 348) * 0.2} 640" fill="none" stroke="${foam}" stroke-width="${6 + (at % 3) * 3}" stroke-dasharray="${60 + (at % 4) * 16} 50" stroke-dashoffset="${-down}" opacity=".7"/>`;
  }).join('');
  const spray = Array.from({ length: 14 }, (_, at) => {
    const age = (at * 0.31 + beat) % 1;
    return `<circle cx="${214 + at * 21 + Math.sin(at * 3) * 20}" cy="${652 - age * 70}" r="${26 + age * 30}" fill="${foam}" opacity="${0.7 * (1 - age)}"/>`;
  }).join('');
  const stones = cliff
    .map(([x, y, wide, tall], at) => box(x, y, wide, tall, at % 2 ? '#8a7f78' : '#7a706c', 40))
    .join('');
  const bushes = [
    [40, 250, 62],
    [118, 160, 58],
    [196, 100, 50],
    [500, 94, 52],
    [576, 146, 60],
    [656, 240, 62],
    [24, 440, 44],
    [676, 430, 46],
    [150, 350, 30],
    [560, 330, 32],
  ].map(([x = 0, y = 0, r = 0], at) => soft(oval(x, y, r, r * 0.72, at % 2 ? '#5fa84c' : '#4a9040')));
  return (
    soft(stones) +
    shape('M236 104Q348 66 460 104C466 300 480 480 500 650H196C216 480 230 300 236 104Z', water) +
    threads +
    bushes.join('') +
    soft(oval(350, 662, 344, 34, water)) +
    line('M120 664H240M450 668H590M300 682H400', `${foam}aa`, 6) +
    spray +
    thin(oval(70, 668, 52, 26, '#8a7f78') + oval(626, 674, 58, 25, '#7a706c') + oval(168, 684, 30, 14, '#8a7f78'))
  );
}

const hues = ['#f2503e', '#f8983a', '#ffd84a', '#5fc05a', '#4a9ae8', '#8a5ad0'];
const rainbow = () =>
  `<g opacity=".62">${hues.map((hue, at) => `<path d="M${40 + at * 20} 500A${460 - at * 20} ${440 - at * 20} 0 0 1 ${960 - at * 20} 500" fill="none" stroke="${hue}" stroke-width="21"/>`).join('')}</g>`;

function fireworks({ beat }: Pose): string {
  const bursts = [
    [220, 250, '#ff5a7a', 0],
    [580, 200, '#5ad0ff', 0.36],
    [420, 400, '#ffd25a', 0.7],
  ] as const;
  return bursts
    .map(([x, y, tint, late]) => {
      const age = (beat + late) % 1;
      const reach = 210 * (1 - (1 - age) ** 3);
      const rays = Array.from({ length: 22 }, (_, ray) => {
        const turn = (ray / 22) * 2 * Math.PI;
        const far = reach * (0.8 + 0.2 * ((ray * 7) % 3));
        const [dx, dy] = [Math.cos(turn), Math.sin(turn)];
        return (
          line(
            `M${x + dx * far * 0.6} ${y + dy * far * 0.6 + age * 30}L${x + dx * far} ${y + dy * far + age * 50}`,
            tint,
            8,
          ) + dot(x + dx * far, y + dy * far + age * 50, 7, '#fff')
        );
      }).join('');
      return `<g opacity="${Math.min(1, 2.2 * (1 - age))}"><circle cx="${x}" cy="${y}" r="${reach * 1.1}" fill="${tint}" opacity=".16"/>${rays}</g>`;
    })
    .join('');
}

function campfire({ beat }: Pose): string {
  const flame = (size: number, late: number, fill: string) => {
    const [tip, lean] = [40 + 26 * wave(beat, late) + (1 - size) * 210, 16 * wave(beat, late + 0.3)];
    const reach = 92 * size;
    return shape(
      `M${200 - reach} 300C${200 - reach} 220 ${190 + lean} 190 ${200 + lean} ${tip}C${230 + lean} 180 ${200 + reach} 220 ${200 + reach} 300Q200 350 ${200 - reach} 300Z`,
      fill,
    );
  };
  const sparks = [0, 1, 2, 3, 4, 5].map((at) => {
    const age = (at * 0.29 + beat) % 1;
    return `<circle cx="${200 + Math.sin(at * 5 + age * 3) * 70}" cy="${230 - age * 220}" r="6" fill="#ffd25a" opacity="${1 - age}"/>`;
  });
  return (
    '<radialGradient id="glow"><stop stop-color="#ffb04a" stop-opacity=".7"/><stop offset="1" stop-color="#ffb04a" stop-opacity="0"/></radialGradient>' +
    oval(200, 250, 200, 190, 'url(#glow)') +
    flame(1, 0, '#ff7a2c') +
    flame(0.68, 0.2, '#ffb43a') +
    flame(0.4, 0.45, '#fff0a8') +
    thin(line('M90 350L310 310M90 310L310 350', '#7a5034', 34)) +
    sparks.join('')
  );
}

function snowman(): string {
  const arms = line('M90 250L20 190M250 250L320 180M34 204L20 224M306 196L322 212', '#6a4a34', 10);
  const scarf = shape('M110 190Q170 220 230 190L236 214Q170 246 104 214ZM206 210L232 290H200L188 214Z', '#d8402f');
  const hat = box(112, 92, 116, 18, '#2a2e3c') + box(130, 24, 80, 74, '#2a2e3c', 8);
  const coal =
    dot(150, 142, 7, '#1c2030') +
    dot(192, 142, 7, '#1c2030') +
    dot(170, 240, 7, '#1c2030') +
    dot(170, 276, 7, '#1c2030');
  return (
    thin(arms) +
    full(dot(170, 400, 98, '#f4f8fc')) +
    full(dot(170, 262, 74, '#f6fafd')) +
    full(dot(170, 148, 58, '#fafcff')) +
    soft(scarf) +
    thin(hat) +
    coal +
    thin(shape('M170 154L238 168L170 172Z', '#f2803e'))
  );
}

const still = { lives: 'land' as const, isStill: true };

export const nature = {
  tree: {
    ...still,
    stands: 'behind',
    box: [300, 400],
    tall: 0.55,
    place: 'meadow',
    draw: ({ season }) => leafTree(season, 2),
  },
  palm: { ...still, stands: 'behind', box: [400, 520], tall: 0.58, place: 'beach', draw: () => palm(2) },
  christmasTree: { ...still, stands: 'behind', box: [300, 420], tall: 0.5, place: 'room', draw: christmasTree },
  flower: { lives: 'land', kin: ['#f6c23e', '#a874e0'], box: [300, 500], tall: 0.4, place: 'garden', draw: flower },
  mushroom: { ...still, box: [410, 370], tall: 0.24, place: 'forest', draw: mushroom },
  cactus: { ...still, stands: 'behind', box: [320, 420], tall: 0.4, place: 'desert', draw: cactus },
  volcano: {
    lives: 'land',
    stands: 'behind',
    box: [700, 620],
    tall: 0.55,
    place: 'desert',
    hour: 'dusk',
    does: 'play',
    draw: volcano,
  },
  fuji: { ...still, stands: 'behind', foot: 0.03, box: [1000, 560], tall: 0.36, wide: 0.56, place: 'lake', draw: fuji },
  waterfall: {
    lives: 'land',
    stands: 'behind',
    box: [700, 700],
    tall: 0.46,
    wide: 0.5,
    place: 'jungle',
    does: 'play',
    draw: waterfall,
  },
  rainbow: { lives: 'sky', isStill: true, box: [1000, 500], tall: 0.3, place: 'meadow', draw: rainbow },
  fireworks: { lives: 'sky', box: [800, 700], tall: 0.62, place: 'city', hour: 'night', does: 'play', draw: fireworks },
  campfire: {
    lives: 'land',
    box: [400, 390],
    tall: 0.24,
    place: 'forest',
    hour: 'night',
    does: 'play',
    draw: campfire,
  },
  snowman: { ...still, box: [340, 500], tall: 0.42, place: 'village', draw: snowman },
} satisfies Partial<Record<string, Thing>>;
