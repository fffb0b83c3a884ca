/*
 * Redraws a video as a pencil drawing, a comic or a neon scene. `drawnVideo` measures the first
 * picture, renders the style's SVG pattern in the same size, and has `unroll` run ffmpeg for
 * frames of one rate and size. It gives back footage whose filter graph does the drawing later.
 * The size found at the start ties frames, pattern and filter together, since blending needs
 * pictures of equal size.
 */
import { join } from 'node:path';
import sharp from 'sharp';
import { runFfmpeg, uploaded } from './ffmpeg.ts';
import { frameRate, type Size } from './frame.ts';
import type { Footage } from './parts.ts';
import { unroll } from './unroll.ts';

const together = (...steps: string[]) => steps.join(';');
/**
 * The same curve for all three colours. The quotes keep the commas in `clip(...)` from ending the
 * filter.
 */
const channels = (value: string) => `lutrgb=r='${value}':g='${value}':b='${value}'`;

/**
 * Input "in" is the video, "still" a pattern as large. No filter may look at other frames, since a video is drawn in parts;
 * only its noise is taken away before.
 */
const styles = {
  // Strokes where it is darker than around, and hatching that grows denser with the dark.
  pencil: {
    noise: '4:3:6:5',
    // Dodging a picture with its blurred negative turns even areas white, whatever their
    // brightness, and leaves dark only what is darker than its surroundings. The curve then
    // deepens these strokes: 240 becomes about 211. `hardmix` gives black where grey and hatch add
    // up to less than 255, so darker places get wider hatching, which is lightened to 178 at the
    // darkest.
    filter: () =>
      together(
        '[in]format=gray,split=3[a][b][c]',
        '[b]negate,gblur=sigma=7[soft]',
        "[soft][a]blend=shortest=1:all_mode=dodge,lutyuv=y='clip(255-pow(max(0,255-val)/255,0.8)*420,24,255)'[lines]",
        "[c]gblur=sigma=1.5,lutyuv=y='60+val*0.8'[grey]",
        '[still]format=gray[hatch]',
        "[grey][hatch]blend=shortest=1:all_mode=hardmix,gblur=sigma=0.7,lutyuv=y='178+val*77/255'[shade]",
        '[lines][shade]blend=shortest=1:all_mode=multiply,format=gbrp,lutrgb=r=val*0.97:g=val*0.95:b=val*0.9',
      ),
    pattern:
      '<linearGradient id="s" x2="0" y2="1"><stop stop-color="#fff"/><stop offset=".5" stop-color="#000"/><stop offset="1" stop-color="#fff"/></linearGradient><pattern id="h" width="400" height="7" patternUnits="userSpaceOnUse" patternTransform="rotate(-52)"><rect width="400" height="7" fill="url(#s)"/></pattern><filter id="w"><feTurbulence type="fractalNoise" baseFrequency=".012 .02" numOctaves="2"/><feDisplacementMap in="SourceGraphic" scale="14"/></filter><rect x="-5%" y="-5%" width="110%" height="110%" fill="url(#h)" filter="url(#w)"/>',
  },
  // Few colours, ink along the edges, and printed dots where it is dark.
  comic: {
    noise: '6:5:8:7',
    // Each colour is rounded to steps of 51, so 130 becomes 157. Ink comes from the difference
    // between a fine and a broad blur: an even area gives 128 and stays white, ten levels darker
    // gives 118 and so 73.
    filter: () =>
      together(
        '[in]split=3[a][b][c]',
        `[a]smartblur=lr=4:ls=1:lt=12,eq=saturation=1.75:contrast=1.12:brightness=0.04,format=gbrp,${channels('clip(round(val/51)*51+4,0,255)')},gblur=sigma=0.7[color]`,
        '[b]format=gray,gblur=sigma=1.1,split[fine][wide]',
        '[wide]gblur=sigma=3.4[broad]',
        "[fine][broad]blend=shortest=1:all_mode=grainextract,lutyuv=y='clip(255+(val-125)*26,0,255)',gblur=sigma=0.5,format=gbrp[ink]",
        '[c]format=gray,eq=brightness=0.16:contrast=0.95[grey]',
        '[still]format=gray[dots]',
        "[grey][dots]blend=shortest=1:all_mode=hardmix,gblur=sigma=0.6,lutyuv=y='150+val*105/255',format=gbrp[print]",
        '[color][print]blend=shortest=1:all_mode=multiply[printed]',
        '[printed][ink]blend=shortest=1:all_mode=multiply',
      ),
    pattern:
      '<radialGradient id="d"><stop stop-color="#000"/><stop offset="1" stop-color="#fff"/></radialGradient><pattern id="p" width="9" height="9" patternUnits="userSpaceOnUse" patternTransform="rotate(45)"><rect width="9" height="9" fill="#fff"/><circle cx="4.5" cy="4.5" r="6" fill="url(#d)"/></pattern><rect width="100%" height="100%" fill="url(#p)"/>',
  },
  // Edges glow in the colours of an evening street; the rest sinks into the dark.
  neon: {
    noise: '5:4:7:6',
    // Needs the size because the wide haze is blurred at a quarter of it, which takes less work,
    // and is then brought back to full size for blending. `screen` only adds light, so the dimmed
    // video stays dark away from the edges.
    filter: ({ width, height }: Size) =>
      together(
        '[in]split[a][b]',
        '[a]format=gbrp,gblur=sigma=1.2,sobel=scale=2.6,eq=saturation=2.6:gamma=0.9,format=gbrp[edge]',
        '[still]format=gbrp[tint]',
        '[edge][tint]blend=shortest=1:all_mode=multiply,split=3[line][near][far]',
        `[near]gblur=sigma=5,${channels('clip(val*1.7,0,255)')}[soft]`,
        `[far]scale=${width}/4:${height}/4,gblur=sigma=4.5,scale=${width}:${height},format=gbrp,${channels('clip(val*1.9,0,255)')}[haze]`,
        '[b]format=gbrp,colorchannelmixer=.16:.06:.04:0:.03:.08:.05:0:.1:.14:.26[night]',
        '[line][soft]blend=shortest=1:all_mode=screen[glow]',
        '[glow][haze]blend=shortest=1:all_mode=screen[light]',
        '[night][light]blend=shortest=1:all_mode=screen',
      ),
    pattern:
      '<linearGradient id="n" x2="1" y2="1"><stop stop-color="#ff5ac8"/><stop offset=".5" stop-color="#9a7aff"/><stop offset="1" stop-color="#4af0ff"/></linearGradient><rect width="100%" height="100%" fill="url(#n)"/>',
  },
};
export type DrawnStyle = keyof typeof styles;

