import { clamp, smooth } from '../../art/kit/color.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { apart, seen, shown, sorter, typicalAndRare } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { beardsOf } from './beard.ts';
import { drawLines, lightOf } from './lines.ts';
import { type Collage, cut, lay } from './paper.ts';
import { aboveChins, clearFeatures, ownSkin, paintedLips, warm } from './skin.ts';
import { faceWidth, partsIn, type Study, studyOf } from './study.ts';

interface Heap {
  count: number;
  lift: number;
  coarse: number;
  /** The dark sheets lie on the light ones, as things do before a sky. */
  isDarkOnTop?: boolean;
}

/** Lays something as a heap of sheets in its own colours, each smaller than the one below. */
function layColours(page: Collage, { photo }: Study, mask: Mask, { count, lift, coarse, isDarkOnTop }: Heap): void {
  const { width: w, height: h, unit } = page;
  const colours = [];
  for (let at = 0; at < mask.length; at += 37) if ((mask[at] as number) > 0.8) colours.push(seen(photo.data, at * 3));
  // Two sheets of nearly the same colour would only show a crack between them.
  const models = typicalAndRare(colours, count)
    .filter((one, at, all) => !all.slice(0, at).some((other) => apart(one, other) < 0.085))
    .sort((a, b) => (isDarkOnTop ? b[0] - a[0] : a[0] - b[0]));
  const place = sorter(models);
  const places = new Uint8Array(w * h);
  for (let at = 0; at < places.length; at++) places[at] = place(photo.data, at * 3);
  const shape = cut(mask, w, h, 3 * unit);
  for (const [index, [light, red, yellow]] of models.entries()) {
    const sheet = shown([0.05 + light * 0.95, red * 1.25, yellow * 1.25]);
    const piece = index ? shape.map((cover, at) => ((places[at] as number) >= index ? cover : 0)) : shape;
    lay(page, index ? cut(piece, w, h, 3 * unit * coarse) : piece, sheet, index ? lift * 0.45 : lift);
  }
}

/**
 * Everybody's skin has its own colour: a darker sheet, and a lighter one on top. A third one for what shines looked like
 * spots.
 */
function laySkin(page: Collage, own: Photo, light: Float32Array, skin: Mask, lift: number): void {
  const { width: w, height: h, unit } = page;
  const shape = cut(skin, w, h, 3 * unit);
  for (const [least, gain, high] of [
    [0, 0.92, lift],
    [0.74, 1.17, lift * 0.42],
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
  const [{ hair, skin, clothes }, beards] = [await partsIn(people, study), await beardsOf(people, photo)];
  const light = lightOf(photo);
  const head = clamp(faceWidth(study) / unit / 260, 0.45, 1.2);
  layColours(page, study, clothes, { count: 6, lift: 9 * head, coarse });
  const calm = Math.max(4.4 * unit * coarse, faceWidth(study) / 14);
  const own = warm(await ownSkin(photo, skin, faceWidth(study)));
  const [tones, heads] = [soften(light, w, h, calm), await aboveChins(study)];
  laySkin(page, own, tones, skin, 8 * head);
  const faced = skin.map((value, at) => value * (heads[at] as number));
  laySkin(page, own, tones, faced, 4 * head);
  // Eyes, brows and mouth are cut from dark paper too.
  const features = await clearFeatures(people, photo, faceWidth(study));
  const lines = drawLines(light, flow, w, h, {
    thick: clamp(faceWidth(study) * 0.008, 1.1 * unit, 2.4 * unit),
    calm: 0.5,
    long: 8 * unit,
  });
  const inside = await insideRings(photo, faces, rings.oval);
  const pieces = features.map((value, at) =>
    Math.max(value, (lines[at] as number) * Math.max(inside[at] as number, 0.8 * (skin[at] as number))),
  );
  const mouths = await insideRings(photo, faces, rings.mouth);
  const lips = await paintedLips(people, study);
  const red = own.data.map((value, at) => {
    const share = lips[Math.floor(at / 3)] as number;
    return value * (at % 3 ? 0.86 - 0.2 * share : 0.94 + 0.04 * share);
  });
  const shape = lips.map((value) => smooth(0, 0.2, value));
  lay(page, cut(shape, w, h, 2 * unit), red, 1.2 * head);
  const teeth = mouths.map((value, at) => value * smooth(0.42, 0.56, light[at] as number));
  lay(page, teeth, [255, 250, 242], 1);
  lay(page, pieces, [44, 28, 34], 1.6 * head);
  const beard = beards.map((value, at) => value * (skin[at] as number));
  if (beard.some((value) => value > 0.5)) layColours(page, study, beard, { count: 2, lift: 4 * head, coarse });
  layColours(page, study, hair, { count: 3, lift: 9 * head, coarse });
}

/** A whole picture from sheets: far and pale ones below, each smaller piece on top. */
export async function layPicture(page: Collage, people: People, finer: number, coarse: number): Promise<void> {
  const study = await studyOf(people, { finer, range: 22, rounds: 3 });
  const all = new Float32Array(page.width * page.height).fill(1);
  layColours(page, study, all, { count: 10, lift: 8, coarse: 0.7 * coarse, isDarkOnTop: true });
}

/** An animal from sheets: nothing is known of it but its colours. */
export async function layPet(page: Collage, people: People, finer: number, coarse: number): Promise<void> {
  const study = await studyOf(people, { finer, range: 22, rounds: 3 });
  layColours(page, study, study.mask, { count: 7, lift: 8, coarse: 0.7 * coarse });
}
