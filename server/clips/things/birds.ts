import { onAnimal } from './hats.ts';
import { box, dot, eye, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

/** A wing that flaps: drawn narrower and wider. */
export const flap = (inner: string, x: number, y: number, beat: number, least = 0.2) =>
  group(
    `translate(${x} ${y}) scale(1 ${least + (1 - least) * (0.5 + 0.5 * wave(beat))}) translate(${-x} ${-y})`,
    inner,
  );

const beak = '#f6a63a';
const isGoing = ({ does }: Pose) => ['walk', 'run', 'dance', 'jump'].includes(does);

/** Rocks from one foot to the other when it goes somewhere. */
const waddle = (pose: Pose, x: number, foot: number, inner: string) =>
  group(`rotate(${(isGoing(pose) ? 5 : 1) * wave(pose.beat)} ${x} ${foot})`, inner);

function penguin(pose: Pose): string {
  const wing = (side: number) =>
    group(
      `rotate(${side * (10 + 12 * wave(pose.beat))} ${150 + side * -80} 190)`,
      shape(
        side > 0
          ? 'M74 180C40 220 24 270 30 320C60 310 84 270 92 230Z'
          : 'M226 180C260 220 276 270 270 320C240 310 216 270 208 230Z',
        '#2c3448',
      ),
    );
  const body = shape(
    'M150 20C220 20 244 80 238 150C260 220 262 400 150 400C38 400 40 220 62 150C56 80 80 20 150 20Z',
    '#34405a',
  );
  const front = shape(
    'M150 96C180 66 222 90 214 140C236 220 236 380 150 380C64 380 64 220 86 140C78 90 120 66 150 96Z',
    '#fbfaf6',
  );
  const feet = thin(line('M112 398H96M188 398H204', beak, 26));
  return group(
    'translate(30 0)',
    waddle(
      pose,
      150,
      410,
      feet +
        soft(wing(1) + wing(-1)) +
        soft(body + front) +
        eye(118, 122) +
        eye(182, 122) +
        thin(shape('M130 146H170L150 174Z', beak)) +
        onAnimal(pose.worn, 150, 125, 0.21),
    ),
  );
}

function owl(pose: Pose): string {
  const fur = pose.tint ?? '#9a7048';
  const isAway = pose.does === 'fly';
  const wing = (side: number) => {
    const inner = soft(
      shape(
        isAway
          ? 'M150 170C90 90 30 80 -30 110C-20 190 40 260 130 280Z'
          : 'M92 180C50 230 48 320 92 380C124 330 126 240 92 180Z',
        '#7a5434',
      ),
    );
    const mirrored = side > 0 ? inner : group('matrix(-1 0 0 1 360 0)', inner);
    return isAway ? flap(mirrored, 180, 200, pose.beat, -0.3) : mirrored;
  };
  const body =
    shape('M180 70C260 70 290 150 284 240C284 350 240 410 180 410C120 410 76 350 76 240C70 150 100 70 180 70Z', fur) +
    shape(
      'M180 230C230 230 250 280 240 330C230 380 210 396 180 396C150 396 130 380 120 330C110 280 130 230 180 230Z',
      '#e8d2b0',
    );
  const specks = line(
    'M150 280l8 12l8 -12M196 280l8 12l8 -12M172 318l8 12l8 -12M146 350l8 12l8 -12M200 350l8 12l8 -12',
    '#a07c54',
    6,
  );
  const ears = shape('M96 110L84 36L148 78ZM264 110L276 36L212 78Z', fur);
  const disc = (x: number) => dot(x, 154, 50, '#f2e0c2') + dot(x, 154, 31, '#ffc83e');
  const isShut = pose.does === 'sleep';
  const pupils = isShut
    ? line('M112 154q22 16 44 0M204 154q22 16 44 0', '#3a2a20', 8)
    : eye(136, 154, 20) + eye(224, 154, 20);
  const feet = isAway ? '' : thin(line('M150 408v12M210 408v12', beak, 20));
  const stump = isAway ? '' : soft(box(90, 414, 180, 130, '#7a5438', 16)) + thin(oval(180, 420, 92, 18, '#c89a6c'));
  return (
    stump +
    wing(1) +
    wing(-1) +
    feet +
    soft(ears + body) +
    specks +
    soft(disc(136) + disc(224)) +
    pupils +
    thin(shape('M164 176H196L180 212Z', beak)) +
    onAnimal(pose.worn, 180, 154, 0.25)
  );
}

interface Water {
  body: string;
  head: string;
  bill: string;
}
/** Floats or walks, its breast to the right. */
const waterBird =
  ({ body: own, head, bill }: Water, isLong: boolean) =>
  (pose: Pose): string => {
    const body = pose.tint ?? own;
    const crown = pose.tint ?? head;
    const nod = 4 * wave(pose.beat);
    const [x, y] = isLong ? [364 + nod, 84] : [334 + nod, 128];
    const neck = isLong
      ? line(`M318 270C390 250 300 170 ${x - 18} ${y + 6}`, crown, 44)
      : line(`M316 250Q338 190 ${x - 4} ${y + 20}`, crown, 58);
    const face = dot(x, y, isLong ? 35 : 46, crown);
    const feet = isGoing(pose)
      ? thin(line(`M190 340l${12 * wave(pose.beat)} 50h22M244 340l${-12 * wave(pose.beat)} 50h22`, bill, 15))
      : '';
    const tail = shape('M100 240L20 190Q30 260 90 300Z', body);
    const wing = shape('M120 236C170 190 270 190 296 246C260 310 180 320 120 290Z', isLong ? '#e6e8ee' : '#00000022');
    return (
      feet +
      soft(tail + shape('M70 250C120 190 320 190 350 260C350 340 290 366 210 366C120 366 70 320 70 250Z', body)) +
      soft(neck + face) +
      soft(wing) +
      thin(shape(`M${x + 26} ${y - 6}L${x + 84} ${y + 10}L${x + 26} ${y + 26}Z`, bill)) +
      eye(x + 8, y - 10, 9)
    );
  };

function chicken(pose: Pose): string {
  const body = pose.tint ?? '#f8f2e6';
  const nod = isGoing(pose) ? 8 * wave(pose.beat) : 3 * wave(pose.beat);
  const step = isGoing(pose) ? 16 * wave(pose.beat) : 0;
  const feet = thin(line(`M180 320l${step} 70h26M232 320l${-step} 70h26`, beak, 14));
  const tail = shape(
    'M110 240C40 220 10 140 40 90C70 110 74 130 84 150C90 110 110 90 140 90C130 140 150 180 160 220Z',
    '#b8502c',
  );
  const comb = shape(
    `M${266 + nod} 74Q${260 + nod} 34 ${286 + nod} 50Q${296 + nod} 20 ${310 + nod} 48Q${336 + nod} 34 ${328 + nod} 76Z`,
    '#e0382e',
  );
  const head = shape(
    `M220 200C240 120 ${250 + nod} 70 ${300 + nod} 70C${350 + nod} 74 ${350 + nod} 130 ${326 + nod} 160C320 200 320 230 310 260Z`,
    body,
  );
  return (
    feet +
    soft(tail) +
    thin(comb) +
    soft(shape('M90 230C150 190 240 170 316 220C336 300 280 346 206 346C130 346 90 300 90 230Z', body) + head) +
    soft(shape('M130 240C170 220 230 230 250 260C220 310 160 310 130 240Z', '#e8d2ac')) +
    thin(
      shape(`M${338 + nod} 104L${382 + nod} 120L${336 + nod} 134Z`, beak) + oval(330 + nod, 156, 11, 20, '#e0382e'),
    ) +
    eye(312 + nod, 108, 10)
  );
}

function flamingo(pose: Pose): string {
  const body = pose.tint ?? '#f58aa8';
  const sway = 4 * wave(pose.beat);
  const legs = thin(line(`M176 300V470L172 584M176 300L230 400L176 440`, '#e8708e', 12));
  const neck = line(`M226 260C330 240 210 130 ${258 + sway} 74`, body, 32);
  return (
    legs +
    soft(shape('M60 250C110 180 240 190 262 250C250 320 120 340 60 250Z', body)) +
    soft(neck + dot(266 + sway, 64, 32, body)) +
    soft(shape('M80 244C130 210 200 220 220 252C180 290 120 290 80 244Z', '#e8708e')) +
    thin(
      shape(`M${288 + sway} 50C${330 + sway} 50 ${340 + sway} 90 ${318 + sway} 118L${290 + sway} 82Z`, '#fff2e6') +
        shape(`M${326 + sway} 84Q${332 + sway} 104 ${318 + sway} 118L${306 + sway} 100Z`, '#2c2c34'),
    ) +
    eye(268 + sway, 56, 7)
  );
}

function bird({ beat, tint = '#3f9ad8' }: Pose): string {
  const wing = shape('M250 196C230 90 170 30 110 0C130 90 170 180 220 222Z', tint);
  const far = shape('M210 190C180 90 120 40 60 20C90 100 130 170 190 214Z', '#2f78b4');
  const body =
    shape('M100 206C140 150 240 140 320 160C370 168 388 200 368 230C330 270 180 276 100 206Z', tint) +
    shape('M170 244C230 262 320 258 366 226C330 214 230 216 170 244Z', '#fff2dc');
  return (
    soft(shape('M120 196L20 150L34 200L10 236L120 226Z', tint)) +
    flap(soft(far), 210, 200, beat, -0.5) +
    soft(body) +
    thin(shape('M374 186L428 204L370 216Z', beak)) +
    eye(338, 190) +
    flap(soft(wing), 240, 206, beat, -0.5)
  );
}

const size = { lives: 'land' as const, isAlive: true };

export const birds = {
  penguin: { ...size, box: [360, 420], tall: 0.3, place: 'arctic', isItsColor: true, isDressy: true, draw: penguin },
  owl: { ...size, box: [360, 540], tall: 0.36, place: 'forest', hour: 'night', isDressy: true, draw: owl },
  duck: {
    ...size,
    box: [440, 410],
    tall: 0.2,
    lives: 'water',
    place: 'lake',
    draw: waterBird({ body: '#f8d24a', head: '#f8d24a', bill: '#f28a2c' }, false),
  },
  swan: {
    ...size,
    box: [470, 410],
    tall: 0.25,
    lives: 'water',
    place: 'lake',
    draw: waterBird({ body: '#fbfaf8', head: '#fbfaf8', bill: '#f28a2c' }, true),
  },
  chicken: { ...size, box: [400, 400], tall: 0.22, place: 'meadow', draw: chicken },
  flamingo: { ...size, box: [380, 600], tall: 0.34, place: 'lake', draw: flamingo },
  bird: {
    ...size,
    kin: ['#f2c23e', '#e8584a'],
    box: [460, 360],
    tall: 0.2,
    lives: 'air',
    place: 'meadow',
    does: 'fly',
    draw: bird,
  },
} satisfies Partial<Record<string, Thing>>;
