import { color, gradient, scale } from '../../../server/art/kit/color.ts';
import { defocus, embed, lights } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { type Lighting, type Person, paintPerson } from '../../../server/art/people/person.ts';
import { type Draw, type Pose, placeIn } from './compose.ts';

async function gather(
  size: Size,
  scene: Picture,
  people: readonly (readonly [Person, Pose])[],
  light: Lighting,
): Promise<Picture> {
  for (const [person, pose] of people) embed(scene, await paintPerson(person, size, placeIn(size, pose), light), 0.25);
  return scene;
}

const dusk = [
  [0, color('#1a1440')],
  [0.3, color('#4a2470')],
  [0.62, color('#c04a6a')],
  [1, color('#f08a4a')],
] as const;

/** Five friends squeezed into one picture, strings of lights behind them. */
async function bestFriends(size: Size): Promise<Picture> {
  const scene = Picture.paint(size, (x, y) => {
    const haze = clouds(x / 260, y / 170, 3, 4);
    return scale(gradient(dusk, y / size.height + 0.16 * (haze - 0.5)), 0.55 + 0.3 * haze);
  });
  scene.add(
    lights(size, 15, 70, [color('#ffd27a', 1), color('#ff9a5a', 0.9), color('#ffe9b8', 1)], 0.035, [0, 0.5]),
    0.9,
  );
  const strings = [80, 190].map((top, k) => {
    let bulbs = '';
    for (let bulb = 0; bulb < 15; bulb++) {
      const x = bulb * 70 - 10;
      bulbs += `<circle cx="${x}" cy="${top + 70 * Math.sin((bulb / 14) * Math.PI) + k * 12}" r="9" fill="#fff2c4"/>`;
    }
    return bulbs;
  });
  scene.add(defocus(await Picture.fromSvg(strings.join(''), size, '0 0 960 960'), 5), 2.4);
  const light: Lighting = {
    key: { color: [0.86, 0.68, 0.52], from: [-0.5, -0.5, 0.6] },
    sky: [0.3, 0.24, 0.34],
    ground: [0.26, 0.16, 0.2],
    rim: { color: [2.6, 1.4, 0.8], from: [0.6, -0.8, 0], width: 10 },
  };
  await gather(
    size,
    scene,
    [
      [
        {
          look: { ...cast.kai, mouth: 'happy05' },
          outfit: 'hoodie',
          colors: ['#2f7f8a', '#22626c', '#f4efe6'],
          lean: 5,
        },
        { x: 0.36, y: 0.36, head: 0.33 },
      ],
      [
        {
          look: { ...cast.ada, mouth: 'happy05' },
          outfit: 'sweater',
          colors: ['#f0b93a'],
          lean: -5,
          mirrored: true,
          build: 0.88,
        },
        { x: 0.7, y: 0.38, head: 0.33 },
      ],
      [
        { look: { ...cast.rosa, mouth: 'happy05', eyes: 1 }, outfit: 'tee', colors: ['#e8e2d8'], lean: 7, build: 0.88 },
        { x: 0.19, y: 0.6, head: 0.37 },
      ],
      [
        { look: { ...cast.tom, mouth: 'happy05' }, outfit: 'shirt', colors: ['#c9482f'], lean: -6, mirrored: true },
        { x: 0.84, y: 0.63, head: 0.37 },
      ],
      [
        {
          look: { ...cast.yuki, mouth: 'happy05', eyes: 19 },
          outfit: 'hoodie',
          colors: ['#7a5be0', '#6344c8', '#ffffff'],
          lean: -3,
          build: 0.88,
        },
        { x: 0.5, y: 0.69, head: 0.39 },
      ],
    ],
    light,
  );
  return finish(scene, { bloom: 0.5, vignette: 0.3 });
}

export const groupCovers: Record<string, Draw> = { 'best-friends': bestFriends };
