import { defocus } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { relief } from '../../art/kit/relief.ts';
import { moon } from '../../art/scenes/places.ts';
import { roomBeside, type Stand, stood } from '../places/beside.ts';
import type { People } from '../places/frame.ts';
import { at, awayTo } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';

/** How an astronaut holds the arms, as lines from the shoulder to the glove. */
type Arms = readonly [left: string, right: string];
const down = 'M72 122L50 158L54 192';
const waving: Arms = [down, 'M128 122L162 108L170 62'];
const cheering: Arms = ['M72 122L40 100L30 58', 'M128 122L160 100L170 58'];
const raised = (arm: string) =>
  arm
    .slice(arm.lastIndexOf('L') + 1)
    .split(' ')
    .map(Number) as [number, number];

type Suit = readonly [arms: Arms, hasBalloon: boolean];

/** An astronaut in a white suit: nobody is seen behind the golden visor. */
async function astronaut([[left, right], hasBalloon]: Suit): Promise<Picture> {
  const size = { width: 220, height: 340 };
  const sun = { key: [1.25, 1.19, 1.1], from: [-0.8, -0.34, 0.35], ambient: [0.07, 0.08, 0.11] } as const;
  const solid = (svg: string) => relief(svg, size, sun, { viewBox: '0 -30 220 340' });
  const glove = ([x, y]: [number, number]) => `<circle cx="${x}" cy="${y}" r="14" fill="#c8c8cc"/>`;
  const parts = [
    `<rect x="58" y="88" width="84" height="96" rx="16" fill="#bfc0c6"/>`,
    `<g fill="none" stroke="#efeeec" stroke-width="36" stroke-linecap="round"><path d="M85 190L80 272"/><path d="M116 190L122 272"/></g>
     <path d="M62 240H98M104 240H140" stroke="#c9412f" stroke-width="7"/>
     <ellipse cx="76" cy="290" rx="24" ry="13" fill="#a9aab0"/><ellipse cx="126" cy="290" rx="24" ry="13" fill="#a9aab0"/>`,
    `<rect x="64" y="100" width="72" height="108" rx="28" fill="#f2f1ef"/>
     <rect x="80" y="134" width="40" height="30" rx="5" fill="#9aa2b0"/><circle cx="90" cy="144" r="4" fill="#d9412f"/><circle cx="104" cy="144" r="4" fill="#3a6ad0"/>`,
    `<g fill="none" stroke="#efeeec" stroke-width="29" stroke-linecap="round" stroke-linejoin="round"><path d="${left}"/><path d="${right}"/></g>${glove(raised(left))}${glove(raised(right))}`,
    `<circle cx="100" cy="68" r="41" fill="#f5f4f2"/>`,
  ];
  // The sun throws a long shadow to the right.
  const shadow = '<ellipse cx="150" cy="297" rx="68" ry="9" fill="#000" fill-opacity=".75"/>';
  const figure = await Picture.fromSvg(shadow, size, '0 -30 220 340');
  for (const part of parts) figure.over(await solid(part));
  const visor = `<defs><linearGradient id="v" x1="0" y1="0" x2=".7" y2="1"><stop offset="0" stop-color="#ffd98a"/><stop offset=".35" stop-color="#b8761f"/><stop offset=".7" stop-color="#3a2208"/><stop offset="1" stop-color="#8a8478"/></linearGradient></defs>
    <ellipse cx="100" cy="71" rx="31" ry="27" fill="url(#v)"/><ellipse cx="86" cy="60" rx="8" ry="5" fill="#fff"/>`;
  figure.over(await Picture.fromSvg(visor, size, '0 -30 220 340'));
  if (hasBalloon) {
    const [x, y] = raised(right);
    figure.over(
      await Picture.fromSvg(`<path d="M${x} ${y}V10" stroke="#ddd" stroke-width="2"/>`, size, '0 -30 220 340'),
    );
    figure.over(await solid(`<ellipse cx="${x}" cy="2" rx="26" ry="31" fill="#e0322c"/>`));
  }
  return defocus(figure, 3.2);
}

const suits: [Suit, Suit, Suit, Suit] = [
  [waving, false],
  [cheering, false],
  [waving, true],
  [cheering, false],
];

/** Behind the people, where most of it is seen. */
function standOf(size: Size, people: People, horizon: number): Stand {
  const sides = [roomBeside(size, people, -1, 0.1), roomBeside(size, people, 1, 0.1)] as const;
  const { x, open } = sides[0].open > sides[1].open ? sides[0] : sides[1];
  const tall = 0.46 * Math.min(size.height, size.width * 1.1);
  return { x, tall, foot: Math.min((horizon + 0.27) * size.height, open + 0.5 * tall) };
}

/** A holiday on the moon, with somebody in the background who wants to be in the picture too. */
export const moonwalker = awayTo((turn) => {
  const seed = 4 + turn.turn + 4 * turn.round;
  const horizon = at(turn, [0.62, 0.68, 0.56, 0.6]);
  const wide = at(turn, [0.09, 0.12, 0.06, 0.1]);
  /** In a corner: behind a head it would be a halo. */
  const planetIn = ({ width, height }: Size) => ({
    across: (turn.turn % 2 ? -1 : 1) * Math.min(0.4, (0.5 * width) / height - wide * 0.85),
    up: at(turn, [0.46, 0.4, 0.5, 0.44]),
    size: wide,
  });
  const company: Layer = {
    async draw(size, people) {
      if (!people) return new Picture(size.width, size.height);
      const stand = standOf(size, people, horizon);
      return stood(size, await astronaut(at(turn, suits)), stand, { tall: 276, foot: 332 });
    },
  };
  return {
    name: `moon-weekend-${seed}`,
    paint: (size) => moon(size, { seed, horizon, sun: planetIn(size), time: seed, stars: 0.25 }),
    soft: 0.007,
    light: { key: [1.45, 1.36, 1.22], from: [-0.75, -0.3, 0.5], around: [0.24, 0.28, 0.36], rim: [0.3, 0.7, 1.6] },
    wrap: 0.08,
    behind: [company],
    finish: { bloom: 0.3 },
  };
});
