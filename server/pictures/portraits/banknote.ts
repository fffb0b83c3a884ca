import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { lettered } from '../base/letters.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { middleOf, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { between, ink } from '../techniques/inks.ts';

const paper = ink('#eff0df');
const dark = ink('#123b33');
const pale = ink('#8fbf9f');

/** How far apart engraved lines are, in widths. */
const gap = 1 / 180;

/** How light the middle of a face is. */
const usual = 0.64;

/** The frame, and what the note is worth, in two corners. */
function printed({ width, height }: Photo) {
  const { path, width: long } = lettered('100', width * 0.085, { weight: 700 });
  const edge = width * 0.028;
  const plate = { width: long + width * 0.05, height: width * 0.115 };
  const corners = [
    [edge, edge],
    [width - edge - plate.width, height - edge - plate.height],
  ] as const;
  const frames = [1, 1.45].map((far) => {
    const at = edge * far;
    return `<rect x="${at}" y="${at}" width="${width - 2 * at}" height="${height - 2 * at}" rx="${width * 0.012}" fill="none" stroke="#000" stroke-width="${width * (far > 1 ? 0.0018 : 0.005)}"/>`;
  });
  const plates = corners.map(
    ([x, y]) => `<rect x="${x}" y="${y}" width="${plate.width}" height="${plate.height}" rx="${width * 0.012}"/>`,
  );
  const worth = corners.map(
    ([x, y]) => `<path transform="translate(${x + width * 0.025} ${y + plate.height * 0.77})" d="${path}"/>`,
  );
  const margin = `<path fill-rule="evenodd" d="M0 0H${width}V${height}H0ZM${edge} ${edge}V${height - edge}H${width - edge}V${edge}Z"/>`;
  return { frames: frames.join(''), plates: plates.join(''), worth: worth.join(''), margin };
}

/** A colourless photo as it is engraved for money: lines that grow thicker in the shade, and bend with the forms. */
export async function asBanknote(photo: Photo, { mask, faces }: People): Promise<Photo> {
  const { width, height, data } = photo;
  const parts = printed(photo);
  const [frames, plates, worth, margin] = (await Promise.all(
    [parts.frames, parts.plates, parts.worth, parts.margin].map((drawn) => drawnMask(drawn, photo)),
  )) as [Mask, Mask, Mask, Mask];
  const { left, right, top, bottom } = faces[0] as Face;
  const light = new Float32Array(width * height);
  const inside: number[] = [];
  for (let at = 0; at < light.length; at++) {
    light[at] = (data[at * 3] as number) / 255;
    const [x, y] = [at % width, Math.floor(at / width)];
    if (at % 7 === 0 && x > left && x < right && y > top && y < bottom) inside.push(light[at] as number);
  }
  // All skin has as many lines.
  const bend = clamp(Math.log(usual) / Math.log(clamp(middleOf(inside), 0.1, 0.9)), 0.3, 1.5);
  for (let at = 0; at < light.length; at++) light[at] = (light[at] as number) ** bend;
  const forms = soften(light, width, height, width / 45);
  const apart = width * gap;
  const out = new Uint8ClampedArray(data.length);
  for (let at = 0; at < light.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const own = light[at] as number;
    // Eyes and locks are drawn more clearly than they are.
    const shade = clamp(1 - own - 0.7 * (own - (forms[at] as number)), 0, 0.93);
    const bent = (forms[at] as number) * 3.2;
    const first = (y + 0.3 * x) / apart + bent;
    const second = (y - 0.75 * x) / apart / 1.1 - bent;
    const near = Math.abs(first - Math.round(first)) * 2;
    const crossed = Math.abs(second - Math.round(second)) * 2;
    const soft = 1.1 / apart;
    const line = smooth(shade + soft, shade - soft, near) * smooth(0.05, 0.14, shade);
    const cross = 0.8 * smooth(0.55, 0.95, shade);
    const both = Math.max(line, smooth(cross + soft, cross - soft, crossed) * smooth(0, 0.15, cross));
    // Behind somebody, rosettes that nobody can draw by hand.
    const [u, v] = [x / width - 0.5, (y - height / 2) / width];
    const [far, turn] = [Math.hypot(u, v), Math.atan2(v, u)];
    const wave = 44 * far + 0.9 * Math.sin(turn * 12) * Math.cos(far * 22);
    const other = 44 * far - 0.9 * Math.sin(turn * 12) * Math.cos(far * 22);
    const rosette = Math.max(
      smooth(0.2, 0.06, Math.abs(wave - Math.round(wave))),
      smooth(0.2, 0.06, Math.abs(other - Math.round(other))),
    );
    const behind = between(paper, pale, rosette * (1 - (mask[at] as number)));
    const plate = plates[at] as number;
    const drawn = Math.max(both * (1 - (margin[at] as number)), frames[at] as number);
    const covered = Math.max(drawn * (1 - plate), plate * (1 - (worth[at] as number)));
    out.set(between((margin[at] as number) > 0.5 || plate > 0.5 ? paper : behind, dark, covered), at * 3);
  }
  return { width, height, data: out };
}
