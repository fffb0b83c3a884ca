import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { grow, pieces, soften } from '../base/planes.ts';
import { apart, nearest, seen, shown, sorter, typicalAndRare } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { broadLocks, seenLightOf } from './broad-locks.ts';
import { inFlatColours } from './flat-colours.ts';
import type { Ink } from './inks.ts';
import { lightOf } from './lines.ts';
import { slabIn, withMargin } from './panel.ts';
import { type Collage, cut, lay } from './paper.ts';
import { faceWidth, partsIn, type Study, studyOf } from './study.ts';

/** How much of the photo stays as it is: all of eyes, glasses and mouths, and much of the rest of a face. */
async function keptOf(people: People): Promise<Mask> {
  const { photo, faces } = people;
  const drawn = faces.map((face) => {
    const wide = face.right - face.left;
    const features = [...rings.eyes, ...rings.brows, rings.lips].map(
      (ring) =>
        `<polygon points="${polygon(face, ring)}" stroke="#fff" stroke-linejoin="round" stroke-width="${wide * 0.16}"/>`,
    );
    return `<polygon fill-opacity=".6" points="${polygon(face, rings.oval)}"/>${features.join('')}`;
  });
  return soften(await drawnMask(drawn.join(''), photo), photo.width, photo.height, faceWidth(people) / 24);
}

/** Where a sheet was cut, its white shows. */
const rim: Ink = [252, 246, 236];

interface Heap {
  count: number;
  lift: number;
  coarse: number;
  /** How much of the photo is printed on the sheets, from 0 to 1: people stay themselves. */
  print: number;
  /** How much light tells sheets apart: the folds of a shirt and the lights on hair are printed, or they would be stains. */
  light?: number;
  /** How much two sheets differ at least. */
  least?: number;
  /** The dark sheets lie on the light ones, as things do before a sky. */
  isDarkOnTop?: boolean;
}

/** Scraps and holes that nobody would cut out are left away. */
function withoutScraps(places: Uint8Array, index: number, w: number, least: number): Uint8Array {
  const piece = Uint8Array.from(places, (place) => Number(place >= index));
  for (const isHole of [false, true])
    for (const scrap of pieces(isHole ? piece.map((value) => 1 - value) : piece, w))
      if (scrap.length < least) for (const at of scrap) piece[at] = Number(isHole);
  return piece;
}

/** How large the smallest piece of paper is, in thousandths. */
const scrap = 32;

/** Lays something as a heap of sheets in its own colours, each smaller than the one below. */
function layColours(
  page: Collage,
  photo: Photo,
  mask: Mask,
  { count, lift, coarse, print, light: byLight = 0.75, least = 0.085, isDarkOnTop }: Heap,
): void {
  const { width: w, height: h, unit } = page;
  const colours = [];
  for (let at = 0; at < mask.length; at += 37) if ((mask[at] as number) > 0.8) colours.push(seen(photo.data, at * 3));
  const found = typicalAndRare(colours, count);
  const shares = found.map(() => 0);
  for (const colour of colours) (shares[nearest(colour, found)] as number)++;
  // Two sheets of nearly the same colour would only show a crack between them: the one that is seen most stays.
  const models = found
    .map((model, at) => ({ model, share: shares[at] as number }))
    .sort((a, b) => b.share - a.share)
    .map(({ model }) => model)
    .filter((one, at, all) => !all.slice(0, at).some((other) => apart(one, other, byLight) < least))
    .sort((a, b) => (isDarkOnTop ? b[0] - a[0] : a[0] - b[0]));
  const place = sorter(models);
  const places = new Uint8Array(w * h);
  for (let at = 0; at < places.length; at++) places[at] = place(photo.data, at * 3);
  const shape = cut(mask, w, h, 3 * unit);
  for (const [index, [light, red, yellow]] of models.entries()) {
    const plain = shown([0.05 + light * 0.95, red * 1.25, yellow * 1.25]);
    const sheet = photo.data.slice();
    for (let at = 0; at < sheet.length; at++)
      sheet[at] = (sheet[at] as number) * print + (plain[at % 3] as number) * (1 - print);
    const own = index ? withoutScraps(places, index, w, (scrap * unit) ** 2) : undefined;
    const piece = own ? shape.map((cover, at) => (own[at] ? cover : 0)) : shape;
    lay(page, index ? cut(piece, w, h, 3 * unit * coarse) : piece, sheet, index ? lift * 0.45 : lift);
  }
}

/** How much hair is worth a sheet of its own, as a share of a face's width squared: thin or short grey hair was a headband. */
const leastHair = 0.7;

