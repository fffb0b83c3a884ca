import { translations } from '../content/language.ts';

/** Why a picture can't be made. Users read these in their own language, so each has a row in `content/texts/`. */
export const reasons = [
  'The photo is missing.',
  "The photo can't be read.",
  'The photo is too small.',
  'There is nobody in the photo.',
  'There is no face in the photo.',
  'Two people are needed. Try a photo of both, or one of each.',
  'This look has room for five people at most.',
  'There is no face in the selfie.',
  'The face is seen from the side.',
  'There is hardly more than a face in the photo.',
  'Nothing could be changed in the photo.',
  'The eyes are only drawn.',
  'No teeth can be seen.',
  'The mouth is open too wide to close. Try a photo with closed lips.',
  'There is no hair to colour.',
  'The hair is too thin and white to be coloured.',
  'There is no hair that could grow.',
  'The hair is too short to be made longer.',
  'Muscles need bare skin. Try a photo that shows arms or chest.',
  'There are no clothes to change.',
  'There is no garment in the photo.',
  'There is no garment to put on.',
  'There is no sky in the photo.',
  'There is no background to be seen.',
  'There is nothing to set before another background.',
  'Nobody is there to go elsewhere.',
  'Nothing was painted over.',
  'Too little is left to go on from.',
  'Nothing in the photo fits into the gap. Try something smaller.',
  'Paint over the whole person.',
  'The people are too close together.',
  "What covers eyes or a mouth can't be taken out.",
  'Say what should change.',
  'Not possible yet:',
  'Nothing to change here:',
  'There is no wall in the photo.',
  'Put the words that should be written in quotation marks.',
  'These letters are not known here:',
  'The text is too long for a picture.',
] as const;
export type Reason = (typeof reasons)[number];

/** Thrown by a recipe that can't make what is asked for. `about` has words of the user's own, which the reason names. */
export class Refusal extends Error {
  override readonly name = 'Refusal';

  constructor(
    readonly reason: Reason,
    private readonly about?: string,
  ) {
    super(about ? `${reason} “${about}”` : reason);
  }

  in(language: string | undefined): string {
    const said = reasonIn(this.reason, language);
    return this.about ? `${said} “${this.about}”` : said;
  }
}

const reasonIn = (reason: Reason, language = 'en'): string => translations[language]?.[reason] ?? reason;

/** A picture that the studio has refused to make. Its message is for the user. */
export class Refused extends Error {
  override readonly name = 'Refused';
}
