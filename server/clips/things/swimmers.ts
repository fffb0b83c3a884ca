import { box, dot, eye, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

function whale({ beat, tint = '#4a74b4' }: Pose): string {
  const tail = group(
    `rotate(${8 * wave(beat, 0.15)} 150 200)`,
    soft(
      shape('M150 190C100 160 60 110 10 104C10 150 40 190 80 204C40 224 20 256 24 296C80 290 120 250 160 220Z', tint),
    ),
  );
  const body = shape(
    'M120 200C190 130 300 70 450 70C590 70 680 140 680 210C680 280 590 320 470 320C320 320 190 280 120 216Z',
    tint,
  );
  const belly = shape('M678 220C674 284 590 320 470 320C360 320 260 300 190 262C340 280 560 280 678 220Z', '#eef2f8');
  const fin = group(
    `rotate(${14 * wave(beat)} 470 280)`,
    shape('M490 276C470 330 420 380 360 392C360 340 390 290 430 262Z', '#3a60a0'),
  );
  const spout = line('M470 60Q460 20 420 10M470 60Q480 20 520 10', '#d8f0ff', 9);
  return (
    tail +
    soft(body + belly) +
    line('M640 262Q560 292 440 290M620 282Q540 306 430 304', '#b4c2d8', 4) +
    soft(fin) +
    eye(590, 196, 12) +
    line('M676 230Q630 250 590 236', '#1c2438', 5) +
    spout
  );
}

function fish({ beat, tint = '#f2803e' }: Pose): string {
  const tail = group(
    `translate(130 0) scale(${0.75 + 0.25 * wave(beat)} 1) translate(-130 0)`,
    soft(shape('M140 160C90 110 50 70 20 70C30 120 34 200 20 250C60 250 100 210 140 170Z', '#ffb84a')),
  );
  const body =
    shape(
      'M120 164C170 90 260 60 340 80C410 98 440 140 440 166C440 200 400 240 330 250C250 260 170 234 120 164Z',
      tint,
    ) + shape('M300 74C276 130 276 200 300 254L256 250C232 200 232 130 256 82Z', '#fff6ec');
  const fin = group(
    `rotate(${16 * wave(beat, 0.3)} 300 180)`,
    shape('M310 176C280 180 240 210 232 240C270 246 310 220 322 192Z', '#ffb84a'),
  );
  return (
    tail +
    soft(shape('M200 80C230 30 300 20 330 40C330 70 320 90 300 100Z', '#ffb84a')) +
    soft(body) +
    soft(fin) +
    dot(376, 142, 17, '#fff') +
    dot(380, 142, 10, '#1c2438') +
    line('M436 182Q416 192 402 184', '#7a3a20', 5)
  );
}

function dolphin({ beat, tint = '#6a94b8' }: Pose): string {
  const tail = group(
    `rotate(${9 * wave(beat, 0.1)} 130 220)`,
    soft(
      shape(
        'M130 214C90 200 50 210 20 250C60 250 80 256 92 274C100 300 120 320 150 326C146 290 150 250 160 236Z',
        tint,
      ),
    ),
  );
  const body = shape(
    'M120 226C180 130 290 70 400 84C450 90 480 112 500 138C540 140 580 150 590 164C580 180 530 184 496 186C440 230 260 210 150 246Z',
    tint,
  );
  const belly = shape('M588 166C570 182 530 184 496 186C440 226 330 218 240 226C330 196 440 190 480 168Z', '#eef4fa');
  return (
    tail +
    soft(shape('M290 90C270 50 240 30 200 24C220 60 220 90 230 120Z', tint)) +
    soft(body + belly) +
    soft(shape('M390 200C380 250 340 280 300 284C310 250 330 220 350 196Z', '#55809f')) +
    eye(452, 136, 10) +
    line('M586 166Q530 176 494 166', '#3a566e', 4)
  );
}

function shark({ beat, tint = '#7488a0' }: Pose): string {
  const tail = group(
    `translate(120 0) scale(${0.8 + 0.2 * wave(beat)} 1) translate(-120 0)`,
    soft(shape('M140 190C100 150 60 70 10 50C30 120 40 170 60 200C40 230 30 260 20 300C70 290 110 250 150 220Z', tint)),
  );
  const body =
    shape(
      'M110 200C200 130 320 100 440 110C560 120 640 170 668 204C640 240 540 270 440 276C320 280 200 260 110 216Z',
      tint,
    ) + shape('M668 206C640 240 540 270 440 276C340 280 240 264 180 240C320 246 520 240 668 206Z', '#f0f4f8');
  const teeth = Array.from({ length: 7 }, (_, at) =>
    shape(`M${556 + at * 15} ${236 - at * 3}l7 13l8 -14Z`, '#fff'),
  ).join('');
  return (
    tail +
    soft(shape('M330 116C320 60 280 16 240 4C250 60 250 100 256 130Z', tint)) +
    soft(body) +
    soft(shape('M420 250C410 310 370 350 320 360C330 310 350 270 370 244Z', '#5c7088')) +
    line('M480 150Q470 180 480 212M500 154Q490 182 500 208M520 158Q512 182 520 204', '#5a6c82', 5) +
    eye(592, 170, 10) +
    teeth
  );
}

function octopus({ beat, tint = '#e0607a' }: Pose): string {
  const arms = Array.from({ length: 8 }, (_, at) => {
    const [x, sway] = [96 + at * 30, 26 * wave(beat, at * 0.13)];
    const out = (at - 3.5) * 26;
    return line(
      `M${x} 250C${x + out * 0.5} 310 ${x + out - sway} 340 ${x + out + sway} ${396 - Math.abs(at - 3.5) * 10}`,
      at % 2 ? tint : '#c04a66',
      32,
    );
  }).join('');
  return (
    thin(arms) +
    soft(
      shape('M200 20C300 20 340 100 320 180C316 250 270 280 200 280C130 280 84 250 80 180C60 100 100 20 200 20Z', tint),
    ) +
    eye(156, 180, 20) +
    eye(244, 180, 20) +
    line('M176 220Q200 238 224 220', '#5a1a2c', 7) +
    dot(140, 90, 15, '#ffffff33') +
    dot(176, 64, 9, '#ffffff33')
  );
}

function jellyfish({ beat, tint = '#b88af0' }: Pose): string {
  const wide = 1 + 0.07 * wave(beat);
  const arms = Array.from({ length: 7 }, (_, at) => {
    const [x, s] = [96 + at * 35, 18 * wave(beat, at * 0.1 + 0.2)];
    return line(
      `M${x} 190C${x + s} 270 ${x - s} 330 ${x + s} ${440 - Math.abs(at - 3) * 26}`,
      at % 2 ? '#ffd2f0' : tint,
      at % 2 ? 9 : 17,
    );
  }).join('');
  return group(
    `translate(200 0) scale(${wide} 1) translate(-200 0)`,
    `<g opacity=".86">${thin(arms)}</g><g opacity=".92">${soft(shape('M40 200C40 80 110 20 200 20C290 20 360 80 360 200C330 220 310 196 280 210C250 224 230 200 200 212C170 224 150 200 120 210C90 220 70 216 40 200Z', tint))}</g>` +
      oval(160, 90, 52, 26, '#ffffff44'),
  );
}

function boat({ tint = '#c8503a', does }: Pose): string {
  // Whoever sits in it, sits where one of the sails would hang.
  const jib = does === 'ride' ? '' : soft(shape('M212 70C150 160 90 270 70 370H212Z', '#f2e6d2'));
  const sails =
    shape('M240 30C330 120 390 240 400 370H240Z', '#fff8ec') + shape('M240 220L356 220Q376 262 386 300H240Z', tint);
  const hull =
    shape('M30 400H430C420 450 390 494 360 512H110C70 494 40 450 30 400Z', tint) +
    shape('M28 396H432L428 420H32Z', '#fff2dc');
  return (
    thin(line('M226 420V20', '#7a5238', 12)) +
    soft(sails) +
    jib +
    thin(shape('M226 20L280 38L226 54Z', tint)) +
    soft(hull)
  );
}

function ship({ tint = '#2c4a78' }: Pose): string {
  const funnels =
    shape('M300 60H356V150H300ZM390 60H446V150H390Z', '#e8503a') +
    shape('M300 60H356V84H300ZM390 60H446V84H390Z', '#2b2a34');
  const decks = shape('M180 140H520V200H180ZM130 196H560V270H130Z', '#f8f6f0');
  const hull =
    shape('M30 264H620C610 320 580 380 550 410H110C70 380 40 320 30 264Z', tint) +
    shape('M54 350H600C590 376 570 398 550 410H110C84 396 66 374 54 350Z', '#c83a34');
  return (
    soft(funnels) +
    soft(decks) +
    [160, 210, 260, 310, 360, 410, 460, 510].map((x) => dot(x, 234, 11, '#ffd48a')).join('') +
    soft(hull)
  );
}

function submarine({ beat, tint = '#f2b83a' }: Pose): string {
  return (
    thin(line('M330 90V30H370', '#8a94a6', 16)) +
    soft(box(270, 80, 130, 90, tint, 26)) +
    thin(line(`M44 ${232 - 44 * wave(beat * 2)}V${232 + 44 * wave(beat * 2)}`, '#8a94a6', 18)) +
    soft(
      shape(
        'M60 230C80 160 180 140 330 140C500 140 600 170 600 232C600 300 500 324 330 324C180 324 80 300 60 230Z',
        tint,
      ),
    ) +
    [220, 330, 440].map((x) => thin(dot(x, 228, 38, '#8a94a6')) + dot(x, 228, 26, '#bfe8fa')).join('') +
    dot(572, 232, 14, '#fff6d0')
  );
}

const swims = { lives: 'deep' as const, does: 'swim' as const, isAlive: true };
const floats = { lives: 'water' as const, place: 'sea' as const, isStill: true };

export const swimmers = {
  whale: { ...swims, box: [700, 420], tall: 0.32, place: 'sea', draw: whale },
  dolphin: { ...swims, box: [600, 360], tall: 0.26, place: 'sea', draw: dolphin },
  shark: { ...swims, box: [680, 370], tall: 0.24, place: 'underwater', draw: shark },
  fish: { ...swims, kin: ['#f2c23e', '#e85a8a'], box: [460, 320], tall: 0.2, place: 'underwater', draw: fish },
  octopus: { ...swims, box: [400, 420], tall: 0.3, place: 'underwater', draw: octopus },
  jellyfish: { ...swims, box: [400, 460], tall: 0.3, place: 'underwater', draw: jellyfish },
  boat: { ...floats, box: [460, 520], tall: 0.38, saddle: 0.17, seat: -0.06, isHull: true, draw: boat },
  ship: { ...floats, box: [640, 420], tall: 0.3, draw: ship },
  submarine: { lives: 'deep', place: 'underwater', box: [640, 350], tall: 0.24, does: 'swim', draw: submarine },
} satisfies Partial<Record<string, Thing>>;