/** The size of a video's first picture, upright and even; its short side has 720 pixels at most. */
async function sizeOf(folder: string, source: string): Promise<Size> {
  await runFfmpeg(folder, [...uploaded(source), '-frames:v', '1', 'first.png']);
  const { width, height } = await sharp(join(folder, 'first.png')).metadata();
  // Smaller videos aren't enlarged: 1920 by 1080 becomes 1280 by 720, while 640 by 360 stays.
  const scale = Math.min(1, 720 / Math.min(width, height));
  return { width: Math.round((width * scale) / 2) * 2, height: Math.round((height * scale) / 2) * 2 };
}

/** A video of this folder, drawn anew with its own movement and shape. */
export async function drawnVideo(folder: string, source: string, style: DrawnStyle, seconds: number): Promise<Footage> {
  const { noise, filter, pattern } = styles[style];
  const size = await sizeOf(folder, source);
  const { width, height } = size;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${pattern}</svg>`;
  await sharp(Buffer.from(svg)).removeAlpha().png().toFile(join(folder, 'pattern.png'));
  // `hqdn3d` compares neighbouring frames, so it has to run here, while the video is still in one
  // piece.
  const pictures = `fps=${frameRate}:start_time=0,scale=${width}:${height},format=yuv420p,hqdn3d=${noise}`;
  const args = [...uploaded(source), '-t', String(seconds), '-an', '-vf', pictures];
  // A yuv420p frame takes one and a half bytes per pixel: 1,382,400 for 1280 by 720. The pattern
  // is input 1 and loops without end, so `shortest=1` in the blends lets the video set the length.
  // The last step of a style's filter must have no label, because the format and `[seen]` are
  // attached to it.
  return {
    ...size,
    ...(await unroll(folder, args, (width * height * 3) / 2)),
    pixels: 'yuv420p',
    inputs: ['pattern.png'],
    filter: together('[0:v]null[in]', '[1:v]loop=-1:1[still]', `${filter(size)},format=yuv420p[seen]`),
  };
}
