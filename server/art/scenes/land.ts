/*
 * Turns functions for height and color into a picture. `layLand` fills each column with sky, then
 * marches away from the camera and paints only rows above what is already drawn, noting in `wet`
 * how much of each pixel is water. `mirrored` needs that mask and the same horizon, and blends
 * reflections into a copy, so one dry picture can serve for many moments. `paintLand` runs the two
 * in turn when there is water.
 */
import { type Color, clamp, mix, plus, scale, smooth, times } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { noise } from '../kit/random.ts';
import type { Sky } from './sky.ts';

export interface Land {
  sky: Sky;
  /** Height of the ground at a place: x to the right, z into the picture. */
  height: (x: number, z: number) => number;
  /** Color of the ground; `steep` is 0 on flat ground. */
  ground: (x: number, z: number, y: number, steep: number) => Color;
  /**
   * `from` points from the ground to the sun. It is not normalized here, so its length scales the
   * light as well.
   */
  sun: { color: Color; from: readonly [x: number, y: number, z: number] };
  /** Light that comes from the whole sky. */
  ambient: Color;
  /**
   * With `top` set, haze is full below 0.2 of that height and gone above 1.8 of it.
   */
  haze: { color: Color; distance: number /** Thins out above this height. */; top?: number };
  camera: {
    x?: number;
    y: number;
    z?: number /** Where the horizon lies, from the top. */;
    horizon: number;
    zoom?: number;
  };
  water?: { level: number; color: Color; ripples?: number; time?: number } | undefined;
  far?: number;
  shadows?: boolean;
}

/**
 * Draws hills, mountains or waves. Each column of the picture walks once into the distance and keeps what rises above all
 * that stands before it, so a picture takes seconds, not minutes.
 */
export function paintLand(size: Size, land: Land): Picture {
  const { picture, wet, horizon } = layLand(size, land);
  return land.water ? mirrored(picture, wet, horizon, land.water) : picture;
}

/** The land without reflections, with how wet each pixel is, for scenes whose water moves. */
export function layLand(size: Size, land: Land): { picture: Picture; wet: Float32Array; horizon: number } {
  const { width, height } = size;
  const { camera, haze, sun, water } = land;
  const picture = new Picture(width, height);
  const horizon = camera.horizon * height;
  const zoom = (camera.zoom ?? 1) * height;
  const far = land.far ?? 90;
  const wet = new Float32Array(width * height);
  // Blends over what the pixel holds: cover 1 replaces it, 0.25 keeps three quarters.
  const put = (x: number, y: number, found: Color, cover: number) => {
    const at = (y * width + x) * 4;
    const { data } = picture;
    for (let part = 0; part < 3; part++)
      data[at + part] = (data[at + part] as number) * (1 - cover) + (found[part] as number) * cover;
    data[at + 3] = 1;
  };

  const [sx, sy, sz] = sun.from;
  const shade = (x: number, z: number, y: number, distance: number): Color => {
    // The step widens with distance, so far slopes are taken over more ground than near ones and
    // fine detail there weighs less.
    const step = 0.004 + distance * 0.0016;
    const slopeX = (land.height(x + step, z) - y) / step;
    const slopeZ = (land.height(x, z + step) - y) / step;
    const length = Math.hypot(slopeX, slopeZ, 1);
    const facing = (-slopeX * sx + sy - slopeZ * sz) / length;
    let lit = clamp(facing);
    if (lit > 0 && land.shadows !== false) {
      let open = 1;
      // Follows the ray to the sun in growing strides and compares it with the ground. `over /
      // reach` is the clearance as a slope: 0 gives half light, about -0.056 full shadow and
      // +0.056 or more no shadow, which makes the edges soft.
      for (let k = 1, reach = 0.05 + distance * 0.006; k <= 14; k++, reach *= 1.38) {
        const over = y + sy * reach - land.height(x + sx * reach, z + sz * reach);
        open = Math.min(open, 0.5 + (over / reach) * 9);
        if (open <= 0) break;
      }
      lit *= clamp(open);
    }
    const steep = 1 - 1 / length;
    const light = plus(scale(sun.color, lit), scale(land.ambient, 0.55 + 0.45 / length));
    return times(land.ground(x, z, y, steep), light);
  };

  for (let column = 0; column < width; column++) {
    const across = (column + 0.5 - width / 2) / height;
    const slant = (column + 0.5 - width / 2) / zoom;
    // Rows under the horizon start with this color, which stays wherever the march finds no
    // ground.
    const low = land.sky(across, 0, true);
    for (let row = 0; row < height; row++)
      put(column, row, row < horizon ? land.sky(across, (horizon - row) / height) : low, 1);
    const air = mix(haze.color, land.sky(across, 0.02, true), 0.5);
    let reached = height;
    // Goes from near to far, so `reached` is the highest edge drawn so far and hidden ground is
    // skipped before the costly shading. Steps are 0.006 up to a distance of about 1.3, then 0.45
    // percent of the distance.
    for (let distance = 0.35; distance < far && reached > 0; distance += Math.max(0.006, distance * 0.0045)) {
      const x = (camera.x ?? 0) + slant * distance;
      const z = (camera.z ?? 0) + distance;
      let y = land.height(x, z);
      const isWater = water !== undefined && y < water.level;
      if (isWater) y = water.level;
      // Ground at camera height falls on the horizon. With zoom 1, a point 1 lower at distance 4
      // lands a quarter of the picture height beneath it.
      const top = horizon - ((y - camera.y) / distance) * zoom;
      if (top >= reached) continue;
      const fog =
        (1 - Math.exp(-distance / haze.distance)) *
        (haze.top === undefined ? 1 : smooth(haze.top * 1.8, haze.top * 0.2, y));
      const found = isWater ? water.color : shade(x, z, y, distance);
      const seen = mix(found, air, clamp(fog));
      const first = Math.max(0, Math.floor(top));
      for (let row = Math.min(height, Math.ceil(reached)) - 1; row >= first; row--) {
        // Only the top row is partly covered: with `top` 98.6, row 98 gets 0.4.
        const cover = row === first ? clamp(first + 1 - top) : 1;
        put(column, row, seen, cover);
        // Haze takes away up to 60 percent of the wetness, so distant water reflects less.
        wet[row * width + column] = isWater ? cover * (1 - clamp(fog) * 0.6) : 0;
      }
      reached = top;
    }
  }
  return { picture, wet, horizon };
}

