import { blur } from '../../art/kit/blur.ts';
import { clamp, scale, smooth } from '../../art/kit/color.ts';
import { embed } from '../../art/kit/effects.ts';
import { type Finish, finish, glow, onFilm } from '../../art/kit/finish.ts';
import type { Picture, Size } from '../../art/kit/picture.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { notPaler } from '../base/tone.ts';
import { type Backdrop, backdrop } from './backdrop.ts';
import { coloured } from './coloured.ts';
import { fullyLit } from './flash.ts';
import { cutSides, type People } from './frame.ts';
import { graded, inLightOf } from './grade.ts';
import { edgeOf, flashOf, type Light, relit, tinted } from './light.ts';
import { standingOn } from './on-ground.ts';
import { withOwnNight } from './own-night.ts';
import { skyOf } from './sky.ts';
import { withStrands } from './strands.ts';
import { freeSide } from './views.ts';
import { inWarmLight } from './whites.ts';

/** Something in the air or near the lens. */
export interface Layer {
  /** What throws the place's light changes sides with it, where the place is mirrored. */
  draw: (size: Size, people?: People, isMirrored?: boolean) => Promise<Picture>;
  /** Shines, and so adds to what is behind it. */
  isLight?: boolean;
  /** May cover faces. */
  isEverywhere?: boolean;
}

export type Scene = Backdrop & {
  light: Light;
  /** Between the place and the people, and before them. */
  behind?: Layer[];
  front?: Layer[];
  /** How much of the place's light runs around their edges. */
  wrap?: number;
  finish?: Finish;
  /** A camera's flash lights the people, as in the evening: the place behind them is darker than they are. */
  isFlashed?: boolean;
  /** They were in the dark: the place lies in less light, too. */
  isDim?: boolean;
  /** They were in a night as dark as their hair. */
  isInNight?: boolean;
  /** Whether it is seen the other way round; else whatever suits the light on people. */
  isMirrored?: boolean;
  /** People are in the light of such signs already: it needs no more colour. */
  isSignLit?: boolean;
};

/** From which side faces are lit in the photo: -1 is the left, 1 the right. Another light would look wrong on them. */
function litSide({ photo, faces }: People): number {
  let [sum, all] = [0, 0];
  for (const { left, right, top, bottom } of faces) {
    const [middle, half] = [(left + right) / 2, (right - left) * 0.36];
    for (
      let y = Math.max(0, Math.floor(top * 0.8 + bottom * 0.2));
      y < Math.min(photo.height, top * 0.2 + bottom * 0.8);
      y += 2
    ) {
      for (let x = Math.max(0, Math.floor(middle - half)); x < Math.min(photo.width, middle + half); x += 2) {
        const light = lightness(photo.data, (y * photo.width + x) * 3);
        sum += light * Math.sign(x - middle);
        all += light;
      }
    }
  }
  return all ? clamp((sum / all) * 8, -1, 1) : 0;
}

/** Whether the place looks better the other way round: its light then comes from the side where faces are lit, or free. */
export function isBetterMirrored(people: People, { from: [sun] }: Light): boolean {
  const { faces, photo } = people;
  if (sun === 0) return false;
  const middle = faces.reduce((sum, { left, right }) => sum + left + right, 0) / 2 / faces.length / photo.width;
  return sun * (litSide(people) - 2 * (middle - 0.5)) < 0;
}

/** Only what is clear of people's heads, with all their hair: a petal or a spark on it looks like a spot. */
function besideFaces(picture: Picture, { faces }: People): Picture {
  const { width, height } = picture;
  const open = new Float32Array(width * height).fill(1);
  for (const { left, right, top, bottom } of faces) {
    const [cx, cy, r] = [(left + right) / 2, (top + bottom) / 2, (bottom - top) * 0.62];
    for (let y = Math.max(0, Math.floor(cy - r * 1.8)); y < Math.min(height, cy + r * 1.8); y++)
      for (let x = Math.max(0, Math.floor(cx - r * 1.8)); x < Math.min(width, cx + r * 1.8); x++)
        open[y * width + x] = Math.min(
          open[y * width + x] as number,
          smooth(1.35, 1.75, Math.hypot(x - cx, y - cy) / r),
        );
  }
  return picture.mask(open);
}

const mirrored = (light: Light): Light => ({ ...light, from: [-light.from[0], light.from[1], light.from[2]] });

export async function lay(picture: Picture, layer: Layer, people?: People, isMirrored?: boolean) {
  const { draw, isLight, isEverywhere } = layer;
  const drawn = await draw({ width: picture.width, height: picture.height }, people, isMirrored);
  const free = isEverywhere || !people ? drawn : besideFaces(drawn, people);
  if (isLight) picture.add(free);
  else picture.over(free);
}

/** How bright a place's bright parts are. */
function whiteOf({ data }: Picture): number {
  const some: number[] = [];
  for (let at = 0; at < data.length; at += 4 * 97) some.push(((data[at] as number) + 2 * (data[at + 1] as number)) / 3);
  const [middle, bright] =
    some.sort((a, b) => a - b) &&
    ([0.5, 0.95].map((share) => onFilm(some[Math.floor(some.length * share)] as number)) as [number, number]);
  // A fire is bright, but not those who sit there in the dark.
  return clamp(1.25 * bright, 0.68, 0.74 + 0.26 * smooth(0.04, 0.16, middle));
}

