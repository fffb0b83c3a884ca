import { cast } from '../../art/people/cast.ts';
import type { Look } from '../../art/people/head.ts';
import { limb, person, stanceOf } from './figure.ts';
import { box, dot, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

const size = { box: [400, 770] as const, tall: 0.5, lives: 'land' as const, isAlive: true, isPerson: true };

const apron =
  thin(shape('M166 300H234L246 560Q200 574 154 560Z', '#fff6e8')) +
  line('M170 300L180 262M230 300L220 262', '#fff6e8', 8);
const helmet = `${soft('<path fill-rule="evenodd" d="M490 20C770 20 880 230 880 450C880 690 710 830 490 830C270 830 100 690 100 450C100 230 210 20 490 20ZM500 170C320 170 230 300 230 450C230 600 330 716 500 716C670 716 770 600 770 450C770 300 680 170 500 170Z" fill="#eef1f6"/>')}<path d="M500 170C320 170 230 300 230 450C230 600 330 716 500 716C670 716 770 600 770 450C770 300 680 170 500 170Z" fill="#8fd0ff" opacity=".2"/><path d="M300 330Q360 230 470 216" stroke="#fff" stroke-width="26" stroke-linecap="round" fill="none" opacity=".75"/>`;
const pack =
  thin(box(166, 320, 68, 52, '#c8d0dc', 10) + dot(184, 346, 8, '#e8503a') + dot(208, 346, 8, '#3a9ae8')) +
  line('M146 400H254', '#f2803e', 10);
const belt = line('M148 424H252', '#2a2430', 14);
const santaHat =
  soft(shape('M200 270C220 90 380 10 520 20C700 30 860 150 900 380C840 330 800 300 780 270Z', '#d8302c')) +
  soft(
    shape('M180 250C340 190 640 190 800 250V330C640 274 340 274 180 330Z', '#fbfaf6') + dot(900, 400, 62, '#fbfaf6'),
  );
const kabuto =
  soft(
    shape('M190 330C190 120 320 10 490 10C660 10 800 120 800 330C700 290 300 290 190 330Z', '#34384f') +
      shape(
        'M170 320L90 560C150 600 200 600 246 590L262 360ZM820 320L900 540C850 580 800 590 748 580L736 350Z',
        '#a82c34',
      ) +
      shape('M180 300C340 250 650 250 810 300V352C650 306 340 306 180 352Z', '#e0b03c'),
  ) +
  thin(
    shape(
      'M490 220C380 200 270 90 262 -110C330 30 410 96 490 100C570 96 650 30 718 -110C710 90 600 200 490 220Z',
      '#ffd25a',
    ),
  );
const plates = thin(
  [0, 1, 2, 3]
    .map((row) => box(146 - row * 3, 300 + row * 36, 108 + row * 6, 31, row % 2 ? '#a82c34' : '#c43a40', 7))
    .join(''),
);
const sword = thin(line('M262 520L352 330', '#dfe6f0', 9) + line('M258 528L246 552', '#3a2418', 14));
const visor =
  soft(
    shape(
      'M150 420C150 150 300 20 490 20C690 20 830 150 830 420V600C830 640 790 660 760 640V380C700 330 290 330 230 380V640C190 660 150 640 150 600Z',
      '#b4bfcd',
    ),
  ) + thin(shape('M470 30C420 -90 560 -170 700 -110C640 -90 560 -40 530 40Z', '#d8362c'));
const mail = thin(
  [0, 1, 2]
    .map((row) =>
      shape(
        `M146 ${300 + row * 46}Q200 ${330 + row * 46} 254 ${300 + row * 46}V${346 + row * 46}Q200 ${376 + row * 46} 146 ${346 + row * 46}Z`,
        row % 2 ? '#9aa6b6' : '#c2ccd8',
      ),
    )
    .join(''),
);
const crown =
  soft(shape('M230 240L200 20L340 120L490 -40L640 120L780 20L750 240C600 190 380 190 230 240Z', '#ffcf4a')) +
  dot(490, 130, 30, '#e0382e') +
  dot(340, 170, 22, '#3a9ae8') +
  dot(640, 170, 22, '#3a9ae8');
const robe = thin(
  shape('M142 290L96 600Q120 620 150 610L176 300ZM258 290L304 600Q280 620 250 610L224 300Z', '#a82c4a'),
);
const witchHat =
  soft(shape('M300 190C340 0 400 -180 560 -330C560 -200 640 0 690 190Z', '#4a3a78')) +
  soft(shape('M60 260C240 130 740 130 930 260C760 300 240 300 60 260Z', '#4a3a78')) +
  thin(shape('M292 180C400 210 590 210 698 180L706 226C590 250 400 250 284 226Z', '#f2a43e'));
const tricorn =
  soft(shape('M90 270C160 60 340 0 490 0C660 0 840 70 900 270C740 190 240 190 90 270Z', '#2c2a38')) +
  line('M96 262C240 186 740 186 894 262', '#f2c24a', 18) +
  dot(480, 110, 40, '#f6f2ea') +
  line('M430 160L530 200M530 160L430 200', '#f6f2ea', 17);
const sash = thin(shape('M144 400H256V436H144Z', '#c8362c')) + line('M150 300L250 396', '#5a3a26', 14);

const fishTail = (beat: number) => {
  const s = 16 * wave(beat);
  return (
    soft(
      shape(
        `M146 420H254C262 500 ${236 + s * 0.4} 580 ${214 + s} 630L${270 + s} 690Q${200 + s} 672 ${130 + s} 690L${186 + s} 630C${164 + s * 0.4} 580 138 500 146 420Z`,
        '#2fa89a',
      ),
    ) + line('M160 470q20 16 40 0q20 16 40 0M166 510q17 14 34 0q17 14 34 0M176 550q12 12 24 0q12 12 24 0', '#8ae0d0', 6)
  );
};

/** Small figures need large eyes. */
const friendly = { eyes: 4, brows: 9 };
const old = (look: Look): Look => ({ ...look, hairColor: '#dcdce4' });

function robot({ beat, does, tint = '#9ab4cc', isLow }: Pose): string {
  const { arms, legs, sunk = 0 } = stanceOf(does, beat, isLow);
  const arm = { length: 78, wide: 30, fill: '#6a7a90', end: '#f2a43e' };
  const leg = { length: 84, wide: 38, fill: '#6a7a90', end: '#4a5668' };
  return group(
    `translate(0 ${70 + Math.min(sunk, 158)})`,
    thin(limb([170, 500], legs[0], leg) + limb([230, 500], legs[1], leg) + limb([122, 320], arms[0], arm)) +
      soft(box(116, 280, 168, 220, tint, 42)) +
      thin(dot(200, 372, 30, '#ffd25a')) +
      thin(limb([278, 320], arms[1], arm)) +
      thin(line('M200 96V50', '#6a7a90', 9) + dot(200, 42, 15, '#f2604a')) +
      soft(box(96, 92, 208, 170, tint, 58)) +
      box(122, 128, 156, 96, '#1c2a40', 40) +
      dot(168, 172, 16, '#7af0ff') +
      dot(232, 172, 16, '#7af0ff') +
      line('M180 202Q200 214 220 202', '#7af0ff', 6),
  );
}

function alien({ beat, does, tint = '#7fd06a', isLow }: Pose): string {
  const { arms, legs, sunk = 0 } = stanceOf(does, beat, isLow);
  const thinLimb = { length: 84, wide: 22, fill: tint, end: tint };
  const eyes = [-1, 1]
    .map(
      (side) =>
        `<ellipse cx="${200 + side * 48}" cy="176" rx="30" ry="42" fill="#1c2030" transform="rotate(${side * -22} ${200 + side * 48} 176)"/>${dot(208 + side * 48, 160, 9, '#fff')}`,
    )
    .join('');
  return group(
    `translate(0 ${70 + Math.min(sunk, 158)})`,
    thin(
      limb([182, 490], legs[0], thinLimb) + limb([218, 490], legs[1], thinLimb) + limb([158, 330], arms[0], thinLimb),
    ) +
      soft(
        shape(
          'M200 280C250 280 262 330 258 400C256 470 240 500 200 500C160 500 144 470 142 400C138 330 150 280 200 280Z',
          '#b8c4d8',
        ),
      ) +
      thin(limb([242, 330], arms[1], thinLimb)) +
      thin(line('M150 70L128 20M250 70L272 20', tint, 9) + dot(128, 16, 14, '#ffd25a') + dot(272, 16, 14, '#ffd25a')) +
      soft(
        shape(
          'M200 50C300 50 330 120 316 180C300 240 250 290 200 290C150 290 100 240 84 180C70 120 100 50 200 50Z',
          tint,
        ),
      ) +
      eyes +
      line('M176 250Q200 264 224 250', '#2c5a24', 6),
  );
}

function ghost({ beat }: Pose): string {
  const s = 10 * wave(beat);
  const sheet = `M200 30C310 30 350 120 350 230V${470 + s}Q325 ${430 - s} 300 ${464 - s}T250 ${464 + s}T200 ${464 - s}T150 ${464 + s}T100 ${464 - s}T50 ${470 + s}V230C50 120 90 30 200 30Z`;
  return (
    `<g opacity=".9">${soft(shape(sheet, '#f4f6fc'))}</g>` +
    oval(150, 190, 20, 28, '#2b2a3a') +
    oval(250, 190, 20, 28, '#2b2a3a') +
    oval(200, 256, 22, 26, '#2b2a3a') +
    oval(112, 236, 20, 12, '#f8b8c8') +
    oval(288, 236, 20, 12, '#f8b8c8')
  );
}

export const people = {
  woman: {
    ...size,
    draw: person({ look: cast.mia, top: '#e8604a', legs: '#e8604a', shoes: '#7a3a30', skirt: 'wide' }),
  },
  man: {
    ...size,
    draw: person({
      look: { ...cast.leo, ...friendly, mouth: 'happy05' },
      top: '#3f8fb8',
      legs: '#34405e',
      shoes: '#f4f4f0',
    }),
  },
  girl: {
    ...size,
    tall: 0.4,
    draw: person({
      look: { ...cast.yuki, ...friendly },
      top: '#f6b83e',
      legs: '#4a78b0',
      shoes: '#e8604a',
      skirt: 'wide',
    }),
  },
  boy: {
    ...size,
    tall: 0.4,
    draw: person({ look: { ...cast.kai, ...friendly, hair: 6 }, top: '#4fa86a', legs: '#4a5a88', shoes: '#e8604a' }),
  },
  grandmother: {
    ...size,
    draw: person({
      look: { ...old(cast.noor), skin: '#f0c0a0', glasses: 1 },
      top: '#8a6ab8',
      legs: '#6a5090',
      shoes: '#5a3a4a',
      skirt: 'long',
      over: apron,
    }),
  },
  grandfather: {
    ...size,
    draw: person({ look: { ...old(cast.tom), beard: 1 }, top: '#6a8a5a', legs: '#6a5a48', shoes: '#4a3428' }),
  },
  santa: {
    ...size,
    isItsColor: true,
    draw: person({
      look: { ...cast.leo, hair: 7, hairColor: '#f4f4f6', beard: 2 },
      top: '#d8302c',
      legs: '#c42a28',
      shoes: '#2a2430',
      hat: santaHat,
      over: belt,
    }),
  },
  dancer: {
    ...size,
    place: 'stage',
    does: 'dance',
    draw: person({ look: cast.noor, top: '#d8326a', legs: '#d8326a', shoes: '#d8326a', skirt: 'wide' }),
  },
  astronaut: {
    ...size,
    place: 'moon',
    draw: person({ look: cast.ada, top: '#eef1f6', legs: '#e2e7ee', shoes: '#8a94a6', over: pack, hat: helmet }),
  },
  samurai: {
    ...size,
    draw: person({
      look: cast.kai,
      top: '#2c3048',
      legs: '#34405e',
      shoes: '#3a2418',
      over: plates + sword,
      hat: kabuto,
    }),
  },
  knight: {
    ...size,
    draw: person({ look: cast.leo, top: '#aab6c6', legs: '#8a96a8', shoes: '#6a7688', over: mail + sword, hat: visor }),
  },
  princess: {
    ...size,
    draw: person({ look: cast.rosa, top: '#f08ab8', legs: '#f7b0cf', shoes: '#f2c24a', skirt: 'long', hat: crown }),
  },
  king: {
    ...size,
    draw: person({
      look: { ...cast.tom, glasses: 0, beard: 1 },
      top: '#5a4ab0',
      legs: '#3a3470',
      shoes: '#3a2418',
      over: robe,
      hat: crown,
    }),
  },
  witch: {
    ...size,
    draw: person({ look: cast.rosa, top: '#5a4a90', legs: '#463a74', shoes: '#2a2430', skirt: 'long', hat: witchHat }),
  },
  pirate: {
    ...size,
    place: 'beach',
    draw: person({
      look: { ...cast.kai, beard: 1 },
      top: '#f2ead8',
      legs: '#3a3a58',
      shoes: '#2a2430',
      over: sash,
      hat: tricorn,
    }),
  },
  mermaid: {
    ...size,
    lives: 'deep',
    place: 'underwater',
    does: 'swim',
    draw: person({ look: cast.rosa, top: '#c05ab0', legs: '#2fa89a', shoes: '#2fa89a', tail: fishTail }),
  },
  robot: { ...size, place: 'city', draw: robot },
  alien: { ...size, tall: 0.42, place: 'moon', draw: alien },
  ghost: {
    ...size,
    box: [400, 500],
    tall: 0.32,
    lives: 'air',
    hour: 'night',
    place: 'forest',
    does: 'stand',
    draw: ghost,
  },
} satisfies Partial<Record<string, Thing>>;
