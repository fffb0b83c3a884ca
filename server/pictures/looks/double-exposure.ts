import { type Color, clamp, color, mix, smooth } from '../../art/kit/color.ts';
import { lightness } from '../../art/kit/effects.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { rings } from '../base/mesh.ts';
import { fromArt, type Mask, type Photo, resize, toArt } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import { mixPhotos } from '../base/tone.ts';
import { isMixed } from '../places/at-home.ts';
import { coloured } from '../places/coloured.ts';
import { covered } from '../places/covered.ts';
import { boxOf, cutSides, isOnFeet, type People } from '../places/frame.ts';
import { staged, type Turn } from '../places/in-place.ts';
import { viewed } from '../places/views.ts';
import { inFlatColours } from '../techniques/flat-colours.ts';
import { isTornApart, withMarks } from '../techniques/sitters.ts';
import { partsIn } from '../techniques/study.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';

/** The colours of woods or mountains in the mist, and of the sky above them with its sun. */
interface Exposure {
  ink: string;
  /** Where the sky begins, and above the ridge. */
  sky: readonly [string, string];
  sun: string;
}

const exposures: readonly Exposure[] = [
  { ink: '#0f4450', sky: ['#bfe0e6', '#ffe9cf'], sun: '#ffab5e' },
  { ink: '#25347a', sky: ['#cfd6f6', '#ffdcd2'], sun: '#ff8f84' },
  { ink: '#0e4c40', sky: ['#d3ead2', '#fff0c4'], sun: '#ffba52' },
  { ink: '#43246a', sky: ['#f3cfe0', '#ffe8c2'], sun: '#ff8566' },
];

const film: Finish = { bloom: 0, vignette: 0.06, grain: 0.012, saturation: 1 };

/** How far down a view of the mist its farthest ridge is, and the nearest firs, which are black. */
const [ridge, firs] = [0.26, 0.74];

/**
 * How bright the mist is, where its farthest ridge lies at a height. It is 1 above. With `deep`, the firs lie so far below the ridge:
 * a smaller landscape, which goes on mirrored at its sides.
 */
async function mist(view: string, { width, height }: Size, high: number, isMirrored: boolean, deep?: number) {
  const usual = Math.max(width, height);
  const side = Math.round(deep ? clamp(deep / (firs - ridge), 0.4 * usual, 1.3 * usual) : usual);
  const { data } = await viewed({ view }, { width: side, height: side }, isMirrored);
  const [left, top] = [Math.round((side - width) / 2), Math.round(ridge * side - high)];
  const white = data[1] as number;
  return new Float32Array(width * height).map((_, at) => {
    const row = clamp(Math.floor(at / width) + top, 0, side - 1);
    const across = ((((at % width) + left) % (2 * side)) + 2 * side) % (2 * side);
    const column = across < side ? across : 2 * side - 1 - across;
    return clamp((data[(row * side + column) * 4 + 1] as number) / white);
  });
}

/** A few birds in the free sky beside heads. */
function birds({ width, height }: Size, mask: Mask, seed: number): Promise<Picture> {
  const random = seeded(seed);
  const unit = Math.min(width, height);
  const near = soften(mask, width, height, unit / 14);
  const isFree = (x: number, y: number) => (near[Math.round(y) * width + Math.round(x)] as number) < 0.01;
  const found: string[] = [];
  for (let tries = 0; tries < 200 && found.length < 7; tries++) {
    const [x, y, size] = [
      width * (0.06 + 0.88 * random()),
      height * (0.06 + 0.4 * random()),
      unit * (0.006 + 0.01 * random()),
    ];
    if (!isFree(x, y)) continue;
    const lift = 0.5 + 0.5 * random();
    found.push(
      `<path transform="translate(${x} ${y}) rotate(${-18 + 30 * random()}) scale(${size})" d="M-2 ${-lift}Q-.9 -1.1 0 0Q.9 -1.2 2 ${-lift}Q1 -.75 .1 .35L-.1 .35Q-1 -.7 -2 ${-lift}Z" fill="#39434a"/>`,
    );
  }
  return Picture.fromSvg(found.join(''), { width, height });
}

