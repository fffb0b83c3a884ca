/*
 * Carries the reason why a picture can't be made from a recipe to the user. Each English sentence
 * is both the text and the key of its translations, so a `Refusal` holds the sentence itself and
 * picks the language only when `in` is called. The studio hears of a refusal as bare text from
 * another process and wraps that in a `Refused`, which can't be translated any more.
 */
import { translations } from '../content/language.ts';

/** Why a picture can't be made. Users read these in their own language, so each has a row in `content/texts/`. */
export const reasons = [
  'Choose the photo again.',
  "This photo can't be read. Choose another one.",
  'Choose a larger photo.',
  'Choose a photo with a person in it.',
  'Choose a photo with a face in it.',
  'Choose a close photo that shows the face from the front.',
  'Choose a photo without glasses.',
  'Choose a photo without a hat.',
  'Choose a photo that shows the lips.',
  'Choose a photo of two people, or one photo of each.',
  'Choose a photo of at least two people, or one photo of each.',
  'Choose a photo of at least two people.',
  'Choose a photo with five people at most.',
  'Choose a photo that shows the face from the front.',
  'Choose a selfie of the face alone, taken from nearer and with more light.',
  'Choose a photo in which the face is larger.',
  'Choose a selfie without colored light on the face.',
  'Choose a photo that shows more of the body.',
  'Nothing could be changed. Choose another photo.',
  'Choose a real photo, not a drawing.',
  'Choose a photo that shows teeth.',
  'Choose a photo with the mouth closed.',
  'There is a smile in this photo already.',
  'This face looks serious already. Choose a photo with a smile.',
  'This face looks calm already. Choose a photo with a smile.',
  'Choose a photo that shows both eyes open.',
  'Choose a photo that shows more hair.',
  'Choose a photo with more light on the hair.',
  'Choose a photo with more light on the clothes.',
  'This works with longer hair. Choose another photo.',
  'Choose a photo in color.',
  'Choose a photo that shows clothes.',
  'Choose a photo that shows the clothes clearly.',
  'Choose a photo of a piece of clothing.',
  'Choose a photo with sky in it.',
  'Choose a photo that shows more background.',
  'Choose a photo with a calmer background.',
  'Choose a photo of a person or a thing.',
  'Choose a photo where the thing stands out clearly.',
  'Paint over something first.',
  'The gap would show here. Paint over something with a calmer background.',
  'This lies at the edge of the photo. Crop it away instead.',
  'This fills too much of the photo. Paint over something smaller.',
  'This belongs to somebody. Paint over the whole person instead.',
  'Only small spots can be taken off people. Paint over something beside them.',
  'Paint beside the face, not over it.',
  'Choose a photo where people stand apart.',
  'Say what should change.',
  'Not possible yet:',
  'To take something out, paint over it with “Removal”.',
  'Nothing to change here:',
  'Choose a photo with a plain wall in it.',
  'Put the words that should be written in quotation marks.',
  'These letters are not known here:',
  'Choose a shorter text.',
] as const;
/**
 * The list is `as const`, so this is a union of the exact sentences, and a misspelt one doesn't
 * compile. Whoever rewords a sentence must reword its key in the translations too, or users get
 * the English one.
 */
export type Reason = (typeof reasons)[number];

/** Thrown by a recipe that can't make what is asked for. `about` has words of the user's own, which the reason names. */
export class Refusal extends Error {
  override readonly name = 'Refusal';

  /**
   * `reason` stays apart from `about`, so that it can still be looked up in another language after
   * the throw.
   */
  constructor(
    readonly reason: Reason,
    private readonly about?: string,
  ) {
    // The message is always English. With `about` set to “ß” it reads: These letters are not known
    // here: “ß”. An empty `about` is left out like a missing one.
    super(about ? `${reason} “${about}”` : reason);
  }

  in(language: string | undefined): string {
    // Only the reason is translated; the user's own words follow as they were given.
    const said = reasonIn(this.reason, language);
    return this.about ? `${said} “${this.about}”` : said;
  }
}

/**
 * The default holds for undefined alone. A language without translations, or one that lacks this
 * row, falls back to the sentence itself, which is English.
 */
const reasonIn = (reason: Reason, language = 'en'): string => translations[language]?.[reason] ?? reason;

/** A picture that the studio has refused to make. Its message is for the user. */
export class Refused extends Error {
  override readonly name = 'Refused';
}
