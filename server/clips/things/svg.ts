/** Parts of a drawing that are lit together: thin ones and all lines, middling ones, large ones. */
export const thin = (inner: string) => `<g filter="url(#thin)">${inner}</g>`;
export const soft = (inner: string) => `<g filter="url(#soft)">${inner}</g>`;
export const full = (inner: string) => `<g filter="url(#full)">${inner}</g>`;
/** A person's head, which is drawn large and made small: as steep as other things, it would have a shadow like a beard. */
export const rounded = (inner: string) => `<g filter="url(#head)">${inner}</g>`;

export const shape = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`;
export const line = (d: string, stroke: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
export const dot = (x: number, y: number, r: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`;
export const oval = (x: number, y: number, rx: number, ry: number, fill: string) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"/>`;
export const box = (x: number, y: number, wide: number, tall: number, fill: string, round = 4) =>
  `<rect x="${x}" y="${y}" width="${wide}" height="${tall}" rx="${round}" fill="${fill}"/>`;
/** Lets the lower edge of what stands in grass or mist vanish between two heights. */
export const rooted = (inner: string, from: number, to: number) =>
  `<linearGradient id="roots" gradientUnits="userSpaceOnUse" x2="0" y1="${from}" y2="${to}"><stop stop-color="white"/><stop offset="1" stop-color="black"/></linearGradient><mask id="rooted" maskUnits="userSpaceOnUse" x="-500" y="-500" width="4000" height="2000"><rect x="-500" y="-500" width="4000" height="2000" fill="url(#roots)"/></mask><g mask="url(#rooted)">${inner}</g>`;
/** Moves, turns or mirrors what is in it. */
export const group = (transform: string, inner: string) => `<g transform="${transform}">${inner}</g>`;
export const eye = (x: number, y: number, r = 11) =>
  dot(x, y, r, '#2b1a20') + dot(x + r * 0.4, y - r * 0.4, r * 0.34, '#fff');

/** A movement that comes back after one beat; `late` shifts it. */
export const wave = (beat: number, late = 0) => Math.sin((beat - late) * 2 * Math.PI);

/** A color as it is on the far side. */
export const darker = (hex: string): string =>
  `#${[1, 3, 5]
    .map((at) => (Number.parseInt(hex.slice(at, at + 2), 16) * 0.72) | 0)
    .map((value) => value.toString(16).padStart(2, '0'))
    .join('')}`;
