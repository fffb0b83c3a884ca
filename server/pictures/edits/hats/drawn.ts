import { clamp } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { frontAt, type Head, skull, type Vector } from './head.ts';
import type { HeadLight } from './light.ts';
import { hiddenOnHat, type Shade } from './shade.ts';
import type { Stuff } from './stuffs.ts';
import { known, type Sheet, tell, viewOf } from './surface.ts';

/** Part of a photo with something in it: three lights and the cover of each pixel, the lights in the measure of the cover. */
export interface Layer extends Size {
  left: number;
  top: number;
  data: Float32Array;
  /** How much of the cover lies behind a head with its hair. */
  behind: Float32Array;
}

/** The head itself hides what is behind it. */
const bareHead: Sheet = {
  parts: [60, 40],
  at: (u, v) => {
    const [a, b] = [2 * Math.PI * u, Math.PI * v];
    const { middle, half } = skull;
    return [
      middle[0] + half[0] * Math.sin(b) * Math.sin(a),
      middle[1] - 1.5 + (half[1] + 1.5) * Math.cos(b) * (b > Math.PI / 2 ? 1.2 : 1),
      middle[2] + half[2] * Math.sin(b) * Math.cos(a),
    ];
  },
  stuff: -1,
};

/** Samples of a centimetre that show threads well. */
const fineness = 40;

/** `round` is the form of the head with its hair. */
export function drawn(
  sheets: readonly Sheet[],
  stuffs: readonly Stuff[],
  {
    head,
    light,
    shade,
    round,
    isUpon,
  }: { head: Head; light: HeadLight; shade: Shade | undefined; round: Vector; isUpon: boolean },
  photo: Size,
): Layer | undefined {
  const fine = clamp(Math.round(fineness / head.scale), 1, 4);
  const view = viewOf([...sheets, bareHead], head, photo, fine);
  if (!view) return undefined;
  const { sheet, near, width } = view;
  const { axes } = head;
  const [cx, cy, cz] = [axes[0][2], axes[1][2], axes[2][2]];
  const { from, key, around, colour: tint } = light;
  const [w, h] = [width / fine, view.height / fine];
  const layer: Layer = {
    ...{ left: view.left, top: view.top, width: w, height: h },
    data: new Float32Array(w * h * 4),
    behind: new Float32Array(w * h),
  };
  const share = 1 / fine ** 2;
  const own = new Float32Array(known);
  const front = new Float32Array(4);
  for (let to = 0; to < w * h; to++) {
    const [left, top] = [(to % w) * fine, Math.floor(to / w) * fine];
    let isAsked = false;
    for (let sample = 0; sample < fine * fine; sample++) {
      const at = (top + Math.floor(sample / fine)) * width + left + (sample % fine);
      const part = sheets[(sheet[at] as number) - 1];
      if (!part) continue;
      if (!isAsked) frontAt(head, (to % w) + view.left, Math.floor(to / w) + view.top, round, front);
      isAsked = true;
      tell(view, at, own);
      const [u, x, y, z] = [own[0] as number, own[5] as number, own[6] as number, own[7] as number];
      const spot = (stuffs[part.stuff] as Stuff)(x, y, z, u, own[1] as number);
      let [fx, fy, fz] = [own[2] as number, own[3] as number, own[4] as number];
      const isBack = fx * cx + fy * cy + fz * cz < 0;
      const back = (isBack ? -1 : 1) / (Math.hypot(fx, fy, fz) || 1);
      fx *= back;
      fy *= back;
      fz *= back;
      // Around the hat and along it, as far as its surface leans there.
      const angle = 2 * Math.PI * u;
      const [ax, az] = [Math.cos(angle), -Math.sin(angle)];
      const [aside, along] = [spot.leanAround, spot.leanAlong];
      let nx = fx + ax * aside + fy * az * along;
      let ny = fy + (fz * ax - fx * az) * along;
      let nz = fz + az * aside - fy * ax * along;
      const long = Math.hypot(nx, ny, nz);
      nx /= long;
      ny /= long;
      nz /= long;
      const reached = shade ? 1 - 0.92 * hiddenOnHat(shade, x, y, z, 0.5) : 1;
      const direct = clamp((nx * from[0] + ny * from[1] + nz * from[2] + 0.2) / 1.2) * reached;
      // Less light comes from below.
      const everywhere = 0.62 + 0.38 * ny;
      const edge = (1 - clamp(nx * cx + ny * cy + nz * cz)) ** 3;
      const all =
        share *
        (isBack && !part.isBrim ? 0.3 : 1) *
        spot.open *
        (key * direct + around * everywhere * (0.75 + 0.25 * reached) + 0.1 * edge * key);
      for (let rgb = 0; rgb < 3; rgb++)
        layer.data[to * 4 + rgb] =
          (layer.data[to * 4 + rgb] as number) + (spot.colour[rgb] as number) * all * (tint[rgb] as number);
      layer.data[to * 4 + 3] = (layer.data[to * 4 + 3] as number) + share;
      // What fits closely lies on the head, but for its inside and what is far behind.
      const far = (front[3] as number) - (near[at] as number);
      if (part.isBrim ? far > 0 : isBack || (far > 4 && !isUpon))
        layer.behind[to] = (layer.behind[to] as number) + share;
    }
  }
  return layer;
}
