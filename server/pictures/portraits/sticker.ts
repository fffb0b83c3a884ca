import { clamp, color, smooth } from '../../art/kit/color.ts';
import { beforeFilm } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { soften } from '../base/planes.ts';
import { laid, type People } from '../places/frame.ts';
import { type Light, relit } from '../places/light.ts';

/** How much of a picture's shorter side a selfie has as a sticker. */
const share = 0.88;

/** How round its corners are: 2 would be a circle. */
const corners = 3.2;

const paper = beforeFilm(0.94);

/** Sticks somebody on a picture, `across` of its width, with a white margin. What the selfie cuts off ends in a curve. */
export async function stickOn(picture: Picture, people: People, light: Light, across = 0.5): Promise<void> {
  const { width, height, data } = picture;
  const unit = Math.min(width, height);
  const { photo, faces } = people;
  const [{ left, right }] = faces as [Face];
  const scale = (unit * share) / Math.max(photo.width, photo.height);
  const [wide, tall] = [photo.width * scale, photo.height * scale];
  const edge = unit * 0.06;
  const x = clamp(width * across - ((left + right) / 2) * scale, edge, width - edge - wide);
  const y = (height - tall) / 2;
  const there = await laid(people, picture, { scale, x, y });
  const mask = there.mask.map((cover, at) => {
    if (cover === 0) return 0;
    const u = Math.abs((2 * ((at % width) - x)) / wide - 1);
    const v = Math.abs((2 * (Math.floor(at / width) - y)) / tall - 1);
    return cover * smooth(1, 0.985, (u ** corners + v ** corners) ** (1 / corners));
  });
  const around = soften(mask, width, height, unit * 0.021).map((cover) => smooth(0.07, 0.12, cover));
  // Nobody cuts paper out of narrow gaps.
  const filled = soften(around, width, height, unit * 0.035);
  const margin = around.map((cover, at) => Math.max(cover, smooth(0.6, 0.64, filled[at] as number)));
  const shade = soften(margin, width, height, unit * 0.02);
  const [down, aside] = [Math.round(unit * 0.012), Math.round(unit * 0.006)];
  for (let at = 0; at < mask.length; at++) {
    const from = Math.max(0, at - down * width - aside);
    const dark = 1 - 0.5 * (shade[from] as number);
    const white = margin[at] as number;
    for (let part = at * 4; part < at * 4 + 3; part++)
      data[part] = (data[part] as number) * dark * (1 - white) + paper * white;
  }
  picture.over(relit({ ...there, mask }, light, 0.97));
}

/** Coloured paper with rays. */
export function rays(hex: string, size: Size): Picture {
  const { width, height } = size;
  const [bright, deep] = [1.12, 0.9].map((level) =>
    color(hex).map((part) => beforeFilm(clamp(part * level, 0, 0.97))),
  ) as [number[], number[]];
  return Picture.paint(size, (x, y) => {
    const turn = (Math.atan2(y - height * 0.55, x - width / 2) / Math.PI) * 9;
    const ray = smooth(-0.03, 0.03, Math.abs(turn - 2 * Math.round(turn / 2)) - 0.5);
    const [red, green, blue] = deep.map((part, at) => part + ((bright[at] as number) - part) * ray) as [
      number,
      number,
      number,
    ];
    return [red, green, blue];
  });
}