/** The head that stands for all of them, and for each column the row where the landscape begins. */
function headOf(people: People) {
  const { faces, photo } = people;
  if (!faces.length) {
    // Who turns away, and pets.
    const { left, right, top, bottom } = boxOf(people);
    const tall = (bottom - top) / 5;
    const lines = new Float32Array(photo.width).fill(top + 2 * tall);
    return { middle: (left + right) / 2, top, tall, chin: top + 1.5 * tall, lines, isSpread: false };
  }
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const chins = faces.map(({ bottom }) => bottom).sort((a, b) => a - b);
  const usual = chins[chins.length >> 1] as number;
  // Who fills the photo has woods from the neck on, or there would be none.
  const lower = faces.length > 2 ? clamp((0.76 * photo.height - usual) / tall, 0.15, 1.1) : 0;
  // Who kneels before the others would be a head on the woods, or those beside would end at the chest: all stand behind firs.
  const lowest = chins.at(-1) as number;
  const isSpread = faces.length > 2 && lowest - usual > 0.8 * tall;
  return {
    middle: faces.reduce((sum, { left, right }) => sum + left + right, 0) / 2 / faces.length,
    top: Math.min(...faces.map(({ top }) => top)),
    tall,
    chin: lowest,
    isSpread,
    // Of a group their clothes are left: so many small heads above woods belong to nobody.
    // Below everybody's own neck, in one long wave: shoulders are higher than chins.
    lines: new Float32Array(photo.width).map((_, x) => {
      if (isSpread) return photo.height;
      let [sum, all] = [0, 0];
      for (const { left, right, top, bottom } of faces) {
        const aside = Math.abs(x - (left + right) / 2) / (bottom - top);
        const near = 1 / (aside ** 4 + 0.02);
        sum += near * (bottom + (lower + 0.12 - 0.36 * smooth(0.4, 1, aside)) * (bottom - top));
        all += near;
      }
      return sum / all;
    }),
  };
}

/** Heads with their hair, which stay as they are, also before somebody's coat. */
function headsIn({ photo: { width, height }, faces }: People, close: number): Mask {
  const out = new Float32Array(width * height);
  for (const { left, right, top, bottom } of faces) {
    const [x, y, r] = [(left + right) / 2, top * 0.6 + bottom * 0.4, (bottom - top) * (0.95 - 0.3 * close)];
    for (let v = Math.max(0, Math.floor(y - r)); v < Math.min(height, y + r); v++)
      for (let u = Math.max(0, Math.floor(x - r)); u < Math.min(width, x + r); u++)
        out[v * width + u] = Math.max(out[v * width + u] as number, smooth(1, 0.7, Math.hypot(u - x, v - y) / r));
  }
  return out;
}

/** Bare skin without what begins within the landscape: a hand or a knee would float there. */
function withoutLooseParts(bare: Mask, rise: Mask, width: number): Mask {
  const own = bare.slice();
  const isBare = Uint8Array.from(bare, (value) => Number(value > 0.3));
  for (const piece of pieces(isBare, width))
    if (piece.every((at) => (rise[at] as number) > 0.3)) for (const at of piece) own[at] = 0;
  return own;
}

const colourOf = ({ turn, round }: Turn) => {
  const { ink, sky, sun } = exposures[(turn + round) % exposures.length] as Exposure;
  return { dark: color(ink), high: color(sky[0], 1.7), ground: color(sky[1], 1.7), disc: color(sun, 1.35) };
};

