import sharp from 'sharp';
import { color, scale } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { frame } from '../../clips/frame.ts';
import { rehearse } from '../../clips/scene/film.ts';
import { hours } from '../../clips/scene/light.ts';
import { places } from '../../clips/scene/places/places.ts';
import { type Script, tell } from '../../clips/scene/story.ts';
import type { Light } from './light.ts';
import type { Scene } from './set-before.ts';

/** The place of a clip without its actors. */
async function still(script: Script, { width, height }: Size): Promise<Picture> {
  const pixels = new Int32Array(frame.width * frame.height);
  const draw = await rehearse({ ...script, cast: [] });
  draw(1, pixels);
  const whole = sharp(new Uint8Array(pixels.buffer), { raw: { ...frame, channels: 4 } }).removeAlpha();
  return Picture.fromFile(await whole.resize(width, height, { fit: 'cover' }).png().toBuffer());
}

function lightOf({ place, hour }: Script): Light {
  const { sun, key, around, rim, isDark } = { ...hours[hour], ...places[place].light };
  return {
    key: scale(color(key), isDark ? 0.85 : 1),
    from: [Math.sign(sun.across) * 0.7, -0.45, 0.55],
    around: scale(color(around), 1.9),
    rim: scale(color(rim), isDark ? 1.1 : 1.5),
  };
}

/** The same, before anything was set up in it. */
const bare = ({ place, hour, ...said }: Script, size: Size) =>
  places[place].paint(size, { ...said, light: { ...hours[hour], ...places[place].light } });

/** A place by night, in autumn… with nothing but land, water and sky. */
export const openPlace = (said: Partial<Script>): Scene => {
  const scene = placeOf(said);
  return { ...scene, name: `${scene.name}-bare`, paint: async (size) => bare({ ...tell(''), ...said }, size) };
};

/** A scene of what a sentence speaks of: its place, hour, season and weather. */
export function placeOf(said: string | Partial<Script>): Scene {
  const script = typeof said === 'string' ? tell(said) : { ...tell(''), ...said };
  const { place, hour, season, weather, hasAurora } = script;
  return {
    name: ['said', place, hour, season, weather, hasAurora].join('-'),
    paint: (size) => still(script, size),
    soft: 0.012,
    light: lightOf(script),
    finish: { bloom: 0.25, exposure: 1.05 },
  };
}
