import { resize } from '../../base/photo.ts';
import type { Brief, Recipe } from '../../recipe.ts';
import { isDrawn } from '../../tools/faces/face.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { longest } from '../background.ts';
import { characterSheet } from './character.ts';
import { comicPage } from './comic-page.ts';
import { figure } from './figure.ts';
import { partner } from './partner.ts';
import type { Card } from './placed.ts';
import { polaroid, poster, studio } from './prints.ts';
import { cosplay, purpleHair, whiteClothes } from './worn.ts';

/** Width by height of things that have a form of their own, whatever the photo's is. */
interface Forms {
  upright: number;
  across: number;
}

/** The wishes that only have to be tapped, by words that each of them has and nobody writes who wants more. */
const cards: [words: RegExp, card: Card, forms?: Forms][] = [
  [
    /polaroid|sofortbild|ポラロイド|チェキ|폴라로이드|โพลารอยด์|拍立得|宝丽来/i,
    polaroid,
    { upright: 88 / 107, across: 108 / 86 },
  ],
  [/black and white artistic portrait/i, studio],
  [/(pvc|action|collectible) figure|figurine/i, figure, { upright: 0.76, across: 1.5 }],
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

const isOfDrawn = async (user: UserPhoto): Promise<boolean | undefined> => {
  const [face] = await user.faces();
  return face && isDrawn(await user.at(), face);
};

/** The photos that go with the first: a card brings drawn friends along as an example, who are no company for real people. */
async function companyOf({ photo, others }: Pick<Brief, 'photo' | 'others'>): Promise<UserPhoto[]> {
  if (!others.length || (await isOfDrawn(photo)) !== false) return [...others];
  const drawn = await Promise.all(others.map(isOfDrawn));
  return others.filter((_, at) => !drawn[at]);
}

/** What makes the picture for a card's words; unless it has a form of its own, it comes in the size of the first photo. */
export function cardFor(prompt: string): Recipe | undefined {
  const [, card, forms] = cards.find(([words]) => words.test(prompt)) ?? [];
  if (!card) return undefined;
  return async (brief) => {
    const [photo, faces, others] = [await brief.photo.at(longest), await brief.photo.faces(), await companyOf(brief)];
    const isAcross = (photo.width > photo.height && faces.length !== 1) || others.length > 0;
    const form = forms ? forms[isAcross ? 'across' : 'upright'] : photo.width / photo.height;
    const sized = (side: number) => ({
      width: Math.round(side * Math.min(1, form)),
      height: Math.round(side / Math.max(1, form)),
    });
    const made = await card({ ...brief, others, size: sized(worked) });
    const { width, height } = sized(Math.max(photo.width, photo.height));
    return resize(made, width, height);
  };
}
