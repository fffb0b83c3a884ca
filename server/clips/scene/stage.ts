import { frame } from '../frame.ts';
import { mixed } from '../pixels.ts';
import type { Sprite } from './clay.ts';

/** Where a thing is at a moment: its foot, across from the middle and down from the horizon, in heights of the frame. */
export interface Spot {
  across: number;
  down: number;
  /** 1 as drawn. */
  size?: number;
  /** Leans, in radians. */
  turn?: number;
  /** Which part of its movement, counted in rounds. */
  round?: number;
  /** How much of its height is under water. */
  sunk?: number;
}

export interface Layer {
  sprite: Sprite;
  /** 0 far away, 1 at the lower edge of the frame; more is before it. */
  near: number;
  /** Decides what lies over what, where that isn't the distance. */
  order?: number | undefined;
  /** Doesn't pass when the camera goes along. */
  isFree?: boolean;
  at(second: number): Spot;
}

/** The painted place behind all things, wider than the frame where the camera moves along. */
export interface Backdrop {
  pixels: Int32Array;
  width: number;
  height: number;
  horizon: number;
  /** Everything below the horizon moves as water does. */
  isWater: boolean;
}

/** How far the camera has gone, aside and forward. */
export interface Camera {
  aside: number;
  ahead: number;
}

const closer = ({ ahead }: Camera, near: number) => 1 + ahead * (0.25 + near);
/** What lies lower in the picture is nearer, and passes faster. */
export const nearAt = (down: number) => 0.015 + Math.max(0, down) * 2;

/** Turns back at both ends, so that near ground never runs out. */
function folded(x: number, width: number): number {
  if (x >= 0 && x < width) return x;
  const place = Math.abs(x) % (2 * width - 2);
  return place < width ? place : 2 * width - 2 - place;
}

/** One line of the place behind all things, before it is drawn at the camera's distance. */
const line = new Int32Array(2 * frame.width);

export function drawBackdrop(backdrop: Backdrop, second: number, camera: Camera, into: Int32Array): void {
  const { pixels, width, height, horizon, isWater } = backdrop;
  const half = frame.width / 2 / frame.height;
  for (let row = 0; row < frame.height; row++) {
    const down = row / frame.height - horizon;
    const near = nearAt(down);
    const zoom = closer(camera, near);
    const wave = isWater && down > 0 ? Math.sin(0.9 / (down + 0.01) + second * 3.1) : 0;
    const y = Math.min(height - 1.01, Math.max(0, (horizon + down / zoom + wave * 0.02 * down) * height));
    const top = Math.floor(y) * width;
    const start = width / 2 + (camera.aside * near - half / zoom + wave * 0.012 * near) * height;
    const step = height / frame.height / zoom;
    const first = Math.floor(start);
    const count = Math.ceil(frame.width * step) + 2;
    const share = ((y % 1) * 256) | 0;
    for (let column = 0; column < count; column++) {
      const at = top + folded(first + column, width);
      line[column] = mixed(pixels[at] as number, pixels[at + width] as number, share);
    }
    let x = (start - first) * 65536;
    for (let to = row * frame.width, end = to + frame.width; to < end; to++, x += step * 65536) {
      const left = x >> 16;
      into[to] = mixed(line[left] as number, line[left + 1] as number, (x >> 8) & 255);
    }
  }
}

/** Puts a pixel that may be half covered over another. */
const over = (top: number, below: number) => {
  const solid = top >>> 24;
  return solid === 255 ? top : top + mixed(0, below, 256 - solid - (solid >> 7));
};

/** Lays a thing over the frame. */
export function drawLayer(layer: Layer, second: number, horizon: number, camera: Camera, into: Int32Array): void {
  const { sprite, near, at, isFree } = layer;
  const { across, down, size = 1, turn = 0, round = 0, sunk = 0 } = at(second);
  const zoom = closer(camera, near);
  const grow = size * zoom;
  const footX = frame.width / 2 + (across - (isFree ? 0 : camera.aside * near)) * zoom * frame.height;
  const surface = (horizon + down * zoom) * frame.height;
  const put = { footX, footY: surface + sunk * sprite.height * grow, grow, end: sunk > 0 ? surface : frame.height };
  const index = Math.floor((round - Math.floor(round)) * sprite.frames.length);
  if (turn === 0) drawUpright(sprite, index, put, into);
  else drawTurned(sprite, index, put, turn, into);
}

interface Put {
  footX: number;
  footY: number;
  grow: number;
  end: number;
}

/** The color between four pixels, the first at `at`; 0 where there is nothing. */
function between(pixels: Int32Array, at: number, width: number, across: number, down: number): number {
  const a = pixels[at] as number;
  const b = pixels[at + 1] as number;
  const c = pixels[at + width] as number;
  const d = pixels[at + width + 1] as number;
  return (a | b | c | d) === 0 ? 0 : mixed(mixed(a, b, across), mixed(c, d, across), down);
}

function drawUpright(sprite: Sprite, index: number, { footX, footY, grow, end }: Put, into: Int32Array): void {
  const { width, height } = sprite;
  const pixels = sprite.frames[index] as Int32Array;
  const edge = sprite.edges[index] as Int16Array;
  const left = footX - (width / 2) * grow;
  const step = Math.round(65536 / grow);
  for (let row = Math.max(0, Math.ceil(footY - height * grow)); row < Math.min(end, footY); row++) {
    const y = height - (footY - row) / grow;
    const top = Math.min(height - 2, y | 0);
    const share = Math.min(256, ((y - top) * 256) | 0);
    const from = Math.max(0, Math.min(edge[top * 2] as number, edge[top * 2 + 2] as number) - 1);
    const to = Math.min(width - 2, Math.max(edge[top * 2 + 1] as number, edge[top * 2 + 3] as number) + 1);
    const first = Math.max(0, Math.ceil(left + from * grow));
    const last = Math.min(frame.width, Math.ceil(left + to * grow));
    let x = ((first - left) * step) | 0;
    for (let column = first, place = row * frame.width + first; column < last; column++, place++, x += step) {
      const found = between(pixels, top * width + (x >> 16), width, (x >> 8) & 255, share);
      if (found !== 0) into[place] = over(found, into[place] as number);
    }
  }
}

function drawTurned(sprite: Sprite, index: number, put: Put, turn: number, into: Int32Array): void {
  const { width, height } = sprite;
  const { footX, footY, grow, end } = put;
  const pixels = sprite.frames[index] as Int32Array;
  const [cos, sin] = [Math.cos(turn) / grow, Math.sin(turn) / grow];
  const reach = Math.hypot(width / 2, height) * grow;
  const first = Math.max(0, Math.floor(footX - reach));
  const last = Math.min(frame.width, Math.ceil(footX + reach));
  for (let row = Math.max(0, Math.floor(footY - reach)); row < Math.min(end, footY + reach); row++) {
    for (let column = first, to = row * frame.width + first; column < last; column++, to++) {
      const [dx, dy] = [column - footX, row - footY];
      const x = width / 2 + dx * cos + dy * sin;
      const y = height - dx * sin + dy * cos;
      if (x < 0 || y < 0 || x >= width - 1 || y >= height - 1) continue;
      const [across, down] = [((x % 1) * 256) | 0, ((y % 1) * 256) | 0];
      const found = between(pixels, (y | 0) * width + (x | 0), width, across, down);
      if (found !== 0) into[to] = over(found, into[to] as number);
    }
  }
}
