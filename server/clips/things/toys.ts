import { still } from './objects.ts';
import { box, dot, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

const bunch = [
  [90, 110, '#5ab4f0'],
  [272, 118, '#ffc83e'],
  [180, 76, '#f2503e'],
] as const;
const balloons = ({ beat, tint }: Pose) =>
  group(
    `rotate(${4 * wave(beat)} 180 520)`,
    line('M90 190Q140 380 180 516M180 130V516M272 200Q220 380 180 516', '#ffffffaa', 3) +
      bunch
        .map(([x, y, fill]) =>
          soft(oval(x, y, 66, 78, tint ?? fill) + shape(`M${x} ${y + 72}l-10 18h20z`, tint ?? fill)),
        )
        .join(''),
  );

function kite({ beat, tint = '#f2503e' }: Pose): string {
  const s = 12 * wave(beat);
  const bows = [
    [250, 330],
    [210, 400],
    [240, 470],
  ]
    .map(([x = 0, y = 0], at) =>
      shape(`M${x + s} ${y}l-22 -13v26zM${x + s} ${y}l22 -13v26z`, at % 2 ? '#5ab4f0' : '#ffd25a'),
    )
    .join('');
  return (
    line(`M230 250Q${270 + s} 320 ${212 + s} 400T${240 + s} 520`, '#fff6e8', 5) +
    thin(bows) +
    group(
      `rotate(${4 * wave(beat, 0.3)} 230 130)`,
      soft(
        shape('M230 10L370 130L230 270L90 130Z', tint) + shape('M230 10L370 130H230ZM230 130V270L90 130Z', '#ffd25a'),
      ),
    ) +
    line('M230 10V270M90 130H370', '#7a3a2c', 5)
  );
}

function ball({ beat, tint = '#fbfaf6' }: Pose): string {
  const spots = [0, 72, 144, 216, 288]
    .map((turn) => group(`rotate(${turn} 150 150)`, shape('M150 28L182 48L172 84H128L118 48Z', '#2c3040')))
    .join('');
  return group(
    `rotate(${beat * 360} 150 150)`,
    soft(dot(150, 150, 136, tint)) + shape('M150 108L190 138L174 184H126L110 138Z', '#2c3040') + spots,
  );
}

const basketball = ({ beat, tint = '#f0803a' }: Pose) =>
  group(
    `rotate(${beat * 360} 150 150)`,
    soft(dot(150, 150, 136, tint)) +
      line('M150 16V284M16 150H284M56 54Q128 150 56 246M244 54Q172 150 244 246', '#3a2420', 9),
  );

const yarn = ({ beat, tint = '#e8506a' }: Pose) =>
  line(`M240 262Q330 290 ${390 + 10 * wave(beat)} 262T470 276`, tint, 13) +
  group(
    `rotate(${12 * wave(beat)} 150 150)`,
    soft(dot(150, 150, 134, tint)) +
      line(
        'M40 110Q150 30 250 84M26 160Q150 70 276 130M40 214Q160 120 280 182M90 264Q200 190 262 226M100 36Q40 150 120 276M160 22Q90 150 180 280',
        '#ffffff66',
        9,
      ),
  );

const skateboard = ({ beat, tint = '#f2603e' }: Pose) =>
  thin([110, 410].map((x) => dot(x, 66 + wave(beat * 2), 17, '#fff2dc')).join('')) +
  soft(shape('M6 14C30 10 40 30 70 32H450C480 30 490 10 514 14C510 40 490 54 460 54H60C30 54 10 40 6 14Z', tint));

const ski = (y: number, tint: string) =>
  soft(shape(`M10 ${y}H470Q500 ${y} 512 ${y - 26}Q524 ${y + 6} 490 ${y + 16}H16Q4 ${y + 8} 10 ${y}Z`, tint));
const skis = ({ tint = '#e8503a' }: Pose) => ski(34, '#f2b83e') + ski(60, tint);

const sandcastle = ({ tint = '#e8bc78' }: Pose) => {
  const tower = (x: number, y: number, wide: number) =>
    soft(box(x, y, wide, 330 - y, tint, 6)) +
    thin([0, 1, 2].map((at) => box(x - 4 + (at * (wide - 14)) / 2, y - 22, 22, 30, tint, 4)).join('')) +
    box(x + wide / 2 - 8, y + 34, 16, 30, '#a8743c', 8);
  return (
    soft(shape('M0 340C60 280 440 280 500 340Z', tint)) +
    tower(196, 110, 108) +
    tower(96, 190, 92) +
    tower(312, 190, 92) +
    box(226, 250, 48, 80, '#a8743c', 24) +
    thin(line('M250 92V24', '#7a5238', 7) + shape('M250 24L304 42L250 60Z', '#e8402e'))
  );
};

/** What one plays and goes about with. */
export const toys = {
  balloons: {
    lives: 'air',
    stands: 'held',
    grip: [180, 500],
    box: [360, 520],
    tall: 0.36,
    place: 'meadow',
    rises: true,
    draw: balloons,
  },
  kite: { lives: 'air', box: [460, 540], tall: 0.3, place: 'meadow', does: 'fly', draw: kite },
  ball: { lives: 'land', box: [300, 300], tall: 0.1, place: 'meadow', draw: ball },
  basketball: { lives: 'land', box: [300, 300], tall: 0.11, place: 'garden', draw: basketball },
  yarn: { lives: 'land', box: [480, 290], tall: 0.11, wide: 0.14, place: 'room', draw: yarn },
  skateboard: { ...still, stands: 'under', box: [520, 84], tall: 0.06, place: 'city', draw: skateboard },
  skis: { ...still, isSwarm: true, stands: 'under', box: [526, 84], tall: 0.06, place: 'mountains', draw: skis },
  sandcastle: { ...still, box: [500, 340], tall: 0.2, place: 'beach', draw: sandcastle },
} satisfies Partial<Record<string, Thing>>;
