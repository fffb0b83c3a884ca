import { layOver } from '../base/people.ts';
import type { Photo } from '../base/photo.ts';
import { drawnOver } from '../techniques/ground.ts';

const longestLine = 64;
const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
/** Letters of Asian scripts are as wide as they are tall. */
const widthOf = (text: string) =>
  [...text].reduce((sum, letter) => sum + (/[\u1100-\u11ff\u3000-\u9fff\uac00-\uffef]/.test(letter) ? 1 : 0.54), 0);

/** Writes one line onto the lower edge of a picture. */
export async function withNote(photo: Photo, text: string) {
  const letters = [...text.replaceAll(/\s+/g, ' ')];
  const line = letters.length > longestLine ? `${letters.slice(0, longestLine - 1).join('')}…` : letters.join('');
  const note = await drawnOver(photo, ({ w, h }) => {
    const tall = Math.min(38, (w * 0.86) / widthOf(line));
    const [wide, high] = [widthOf(line) * tall + tall * 1.6, tall * 2];
    const top = h - high - tall * 0.9;
    return `<rect x="${(w - wide) / 2}" y="${top}" width="${wide}" height="${high}" rx="${high / 2}" fill="#14161c" fill-opacity=".78"/>
      <text x="${w / 2}" y="${top + high / 2 + tall * 0.35}" text-anchor="middle" font-family="sans-serif" font-size="${tall}" fill="#fff">${escaped(line)}</text>`;
  });
  return { ...layOver(photo, note.photo, note.mask), plain: photo };
}
