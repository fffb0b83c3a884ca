import type { People } from '../places/frame.ts';
import type { Scene } from '../places/set-before.ts';
import { horizonOf, inView } from '../places/views.ts';

/** Where the moon stands in views of water, in shares of them. */
const moons: Readonly<Record<string, readonly [x: number, y: number]>> = {
  'lake-night-1': [0.705, 0.155],
  'lake-night-2': [0.73, 0.245],
  'lake-night-3': [0.695, 0.11],
  'lake-night-4': [0.72, 0.22],
  'beach-night-1': [0.845, 0.175],
  'beach-night-2': [0.88, 0.27],
  'beach-night-3': [0.91, 0.225],
};

/** How much of the moon and its glow people hide, or the picture's edge cuts off. */
function hiddenOf(people: People, [u, v]: readonly [number, number], isMirrored: boolean): number {
  const { mask, photo } = people;
  const { width, height } = photo;
  const horizon = horizonOf(people);
  const scale = Math.min(0.5 / (Math.max(horizon, 1 - horizon) * height), 1 / width);
  const top = Math.min(Math.max(0, 0.5 - horizon * height * scale), 1 - height * scale);
  const [x, y] = [width / 2 + (isMirrored ? 0.5 - u : u - 0.5) / scale, (v - top) / scale];
  const far = Math.min(width, height) * 0.055;
  let [hidden, all] = [0, 0];
  for (let dy = -far; dy <= far; dy += far / 5)
    for (let dx = -far; dx <= far; dx += far / 5) {
      const [px, py] = [Math.round(x + dx), Math.round(y + dy)];
      const isIn = px >= 0 && py >= 0 && px < width && py < height;
      hidden += isIn ? (mask[py * width + px] as number) : 1;
      all++;
    }
  return hidden / all;
}

/** A place by night, from where its moon is seen beside people. */
export function besideMoon(scene: Scene, people: People, turn: number): Scene {
  const own = 'view' in scene ? scene.view : '';
  if (!(own in moons)) return scene;
  const names = Object.keys(moons);
  const ways = [own, ...names.map((_, at) => names[(at + turn) % names.length] as string)].flatMap((view) =>
    [false, true].map((isMirrored) => ({
      view,
      isMirrored,
      hidden: hiddenOf(people, moons[view] as [number, number], isMirrored),
    })),
  );
  const best = ways.find(({ hidden }) => hidden < 0.02) ?? ways.reduce((a, b) => (b.hidden < a.hidden ? b : a));
  return { ...scene, ...inView(best.view), isMirrored: best.isMirrored };
}