/** The row from which woods hide where somebody ends in mid-air, as behind a table. */
function hiddenFrom(people: People, isAtHome: boolean): number | undefined {
  const { photo, mask } = people;
  const { width, height } = photo;
  const isSeated = people.faces.length > 0 && !isOnFeet(people);
  if (!isAtHome && (cutSides(mask, photo).bottom || !isSeated)) return;
  const ends: number[] = [];
  for (let x = 0; x < width; x += 4) {
    let y = height - 1;
    while (y > 0 && (mask[y * width + x] as number) < 0.5) y--;
    if (y > 0) ends.push(y);
  }
  const { chin, tall } = headOf(people);
  const end = ends.sort((a, b) => a - b)[Math.floor(ends.length / 8)] ?? height;
  return Math.max(chin + 0.15 * tall, end - 0.15 * Math.max(width, height));
}

/** Firs before everybody, as dark as ink. Their tips begin at a row. */
async function behindWoods(picture: Picture, view: string, tips: number, dark: Color) {
  const side = Math.max(picture.width, picture.height);
  const woods = await mist(view, picture, tips - 0.34 * side, true);
  picture.map((at, x, y) => {
    const between = smooth(tips + 0.12 * side, tips + 0.24 * side, y);
    return mix(at, dark, Math.max(between, smooth(0.045, 0.018, woods[y * picture.width + x] as number)));
  });
}

/** How much the landscape hides of clothes. With more, heads floated above it. */
const landscape = 0.82;
/** How much people keep of their own colours. With less, they looked ill. */
const ownColour = 0.94;

/** Bright silhouettes on pale paper, in which woods and mountains rise up to everybody's neck. Faces and hands stay as they are. */
async function exposed(cut: People, turn: Turn, isAtHome = false): Promise<Photo> {
  const plain = await coloured(cut);
  const people = { ...plain, photo: (await inFlatColours(plain)).photo };
  const { photo, mask, faces } = people;
  const { width: w, height: h } = photo;
  const { dark, high, ground, disc } = colourOf(turn);
  const { middle, top, tall, lines, chin, isSpread } = headOf(people);
  const view = `mist-${turn.turn + 1}`;
  // Of a close face not much more is seen than its chin.
  const neck = Math.max(1, Math.min(0.5 * tall, 0.4 * (h - Math.min(...lines))));
  // Then the landscape rises beside it, into the ends of hair, or nothing would be exposed twice.
  const close = faces.length === 1 ? smooth(0.34, 0.46, tall / h) : 0;
  const highest = isSpread ? 0.4 * h : Math.min(...lines) + 0.5 * neck - 0.75 * close * tall;
  const [far, near, { skin, hair }, ovals] = await Promise.all([
    mist(view, photo, highest, false),
    mist(view, photo, highest, true, 0.9 * (h - highest)),
    partsIn(people, people),
    insideRings(photo, faces, rings.oval),
  ]);
  const heads = headsIn(people, close);
  /** How much each place lies in the landscape. */
  const rise = new Float32Array(w * h).map((_, at) => {
    const line = (lines[at % w] as number) - 0.45 * close * tall;
    return smooth(line, line + neck, Math.floor(at / w));
  });
  const bare = skin.map((value, at) => Math.max(value, ovals[at] as number));
  const bareness = soften(withoutLooseParts(bare, rise, w), w, h, tall / 14);
  const lit = toArt(photo, mask);
  const picture = new Picture(w, h);
  for (let y = 0, at = 0; y < h; y++) {
    const glow = smooth(0.9, 0.3, y / h);
    const air = mix(high, ground, smooth(0, highest + 0.1 * h, y));
    for (let x = 0; x < w; x++, at++) {
      const cover = mask[at] as number;
      const inSun = glow * smooth(0.302, 0.298, Math.hypot(x - middle - 0.16 * w, y - top) / Math.min(w, h));
      const misty = (0.3 + 0.55 * close) * (1 - (far[at] as number));
      const into = rise[at] as number;
      // In a group, arms would float in the woods.
      const arms = smooth(0.3, 0.62, bareness[at] as number) * (faces.length > 2 ? 1 - into : 1);
      // Long hair lies before the woods: cut off beside the chin, it would be a bob.
      const deep = landscape * into * (1 - Math.max(arms, heads[at] as number, hair[at] as number));
      const land = near[at] as number;
      const from = at * 4;
      const [red, green, blue] = [lit.data[from] as number, lit.data[from + 1] as number, lit.data[from + 2] as number];
      const light = clamp((0.25 * red + 0.65 * green + 0.1 * blue) / Math.max(0.01, cover) / 1.1) ** 0.9;
      for (let part = 0; part < 3; part++) {
        const [black, white, warm] = [dark[part] as number, ground[part] as number, disc[part] as number];
        const sky = (air[part] as number) + (warm - (air[part] as number)) * inSun;
        const page = sky + (black - sky) * misty;
        const film = black + (white - black) * light;
        const own = (lit.data[from + part] as number) / Math.max(0.01, cover);
        const toned = film + (own - film) * ownColour;
        // Cool mist, with a breath of folds and seams: a warm one would look like bare skin, a pale one like a gap in the body.
        const haze = ((high[part] as number) * 0.62 + black * 0.38) * (0.6 + 0.5 * light);
        const second = black + (haze - black) * land;
        picture.data[from + part] = page + (toned + (second - toned) * deep - page) * cover;
      }
      picture.data[from + 3] = 1;
    }
  }
  const tips = isSpread ? chin + 0.1 * tall : hiddenFrom(people, isAtHome);
  if (tips) await behindWoods(picture, view, tips, dark);
  return fromArt(finish(picture.over(await birds(photo, mask, turn.seed)), film));
}

