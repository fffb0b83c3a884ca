import { clamp } from '../../art/kit/color.ts';
import { along } from '../base/flow.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { seen } from '../base/seen.ts';
import { blurred } from './lines.ts';
import { faceWidth, type Study } from './study.ts';

/** How light each pixel seems. */
export function seenLightOf({ data }: Photo): Mask {
  const light = new Float32Array(data.length / 3);
  for (let at = 0; at < light.length; at++) light[at] = seen(data, at * 3)[0];
  return light;
}

/** The light of hair in few broad locks, as it is kneaded or cut: single strands would be worms and stains. */
export function broadLocks(study: Study, hair: Mask, light: Mask): Mask {
  const { flow, unit, photo } = study;
  const { width: w, height: h } = photo;
  const wide = faceWidth(study);
  const soft = blurred(light, w, h, Math.max(unit, wide * 0.026));
  return along(soft, flow, w, h, clamp(wide * 0.3, 12 * unit, 45 * unit), { stride: 2, within: hair });
}
