import { clamp, smooth, toScreen } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { noise } from '../../art/kit/random.ts';
import { drawnMask, type Mask, type Photo, resize } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { apart, nearest, type Seen, seen, shown, sorter, typical, typicalAndRare } from '../base/seen.ts';
import { readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { surfaceOf } from '../places/light.ts';
import { isDrawn, mostTurned, skinOf, turned } from '../tools/faces/face.ts';
import { pressedOn } from './clay-face.ts';
import { bareFace, figureFace, type Rgb, wholeHead } from './clay-figure.ts';
import { facingLamp, lumpOf } from './facing.ts';
import { blurred, lightOf } from './lines.ts';
import { ownSkin, skinLight, warm } from './skin.ts';
import { faceWidth, partsIn, type Study, studyOf } from './study.ts';

interface ClayManner {
  finer?: number;
  /** 1 for people, less for a slab. */
  round?: number;
  /** The same people before a place threw its light on them: in its shade, lips would look like moustaches. */
  taken?: Photo;
}

/** Soft lumps of one colour each: what is alike flows together, and colours are those of modelling clay. */
async function kneaded(
  { photo, faces }: Study,
  skin: Mask,
  isPlain: boolean,
  own: Photo,
  radius: number,
): Promise<Photo> {
  const { width: w, height: h } = photo;
  const cheeks = await drawnMask(
    faces
      .flatMap((face) =>
        [50, 280].map((at) => {
          const [x, y] = face.points[at] as [number, number, number];
          return `<circle cx="${x}" cy="${y}" r="${(face.right - face.left) * 0.13}"/>`;
        }),
      )
      .join(''),
    photo,
  );
  const blush = soften(cheeks, w, h, radius * 2.6);
  const out = new Uint8ClampedArray(photo.data.length);
  const planes = [0, 1, 2].map((part) =>
    blurred(
      new Float32Array(w * h).map((_, at) => photo.data[at * 3 + part] as number),
      w,
      h,
      radius * 0.4,
    ),
  ) as [Mask, Mask, Mask];
  for (let at = 0; at < w * h; at++) {
    const share = skin[at] as number;
    const red = 0.24 * (blush[at] as number) * share;
    let [r, g, b] = [planes[0][at] as number, planes[1][at] as number, planes[2][at] as number];
    // Skin is one piece: its own colour, with a trace of the photo's light where the photo's face stays. That light darkens it.
    const [calm, gain] = isPlain ? [share * 0.97, 1.12] : [share * 0.78, 1.3];
    r += ((own.data[at * 3] as number) * gain - r) * calm;
    g += ((own.data[at * 3 + 1] as number) * gain - g) * calm;
    b += ((own.data[at * 3 + 2] as number) * gain - b) * calm;
    const grey = r * 0.299 + g * 0.587 + b * 0.114;
    const rich = 1.45 - 0.2 * share;
    const lift = 22 * (1 - grey / 255);
    out[at * 3] = grey + (r - grey) * rich + lift + 40 * red;
    out[at * 3 + 1] = grey + (g - grey) * rich + lift - 60 * red;
    out[at * 3 + 2] = grey + (b - grey) * rich + lift - 40 * red;
  }
  return { ...photo, data: out };
}

/** Makes a part of a figure from a few clays only, in round pieces, and adds to `seams` how near a seam is. Else it stays a photo. */
function rolled(colours: Photo, part: Mask, count: number, radius: number, seams: Mask): void {
  const { data, width: w, height: h } = colours;
  const some: Seen[] = [];
  for (let at = 0; at < w * h; at += 37) if ((part[at] as number) > 0.9) some.push(seen(data, at * 3));
  if (!some.length) return;
  // Folds and shine of one cloth are no clays of their own.
  const clays: Seen[] = [];
  for (const one of typicalAndRare(some, count)) if (clays.every((other) => apart(one, other) > 0.14)) clays.push(one);
  const place = sorter(clays);
  const pieces = clays.map(() => new Float32Array(w * h));
  for (let at = 0; at < w * h; at++)
    if ((part[at] as number) > 0.3) (pieces[place(data, at * 3)] as Mask)[at] = part[at] as number;
  const shares = pieces.map((piece) => soften(piece, w, h, radius));
  const inks = clays.map((clay, at) =>
    shown(
      typical(
        some.filter((one) => nearest(one, clays) === at),
        1,
      )[0] ?? clay,
    ),
  );
  for (let at = 0; at < w * h; at++) {
    const cover = part[at] as number;
    if (cover < 0.01) continue;
    let [all, most, sum, r, g, b] = [1e-9, 0, 1e-9, 0, 0, 0];
    for (let clay = 0; clay < shares.length; clay++) {
      const share = (shares[clay] as Mask)[at] as number;
      const weight = share ** 12;
      const ink = inks[clay] as Seen;
      sum += share;
      most = Math.max(most, share);
      all += weight;
      r += ink[0] * weight;
      g += ink[1] * weight;
      b += ink[2] * weight;
    }
    if (all < 1e-8) continue;
    seams[at] = (seams[at] as number) + cover * smooth(0.95, 0.5, most / sum);
    data[at * 3] = (data[at * 3] as number) * (1 - cover) + (r / all) * cover;
    data[at * 3 + 1] = (data[at * 3 + 1] as number) * (1 - cover) + (g / all) * cover;
    data[at * 3 + 2] = (data[at * 3 + 2] as number) * (1 - cover) + (b / all) * cover;
  }
}

/** Draws onto a picture in the measures of another one that it was enlarged from, and says where. */
async function drawOn(picture: Photo, drawing: string, from: Photo): Promise<Mask> {
  const { data } = await Picture.fromSvg(drawing, picture, `0 0 ${from.width} ${from.height}`);
  return new Float32Array(data.length / 4).map((_, at) => {
    const share = data[at * 4 + 3] as number;
    for (let part = 0; share > 0 && part < 3; part++) {
      const own = picture.data[at * 3 + part] as number;
      picture.data[at * 3 + part] = own + (255 * toScreen((data[at * 4 + part] as number) / share) - own) * share;
    }
    return share;
  });
}

/**
 * The clay of everybody's skin, the same from the forehead to the hands, also where half a face lies in the shade. Brown cheeks
 * shine, and would make a pale figure.
 */
async function skinClays({ photo, faces }: People, study: Study, skin: Mask): Promise<Rgb[]> {
  const { width, height } = study.photo;
  const { lights } = skinLight(await resize(photo, width, height), skin, study.faces);
  return faces.map((face, at) => {
    const cheeks = skinOf(photo, face);
    const [seen, usual] = [lightness(cheeks, 0) / 255, lights[at] ?? 1];
    const gain = 1 + Math.min(0, (1.15 * usual) / seen - 1) * smooth(0.6, 0.35, usual);
    const data = Uint8ClampedArray.from(cheeks, (part) => part * gain);
    return [...warm({ data, width: 1, height: 1 }).data] as unknown as Rgb;
  });
}

/** Everybody's clay, where they are. */
async function coloured({ photo, faces }: People, { width, height }: Size, clays: readonly Rgb[]): Promise<Photo> {
  const places = faces.map(({ left, right, top, bottom }) => [(left + right) / 2, (top + bottom) / 2] as const);
  const small = { width: 48, height: 48 };
  const data = new Uint8ClampedArray(48 * 48 * 3);
  for (let at = 0; at < 48 * 48; at++) {
    const [x, y] = [((at % 48) + 0.5) * (photo.width / 48), (Math.floor(at / 48) + 0.5) * (photo.height / 48)];
    const far = places.map(([px, py]) => Math.hypot(x - px, (y - py) * 0.4));
    data.set(clays[far.indexOf(Math.min(...far))] as Rgb, at * 3);
  }
  return resize({ ...small, data }, width, height);
}

/** Lays the features of clay figures onto their faces, and says how high they lie: round as beads and rolls. */
async function figured({ photo, faces }: People, study: Study, colours: Photo, clays: readonly Rgb[]): Promise<Mask> {
  const { width: w, height: h } = colours;
  const drawn = await Promise.all(faces.map((face, at) => figureFace(photo, face, clays[at] as Rgb)));
  const cover = await drawOn(colours, drawn.join(''), photo);
  const inner = soften(cover, w, h, faceWidth(study) / 50);
  const round = cover.map((value, at) => value * Math.sqrt(clamp(((inner[at] as number) - 0.4) / 0.6)));
  return soften(round, w, h, 1.2 * study.unit).map((value) => 0.2 * value);
}

/** Presses the features of a drawn face into the clay, and says how high they lie. */
async function pressed(study: Study, skin: Mask, light: Float32Array, colours: Photo): Promise<Mask> {
  const { photo, unit } = study;
  const { width: w, height: h } = photo;
  const { dark, white, lips } = await pressedOn(study, skin, light);
  const press = blurred(dark, w, h, 1.5 * unit);
  const lip = soften(lips, w, h, faceWidth(study) / 40);
  for (let at = 0; at < w * h; at++) {
    const pale = white[at] as number;
    const ink = (dark[at] as number) * (1 - pale);
    const red = 0.55 * (lips[at] as number) * (1 - ink);
    const own = lightness(colours.data, at * 3);
    for (let part = 0; part < 3; part++) {
      let value = colours.data[at * 3 + part] as number;
      value += (([214, 88, 84][part] as number) * (0.5 + own / 330) - value) * red;
      value += (250 - value) * pale;
      value += (([54, 36, 40][part] as number) - value) * ink * 0.92;
      colours.data[at * 3 + part] = value;
    }
  }
  return press.map((value, at) => 0.1 * value + 0.09 * (lip[at] as number));
}

/** People of modelling clay: hair, face and clothes are lumps of their own, all of it shines a little. */
export async function clay(
  people: People,
  { finer, round = 1, taken = people.photo }: ClayManner = {},
): Promise<Photo> {
  const [first] = people.faces;
  const inOwnLight = { ...people, photo: taken };
  // A drawn face has all that a face of clay needs, and a dog, of which the mesh is less sure, has a face of its own.
  const isFigure =
    first !== undefined &&
    (turned(first) > mostTurned || (first.score > 0.95 && !(await isDrawn(people.photo, first))));
  const lit = { ...people, photo: await readableFaces(people.photo, people.faces, 0.3) };
  const study = await studyOf(lit, { finer, range: 30, rounds: 4 });
  const { photo, mask, unit } = study;
  const { width: w, height: h } = photo;
  const parts = await partsIn(people, study);
  const face = faceWidth(study);
  const bare = soften(await drawnMask(isFigure ? study.faces.map(bareFace).join('') : '', photo), w, h, face / 40);
  const skin = parts.skin.map((value, at) => Math.max(value, (bare[at] as number) * (mask[at] as number)));
  const [hair, clothes] = [parts.hair, parts.clothes].map((part) =>
    part.map((value, at) => value * (1 - (bare[at] as number))),
  ) as [Mask, Mask];
  const light = lightOf(photo);
  const clays = isFigure ? await skinClays(inOwnLight, study, parts.skin) : [];
  const own = isFigure ? await coloured(inOwnLight, photo, clays) : await ownSkin(photo, parts.skin, face);
  const colours = await kneaded(study, skin, isFigure, own, 3.4 * unit);
  const seams = new Float32Array(w * h);
  if (isFigure) {
    rolled(colours, hair, 1, face / 7, seams);
    rolled(colours, clothes, 7, face / 18, seams);
  }
  let features: Mask = new Float32Array(w * h);
  if (isFigure) features = await figured(inOwnLight, study, colours, clays);
  else features = await pressed(study, skin, light, colours);

  // How high the clay lies: strands of hair and folds are lighter where they stand out.
  const form = blurred(light, w, h, 2.4 * unit);
  const wide = soften(form, w, h, 16 * unit);
  const relief = new Float32Array(w * h);
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const calm = (1 - 0.75 * (skin[at] as number)) * (1 - (bare[at] as number));
      const folds = ((form[at] as number) - (wide[at] as number)) * calm * (isFigure ? 0.65 : 1);
      const prints = 0.011 * noise(x / unit / 9, y / unit / 9, 2) + 0.006 * noise(x / unit / 3, y / unit / 3, 5);
      relief[at] = (folds * 0.55 + (features[at] as number) + prints - 0.1 * (seams[at] as number)) * 46 * unit;
    }
  const heads = soften(await drawnMask(isFigure ? study.faces.map(wholeHead).join('') : '', photo), w, h, face / 60);
  const head = heads.map((value, at) => value * (skin[at] as number));
  // A figure has the relief of its own features only.
  const whole = surfaceOf(isFigure ? { ...study, faces: [] } : study);
  const lumps = [
    { part: new Float32Array(w * h).fill(1), surface: whole, round: 0.75 * round },
    ...[hair, skin, clothes, head].map((part) => lumpOf(part, photo, 0.62 * round)),
  ];
  const facing = facingLamp(relief, lumps, photo, unit);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let at = 0; at < w * h; at++) {
    if ((mask[at] as number) < 0.01) continue;
    const toLamp = facing[at] as number;
    const lit = 0.44 + 0.72 * smooth(-0.15, 1, toLamp);
    const shine =
      (0.32 * smooth(0.955, 1, toLamp) + 0.1 * smooth(0.86, 1, toLamp)) *
      (1 - 0.5 * (isFigure ? 1 : (skin[at] as number)));
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (colours.data[part] as number) * lit + 255 * shine * (0.5 + 0.5 * lit);
  }
  return { data, width: w, height: h };
}
