import { expect, it } from 'vitest';
import { things } from '../things/things.ts';
import { type Script, tell, tellFilm } from './story.ts';

const nameOf = (thing: unknown) => Object.entries(things).find(([, one]) => one === thing)?.[0];

/** Place, hour and weather, then who does what. */
function told({ place, hour, weather, cast }: Script): string {
  const roles = cast.map(({ thing, count, twin, does, held, worn }) =>
    [
      count > 1 && count,
      twin && 'another',
      nameOf(thing),
      does,
      held && `with ${nameOf(held.thing)}`,
      worn?.length && `wears ${worn}`,
    ]
      .filter(Boolean)
      .join(' '),
  );
  return [place, hour, weather, ...roles].join(', ');
}

it.each([
  ['A red fox runs through a snowy forest at night', 'forest, night, snow, fox run'],
  ['A fox', 'forest, day, clear, fox stand'],
  ['Ein Bär im Herbstwald', 'forest, day, leaves, bear stand'],
  ['A lighthouse above a boat', 'sea, night, clear, lighthouse play, boat stand'],
  ['A dog by the lake', 'lakeside, day, clear, dog stand'],
  ['A dog swims in the lake', 'lake, day, clear, dog swim'],
  ['A whale flies over the city', 'city, day, clear, whale fly'],
  ['A boat in the mountains', 'lake, day, clear, boat stand'],
  ['Ein Ritter reitet auf einem Pferd', 'meadow, day, clear, horse run, knight ride'],
  ['A girl with an umbrella in the rain', 'meadow, day, rain, girl stand with umbrella'],
  ['A flower in a garden with a cat', 'garden, day, clear, cat stand'],
  ['A dog drives a red car along the coast', 'beach, day, clear, car ride, dog sit'],
  ['Grandpa fishing from a boat on a lake at dawn', 'lake, dawn, clear, boat ride, grandfather fish'],
  ['A bear plays the guitar at night', 'forest, night, clear, bear play, guitar play, play'],
  ['A cat asleep under a tree', 'meadow, day, clear, cat sleep, tree stand'],
  ['A man reads in a cafe in Paris', 'cafe, day, clear, man read'],
  ['A rocket starts at dawn', 'desert, dawn, clear, rocket fly'],
  ['A dragon flies past a castle', 'mountains, day, clear, dragon fly, castle stand'],
  ['A dog with sunglasses on the beach', 'beach, day, clear, dog stand wears sunglasses'],
  ['A cat dressed as an astronaut', 'moon, day, clear, cat stand wears astronaut'],
  ['A cat in a witch hat', 'room, day, clear, cat stand wears witch'],
  ['An astronaut and a cat', 'moon, day, clear, astronaut stand, cat stand'],
  ['My dog sleeps on the sofa', 'room, day, clear, sofa stand, dog sleep'],
  ['Two women ride a horse', 'meadow, day, clear, horse run, woman ride, another woman ride'],
  ['A girl on skis', 'mountains, day, snow, girl surf, skis stand'],
  ['Two friends at their wedding', 'garden, day, clear, bride stand, groom stand'],
  ['The quiet of old paper', 'meadow, dusk, clear'],
  ['', 'meadow, dusk, clear'],
])('stages "%s"', (sentence, expected) => expect(told(tell(sentence))).toBe(expected));

it.each([
  ['Dancing in the rain', 'meadow, day, rain, woman dance'],
  ['Cooking ramen', 'kitchen, day, clear, chef cook, noodles cook'],
  ['Sunset at the sea', 'sea, dusk, clear, boat stand'],
  ['Northern lights over the mountains', 'mountains, night, clear, bird fly'],
  ['A dog by the lake', 'lakeside, day, clear, dog stand'],
  ['The quiet of old paper', 'meadow, dusk, clear'],
])('has somebody in the film of "%s"', (sentence, expected) => expect(told(tellFilm(sentence))).toBe(expected));
