/*
 * Paints light and shade onto the clothed chest of a body. The pose first decides how much of the
 * chest shows, and at 0 the photo comes back as it is. Otherwise a copy is brightened or darkened
 * pixel by pixel, following the slope of a made-up relief that is placed by the shoulders and
 * scaled by half.
 */
import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import type { Body } from './body.ts';

/** How much of a chest is turned to the camera, with no arm before it: from 0 to 1. */
function shownChest({ pose, tall, shoulders, waist, middle, half }: Body): number {
  const { leftShoulder: a, rightShoulder: b } = pose;
  const isBefore = [pose.leftWrist, pose.rightWrist, pose.leftElbow, pose.rightElbow].some(
    ({ x, y, score }) =>
      score > 0.25 && y > shoulders - tall * 0.3 && y < waist && Math.abs(x - middle(y)) < half * 0.8,
  );
  return isBefore ? 0 : smooth(0.15, 0.4, Math.min(a.score, b.score)) * smooth(1.2, 1.7, Math.abs(a.x - b.x) / tall);
}

/** The form of a chest under clothes that sit tightly: light from above, shade below and between its muscles. */
export function withChest(body: Body, photo: Photo, clothes: Mask, strength: number): Photo {
  const by = strength * shownChest(body);
  if (!by) return photo;
  const { shoulders, middle, half, outline } = body;
  const { width: w, height: h } = photo;
  const data = photo.data.slice();
  const heightAt = (off: number, down: number) => {
    // Taking the absolute value of off mirrors one mound to both sides. Each peaks half a breadth
    // from the middle, at down 0.55.
    const [x, y] = [(Math.abs(off) - 0.5) / 0.52, (down - 0.6 + 0.1 * Math.abs(off)) / 0.5];
    return Math.max(0, 1 - Math.abs(x) ** 3 - Math.abs(y) ** 2.4);
  };
  const from = Math.max(0, Math.floor(shoulders));
  for (let y = from; y < Math.min(h, shoulders + half * 1.8); y++) {
    const [mid, down] = [middle(y), (y - shoulders) / half];
    for (let x = Math.max(0, Math.floor(mid - half * 1.1)); x < Math.min(w, mid + half * 1.1); x++) {
      const at = y * w + x;
      const cover = (clothes[at] as number) * (outline[at] as number);
      if (cover < 0.02) continue;
      const off = (x - mid) / half;
      // Positive where the relief rises downwards, so its upper side faces the light.
      const slope = heightAt(off, down + 0.12) - heightAt(off, down - 0.12);
      const between = 0.15 * smooth(0.2, 0, Math.abs(off)) * smooth(0.2, 0.5, down) * smooth(1.15, 0.9, down);
      // At full cover and by, the slope brightens by at most 9% and darkens by at most 24%. The
      // groove between the mounds takes up to 15% more.
      const times = 1 + cover * by * (clamp(slope, -0.8, 0.3) * 0.3 - between);
      for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * times;
    }
  }
  return { ...photo, data };
}
