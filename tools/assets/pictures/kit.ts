import type { Picture } from '../../../server/art/kit/picture.ts';
import { hand, handColours, handFolds } from '../hand.ts';

/** Parts of all drawn pictures. Their light comes from the upper left. */

let made = 0;

/** Defines a gradient from the upper left to the lower right, and gives what paints with it. */
export function shade(from: string, to: string, middle?: string): { defs: string; fill: string } {
  const id = `shade${made++}`;
  const stop = (offset: number, colour: string) => `<stop offset="${offset}" stop-color="${colour}"/>`;
  const stops = [stop(0, from), middle && stop(0.5, middle), stop(1, to)].filter(Boolean).join('');
  return {
    defs: `<linearGradient id="${id}" x1=".1" y1="0" x2=".8" y2="1">${stops}</linearGradient>`,
    fill: `url(#${id})`,
  };
}

export function shadow(id: string, down: number, blur: number, opacity: number, colour = '#000'): string {
  return `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%"><feDropShadow dx="${down * 0.35}" dy="${down}"
    stdDeviation="${blur}" flood-color="${colour}" flood-opacity="${opacity}"/></filter>`;
}

export const box = (x: number, y: number, width: number, height: number, radius: number, look: string) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" ${look}/>`;

/** A photo without people: evening sun over hills and a lake; fills 160 x 120. */
export function landscape(): string {
  const sky = shade('#FFB56B', '#5B35C9', '#F0609E');
  const far = shade('#9A4FD0', '#5A2FB4');
  const near = shade('#4B2A9E', '#22124F');
  return `<defs>${sky.defs}${far.defs}${near.defs}</defs>
    <rect width="160" height="120" fill="${sky.fill}"/>
    <circle cx="52" cy="44" r="30" fill="#FFE7B0" opacity=".22"/><circle cx="52" cy="44" r="15" fill="#FFF1CF"/>
    <path d="M0 84C18 66 30 62 44 72C56 60 70 44 84 42C100 42 112 66 124 64C138 58 148 60 160 70V120H0Z" fill="${far.fill}"/>
    <path d="M0 98C24 82 44 84 66 96C88 82 112 76 160 92V120H0Z" fill="${near.fill}"/>`;
}

/** A finished picture as part of a drawing. */
export async function embedded(photo: Picture, x: number, y: number, width: number, look = ''): Promise<string> {
  const file = await photo.toSharp().removeAlpha().png().toBuffer();
  const height = (width * photo.height) / photo.width;
  return `<image x="${x}" y="${y}" width="${width}" height="${height}" href="data:image/png;base64,${file.toString('base64')}" ${look}/>`;
}

interface Print {
  x: number;
  y: number;
  width: number;
  height: number;
  turn: number;
}

/** A photo with a white edge; `drop` is its shadow. */
export async function print(photo: Picture, { x, y, width, height, turn }: Print): Promise<string> {
  const id = `print${x}`;
  return `<clipPath id="${id}">${box(x, y, width, height, 22, '')}</clipPath>
    <g transform="rotate(${turn} ${x + width / 2} ${y + height / 2})">
      <g filter="url(#drop)">${box(x - 9, y - 9, width + 18, height + 18, 30, 'fill="#fff"')}</g>
      ${await embedded(photo, x, y, width, `clip-path="url(#${id})"`)}</g>`;
}

/** A hand whose index finger touches the given place; it leans to the left, or by the given degrees. */
export function pointingHand(x: number, y: number, scale: number, turn = -20): string {
  const parts = hand.map(({ at: [cx, cy], size: [width, height], radius, turn = 0 }) =>
    box(cx - width / 2, cy - height / 2, width, height, radius, `transform="rotate(${turn} ${cx} ${cy})"`),
  );
  return `<linearGradient id="skin" x1="0" y1="10" x2="60" y2="190" gradientUnits="userSpaceOnUse">
      <stop stop-color="${handColours.light}"/><stop offset="1" stop-color="${handColours.dark}"/></linearGradient>
    <g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})"><g fill="url(#skin)">${parts.join('')}</g>
    <path d="${handFolds}" stroke="${handColours.folds}" stroke-width="4" stroke-linecap="round"/></g>`;
}