/** How much of a bright place's light a camera lets in that flashes, and one that saw people in the dark. */
const [flashing, evening] = [0.45, 0.55];

/** How much grain film has, in a picture of 1000 pixels. */
const usualGrain = 0.022;

/** The same light without a colour, for those who bring some along. */
const uncoloured = (light: Light): Light => ({
  ...light,
  key: [1, 1, 1],
  fill: [0.3, 0.3, 0.3],
  around: [0.42, 0.42, 0.42],
});

/** How light faces may be in the dark, and before an evening if a flash lit them. */
const palest = 163;

/** By night, below water, at a fire or among candles. */
const isDark = ({ level = 1 }: Light) => level <= 0.9;

/** How much of a place's light runs around people's edges. */
const usualWrap = 0.5;

function calmed(people: People, { isFlashed, light }: Scene): People {
  if (!isFlashed && !isDark(light)) return people;
  const lit = isFlashed ? fullyLit(people) : people;
  return { ...lit, photo: notPaler(lit.photo, lit.mask, lit.faces, palest) };
}

/** Sets people before a place, in its light. */
export async function setBefore(cut: People, scene: Scene): Promise<Photo> {
  const loose = await withStrands(cut);
  const people = await inWarmLight(
    scene.isSignLit ? loose : calmed(await coloured(loose), scene),
    scene.light,
    scene.isFlashed === true,
  );
  const sight = 'sight' in scene ? scene.sight : undefined;
  const isMirrored =
    scene.isMirrored ??
    (sight !== undefined && people.faces.length
      ? sight < 0.5 !== (freeSide(people)[0] === 0)
      : isBetterMirrored(people, scene.light));
  let picture = await backdrop(scene, people.photo, isMirrored, people);
  // A wall has the colour that was asked for, and leaves things theirs.
  const isPlace = 'view' in scene;
  if (isPlace) picture = inLightOf(picture, people, scene.light);
  if (scene.isFlashed || scene.isDim) {
    // A flash reaches the wall of a room.
    const isOpen = !('frame' in scene || 'isRoom' in scene);
    const rest = scene.isFlashed && isOpen ? flashing : evening;
    const less = 1 - (1 - rest) * smooth(0.55, 0.95, whiteOf(picture));
    picture = picture.map((colour) => scale(colour, less));
  }
  for (const layer of scene.behind ?? []) await lay(picture, { ...layer, isEverywhere: true }, people, isMirrored);
  if (scene.isInNight && people.faces.length) picture = withOwnNight(picture, people);
  const white = scene.isFlashed ? clamp(whiteOf(picture), 0.9, 0.95) : whiteOf(picture);
  const light = scene.isSignLit ? uncoloured(scene.light) : scene.isFlashed ? flashOf(scene.light) : scene.light;
  const falling = isMirrored ? mirrored(light) : light;
  const ground = cutSides(people.mask, people.photo).bottom ? undefined : standingOn(people, falling);
  if (ground) picture.over(ground.shadow);
  // Only the place glows: around bright people it would be a halo.
  glow(picture, scene.finish?.bloom ?? 0.35);
  const lit = relit(people, falling, white, picture);
  picture = embed(
    picture,
    ground ? lit.map((colour, x, y) => scale(colour, ground.soles[y * lit.width + x] as number)) : lit,
    scene.wrap ?? usualWrap,
    edgeOf(people),
  );
  for (const layer of scene.front ?? []) await lay(picture, layer, people, isMirrored);
  // A flash gives more contrast, but skin no more colour.
  const { contrast = 1, saturation = 1 } = scene.finish ?? {};
  const crisp = scene.isFlashed && { contrast: contrast * 1.08, saturation: saturation * 0.94 };
  // In a small picture grain would be as coarse as skin.
  const grain =
    (scene.finish?.grain ?? usualGrain) * Math.min(1, Math.max(picture.width, picture.height) / 1000) ** 1.5;
  const done = finish(picture, { ...scene.finish, grain, bloom: 0, ...crisp });
  return fromArt(isPlace ? graded(done, people.mask) : done);
}

/** Inside, the light of the place only falls in from above. */
const fromAbove = ({ width, height }: Size) =>
  new Float32Array(width * height).map((_, at) => 0.38 * smooth(0.75, 0, Math.floor(at / width) / height));

/** A photo in which nobody can be cut out, in the light of a place and, if wanted, below its sky. */
export async function takeTo(photo: Photo, scene: Scene, withSky: boolean): Promise<Photo> {
  const picture = tinted(photo, scene.light);
  const [sky, place] = [withSky ? await skyOf(photo) : undefined, await backdrop(scene, photo)];
  if (sky) picture.over(place.mask(sky));
  else {
    // A sun would wipe out what it falls on.
    const glow = place.map(([red, green, blue]) => [Math.min(red, 0.7), Math.min(green, 0.7), Math.min(blue, 0.7)]);
    picture.add(blur(glow, photo.width * 0.08).mask(fromAbove(photo)));
  }
  for (const layer of [...(scene.behind ?? []), ...(scene.front ?? [])]) await lay(picture, layer);
  return fromArt(finish(picture, scene.finish));
}

/** A photo in which nobody can be cut out, among lights like those of the place: only what is in the air comes over it. */
export async function inAirOf(photo: Photo, { light, front = [], finish: film }: Scene): Promise<Photo> {
  const picture = tinted(photo, uncoloured(light));
  for (const layer of front) await lay(picture, layer);
  return fromArt(finish(picture, film));
}
