/** All four bytes of a pixel between `a`, where the share is 0, and `b`, where it is 256. */
export const mixed = (a: number, b: number, share: number): number => {
  const even = (Math.imul(a & 0xff00ff, 256 - share) + Math.imul(b & 0xff00ff, share)) | 0;
  const odd = (Math.imul((a >>> 8) & 0xff00ff, 256 - share) + Math.imul((b >>> 8) & 0xff00ff, share)) | 0;
  return ((even >>> 8) & 0xff00ff) | (odd & 0xff00ff00);
};
