import { type Layer, pictureLayer } from './camera.ts';
import { frame } from './frame.ts';

const { width, height } = frame;

/** The edge of a row of hills. */
function hills(top: number, size: number, seed: number): string {
  const points = Array.from({ length: 41 }, (_, index) => {
    const x = index / 40;
    const y = Math.sin(x * 7 + seed) * 0.5 + Math.sin(x * 17 + seed * 3) * 0.2 + Math.sin(x * 41 + seed * 7) * 0.06;
    return `${x * width},${(top + y * size) * height}`;
  });
  return `<path d="M0,${height} L${points.join(' L')} L${width},${height}Z" fill="url(#ground)"/>`;
}

/** Draws a landscape at dusk, layer by layer from the sky to what is near. */
export async function drawScene(seed: number): Promise<Layer[]> {
  const hue = seed % 360;
  const ground = (light: number) =>
    `<linearGradient id="ground" x2="0" y2="1"><stop stop-color="hsl(${hue},45%,${light}%)"/><stop offset="1" stop-color="hsl(${hue + 20},50%,${light * 0.5}%)"/></linearGradient>`;
  const sky = `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue},60%,12%)"/><stop offset=".55" stop-color="hsl(${hue + 50},60%,45%)"/><stop offset=".8" stop-color="hsl(${hue + 85},85%,72%)"/></linearGradient>
    <radialGradient id="sun"><stop stop-color="#fff"/><stop offset=".2" stop-color="#fff" stop-opacity=".5"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>
    <rect width="100%" height="100%" fill="url(#sky)"/><circle cx="${width * 0.62}" cy="${height * 0.5}" r="330" fill="url(#sun)"/>`;
  const drawings = [
    sky,
    ...[52, 34, 17].map((light, row) => ground(light) + hills(0.58 + row * 0.12, 0.05 + row * 0.02, seed + row * 5)),
  ];
  return Promise.all(
    drawings.map((drawing, index) => {
      const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${drawing}</svg>`;
      return pictureLayer(Buffer.from(svg), index / (drawings.length - 1));
    }),
  );
}
