import { clamp, color, smooth } from '../../art/kit/color.ts';
import { beforeFilm } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { drawnMask, type Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';

/** A painted wall in the light of a lamp on one side, or in the sun. */
function wallOf(hex: string, size: Size, side: number, isSunny: boolean): Picture {
  const paint = color(hex);
  const { width, height } = size;
  return Picture.paint(size, (across, down) => {
    const [x, y] = [side > 0 ? across / width : 1 - across / width, down / height];
    const shade = isSunny ? 1.06 : 1.04 - 0.42 * smooth(0.1, 1.15, Math.hypot(x - 0.8, (y - 0.3) * 0.9));
    const [red, green, blue] = paint.map((part) => beforeFilm(clamp(part * shade, 0, 0.97))) as [
      number,
      number,
      number,
    ];
    return [red, green, blue];
  });
}

/** A palm leaf from its stem on, as paths. */
function palmLeaf(x: number, y: number, angle: number, long: number): string {
  const blades: string[] = [];
  for (let step = 2; step <= 18; step++) {
    const along = step / 18;
    const bent = angle + along * 0.45;
    const [fromX, fromY] = [x + Math.cos(bent) * long * along, y + Math.sin(bent) * long * along];
    const blade = long * (0.62 * Math.sin(0.35 + along * 2.3));
    for (const side of [-1, 1]) {
      const way = bent + side * (1 - 0.6 * along);
      const [endX, endY] = [fromX + Math.cos(way) * blade, fromY + Math.sin(way) * blade];
      const [offX, offY] = [-Math.sin(way) * long * 0.034, Math.cos(way) * long * 0.034];
      const [midX, midY] = [fromX * 0.6 + endX * 0.4, fromY * 0.6 + endY * 0.4];
      blades.push(
        `<path d="M${fromX} ${fromY}Q${midX + offX} ${midY + offY} ${endX} ${endY}Q${midX - offX} ${midY - offY} ${fromX} ${fromY}"/>`,
      );
    }
  }
  return blades.join('');
}

/** Throws the shadows of palms on a wall, from both sides of whoever stands before it. */
async function shadeWithPalms(wall: Picture, side: number): Promise<void> {
  const { width, height, data } = wall;
  const x = (share: number) => width * (side > 0 ? share : 1 - share);
  const turned = (angle: number) => (side > 0 ? angle : Math.PI - angle);
  const drawn = [
    palmLeaf(x(1.15), height * 0.42, turned(-2.5), width * 0.6),
    palmLeaf(x(1.15), height * 0.75, turned(-2.9), width * 0.55),
    palmLeaf(x(-0.12), height * 0.3, turned(-0.75), width * 0.55),
  ];
  const shade = soften(await drawnMask(drawn.join(''), wall), width, height, width / 130);
  for (let at = 0; at < data.length; at++)
    if ((at & 3) !== 3) data[at] = (data[at] as number) * (1 - 0.6 * (shade[at >> 2] as number));
}

/** The sun comes through a window, and paints its panes on a wall that lies in the shade. */
async function shineThroughWindow(wall: Picture, side: number): Promise<void> {
  const { width, height, data } = wall;
  const panes: string[] = [];
  for (let column = 0; column < 5; column++)
    for (let row = 0; row < 4; row++) {
      const [x, y] = [width * (column * 0.25 - 0.1), height * (row * 0.24 - 0.16 + column * 0.075)];
      const [wide, tall, falls] = [width * 0.215, height * 0.205, height * 0.0645];
      panes.push(`<path d="M${x} ${y}l${wide} ${falls}v${tall}l${-wide} ${-falls}z"/>`);
    }
  const turned = side > 0 ? `<g transform="translate(${width})scale(-1 1)">${panes.join('')}</g>` : panes.join('');
  const light = soften(await drawnMask(turned, wall), width, height, width / 160);
  const sun = [1.25, 1.1, 0.85];
  for (let at = 0; at < light.length; at++)
    for (let part = 0; part < 3; part++) {
      const lit = light[at] as number;
      data[at * 4 + part] = (data[at * 4 + part] as number) * (0.38 + ((sun[part] as number) - 0.38) * lit);
    }
}

/** Throws somebody's shadow on the wall behind them, away from the light. */
function shadeWall({ width, height, data }: Picture, mask: Mask, side: number): void {
  const shade = soften(mask, width, height, width / 24);
  const aside = Math.round(side * width * 0.035);
  for (let at = 0; at < mask.length; at++) {
    const x = clamp((at % width) + aside, 0, width - 1);
    const y = Math.max(0, Math.floor(at / width) - Math.round(width * 0.02));
    const light = 1 - 0.55 * (shade[y * width + x] as number);
    for (let part = at * 4; part < at * 4 + 3; part++) data[part] = (data[part] as number) * light;
  }
}

export interface Wall {
  wall: string;
  /** The sun shines on it, past palms or through a window. */
  shade?: 'palms' | 'window';
}

/** A wall behind somebody whom a lamp on one side lights. */
export async function wallBehind({ wall, shade }: Wall, size: Size, mask: Mask, side: number): Promise<Picture> {
  const picture = wallOf(wall, size, side, shade !== undefined);
  if (shade === 'palms') await shadeWithPalms(picture, side);
  if (shade === 'window') await shineThroughWindow(picture, side);
  shadeWall(picture, mask, side);
  return picture;
}
