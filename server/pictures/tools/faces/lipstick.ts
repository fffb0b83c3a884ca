import { smooth } from '../../../art/kit/color.ts';
import { rings } from '../../base/mesh.ts';
import type { Mask } from '../../base/photo.ts';
import { followEdges } from '../../base/planes.ts';
import type { Place } from './cut.ts';
import { skinOf } from './face.ts';
import { type FaceCanvas, type Paint, shareOf } from './face-canvas.ts';
import { drawnSkin, featureAt } from './features.ts';
import { areLipsElsewhere } from './lost-lips.ts';

/** Under a beard there is something darker than lips, and less red than skin. */
export async function areLipsHidden(canvas: FaceCanvas): Promise<boolean> {
  const { colours, skin } = canvas;
  const [lips, mouth] = [await canvas.area(canvas.at(rings.lips)), await canvas.area(canvas.at(rings.mouth))];
  let [light, red, all] = [0, 0, 1e-6];
  for (const [at, value] of lips.entries()) {
    const share = value * (1 - (mouth[at] as number));
    if (!share) continue;
    light += share * (colours.light[at] as number);
    red += share * (colours.red[at] as number);
    all += share;
  }
  return light / all < skin[0] - 0.28 && red / all < skin[1] - 0.02;
}

const lowerLip = [61, 146, 91, 181, 84, 17, 314, 405, 321, 375, 291, 308, 324, 318, 402, 317, 14, 87, 178, 88, 95, 78];

/** Between nose and lips. */
const aboveLips = [164, 165, 167, 391, 393];

/** What half of an area has less of. */
function usualIn(plane: Float32Array, area: Mask): number {
  const sorted = plane.filter((_, at) => (area[at] as number) > 0.5).sort();
  return sorted[sorted.length >> 1] ?? 0;
}

/** Only the upper lip may be in the shade. Skin is redder there, hair is not. */
const isMoustache = ({ colours: { light, red }, skin }: FaceCanvas, above: Mask): boolean =>
  usualIn(light, above) < skin[0] - 0.1 && usualIn(red, above) < skin[1] + 0.01;

/**
 * Paints them, unless they aren't where the mesh has them, and tells whether they are missing or a moustache hides the upper one:
 * between more hairs than `most`, a colour is sore skin. With `isSoft`, lips that wear lipstick already keep most of it.
 */
export async function paintLips(
  canvas: FaceCanvas,
  { gloss = 0, ...bold }: Paint & { gloss?: number },
  most = 0.4,
  isSoft = false,
): Promise<boolean> {
  const { photo, unit, colours, skin } = canvas;
  const lips = await canvas.area(canvas.at(rings.lips));
  const mouth = await canvas.area(canvas.at(rings.mouth));
  const isShut = shareOf(mouth, lips) < 0.3;
  if (isShut && areLipsElsewhere(canvas)) return true;
  const closed = lips.map((value, at) => value * (1 - (mouth[at] as number)));
  const near = canvas.blur(lips, 0.018);
  const fuller = await canvas.area(canvas.at(lowerLip));
  const reds = colours.red.map((red, at) => red / Math.max(0.05, colours.light[at] as number));
  const [light, redness] = [usualIn(colours.light, fuller), usualIn(reds, fuller)];
  const paint = { ...bold, cover: bold.cover * (isSoft ? 1 - 0.75 * smooth(0.185, 0.21, redness) : 1) };
  // A moustache hangs over them: it is darker, and not red. Between its hairs nothing is painted, either.
  const hairy = closed.map((value, at) => {
    if (!value) return 0;
    const darker = light - (colours.light[at] as number);
    const isPale = redness > 0.02 ? smooth(0.8, 0.5, (reds[at] as number) / redness) : 0;
    return value * Math.max(smooth(0.16, 0.28, darker), smooth(-0.03, 0.08, darker) * isPale);
  });
  const upper = closed.map((value, at) => value * (1 - (fuller[at] as number)));
  const above = await canvas.spots(canvas.at(aboveLips).map((at) => ({ at, rx: 0.03, ry: 0.03 })));
  const [bare, red] = [usualIn(reds, above), usualIn(reds, upper)];
  // Who laughs pulls the upper lip out from below it.
  const isLaughing = shareOf(mouth, lips) > 0.4 && red > Math.max(redness, bare) * 1.3;
  const moustache = !isLaughing && isMoustache(canvas, above) ? shareOf(hairy, upper) : 0;
  const isCovered = moustache > most;
  // Of thin lips, the mesh has the upper one on the skin above: then only what is red is a lip.
  const isThin = redness - bare > 0.03 && red - bare < 0.12 * (redness - bare);
  const soft = canvas.blur(reds, 0.012);
  const shape = isThin
    ? (isShut ? lips : closed).map(
        (value, at) => value * smooth(0.2, 0.65, ((soft[at] as number) - bare) / (redness - bare)),
      )
    : followEdges(photo, closed, unit / 22, 2e-4);
  // Of a broad smile, the mesh has the upper lip thinner than it is.
  const isStretched = !isShut && !isThin && !moustache && red - bare > 0.035;
  const beside = isStretched ? canvas.blur(upper, 0.025) : upper;
  // Gums and teeth that the mesh takes for the upper lip are lighter than it.
  const [upperLight, calm] = [usualIn(colours.light, upper), isShut ? undefined : canvas.blur(colours.light, 0.012)];
  const [hairs, all] = [canvas.blur(hairy, 0.03), canvas.blur(closed, 0.03)];
  const painted = shape.map((value, at) => {
    const lip = isStretched
      ? smooth(0.06, 0.2, beside[at] as number) *
        smooth(0.35, 0.65, ((soft[at] as number) - bare) / (red - bare)) *
        (1 - (mouth[at] as number))
      : 0;
    if (Math.max(lip, value) < 0.25 || (isCovered && (fuller[at] as number) < 0.5)) return 0;
    // Dark corners alone are in the shade.
    const isHair =
      smooth(0.3, 0.4, moustache) * smooth(0.2, 0.45, (hairs[at] as number) / Math.max(0.02, all[at] as number));
    // Teeth are as bright as skin or brighter: they stay clean.
    const isTooth = (mouth[at] as number) * smooth(-0.08, 0, (colours.light[at] as number) - skin[0]);
    const own = smooth(0.25, 0.8, value) * smooth(0.1, 0.5, near[at] as number);
    const isGum =
      calm && (fuller[at] as number) < 0.5 ? smooth(0.1, 0.2, (calm[at] as number) - Math.min(upperLight, light)) : 0;
    return Math.max(own, lip) * (1 - isTooth) * (1 - isHair) * (1 - isGum);
  });
  const even = canvas.blur(painted, 0.009);
  canvas.tint(even, paint, 'lips');
  if (gloss) await shineOn(canvas, even, gloss);
  return isCovered;
}

