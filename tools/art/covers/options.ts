import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Look } from '../../../server/art/people/head.ts';
import type { Lighting, Person } from '../../../server/art/people/person.ts';
import {
  bodyContourModes,
  dressUpOptions,
  expressions,
  hairOptions,
  makeupOptions,
  muscleOptions,
} from '../../../server/content/tool-options.ts';
import { crop, resize, toArt } from '../../../server/pictures/base/photo.ts';
import type { Wishes } from '../../../server/pictures/order.ts';
import { findRecipe } from '../../../server/pictures/recipes.ts';
import { UserPhoto } from '../../../server/pictures/user-photo.ts';
import { type Draw, type Pose, portrait } from './compose.ts';
import { wall } from './tools.ts';

/** What a tool makes of a photo, as far as a card shows it. */
interface Shown {
  /** The row in the backend's recipes. */
  recipe: string;
  wishes?: Partial<Wishes>;
}
interface Sitter {
  photo: Draw;
  /** The part on the card: its middle and its side, in shares of the photo's width. */
  x: number;
  y: number;
  side: number;
}

const light: Lighting = {
  key: { color: [0.95, 0.88, 0.8], from: [-0.5, -0.55, 0.65] },
  sky: [0.42, 0.42, 0.46],
  ground: [0.3, 0.26, 0.26],
  rim: { color: [1.3, 1.2, 1.2], from: [0.85, -0.4, 0], width: 9 },
};
const photoSize: Size = { width: 960, height: 1280 };

const sitter =
  (person: Person, tint: string, pose: Pose): Draw =>
  () =>
    portrait(photoSize, wall(photoSize, tint), {
      person,
      pose,
      light,
      soft: 0,
      wrap: 0.1,
      finish: { bloom: 0.15, grain: 0.01, vignette: 0.1 },
    });

const photos = new Map<Draw, Promise<UserPhoto>>();

/** The sitter's photo, as if a user had sent it. */
async function taken(draw: Draw): Promise<UserPhoto> {
  const folder = await mkdtemp(join(tmpdir(), 'sitter-'));
  const file = join(folder, 'photo.png');
  await (await draw(photoSize)).toSharp().toFile(file);
  const photo = await UserPhoto.open(file);
  await rm(folder, { recursive: true });
  return photo;
}

/** A card of what the backend itself makes; without a recipe, of what it starts from. */
const made =
  ({ photo: draw, x, y, side }: Sitter, shown?: Shown): Draw =>
  async (size) => {
    const photo = photos.get(draw) ?? taken(draw);
    photos.set(draw, photo);
    const recipe = shown ? await findRecipe(shown.recipe) : ({ photo }: { photo: UserPhoto }) => photo.at(2048);
    const wishes = { template: Number(shown?.recipe) || 0, prompt: '', strength: 0.5, ...shown?.wishes };
    const whole = await recipe({ ...wishes, photo: await photo, others: [], variant: 0, seed: 1 });
    const width = Math.round(side * whole.width);
    const [left, top] = [Math.round(x * whole.width - width / 2), Math.round(y * whole.width - width / 2)];
    return toArt(await resize(await crop(whole, { left, top, width, height: width }), size.width, size.height));
  };

/** The net that finds hair knows drawn hair from close by only. */
const closest: Pose = { x: 0.5, y: 0.5, head: 0.54 };
const close: Pose = { x: 0.5, y: 0.5, head: 0.4 };
const half: Pose = { x: 0.5, y: 0.3, head: 0.26 };
/** With room above the head for somebody who gets taller. */
const low: Pose = { x: 0.5, y: 0.44, head: 0.23 };
const tee = (look: Look, color: string): Person => ({ look, outfit: 'tee', colors: [color], build: 0.86 });

const sitters = {
  hair: {
    photo: sitter(tee({ ...cast.mia, hairColor: '#2a2124' }, '#ece6dc'), '#7fa8a0', closest),
    x: 0.5,
    y: 0.656,
    side: 1,
  },
  makeup: { photo: sitter(tee({ ...cast.mia, hair: 19 }, '#ece6dc'), '#d8a8b0', close), x: 0.51, y: 0.68, side: 0.6 },
  expression: { photo: sitter(tee(cast.kai, '#ece6dc'), '#e8b85a', close), x: 0.5, y: 0.68, side: 0.62 },
  'dress-up': { photo: sitter(tee(cast.yuki, '#b9c4cc'), '#a8b4a0', half), x: 0.5, y: 0.6, side: 0.74 },
  muscle: { photo: sitter({ ...tee(cast.leo, '#2f5fa8'), outfit: 'tank' }, '#b0a490', half), x: 0.5, y: 0.57, side: 1 },
  'body-contour': { photo: sitter(tee(cast.leo, '#7a5be0'), '#cfd6ea', low), x: 0.5, y: 0.72, side: 1 },
} satisfies Record<string, Sitter>;

/** Each look of a tool on its sitter, under the address that its template names. */
const looks = (tool: keyof typeof sitters, options: readonly { model_id: number; gen_image_url: string }[]) =>
  options.map(({ model_id, gen_image_url }): [string, Draw] => [
    gen_image_url.replace(/^\/media\/|\.webp$/g, ''),
    made(sitters[tool], { recipe: String(model_id), wishes: { makeupStrength: 'high' } }),
  ]);

const fileOf = (tool: string, name: string) => `options/${tool}/${name.toLowerCase()}`;
const bodies = bodyContourModes.flatMap(({ mode, strength_list }) =>
  [
    { strength: 'Strong', file: mode },
    ...strength_list.map(({ strength }) => ({ strength, file: `${mode}-${strength}` })),
  ].map(({ strength, file }): [string, Draw] => [
    fileOf('body-contour', file),
    made(sitters['body-contour'], { recipe: '/image/body-contour', wishes: { mode, modeStrength: strength } }),
  ]),
);
const moods = expressions.map(({ expression }): [string, Draw] => [
  fileOf('expression', expression),
  made(sitters.expression, { recipe: '/image/expressions', wishes: { expression } }),
]);

/** The tools themselves, before and after; each shows the look that changes most. */
const best = { hair: '31005', makeup: '31305', 'dress-up': '31201', muscle: '31104' } as const;
const tools = (Object.keys(best) as (keyof typeof best)[]).flatMap((tool): [string, Draw][] => [
  [`tools/${tool}-before`, made(sitters[tool])],
  [`tools/${tool}`, made(sitters[tool], { recipe: best[tool], wishes: { makeupStrength: 'high' } })],
  [`options/${tool}/before`, made(sitters[tool])],
]);

export const optionCovers: Record<string, Draw> = Object.fromEntries([
  ...looks('hair', hairOptions),
  ...looks('makeup', makeupOptions),
  ...looks('dress-up', dressUpOptions),
  ...looks('muscle', muscleOptions),
  ...moods,
  ...bodies,
  ...tools,
]);