/** A whole photo on the same film: the woods rise from its lower edge. */
async function overlaid(photo: Photo, turn: Turn, hasWoods = true): Promise<Photo> {
  const { dark, ground } = colourOf(turn);
  const picture = toArt(photo).map((at) => mix(mix(dark, ground, clamp(lightness(at) / 1.1) ** 0.9), at, 0.7));
  if (hasWoods) await behindWoods(picture, `mist-${turn.turn + 1}`, 0.76 * photo.height, dark);
  return fromArt(finish(picture, film));
}

/** How much of the photo's own place shines through where nobody can be cut out well. */
const ownPlace = 0.36;

/** Woods over people who stay where they are: film that was exposed twice, on which their place is still seen. */
async function throughPlace(photo: Photo, turn: Turn): Promise<Photo> {
  const [whole, mask, faces] = await Promise.all([turn.photo.at(), turn.photo.people(), turn.photo.faces()]);
  if (!mask || !faces.length) return overlaid(photo, turn, false);
  const here = await withMarks(turn.photo, { photo: whole, mask, faces });
  return mixPhotos(await exposed(await covered(here, photo), turn, true), await overlaid(photo, turn, false), ownPlace);
}

/** Much of the outline is chairs, tables, and people who turn away. */
function hasStrangeForms({ mask, faces }: People): boolean {
  const area = faces.reduce((sum, { left, right, top, bottom }) => sum + (right - left) * (bottom - top), 0);
  return mask.reduce((sum, cover) => sum + cover, 0) > 22 * area;
}

/** Those between whom a table has left a hole stay where they are. */
async function together(people: People, turn: Turn): Promise<Photo> {
  if (!isTornApart(people)) return exposed(people, turn);
  const { width, height } = people.photo;
  return throughPlace(await resize(await turn.photo.at(), width, height, 'cover'), turn);
}

/** A portrait and a landscape on one piece of film. */
export const doubleExposure = staged({
  people: together,
  atHome: async (people, turn) =>
    hasStrangeForms(people) || (await isMixed(turn.photo, people))
      ? throughPlace(people.photo, turn)
      : exposed(people, turn, true),
  whole: (photo, turn, hasPeople) => (hasPeople ? throughPlace(photo, turn) : overlaid(photo, turn)),
  takesPets: true,
  marked: (people, user) => withMarks(user, people),
});