/** Water shows what stands above the horizon, drawn long and broken by ripples. */
export function mirrored(
  dry: Picture,
  wet: Float32Array,
  horizon: number,
  water: { ripples?: number; time?: number },
): Picture {
  const picture = dry.copy();
  const { width, height } = picture;
  const source = dry.data;
  const { ripples = 1, time = 0 } = water;
  for (let row = Math.max(0, Math.floor(horizon)); row < height; row++) {
    // The added 0.004 keeps the divisions below finite on a row that lies exactly on the horizon.
    const near = (row - horizon) / height + 0.004;
    for (let column = 0; column < width; column++) {
      const cover = wet[row * width + column] as number;
      if (cover <= 0) continue;
      const x = (column / width - 0.5) / near;
      const wave = noise(x * 1.6 + time, 3.2 / near + time * 2, 7) + 0.5 * noise(x * 5, 9 / near - time * 3, 8) - 0.75;
      // With no wave, a row 30 below the horizon reads the one 30 above. `Math.abs` folds places
      // beyond the top edge back into the picture.
      const from = Math.abs(horizon - (row - horizon) * (1 + wave * 0.5 * ripples) - wave * ripples * height * 0.03);
      const [u, v] = [clamp(column + wave * ripples * near * width * 0.12, 0, width - 1), clamp(from, 0, horizon - 1)];
      const at = (Math.floor(v) * width + Math.floor(u)) * 4;
      const to = (row * width + column) * 4;
      // Reflection weakens towards the viewer: before the wave, the factor is about 0.92 at the
      // horizon and 0.64 half a picture lower.
      const share = cover * clamp(0.92 - near * 0.55) * (0.86 + 0.14 * wave);
      for (let part = 0; part < 3; part++) {
        const old = picture.data[to + part] as number;
        picture.data[to + part] =
          old + ((source[at + part] as number) * 0.92 - old) * share + 0.02 * Math.max(0, wave) * ripples;
      }
    }
  }
  return picture;
}
