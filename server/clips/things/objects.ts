import { box, dot, full, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

function umbrella({ tint = '#e0342a' }: Pose): string {
  const ribs = line('M200 20C150 60 130 130 128 190M200 20C250 60 270 130 272 190M200 20V190', '#00000022', 5);
  return (
    thin(line('M200 10V430Q200 470 232 462', '#7a5238', 13)) +
    full(
      shape(
        'M10 200C20 90 100 24 200 24C300 24 380 90 390 200C360 176 320 176 296 200C270 176 230 176 200 200C170 176 130 176 104 200C80 176 40 176 10 200Z',
        tint,
      ),
    ) +
    ribs
  );
}

function lantern({ beat }: Pose): string {
  const glow = `<radialGradient id="lamp"><stop stop-color="#ffc45a" stop-opacity=".75"/><stop offset="1" stop-color="#ffc45a" stop-opacity="0"/></radialGradient>${oval(150, 200, 150 + 8 * wave(beat), 180 + 8 * wave(beat), 'url(#lamp)')}`;
  return (
    glow +
    group(
      `rotate(${3 * wave(beat)} 150 40)`,
      thin(
        line('M150 30V90M150 300V372', '#c8302c', 7) +
          box(112, 84, 76, 18, '#e0b03c', 6) +
          box(112, 290, 76, 18, '#e0b03c', 6),
      ) +
        soft(oval(150, 196, 92, 100, '#f0483a')) +
        line('M150 98V294M108 106Q70 196 108 288M192 106Q230 196 192 288', '#ffb45a', 5) +
        oval(150, 200, 42, 54, '#ffe2a066'),
    )
  );
}

function candle({ beat, tint = '#fbf2dc' }: Pose): string {
  const tip = 30 + 7 * wave(beat * 2);
  const glow = `<radialGradient id="lamp"><stop stop-color="#ffc45a" stop-opacity=".7"/><stop offset="1" stop-color="#ffc45a" stop-opacity="0"/></radialGradient>${oval(150, 90, 150, 130, 'url(#lamp)')}`;
  return (
    glow +
    soft(oval(150, 376, 110, 22, '#c89a4a')) +
    soft(box(106, 150, 88, 220, tint, 20)) +
    line('M150 150V128', '#3a2a20', 7) +
    shape(`M150 ${tip}C178 84 176 126 150 132C124 126 122 84 150 ${tip}Z`, '#ffb43a') +
    shape('M150 84C162 104 160 124 150 128C140 124 138 104 150 84Z', '#fff6c8')
  );
}

const grill = ({ beat, tint = '#d8402f' }: Pose) => {
  const smoke = [0, 0.33, 0.66].map((late, at) => {
    const age = (beat + late) % 1;
    return `<circle cx="${150 + at * 50 + 20 * wave(age)}" cy="${110 - age * 90}" r="${16 + age * 26}" fill="#fff" opacity="${0.5 * (1 - age)}"/>`;
  });
  const meat = [110, 200, 290].map((x, at) => oval(x, 134, 38, 15, at % 2 ? '#c8763a' : '#9a4a2c')).join('');
  return (
    thin(line('M130 260L80 420M270 260L320 420M200 270V400', '#3a4256', 15)) +
    soft(shape('M40 150H360C356 240 290 290 200 290C110 290 44 240 40 150Z', tint)) +
    oval(200, 150, 162, 24, '#2a2430') +
    oval(200, 150, 130, 15, '#ff8a2c') +
    line('M60 144H340M90 156H310', '#aab4c4', 5) +
    thin(meat) +
    smoke.join('')
  );
};

const squares = Array.from({ length: 24 }, (_, at) => {
  const [x, y] = [at % 8, Math.floor(at / 8)];
  return (x + y) % 2 ? '' : shape(`M${66 + x * 50 - y * 14} ${150 + y * 28}h50l-14 28h-50z`, '#e0402e');
}).join('');
const picnic = () =>
  thin(shape('M66 150H466L424 234H24Z', '#fff8ee')) +
  squares +
  thin(line('M196 92Q196 6 270 6Q344 6 344 92', '#a06c3c', 15)) +
  soft(shape('M170 84H370L354 186H186Z', '#d09a58')) +
  line('M176 112H364M182 140H358', '#a87440', 8) +
  soft(shape('M166 78H374V98H166Z', '#b8804a')) +
  soft(dot(116, 172, 24, '#e0342a') + dot(404, 188, 22, '#7ab648')) +
  thin(line('M116 148L122 136M404 166L410 156', '#6a4630', 7));

/** Rises from a dish; `foot` is where it starts. */
export const steam = (beat: number, places: readonly number[], foot: number) =>
  places
    .map(
      (x, at) =>
        `<path d="M${x} ${foot}q${16 * wave(beat, at * 0.3)} -20 0 -34t0 -26" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".5"/>`,
    )
    .join('');

const noodles = ({ beat, tint = '#d8402f' }: Pose) => {
  const strands = [0, 1, 2, 3, 4].map((at) => `M${70 + at * 30} ${112 - (at % 2) * 8}q30 -22 60 0t60 0`).join('');
  return (
    steam(beat, [120, 180, 240], 66) +
    soft(shape('M20 110H340C336 200 270 256 180 256C90 256 24 200 20 110Z', tint)) +
    oval(180, 112, 160, 32, '#f2b45a') +
    line(strands, '#ffe6a8', 9) +
    thin(oval(236, 104, 34, 20, '#fffaf0') + oval(236, 104, 15, 9, '#ffae2e')) +
    thin(line('M250 100L352 20M270 108L366 40', '#7a4a2a', 8))
  );
};

const heart = ({ beat, tint = '#e8304a' }: Pose) =>
  group(
    `translate(200 190) scale(${1 + 0.05 * wave(beat)}) translate(-200 -190)`,
    full(
      shape(
        'M200 360C60 260 20 190 20 120C20 60 64 24 110 24C150 24 184 46 200 84C216 46 250 24 290 24C336 24 380 60 380 120C380 190 340 260 200 360Z',
        tint,
      ),
    ),
  );

const gift = ({ tint = '#3f8fd8' }: Pose) =>
  soft(box(50, 150, 300, 210, tint, 12)) +
  soft(box(30, 110, 340, 66, tint, 12)) +
  thin(box(178, 110, 44, 250, '#ffd25a')) +
  soft(
    shape(
      'M200 112C130 110 90 80 110 44C140 14 190 60 200 112ZM200 112C270 110 310 80 290 44C260 14 210 60 200 112Z',
      '#ffd25a',
    ),
  );

const book = ({ tint = '#c2402e' }: Pose) =>
  soft(shape('M20 70Q120 30 200 74Q280 30 380 70V290Q280 250 200 294Q120 250 20 290Z', tint)) +
  shape('M36 66Q120 34 196 76V276Q120 238 36 272ZM364 66Q280 34 204 76V276Q280 238 364 272Z', '#fff8ea') +
  line(
    'M64 112Q120 92 170 116M64 152Q120 132 170 156M64 192Q120 172 170 196M336 112Q280 92 230 116M336 152Q280 132 230 156M336 192Q280 172 230 196',
    '#c8b89a',
    7,
  );

const bench = ({ tint = '#a8683c' }: Pose) =>
  thin(line('M90 130V290M510 130V290M90 20V150M510 20V150', '#2c3040', 18)) +
  soft(box(40, 30, 520, 34, tint, 12) + box(40, 78, 520, 34, tint, 12)) +
  soft(box(24, 140, 552, 46, tint, 14));

const piano = () => {
  const keys = Array.from({ length: 20 }, (_, key) =>
    key % 7 === 2 || key % 7 === 6 ? '' : box(75 + key * 19.5, 236, 10, 20, '#1a1a24', 2),
  ).join('');
  return (
    thin(line('M90 300V412M420 300V412', '#1a1a24', 24)) +
    soft(shape('M60 120C60 40 220 20 300 60C360 90 400 50 470 90V250H60Z', '#2a2a38')) +
    soft(box(40, 230, 450, 70, '#23232f', 14)) +
    box(60, 236, 410, 34, '#fbf8f0') +
    keys
  );
};

const guitar = ({ tint = '#d8803a' }: Pose) =>
  thin(box(96, 30, 28, 290, '#6a4630') + box(86, 4, 48, 56, '#4a3020', 10)) +
  soft(
    shape(
      'M110 250C170 240 190 280 176 326C166 350 210 370 206 430C202 490 160 516 110 516C60 516 18 490 14 430C10 370 54 350 44 326C30 280 50 240 110 250Z',
      tint,
    ),
  ) +
  dot(110, 372, 32, '#3a2418') +
  line('M104 30V440M110 30V440M116 30V440', '#f6ecd8', 2);

const violin = ({ beat }: Pose) =>
  thin(box(84, 20, 24, 210, '#3a2418') + dot(96, 22, 18, '#5a3420')) +
  soft(
    shape(
      'M96 190C150 186 170 220 156 262C146 286 176 300 176 350C176 396 140 420 96 420C52 420 16 396 16 350C16 300 46 286 36 262C22 220 42 186 96 190Z',
      '#b8602c',
    ),
  ) +
  line('M60 300q-10 24 4 46M132 300q10 24 -4 46', '#3a2418', 6) +
  line('M92 30V380M100 30V380', '#f6ecd8', 2) +
  group(
    `translate(${20 * wave(beat)} 0)`,
    thin(line('M20 330L230 210', '#6a4630', 8)) + line('M26 340L236 220', '#f6f2e6', 4),
  );

const drum = ({ beat, tint = '#d8362c' }: Pose) =>
  soft(shape('M40 120H360V300C360 340 40 340 40 300Z', tint)) +
  line('M40 140L100 310L160 150L200 326L240 150L300 310L360 140', '#ffd25a', 8) +
  soft(oval(200, 120, 162, 42, '#f6ecd8')) +
  thin(line(`M120 110L${60} ${20 + 26 * wave(beat * 2)}M280 110L${340} ${20 - 26 * wave(beat * 2)}`, '#c89a62', 12));

function cake({ beat, tint = '#f6a8c0' }: Pose): string {
  const tiers =
    soft(oval(220, 408, 210, 26, '#e8eef4')) +
    soft(shape('M40 280H400V390C400 420 40 420 40 390Z', '#f8e2b8')) +
    soft(
      shape(
        'M40 270C40 240 400 240 400 270V310C390 344 366 344 356 316C346 350 310 350 300 318C290 356 250 352 240 318C230 350 190 352 180 318C170 350 130 346 120 316C110 344 60 348 40 310Z',
        tint,
      ),
    ) +
    soft(shape('M100 170H340V260C340 284 100 284 100 260Z', '#f8e2b8')) +
    soft(
      shape(
        'M100 164C100 138 340 138 340 164V196C330 224 306 220 296 200C284 226 250 226 240 200C228 226 194 226 184 200C172 224 120 226 100 196Z',
        '#fff6f0',
      ),
    );
  const candles = [140, 180, 220, 260, 300].map((x, at) => {
    const tip = 34 + 4 * wave(beat * 2, at * 0.23);
    const wax = ['#5ab4f0', '#ffd25a', '#8ad08a', '#f2803e', '#b08af0'][at] as string;
    return (
      thin(box(x - 7, 84, 14, 66, wax)) +
      `<circle cx="${x}" cy="62" r="30" fill="#ffd27a" opacity=".28"/>` +
      shape(`M${x} ${tip}C${x + 13} 60 ${x + 11} 80 ${x} 82C${x - 11} 80 ${x - 13} 60 ${x} ${tip}Z`, '#ffb43a') +
      dot(x, 70, 6, '#fff6c8')
    );
  });
  return tiers + candles.join('') + [70, 130, 220, 310, 370].map((x) => thin(dot(x, 262, 15, '#d8304a'))).join('');
}

const bread = () =>
  soft(shape('M20 200C0 100 60 40 180 40C300 40 360 100 340 200C330 216 30 216 20 200Z', '#d8924a')) +
  line('M90 84Q110 110 100 140M160 66Q180 100 170 136M230 70Q250 100 242 136', '#f8dca8', 13);

const pizza = () =>
  soft(oval(230, 120, 220, 96, '#d8984a')) +
  soft(oval(230, 112, 190, 78, '#f8cf6a')) +
  [
    [150, 90],
    [230, 70],
    [310, 96],
    [190, 134],
    [280, 140],
    [110, 120],
    [350, 124],
  ]
    .map(([x = 0, y = 0]) => thin(oval(x, y, 24, 13, '#c8362c')))
    .join('') +
  [
    [190, 98],
    [260, 106],
    [330, 74],
    [140, 140],
  ]
    .map(([x = 0, y = 0]) => shape(`M${x} ${y}q14 -14 26 0q-12 12 -26 0Z`, '#4f9a48'))
    .join('');

const iceCream = ({ tint = '#f8a8c4' }: Pose) =>
  soft(shape('M70 250L160 480L250 250Z', '#e0a458')) +
  line('M96 264L180 430M140 262L206 376M224 264L140 430M180 262L114 376', '#b87a34', 6) +
  soft(dot(160, 200, 100, tint)) +
  soft(dot(160, 96, 78, '#fff2dc')) +
  thin(dot(170, 20, 20, '#d8304a')) +
  line('M90 214q20 30 40 8q20 26 40 0q20 24 50 -6', '#ffffff55', 10);

const apple = ({ tint = '#d8362c' }: Pose) =>
  thin(line('M180 90Q176 40 200 14', '#6a4630', 13)) +
  soft(
    shape(
      'M180 90C220 50 330 50 336 170C340 280 270 350 220 346C200 344 190 336 180 336C170 336 160 344 140 346C90 350 20 280 24 170C30 50 140 50 180 90Z',
      tint,
    ),
  ) +
  thin(shape('M200 50C230 10 280 14 300 30C280 70 230 76 200 50Z', '#5fa84c')) +
  oval(86, 140, 22, 34, '#ffffff44');

const cup = ({ beat, tint = '#e8e2d8' }: Pose) => {
  const steam = [96, 140, 184]
    .map(
      (x, at) =>
        `<path d="M${x} 76q${16 * wave(beat, at * 0.3)} -26 0 -44t0 -34" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".5"/>`,
    )
    .join('');
  return group(
    'translate(0 60)',
    steam +
      soft(oval(140, 236, 136, 20, '#f4f0e8')) +
      thin(`<circle cx="234" cy="150" r="38" fill="none" stroke="${tint}" stroke-width="17"/>`) +
      soft(shape('M40 90H236C236 180 210 230 170 236H106C66 230 40 180 40 90Z', tint)) +
      oval(138, 92, 92, 18, '#5a3420'),
  );
};

export const still = { lives: 'land' as const, isStill: true };
const played = { isLoud: true, place: 'stage' as const };
const food = { ...still, stands: 'table' as const, place: 'kitchen' as const };

export const objects = {
  umbrella: { ...still, stands: 'held', grip: [200, 400], box: [400, 480], tall: 0.36, place: 'city', draw: umbrella },
  lantern: {
    lives: 'air',
    stands: 'held',
    grip: [150, 34],
    box: [300, 400],
    tall: 0.22,
    hour: 'night',
    place: 'river',
    rises: true,
    draw: lantern,
  },
  candle: {
    lives: 'land',
    stands: 'held',
    grip: [150, 380],
    box: [300, 400],
    tall: 0.2,
    hour: 'night',
    place: 'room',
    draw: candle,
  },
  grill: { lives: 'land', box: [400, 430], tall: 0.32, place: 'garden', draw: grill },
  picnic: { ...still, box: [490, 240], tall: 0.17, place: 'garden', draw: picnic },
  heart: { lives: 'air', stands: 'held', grip: [200, 340], box: [400, 380], tall: 0.26, place: 'clouds', draw: heart },
  gift: { ...still, box: [400, 370], tall: 0.18, place: 'room', draw: gift },
  book: { ...food, place: 'library', box: [400, 310], tall: 0.18, draw: book },
  bench: { ...still, stands: 'behind', saddle: 0.5, box: [600, 300], tall: 0.2, place: 'garden', draw: bench },
  piano: { ...still, ...played, stands: 'before', box: [520, 420], tall: 0.29, draw: piano },
  guitar: { ...still, ...played, box: [220, 520], tall: 0.32, draw: guitar },
  violin: { lives: 'land', ...played, box: [250, 430], tall: 0.28, draw: violin },
  drum: { lives: 'land', ...played, stands: 'before', box: [400, 340], tall: 0.22, draw: drum },
  cake: { lives: 'land', stands: 'table', box: [440, 440], tall: 0.34, place: 'room', draw: cake },
  bread: { ...food, box: [360, 220], tall: 0.11, draw: bread },
  pizza: { ...food, box: [460, 220], tall: 0.12, draw: pizza },
  noodles: { ...food, isStill: false, box: [380, 260], tall: 0.15, place: 'cafe', draw: noodles },
  iceCream: { ...still, stands: 'held', grip: [160, 470], box: [320, 490], tall: 0.2, place: 'beach', draw: iceCream },
  apple: { ...food, box: [360, 350], tall: 0.13, draw: apple },
  cup: { lives: 'land', stands: 'table', box: [300, 320], tall: 0.2, place: 'cafe', draw: cup },
} satisfies Partial<Record<string, Thing>>;
