import type { Look } from './head.ts';

/** The people that come back on the covers. */
export const cast = {
  mia: { hair: 13, hairColor: '#6b351d', skin: '#f0b791', eyes: 4, mouth: 'happy01', brows: 5 },
  noor: { hair: 35, hairColor: '#33201d', skin: '#d99a6c', eyes: 20, mouth: 'happy03', brows: 9, lips: '#8f2f36' },
  ada: { hair: 43, hairColor: '#2a1a1c', skin: '#9a6040', eyes: 2, mouth: 'happy05', brows: 7 },
  yuki: { hair: 19, hairColor: '#231c24', skin: '#f3c4a0', eyes: 12, mouth: 'happy01', brows: 2 },
  rosa: { hair: 24, hairColor: '#a8401f', skin: '#f2bb97', eyes: 4, mouth: 'happy06', brows: 5, freckles: true },
  leo: { hair: 6, hairColor: '#c08a45', skin: '#efb48c', eyes: 8, mouth: 'happy02', brows: 10, head: 3 },
  sam: { hair: 39, hairColor: '#241a1a', skin: '#8c573a', eyes: 4, mouth: 'happy05', brows: 10, head: 3 },
  kai: { hair: 4, hairColor: '#2b2222', skin: '#e2a77c', eyes: 20, mouth: 'happy01', brows: 3, head: 3 },
  tom: { hair: 7, hairColor: '#5b3a26', skin: '#eab08a', eyes: 4, mouth: 'happy02', brows: 10, head: 3, glasses: 4 },
  olga: { hair: 38, hairColor: '#cfccd0', skin: '#eeb995', eyes: 4, mouth: 'happy01', brows: 5, glasses: 1 },
  otto: {
    hair: 28,
    hairColor: '#d9d6d2',
    skin: '#e6ab84',
    eyes: 4,
    mouth: 'happy01',
    brows: 10,
    head: 3,
    beard: 1,
    lips: '#a8705e',
  },
  nia: { hair: 26, hairColor: '#241a1c', skin: '#a86c48', eyes: 21, mouth: 'happy01', brows: 8, blush: 0.7 },
} satisfies Record<string, Look>;