function withoutThinHair(hair: Mask, { photo: { width }, faces }: People): Mask {
  const left = hair.slice();
  for (const piece of pieces(
    Uint8Array.from(hair, (cover) => Number(cover > 0.5)),
    width,
  )) {
    const middle = piece[piece.length >> 1] as number;
    const far = ({ left, right, top, bottom }: Face) =>
      Math.hypot((middle % width) - (left + right) / 2, Math.floor(middle / width) - (top + bottom) / 2);
    const [face] = faces.toSorted((a, b) => far(a) - far(b));
    if (face && piece.length < leastHair * (face.right - face.left) ** 2) for (const at of piece) left[at] = 0;
  }
  return left;
}

/** What is drawn on skin with a fine brush: how much darker or lighter it is than the skin around it. */
function withDetail({ data }: Photo, portrait: Photo, skin: Mask, features: Mask, far: number): Uint8ClampedArray {
  const { width: w, height: h } = portrait;
  const light = lightOf(portrait);
  const around = soften(light, w, h, far);
  const out = data.slice();
  for (let at = 0; at < skin.length; at++) {
    const bare = skin[at] as number;
    if (bare < 0.01) continue;
    const off = (light[at] as number) - (around[at] as number);
    const drawn = Math.max(smooth(0.2, 0.7, features[at] as number), smooth(0.05, 0.16, Math.abs(off)));
    const gain = 1 + (0.8 * off) / Math.max(0.1, around[at] as number);
    for (let part = at * 3; part < at * 3 + 3; part++) {
      const plain = (data[part] as number) * gain;
      out[part] = plain + ((portrait.data[part] as number) - plain) * drawn * bare;
    }
  }
  return out;
}

/** Hair whose sheets will be as long as its locks. */
function inLocks({ data, ...size }: Photo, study: Study, hair: Mask): Photo {
  const locks = broadLocks(study, hair, seenLightOf(study.photo));
  const out = data.slice();
  for (let at = 0; at < hair.length; at++) {
    if ((hair[at] as number) < 0.01) continue;
    const [, red, yellow] = seen(data, at * 3);
    out.set(shown([locks[at] as number, red, yellow]), at * 3);
  }
  return { ...size, data: out };
}

/** People cut from paper: skin, hair and clothes are heaps of sheets, the darkest below. Eyes, mouths and beards are painted on. */
export async function layPeople(page: Collage, people: People, finer: number, coarse = 1): Promise<void> {
  const { study, photo: portrait, features, skin } = await inFlatColours(people, finer);
  const { width: w, height: h, unit } = page;
  const { hair, clothes } = await partsIn(people, study);
  const head = clamp(faceWidth(study) / unit / 260, 0.45, 1.2);
  const whole = cut(study.mask, w, h, 3 * unit);
  lay(page, grow(whole, w, h, 5 * unit), rim, 9 * head);
  lay(page, whole, portrait.data, 2 * head);
  layColours(page, portrait, skin, { count: 1, lift: 3 * head, coarse, print: 0.5 });
  page.data.set(withDetail(page, portrait, skin, features, faceWidth(study) * 0.05));
  layColours(page, study.photo, clothes, { count: 6, lift: 6 * head, coarse: 3 * coarse, print: 0.12, least: 0.09 });
  layColours(page, inLocks(portrait, study, hair), withoutThinHair(hair, study), {
    ...{ count: 3, lift: 6 * head, coarse: 2.4 * coarse, print: 0.12, light: 1, least: 0.06 },
  });
}

/** A whole picture from sheets: far and pale ones below, each smaller piece on top. On a page with a place, it is a card. */
export async function layPicture(
  page: Collage,
  people: People,
  finer: number,
  coarse: number,
  isCard = false,
): Promise<void> {
  const { width: w, height: h, unit } = page;
  const study = await studyOf(isCard ? await withMargin(people, 0.84) : people, { finer, range: 22, rounds: 3 });
  const { photo, mask, faces } = study;
  const shape = isCard ? await slabIn(photo, 0.83) : new Float32Array(w * h).fill(1);
  if (isCard) lay(page, grow(shape, w, h, 9 * unit), rim, 10);
  layColours(page, photo, shape, { count: 8, lift: 6, coarse, print: 0.35, isDarkOnTop: true });
  if (faces.length) lay(page, await keptOf({ photo, mask, faces }), photo.data, 1);
}

/** An animal from sheets: nothing is known of it but its colours. */
export async function layPet(page: Collage, people: People, finer: number, coarse: number): Promise<void> {
  const study = await studyOf(people, { finer, range: 22, rounds: 3 });
  layColours(page, study.photo, study.mask, { count: 4, lift: 6, coarse, print: 0.82 });
}
