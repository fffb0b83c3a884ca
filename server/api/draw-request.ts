/*
 * Describes the body of a drawing request and turns it into `Wishes`. `drawRequest` maps the names
 * used in the body to those used here, and gives missing fields a default or leaves them
 * undefined. `wishesOf` then works out the values that need it, such as prompt, strength, size and
 * tool options.
 */
import { bool, type Infer, int, listOf, optional, real, record, text } from '../../src/common/record.ts';
import { optionReadAs } from '../content/tool-options.ts';
import { withoutTrialWords } from '../jobs.ts';
import type { Wishes } from '../pictures/order.ts';

/** What the different kinds of drawings have to do with their pictures and words. */
export const drawRequest = record({
  template: optional('model_id', int, 0),
  key: optional('cropped_image_key', text),
  keys: optional('cropped_image_keys', listOf(text), []),
  photoKey: optional('image_key', text),
  maskKey: optional('cropped_mask_key', text),
  garmentKey: optional('cropped_cloth_key', text),
  width: optional('cropped_width', int, 0),
  height: optional('cropped_height', int, 0),
  isFreeSize: optional('free_size', bool, false),
  count: optional('draw_num', int, 0),
  prompt: optional('prompt', text, ''),
  more: optional(
    'ext_args',
    record({
      prompt: optional('custom_prompt', text),
      strength: optional('imagine_value2', real),
      age: optional('age', int),
      diy: optional('diy_config', record({ style: optional('style_id', text), theme: optional('theme_id', text) })),
    }),
  ),
  skin: optional('skin', int),
  gender: optional('gender', int),
  paintMode: optional('paint_mode', text),
  makeupStrength: optional('makeup_strength', text),
  mode: optional('mode', text),
  modeStrength: optional('strength', text),
  expression: optional('expression', text),
  highResType: optional('highres_type', int),
});
export type DrawRequest = Infer<typeof drawRequest>;

/**
 * The `custom_prompt` inside `ext_args` goes first; the outer `prompt` counts when that one is
 * missing.
 */
export const promptOf = ({ more, prompt }: DrawRequest): string => more?.prompt ?? prompt;

/** Sides of less are no size: tools send 1 by 1. */
const smallestSide = 16;
const largestSide = 4096;

/** The size asked for; what is too large keeps its form. */
function sizeOf({ width, height, isFreeSize }: DrawRequest) {
  // One short side is enough: 1 by 1, 800 by 10 or the default 0 by 0 all leave the size
  // undefined.
  if (isFreeSize || Math.min(width, height) < smallestSide) return undefined;
  // One factor serves both sides: 8192 x 2048 gets 0.5 and becomes 4096 x 1024, while 800 x 600
  // gets 1 and stays.
  const scale = Math.min(1, largestSide / Math.max(width, height));
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

/**
 * The strength comes in hundredths: 70 gives 0.7, a missing one 0.5, and 130 is held at 1. The
 * prompt passes through `withoutTrialWords` here, while the job is given it as it was sent.
 */
export function wishesOf(request: DrawRequest, language: string | undefined): Wishes {
  const { template, more, skin, gender, paintMode, makeupStrength, highResType } = request;
  return {
    template,
    prompt: withoutTrialWords(promptOf(request)),
    language,
    strength: Math.min(1, Math.max(0, (more?.strength ?? 50) / 100)),
    size: sizeOf(request),
    age: more?.age,
    style: more?.diy?.style,
    theme: more?.diy?.theme,
    mode: optionReadAs(request.mode),
    modeStrength: optionReadAs(request.modeStrength),
    expression: optionReadAs(request.expression),
    ...{ skin, gender, paintMode, makeupStrength, highResType },
  };
}
