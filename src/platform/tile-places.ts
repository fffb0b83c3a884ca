import type { Path } from './files';

export const tileSide = 200;
/** From one tile of a sheet to the next. */
export const tileStep = 208;
export const sheetColumns = 4;
export const sheetSize = { width: 824, height: 616 };

export function tileOf(picture: Path): Path {
  const cut = picture.lastIndexOf('/');
  return `${picture.slice(0, cut)}/.tiles${picture.slice(cut)}`;
}