/** Wet lips shine in the middle of the lower one, which is the rounder one. */
async function shineOn(canvas: FaceCanvas, painted: Mask, gloss: number): Promise<void> {
  const above = canvas.at([178, 87, 14, 317, 402]);
  const below = canvas.at([181, 84, 17, 314, 405]);
  const line = (share: number) =>
    above.map(([x, y], at): Place => {
      const [u, v] = below[at] as Place;
      return [x + (u - x) * share, y + (v - y) * share];
    });
  const [[x, y], [u, v]] = canvas.at([14, 17]) as [Place, Place];
  const thick = Math.hypot(x - u, y - v) / canvas.unit;
  const band = await canvas.area([...line(0.3), ...line(0.52).reverse()]);
  const area = canvas.blur(band, thick * 0.14).map((value, at) => value * (painted[at] as number));
  // Much whiter than skin, it would be blue in warm light.
  canvas.tint(area, { colour: '#ffd2bb', cover: gloss * 0.9 }, 'skin');
}

/** Drawn mouths are often a mere line, and not quite where the mesh has them. They get lips around what is there. */
export async function paintDrawnLips(canvas: FaceCanvas, oval: Mask, paint: Paint): Promise<void> {
  const { photo, unit, colours, skin, whole, face } = canvas;
  const lips = await canvas.area(canvas.at(rings.lips));
  const reach = canvas.blur(lips, 0.08).map((value, at) => smooth(0.05, 0.1, value) * (oval[at] as number));
  const mouth = featureAt(lips, reach, drawnSkin(photo, skinOf(whole, face)), photo.width);
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const across = (at: number) => (at % photo.width) * cos + Math.floor(at / photo.width) * sin;
  const columns = [...mouth.keys()].filter((at) => mouth[at]).map(across);
  const [first, last] = [Math.min(...columns), Math.max(...columns)];
  // The lower lip is the fuller one.
  const lower = Math.round(unit * 0.035) * photo.width;
  const near = canvas.blur(
    mouth.map((value, at) => Math.max(value, mouth[at - lower] ?? 0)),
    0.042,
  );
  const painted = near.map((value, at) => {
    const light = (colours.light[at] as number) - skin[0];
    const isPale = smooth(0.07, 0.04, Math.hypot(colours.red[at] as number, colours.yellow[at] as number));
    const isTooth = isPale * smooth(-0.08, 0, light);
    const corner = smooth(0.4, 0, Math.min(across(at) - first, last - across(at)) / (last - first));
    return smooth(0.12, 0.22, value - 0.45 * corner) * (1 - isTooth) * smooth(-0.5, -0.35, light);
  });
  canvas.lay(painted, { ...paint, shade: 0 });
}
