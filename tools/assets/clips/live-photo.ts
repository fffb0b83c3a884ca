import { blurPlane } from '../../../server/art/kit/blur.ts';
import { color, scale } from '../../../server/art/kit/color.ts';
import { defocus, embed } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Lighting, Person } from '../../../server/art/people/person.ts';
import { meadow } from '../../../server/art/scenes/places.ts';
import { drifting } from '../../../server/art/scenes/things.ts';
import { actor, blinks } from '../../art/clips/actor.ts';
import type { Scene } from '../../art/clips/film.ts';
import type { AssetFile } from '../picture.ts';
import { clipFiles } from './silent.ts';

const warm: Lighting = {
  key: { color: [1.12, 0.84, 0.6], from: [-0.7, -0.4, 0.55] },
  sky: [0.42, 0.38, 0.44],
  ground: [0.36, 0.28, 0.22],
  rim: { color: [2.4, 1.5, 0.85], from: [-0.8, -0.5, 0], width: 8 },
};
const noor: Person = { look: cast.noor, outfit: 'dress', colors: ['#c9506a'], build: 0.84, lean: -4, mirrored: true };
const tom: Person = { look: cast.tom, outfit: 'sweater', colors: ['#58705c'], lean: 2 };

/** The print's place in a picture of 728 x 440. */
const [left, top, right, bottom] = [118, 74, 610, 398];
const view = '0 0 728 440';
const seconds = 4;
const wave = (second: number, from: number) => Math.sin(((second + from) / seconds) * 2 * Math.PI);

/** Two people move in a printed photo, and its light and petals leave the print. */
const scene: Scene = async (size) => {
  const { width, height } = size;
  const table = Picture.paint(size, (x, y) => {
    const far = Math.hypot(x / width - 0.5, (y / height - 0.5) * 0.7);
    return scale(color('#6a4f9a'), 0.85 - 0.9 * far);
  });
  const paper = await Picture.fromSvg(
    `<rect x="${left - 14}" y="${top - 14}" width="${right - left + 28}" height="${bottom - top + 28}" rx="14" fill="#f6f1ea"/>`,
    size,
    view,
  );
  const shade = blurPlane(paper.coverage(), width, height, 16);
  table.map((at, x, y) => scale(at, 1 - 0.65 * (shade[Math.max(0, y - 10) * width + x] as number)));
  table.over(paper, 0.96);
  const photo = await Picture.fromSvg(
    `<rect x="${left}" y="${top}" width="${right - left}" height="${bottom - top}" rx="6" fill="#fff"/>`,
    size,
    view,
  );
  const inside = photo.coverage();
  const land = defocus(meadow(size, { horizon: 0.56, sun: { across: -0.3, up: 0.2, size: 0.06 } }), 4);
  // Heads may rise above the print's edge, shoulders stay in it.
  const free = await Picture.fromSvg(
    `<path d="M0 0H728V300H${right}V${bottom}H${left}V300H0Z" fill="#fff"/>`,
    size,
    view,
  );
  const open = blurPlane(free.coverage(), width, height, 1);
  const first = actor(tom, size, { x: 288, y: 168, head: 196 }, warm);
  const second = actor(noor, size, { x: 454, y: 190, head: 190 }, warm);
  table.over(land.mask(inside));
  return async (at) => {
    const people = (await first({ sway: 2.5 * wave(at, 0), isBlinking: blinks(at, 1.1) }))
      .copy()
      .over(await second({ sway: 3 * wave(at, 1.4), isBlinking: blinks(at, 2.5) }))
      .mask(open);
    const picture = embed(table.copy(), people, 0.3);
    picture.over(
      await drifting(size, {
        seed: 14,
        count: 44,
        colors: ['#ffe9b8', '#ffd08a', '#ffc2d4'],
        size: 0.03,
        shape: 'petal',
        time: at,
        wind: [0.08, 0.1],
      }),
    );
    return finish(picture, { bloom: 0.35, grain: 0.006 });
  };
};

export const livePhotoFiles: AssetFile[] = clipFiles({
  scene,
  size: { width: 728, height: 440 },
  seconds,
  clip: 'videos/video_live.mp4',
  still: 'images/video_live.webp',
});
