import { describe, expect, it } from 'vitest';
import { read } from './read.ts';

/** Place, hour, season, weather, action and things as one line. */
function told(sentence: string): string {
  const { place, hour, season, weather, action, things } = read(sentence);
  const seen = things.map(({ name, count, color, does }) =>
    [count > 1 && count, color, name, does].filter(Boolean).join(' '),
  );
  return [place, hour, season, weather, action, ...seen].filter(Boolean).join(', ');
}

it.each([
  ['Two white horses gallop along the beach at sunset', 'beach, dusk, run, 2 white horse'],
  ['Zwei weiße Pferde galoppieren bei Sonnenuntergang am Strand entlang', 'beach, dusk, run, 2 white horse'],
  ['Deux chevaux blancs galopent sur la plage au coucher du soleil', 'beach, dusk, run, 2 white horse'],
  ['Dos caballos blancos galopan por la playa al atardecer', 'beach, dusk, run, 2 white horse'],
  ['Dois cavalos brancos galopam na praia ao pôr do sol', 'beach, dusk, run, 2 white horse'],
  ['夕焼けの砂浜を走る二頭の白い馬', 'beach, dusk, run, 2 white horse'],
  ['노을 지는 해변을 달리는 하얀 말 두 마리', 'beach, dusk, run, 2 white horse'],
  ['两匹白色的马在日落时的沙滩上奔跑', 'beach, dusk, run, 2 white horse'],
  ['兩匹白馬在夕陽下的沙灘奔跑', 'beach, dusk, run, 2 white horse'],
  ['ม้าสีขาวสองตัววิ่งบนชายหาดตอนพระอาทิตย์ตก', 'beach, dusk, run, 2 white horse'],
])('reads "%s"', (sentence, expected) => expect(told(sentence)).toBe(expected));

describe('words', () => {
  it.each([
    ['joined ones', 'Ein Fuchs im Winterwald', 'forest, winter, fox'],
    ['several that mean one thing', 'Two hot-air balloons', '2 balloon'],
    ['one that means two things', 'Three children', '2 girl, boy'],
    ['the moon to stand on, and the one in the sky', 'A cat on the moon', 'moon, cat'],
    ['the moon in the sky', 'A cat under the full moon', 'night, cat'],
    ['a color that belongs to the sky', 'A fish below a blue sky', 'clouds, fish'],
    ['what each does', 'A boy reads while his dog sleeps', 'read, boy read, dog sleep'],
    ['a young animal', 'A baby elephant', 'elephant'],
    ['a young animal, said the other way round', 'パンダの赤ちゃん', 'panda'],
    ['a morning that is sunny', 'A fox on a sunny morning', 'dawn, clear, fox'],
    ['one that is spelled in two ways', 'Dos bebés', '2 baby'],
    ['somebody with a hat', '戴帽子的女孩', 'girl'],
    ['whose hat it is', 'Un chat avec un chapeau de sorcière', 'cat'],
    ['a small one', 'Una abuelita en el jardín', 'garden, grandmother'],
    ['small ones of another language', 'Oft regnet es', 'rain'],
    ['a piece of another word', '马上看到书包', ''],
    ['none', ' ', ''],
  ])('%s', (_, sentence, expected) => expect(told(sentence)).toBe(expected));
});
