import { clamp, smooth } from '../../art/kit/color.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { apart, nearest, seen, shown, typical } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import type { Ink } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { type Collage, cut, lay } from './paper.ts';
import { featuresOf, ownSkin } from './skin.ts';
import { faceWidth, partsIn, type Study, studyOf } from './study.ts';

/** The colours of something from dark to light, a little stronger than they are. */
function sheetsOf({ photo }: Study, mask: Mask, count: number): Ink[] {
  const colours = [];
  for (let at = 0; at < mask.length; at += 37) if ((mask[at] as number) > 0.8) colours.push(seen(photo.data, at * 3));
  return typical(colours, count)
    .sort((a, b) => a[0] - b[0])
    .map(([light, red, yellow]) => shown([0.06 + light * 0.95, red * 1.25, yellow * 1.25]));
}

/** Lays something as sheets of its own colours: the darkest whole, the lighter ones smaller on it. */
function layTones(page: Collage, study: Study, light: Float32Array, mask: Mask, count: number, lift: number): void {
  const { width: w, height: h, unit } = page;
  const sheets = sheetsOf(study, mask, count);
  const shape = cut(mask, w, h, 3 * unit);
  for (const [at, sheet] of sheets.entries()) {
    if (at === 0) {
      lay(page, shape, sheet, lift);
      continue;
    }
    const [below, own] = [sheets[at - 1] as Ink, sheet].map(
      ([r, g, b]) => (r * 0.299 + g * 0.587 + b * 0.114) / 255,
    ) as [number, number];
    const border = (below + own) / 2 - 0.03;
    const lighter = light.map((value, place) => smooth(border - 0.02, border + 0.02, value) * (shape[place] as number));
    lay(page, cut(lighter, w, h, 2.6 * unit), sheet, lift * 0.42);
  }
}

/** Everybody's skin has its own colour, with a darker sheet below and a lighter one on top. */
async function laySkin(page: Collage, study: Study, light: Float32Array, skin: Mask, lift: number): Promise<void> {
  const { width: w, height: h, unit } = page;
  const own = await ownSkin(study.photo, skin, faceWidth(study));
  const shape = cut(skin, w, h, 3 * unit);
  for (const [least, gain, high] of [
    [0, 0.84, lift],
    [0.8, 1.08, lift * 0.42],
    [1.16, 1.2, lift * 0.3],
  ] as const) {
    const lit = shape.map(
      (cover, at) =>
        cover *
        (least
          ? smooth(
              least - 0.05,
              least + 0.05,
              (light[at] as number) / Math.max(0.02, lightness(own.data, at * 3) / 255),
            )
          : 1),
    );
    lay(
      page,
      least ? cut(lit, w, h, 3.4 * unit) : lit,
      own.data.map((value) => value * gain),
      high,
    );
  }
}

/** People built from sheets of coloured paper: clothes, face and hair are pieces of their own, each tone another sheet. */
export async function layPeople(page: Collage, people: People, finer: number, coarse = 1): Promise<void> {
  const study = await studyOf(people, { finer, range: 24, rounds: 4 });
  const { photo, flow, unit, faces } = study;
  const { width: w, height: h } = photo;
  const { hair, skin, clothes } = await partsIn(people, study);
  const light = lightOf(photo);
  const even = soften(light, w, h, 2.4 * unit * coarse);
  const head = clamp(faceWidth(study) / unit / 260, 0.45, 1.2);
  layTones(page, study, even, clothes, 4, 9 * head);
  await laySkin(page, study, soften(light, w, h, 4.4 * unit * coarse), skin, 8 * head);
  // Eyes, brows and mouth are cut from dark paper too.
  const features = featuresOf(light, skin, w, h, faceWidth(study));
  const lines = drawLines(light, flow, w, h, {
    thick: clamp(faceWidth(study) * 0.008, 1.1 * unit, 2.4 * unit),
    calm: 0.5,
    long: 8 * unit,
  });
  const inside = await drawnMask(
    faces.map((face) => `<polygon points="${polygon(face, rings.oval)}"/>`).join(''),
    photo,
  );
  const pieces = features.map((value, at) => Math.max(value, (lines[at] as number) * (inside[at] as number)));
  const mouths = await drawnMask(
    faces.map((face) => `<polygon points="${polygon(face, rings.mouth)}"/>`).join(''),
    photo,
  );
  const teeth = mouths.map((value, at) => value * smooth(0.42, 0.56, light[at] as number));
  lay(page, teeth, [255, 250, 242], 1);
  lay(page, pieces, [44, 28, 34], 1.6 * head);
  layTones(page, study, even, hair, 3, 9 * head);
}

/** A whole picture from sheets: far and pale ones below, each smaller piece on top. */
export async function layPicture(page: Collage, people: People, finer: number, coarse = 1): Promise<void> {
  const study = await studyOf(people, { finer, range: 30, rounds: 4 });
  const { width: w, height: h } = study.photo;
  const all = new Float32Array(w * h).fill(1);
  const colours = [];
  for (let at = 0; at < w * h; at += 41) colours.push(seen(study.photo.data, at * 3));
  // Two sheets of nearly the same colour would only show a crack between them.
  const models = typical(colours, 10)
    .filter((one, at, all) => !all.slice(0, at).some((other) => apart(one, other) < 0.085))
    .sort((a, b) => b[0] - a[0]);
  const nearestTo = new Uint8Array(w * h);
  for (let at = 0; at < w * h; at++) nearestTo[at] = nearest(seen(study.photo.data, at * 3), models);
  for (const [index, [light, red, yellow]] of models.entries()) {
    const sheet = shown([0.05 + light * 0.95, red * 1.25, yellow * 1.25]);
    // Each sheet reaches below the next ones, so no gap opens between them.
    const shape = index
      ? cut(
          all.map((_, at) => ((nearestTo[at] as number) >= index ? 1 : 0)),
          w,
          h,
          3.4 * study.unit * coarse,
        )
      : all;
    lay(page, shape, sheet, 5);
  }
}
