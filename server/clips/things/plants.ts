import { seeded } from '../../art/kit/random.ts';
import type { Season } from '../../words/table.ts';
import { dot, full, group, line, oval, rooted, shape, soft, thin } from './svg.ts';

const leaves: Record<Season, readonly string[]> = {
  spring: ['#f6b8cc', '#fbd0dc', '#f29cb8'],
  summer: ['#4f9440', '#6bb050', '#3d7d3a'],
  autumn: ['#e08a2c', '#d2602a', '#eeb040'],
  winter: ['#e6eef6', '#f6fafd', '#cfdcea'],
};
const crown = [
  [96, 196, 62],
  [204, 190, 66],
  [150, 216, 58],
  [70, 140, 54],
  [232, 132, 52],
  [150, 136, 80],
  [110, 84, 58],
  [194, 82, 60],
  [150, 60, 48],
] as const;

/** A tree of 300 by 400 with a round crown; in spring it blossoms. */
export function leafTree(season: Season, seed = 1): string {
  const random = seeded(seed);
  const colors = leaves[season];
  const trunk =
    line('M150 396C146 330 152 300 148 230M150 290L206 220M148 300L100 236', '#7a5238', 20) +
    line('M150 396V300', '#7a5238', 30);
  const puffs = crown.map(([x, y, r]) => {
    const fill = colors[Math.floor(random() * colors.length)] as string;
    return soft(oval(x + random() * 10 - 5, y, r, r * 0.9, fill));
  });
  return thin(trunk) + puffs.join('');
}

/** A pine of 300 by 400; in winter snow lies on it. */
export function pine(season: Season, seed = 1): string {
  const random = seeded(seed);
  let rows = '';
  for (let row = 5; row >= 0; row--) {
    const [y, reach] = [48 + row * 58, 34 + row * 19 + random() * 8];
    const skirt = `M150 ${y - 48}C${150 + reach * 0.4} ${y + 10} ${150 + reach * 0.8} ${y + 26} ${150 + reach} ${y + 44}C${150 + reach * 0.5} ${y + 60} ${150 - reach * 0.5} ${y + 60} ${150 - reach} ${y + 44}C${150 - reach * 0.8} ${y + 26} ${150 - reach * 0.4} ${y + 10} 150 ${y - 48}Z`;
    const snow = `M150 ${y - 48}C${150 + reach * 0.4} ${y + 6} ${150 + reach * 0.7} ${y + 18} ${150 + reach * 0.88} ${y + 34}C${150 + reach * 0.5} ${y + 18} ${150 + reach * 0.3} ${y + 36} 150 ${y + 20}C${150 - reach * 0.3} ${y + 38} ${150 - reach * 0.5} ${y + 18} ${150 - reach * 0.88} ${y + 34}C${150 - reach * 0.7} ${y + 18} ${150 - reach * 0.4} ${y + 6} 150 ${y - 48}Z`;
    const green = row % 2 ? '#2f6a4a' : '#3a7a54';
    rows += soft(
      shape(skirt, season === 'autumn' ? '#4a7048' : green) + (season === 'winter' ? shape(snow, '#f2f7fc') : ''),
    );
  }
  return thin(line('M150 398V350', '#6a4632', 26)) + rows;
}

/** A palm of 400 by 520. */
export function palm(seed = 1): string {
  const random = seeded(seed);
  const fronds = [-168, -140, -104, -72, -40, -12, 14]
    .map((angle, at) => {
      const turn = (angle * Math.PI) / 180;
      const reach = 150 + random() * 20;
      const [x, y] = [210 + Math.cos(turn) * reach, 130 + Math.sin(turn) * reach * 0.62 + 44];
      const [cx, cy] = [210 + Math.cos(turn) * reach * 0.5, 130 + Math.sin(turn) * reach * 0.9 - 20];
      return shape(`M210 130Q${cx} ${cy - 24} ${x} ${y}Q${cx} ${cy + 26} 210 130Z`, at % 2 ? '#4a9a4e' : '#3a8244');
    })
    .join('');
  return (
    thin(line('M190 516C180 400 176 260 210 136', '#9a7048', 26)) +
    line('M178 470h22M176 420h22M176 370h22M178 320h22M182 270h22M190 220h20', '#7a5434', 5) +
    soft(fronds) +
    thin(dot(196, 148, 14, '#7a4a2a') + dot(222, 152, 14, '#8a5632'))
  );
}

const blades: Record<Season, readonly string[]> = {
  spring: ['#6fae4a', '#8cc65c'],
  summer: ['#6a9a3c', '#8fb84e'],
  autumn: ['#b08a3a', '#8f6a2c'],
  winter: [],
};
const blooms: Record<Season, readonly string[]> = {
  spring: ['#ffd1e0', '#fff3b0', '#ffffff'],
  summer: ['#f2583e', '#ffd23e', '#7a6cf0'],
  autumn: ['#d2602a', '#eeb040'],
  winter: [],
};

/** Grass of 400 by 100, or in winter heaped snow. */
export function tuft(season: Season, seed = 1): string {
  if (season === 'winter')
    return full(shape('M0 100C40 40 110 56 160 40C220 20 280 60 320 52C360 50 390 80 400 100V200H0Z', '#f0f5fb'));
  const random = seeded(seed);
  let grass = '';
  for (let blade = 0; blade < 46; blade++) {
    const [x, tall, lean] = [20 + random() * 360, 30 + random() * 55, random() * 36 - 18];
    grass += shape(
      `M${x - 5} 100Q${x} ${100 - tall * 0.6} ${x + lean} ${100 - tall}Q${x + 6} ${100 - tall * 0.5} ${x + 5} 100Z`,
      blades[season][blade % 2] as string,
    );
    const bloom = blooms[season][blade % 7];
    if (bloom && tall > 46) grass += dot(x + lean, 100 - tall, 7, bloom);
  }
  return rooted(thin(grass), 70, 98);
}

/** Fallen leaves on the ground, 400 by 120. */
export function litter(): string {
  const random = seeded(5);
  const leaf = () => {
    const away = random() * 2 * Math.PI;
    const far = Math.sqrt(random());
    const place = `translate(${200 + 176 * far * Math.cos(away)} ${60 + 46 * far * Math.sin(away)})`;
    const fill = ['#e0702a', '#c9482a', '#f0a838', '#a85a2c'][Math.floor(random() * 4)] as string;
    return group(`${place} scale(1 .5) rotate(${random() * 360})`, shape('M-17 0Q0 -14 17 0Q0 14 -17 0Z', fill));
  };
  return thin(Array.from({ length: 56 }, leaf).join(''));
}

/** A row of a planted field, 800 by 120. */
export function plantRow(fill: string, seed: number): string {
  const random = seeded(seed);
  let row = '';
  for (let x = 8; x < 800; x += 15) {
    const tall = 60 + random() * 40;
    row +=
      line(`M${x} 118L${x + random() * 10 - 5} ${118 - tall}`, '#5f9044', 5) +
      oval(x + random() * 6, 112 - tall, 10, 19, fill);
  }
  return thin(row);
}
