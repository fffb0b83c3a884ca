import { type Script, tell } from '../../clips/scene/story.ts';
import { things } from '../../clips/things/things.ts';
import { thingsOf } from './said.ts';
import type { Scene } from './set-before.ts';
import { inView, viewOf } from './views.ts';

/** A grey sky takes the colours out of all below it. */
const grey: Scene['finish'] = { saturation: 0.62, exposure: 0.9, bloom: 0.1, vignette: 0.2, grain: 0.01 };

const blooming: readonly Script['place'][] = ['meadow', 'field', 'garden', 'flowers', 'forest'];

/** Fields in the snow are woods, or ice by night: of an open one nothing would be seen but white. */
function groundOf({ place, hour, season, weather }: Script): string {
  // Who speaks of blossoms wants to stand below them.
  if (weather === 'petals' && blooming.includes(place)) return 'petals';
  const isWhite = (season === 'winter' || weather === 'snow') && (place === 'meadow' || place === 'field');
  if (isWhite && (hour === 'dawn' || hour === 'night')) return 'arctic';
  if (place !== 'forest' && !isWhite) return place;
  return weather === 'snow' && hour !== 'dusk' ? 'snowfall' : 'forest';
}

/** Where the tower stands in all views of Paris. */
const towerAt = 0.71;

/**
 * A place as a camera sees it behind people. What a sentence names beside the place stands there too, as far as it stands behind
 * people in the clips.
 */
export function afar(said: Partial<Script>, seed: number): Scene {
  const script = { ...tell(''), ...said };
  const { hour, season, weather, hasAurora, cast } = script;
  const isParis = cast.some(({ thing }) => thing === things.tower);
  const others = cast.filter(({ thing }) => thing !== things.tower);
  // By night lamps keep their colours.
  const isGrey = (weather === 'rain' || weather === 'storm' || weather === 'fog') && hour !== 'night';
  const view = viewOf(
    {
      place: isParis ? 'paris' : groundOf(script),
      // There is no blue sky in the rain.
      hour: isGrey && hour === 'day' ? 'dawn' : hour,
      season: weather === 'snow' ? 'winter' : season,
      hasAurora,
    },
    seed,
  );
  return {
    ...inView(view),
    ...(isParis && { sight: towerAt }),
    ...thingsOf({ ...script, cast: others }),
    ...(isGrey && { finish: grey }),
  };
}
