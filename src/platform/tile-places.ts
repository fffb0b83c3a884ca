import type { Path } from './files';

export const tileSide = 200;
/** Between the tiles that are drawn in one picture. */
export const tileGap = 8;

export function tileOf(picture: Path): Path {
  const cut = picture.lastIndexOf('/');
  return `${picture.slice(0, cut)}/.tiles${picture.slice(cut)}`;
}
