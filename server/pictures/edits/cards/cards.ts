import { resize } from '../../base/photo.ts';
import type { Recipe } from '../../recipe.ts';
import { longest } from '../background.ts';
import { characterSheet } from './character.ts';
import { comicPage } from './comic-page.ts';
import { figure } from './figure.ts';
import { partner } from './partner.ts';
import type { Card } from './placed.ts';
import { polaroid, poster, studio } from './prints.ts';
import { cosplay, purpleHair, whiteClothes } from './worn.ts';

/** The wishes that only have to be tapped, by words that each of them has and nobody writes who wants more. */
const cards: [RegExp, Card][] = [
  [/polaroid|sofortbild|ポラロイド|チェキ|폴라로이드|โพลารอยด์|拍立得|宝丽来/i, polaroid],
  [/black and white artistic portrait/i, studio],
  [/(pvc|action|collectible) figure|figurine/i, figure],
  [/long curly purple hair\. keep/i, purpleHair],
  [/white silk dress\. keep/i, whiteClothes],
  [/add a partner/i, partner],
  [/cosplay|super ?-?h[eé]ro|superheld|スーパーヒーロー|슈퍼히어로|ซูเปอร์ฮีโร่|超级英雄|超級英雄/i, cosplay],
  [/movie poster/i, poster],
  [/comic strip/i, comicPage],
  [/character concept/i, characterSheet],
];

/** Pixels on the longer side while a card is made. */
const worked = 1280;

/** What makes the picture for a card's words; it comes in the size of the first photo. */
export function cardFor(prompt: string): Recipe | undefined {
  const card = cards.find(([words]) => words.test(prompt))?.[1];
  if (!card) return undefined;
  return async (brief) => {
    const { width, height } = await brief.photo.at(longest);
    const scale = worked / Math.max(width, height);
    const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
    return resize(await card({ ...brief, size }), width, height);
  };
}
