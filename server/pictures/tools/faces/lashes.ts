/** Where each lash of a closed eye grows, from the outer corner, 0, to the inner one, 1, and how far it reaches. */
const lashes = Array.from({ length: 23 }, (_, at) => {
  const root = 0.02 + (0.9 * (at + 0.4 * Math.sin(at * 12.9898))) / 22;
  // Those in the outer half are the longest.
  return { root, end: (0.17 * Math.exp(-(((root - 0.3) / 0.38) ** 2)) + 0.02) * (0.78 + 0.22 * Math.sin(at * 78.233)) };
});

/** In lengths of the eye. */
export const longest = 0.19;
/**
 * How much of a place below the edge of a closed lid is covered by lashes. They fan out from the middle of the eye and bend up at
 * their tips. Below a pixel of the photo they are a soft shade. `long`: pixels of the eye.
 */
export function lashesAt(u: number, below: number, long: number): number {
  if (below < 0 || below > longest) return 0;
  const wide = Math.max(0.013, 0.65 / long);
  const thin = Math.min(1, (0.02 * long) / 0.65);
  let bare = 1;
  for (const { root, end } of lashes) {
    if (below > end) continue;
    const way = (0.62 - root) * (0.7 + (2.6 * below) / end);
    const off = (u - root + below * way) / wide;
    if (Math.abs(off) < 3) bare *= 1 - thin * Math.exp(-off * off) * (1 - 0.75 * (below / end) ** 2);
  }
  return 1 - bare;
}
