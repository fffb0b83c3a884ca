import { darker, dot, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

interface Steed {
  fur: string;
  dark: string;
  mane: string;
  muzzle: string;
  /** Has a short tail and no mane. */
  isShorn?: boolean;
  /** Drawn behind the body. */
  behind?: string;
  /** Drawn over body and head. */
  extra?: string;
}

const strides: Partial<Record<Pose['does'], number>> = { run: 44, walk: 22, jump: 30, ride: 44, dance: 16 };

function leg(x: number, turn: number, bend: number, fill: string, hip: number): string {
  const [kneeX, kneeY] = [x + Math.sin(turn) * 84, hip + 14 + Math.cos(turn) * 84];
  const [footX, footY] = [kneeX + Math.sin(turn - bend) * 84, kneeY + Math.cos(turn - bend) * 84];
  return line(`M${x} ${hip}L${kneeX} ${kneeY}L${footX} ${footY}`, fill, 34) + dot(footX + 4, footY + 2, 18, '#3a2c30');
}

/** The far and the near legs of a tall animal at a moment. */
function legs({ beat, does }: Pose, fur: string, dark: string, hip = 310): [far: string, near: string] {
  const reach = strides[does] ?? 0;
  const one = (x: number, late: number, fill: string) => {
    const turn = (reach * wave(beat, late) * Math.PI) / 180;
    return leg(x, turn, Math.max(0, Math.sin(turn + 0.5)) * (reach / 44) * 1.1, fill, hip);
  };
  return [thin(one(206, 0.5, dark) + one(384, 0.28, dark)), thin(one(184, 0, fur) + one(408, 0.78, fur))];
}

const gait = ({ beat, does }: Pose) => {
  const reach = strides[does] ?? 0;
  return `translate(0 ${-Math.abs(wave(beat)) * reach * 0.4}) rotate(${reach ? 2.5 * wave(beat, 0.1) : 0} 290 300)`;
};

/** A tall animal seen from the side: horse, unicorn, deer. */
const steed =
  ({ mane, muzzle, isShorn, behind = '', extra = '', ...own }: Steed) =>
  (pose: Pose): string => {
    const { tint } = pose;
    const [fur, dark] = tint ? [tint, darker(tint)] : [own.fur, own.dark];
    const flow = 10 * wave(pose.beat, 0.3) + (strides[pose.does] ?? 0) * 0.5;
    const [far, near] = legs(pose, fur, dark);
    const tail = soft(
      isShorn
        ? group(`rotate(${flow} 150 240)`, oval(134, 238, 34, 20, mane))
        : shape(
            `M150 250C110 220 ${70 - flow} ${230 + flow * 0.3} ${40 - flow} ${330 - flow}C${84 - flow} ${320 - flow} 120 330 168 280Z`,
            mane,
          ),
    );
    const body = soft(
      shape(
        'M140 270C140 220 190 204 260 212C330 216 370 200 400 150C420 112 446 84 480 82L560 130C566 150 552 164 530 164L476 156C468 200 456 280 430 316C390 356 220 356 176 334C150 320 140 300 140 270Z',
        fur,
      ) + oval(544, 142, 25, 21, muzzle),
    );
    const ear = thin(shape('M466 92L470 40L494 82Z', fur));
    const hair = isShorn
      ? ''
      : soft(
          shape(
            `M476 70C440 70 410 100 388 150C370 190 ${340 - flow} 206 ${316 - flow} 214C${340 - flow} 240 380 232 404 206C430 170 440 130 486 100Z`,
            mane,
          ),
        );
    const face = dot(498, 110, 9, '#2b1a20') + dot(501, 107, 3, '#fff') + dot(556, 138, 4, '#2b1a20');
    return far + group(gait(pose), tail + behind + body + extra + ear + hair + face) + near;
  };

const patches = [
  [190, 470],
  [250, 450],
  [310, 470],
  [370, 452],
  [220, 520],
  [290, 524],
  [360, 514],
  [426, 430],
  [436, 360],
  [452, 290],
  [466, 220],
  [418, 500],
]
  .map(([x = 0, y = 0], at) => oval(x, y, 20 + (at % 3) * 4, 17 + (at % 2) * 6, '#b8702c'))
  .join('');

function giraffe(pose: Pose): string {
  const fur = pose.tint ?? '#f2c25a';
  const [far, near] = legs(pose, fur, '#c8923a', 550);
  const neck = shape('M380 470L450 120C470 90 510 90 516 120L470 500C440 560 380 540 380 470Z', fur);
  const body = shape(
    'M140 500C140 450 200 434 270 440C340 442 400 430 440 440C480 470 460 540 430 564C380 596 220 596 176 574C150 560 140 530 140 500Z',
    fur,
  );
  const head =
    shape('M440 110C440 70 480 52 520 62L596 108C606 130 590 146 566 146L490 150C460 150 440 136 440 110Z', fur) +
    oval(578, 122, 26, 21, '#f8e2b0');
  const horns = thin(
    line('M470 66L460 22M500 62L500 18', fur, 11) +
      dot(460, 20, 11, '#7a4a24') +
      dot(500, 16, 11, '#7a4a24') +
      shape('M446 84L404 62L436 108Z', fur),
  );
  const tail = thin(
    line(`M148 480Q100 500 ${100 + 8 * wave(pose.beat)} 570`, fur, 12) +
      dot(100 + 8 * wave(pose.beat), 576, 13, '#7a4a24'),
  );
  return (
    far +
    group(
      gait(pose),
      tail + soft(neck + body) + patches + soft(head) + horns + dot(520, 96, 10, '#2b1a20') + dot(523, 93, 3.4, '#fff'),
    ) +
    near
  );
}

const size = {
  box: [600, 510] as const,
  tall: 0.38,
  lives: 'land' as const,
  place: 'meadow' as const,
  isAlive: true,
  saddle: 0.56,
};
const antlers =
  thin(
    line(
      'M470 80C452 50 420 44 404 4M436 46L446 6M420 34L384 34M486 78C492 50 520 40 524 6M500 48L484 12M512 34L546 30',
      '#c9a878',
      12,
    ),
  ) +
  [
    [190, 236],
    [226, 228],
    [262, 238],
    [300, 230],
    [338, 226],
    [208, 262],
    [246, 262],
    [286, 264],
  ]
    .map(([x = 0, y = 0]) => dot(x, y, 8, '#f8e8d0'))
    .join('') +
  oval(250, 330, 110, 17, '#f2dcc0');
const humps = soft(shape('M150 250C160 110 236 100 252 190C266 96 346 96 356 216L336 262H170Z', '#d8a55c'));
const tufts = soft(dot(214, 138, 24, '#b07c3c') + dot(302, 132, 24, '#b07c3c') + dot(484, 70, 20, '#b07c3c'));
const stripes = line(
  'M190 222L200 300M232 214L240 322M276 216L280 330M320 212L326 326M360 196L376 306M398 160L428 262M424 120L462 182M448 96L478 146',
  '#2c2c34',
  13,
);

export const steeds = {
  horse: {
    ...size,
    kin: ['#f4f0ea', '#5a4438'],
    draw: steed({ fur: '#a8683c', dark: '#7a4526', mane: '#3a2018', muzzle: '#8a5230' }),
  },
  zebra: {
    ...size,
    isItsColor: true,
    draw: steed({ fur: '#f6f4f0', dark: '#c8c6c4', mane: '#2c2c34', muzzle: '#3a3a42', extra: stripes }),
  },
  unicorn: {
    ...size,
    draw: steed({
      fur: '#fbf6fa',
      dark: '#d8cbe0',
      mane: '#f08ac0',
      muzzle: '#ffdfe8',
      extra: thin(shape('M486 80L532 4L504 84Z', '#ffd25a')),
    }),
  },
  deer: {
    ...size,
    place: 'forest',
    draw: steed({ fur: '#c68446', dark: '#8f5c34', mane: '#fbf0e0', muzzle: '#fbf0e0', isShorn: true, extra: antlers }),
  },
  camel: {
    ...size,
    place: 'desert',
    saddle: 0.66,
    draw: steed({
      fur: '#e0b068',
      dark: '#a87a3c',
      mane: '#b07c3c',
      muzzle: '#f2d8a8',
      isShorn: true,
      behind: humps + tufts,
    }),
  },
  giraffe: { ...size, box: [620, 750], tall: 0.52, isItsColor: true, draw: giraffe },
} satisfies Partial<Record<string, Thing>>;
