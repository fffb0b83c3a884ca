import { color, mix, scale, smooth } from '../../../art/kit/color.ts';
import { finish } from '../../../art/kit/finish.ts';
import { Picture } from '../../../art/kit/picture.ts';
import { noise, seeded } from '../../../art/kit/random.ts';
import { box, dot, line, shape, soft, thin } from '../../things/svg.ts';
import { type Place, type Prop, skyOf } from '../setting.ts';

const shirts = ['#e8503a', '#f6c23e', '#f4f4f0', '#3f8fd8', '#e8503a', '#5fb070'];
/** Ranks full of people, 1600 by 400. */
function ranks(isDark: boolean): string {
  const random = seeded(12);
  let out = soft(shape('M0 60H1600V400H0Z', isDark ? '#2c3658' : '#8492ac'));
  for (let rank = 0; rank < 11; rank++) {
    const y = 92 + rank * 25;
    out += line(`M0 ${y + 15}H1600`, '#00000030', 5);
    for (let x = 6 + (rank % 2) * 9; x < 1600; x += 18) {
      if (random() < 0.06) continue;
      const shirt = shirts[Math.floor(random() * shirts.length)] as string;
      const up = random() * 5;
      out += box(x - 7, y - up, 14, 15, shirt, 5) + dot(x, y - 6 - up, 6, random() > 0.4 ? '#f0bc94' : '#8a5a3c');
    }
  }
  const roof = soft(shape('M-10 0H1610V44Q800 84 -10 44Z', isDark ? '#46527a' : '#e6ecf4'));
  const boards = ['#e8503a', '#3f6ad0', '#f6c23e', '#2f9a74', '#3f6ad0', '#e8503a', '#2f9a74', '#f6c23e']
    .map((fill, at) => box(at * 200, 366, 200, 34, fill, 0))
    .join('');
  return out + roof + thin(boards);
}

const lamps: Prop = {
  box: [200, 700],
  tall: 0.46,
  spots: [
    [-0.24, 0.01],
    [0.25, 0.01],
    [0.95, 0.01],
  ],
  draw: ({ light: { isDark } }) => {
    const bulbs = [0, 1, 2].flatMap((row) => [0, 1, 2, 3].map((at) => [40 + at * 40, 34 + row * 34] as const));
    const glow =
      '<radialGradient id="flood"><stop stop-color="#fff" stop-opacity=".7"/><stop offset="1" stop-color="#cfe2ff" stop-opacity="0"/></radialGradient><ellipse cx="100" cy="70" rx="100" ry="70" fill="url(#flood)"/>';
    return (
      thin(line('M100 120V700', '#8a94a8', 13) + box(18, 12, 164, 112, '#5a6480', 10)) +
      bulbs.map(([x, y]) => dot(x, y, 13, '#fffbe8')).join('') +
      (isDark ? glow : '')
    );
  },
};

const net = Array.from({ length: 15 }, (_, at) => `M${24 + at * 32} 20V230`).join('');
const goal: Prop = {
  box: [500, 240],
  tall: 0.17,
  spots: [[0.02, 0.085]],
  draw: () =>
    line(`${net}M20 60H480M20 96H480M20 132H480M20 168H480M20 204H480`, '#ffffff99', 3) +
    thin(line('M18 234V16H482V234', '#ffffff', 15)),
};

const [dark, pale, chalk] = [color('#3f8f3a'), color('#5cae4a'), color('#f6faf2')];
/** A football pitch before full ranks. */
export const stadium: Place = {
  horizon: 0.5,
  stand: 0.27,
  paint: (size, mood) => {
    const sky = skyOf(mood);
    const strength = mood.light.isDark ? 0.62 : 0.95;
    const picture = Picture.paint(size, (x, y) => {
      const [u, v] = [(x - size.width / 2) / size.height, 0.5 - y / size.height];
      if (v > 0) return sky(u, v);
      const deep = 0.3 / (0.012 - v);
      const across = u * deep;
      const grass = mix(dark, pale, smooth(-0.1, 0.1, Math.sin(deep * 4.4)));
      // The box before the goal, and the spot in it.
      const edge = smooth(0.03, 0.02, Math.abs(Math.abs(across) - 1.15)) * smooth(0.98, 1, deep);
      const front = smooth(0.022, 0.014, Math.abs(deep - 0.99)) * smooth(1.17, 1.16, Math.abs(across));
      const back = smooth(0.08, 0.05, Math.abs(deep - 3));
      const grain = 0.86 + 0.2 * noise(across * 30, deep * 30) + 0.12 * noise(across * 4, deep * 4);
      return scale(mix(grass, chalk, Math.min(1, edge + front + back) * 0.9), grain * strength);
    });
    return finish(picture, { grain: 0.008 });
  },
  props: (mood) => [
    {
      box: [1600, 400],
      tall: 0.27,
      spots: [
        [0, 0.055],
        [1.07, 0.055],
      ],
      draw: () => ranks(mood.light.isDark),
    },
    lamps,
    goal,
  ],
};
