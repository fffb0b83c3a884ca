/*
 * Makes rows for edits that are asked for in words, alone or together with an area that is painted
 * over. `over` joins a prompt to a mask from `lasso`, which finds the part in the photo and widens
 * it, and `painted` stores that mask as a file for the order.
 */
import type { Parts } from '../../server/pictures/base/parts.ts';
import { grow } from '../../server/pictures/base/planes.ts';
import { facelessOf } from '../../server/pictures/base/subject.ts';
import { partsOf } from '../../server/pictures/tools/bodies/parts.ts';
import { presets } from '../../src/features/tools/chat-edit/presets.ts';
import { painted } from './edits.ts';
import { row } from './pictures.ts';
import type { Families, Row } from './row.ts';

const sentences = [
  'Make her hair blonde',
  'put me on a beach at sunset',
  'Mach den Hintergrund unscharf und das Bild wärmer',
  'im Winter, es schneit',
  'en noir et blanc, avec plus de contraste',
  'pon el cielo de noche con la luna',
  'uma foto em aquarela',
  '把衣服变成红色',
  '背景換成森林',
  '笑顔にして',
  '배경을 파란색으로 바꿔 줘',
  'เปลี่ยนพื้นหลังเป็นทะเล',
  'make it look like a comic, square',
];

/**
 * `ground` is no part of a body: it is whatever the people don't cover.
 */
type Part = keyof Parts | 'ground';

/** What a hasty finger paints over: the part, and some of what is beside it. */
const lasso = (part: Part) =>
  painted(async (user) => {
    const [photo, people] = [await user.at(), (await user.people()) ?? (await facelessOf(user))];
    const { width, height } = photo;
    // With nobody found, the whole photo counts as painted over.
    if (!people) return new Float32Array(width * height).fill(1);
    const { hats, held, ...parts } = await partsOf(photo, people, await user.faces());
    // What is worn on the head or held is taken out of the clothes: where both cover a pixel
    // fully, 1 - 1 leaves 0.
    parts.clothes = parts.clothes.map((value, at) => value - (hats[at] as number) - (held[at] as number));
    // Cover runs from 0 to 1, so a pixel that is 0.2 person is 0.8 ground.
    const area = part === 'ground' ? people.map((value) => 1 - value) : parts[part];
    // Who hides all hair below a cap is painted over as a whole.
    const isSeen = area.some((value) => value > 0.5);
    // The margin grows with the photo: a longer side of 1800 pixels gives 40.
    return grow(isSeen ? area : people, width, height, Math.max(width, height) / 45);
  });

/**
 * The name tells rows of the same part apart, and a missing `paintMode` drops out of it: `hair
 * flowers 401 Free`, but `clothes green velvet 403`.
 */
const over = (part: Part, recipe: string, prompt: string, paintMode?: string): Row =>
  row([part, prompt, recipe, paintMode].filter(Boolean).join(' '), recipe, { prompt, paintMode }, lasso(part));

/** All that is made of words. */
export const words: Families = {
  'Chat cards': presets.map(({ label, prompt }) => row(label, '30009', { prompt })),
  Sentences: sentences.map((prompt) => row(prompt, '30009', { prompt })),
  Painted: [
    over('hair', '/image/inpaint', 'pink'),
    over('hair', '401', 'flowers', 'Free'),
    over('clothes', '403', 'green velvet'),
    over('clothes', '402', 'golden stars', 'Balanced'),
    over('clothes', '401', 'blue', 'Control'),
    over('ground', '/image/inpaint', 'a beach at sunset'),
    over('ground', '402', 'hearts', 'Balanced'),
  ],
};
