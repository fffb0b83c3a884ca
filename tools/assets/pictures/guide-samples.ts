/*
 * Makes the sample pictures for two guides from two drawn portraits. One portrait is saved whole,
 * as a middle strip, and as strips of one look at ten strengths; the other is redrawn in four
 * variants of a second look. Each `make` draws its portrait anew, lets the recipe work on it where
 * there is one, drops the alpha channel and encodes the result.
 */
import sharp from 'sharp';
import type { Picture, Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Person } from '../../../server/art/people/person.ts';
import { made } from '../../art/covers/by-recipe.ts';
import { type Draw, snapshot } from '../../art/covers/compose.ts';
import { type AssetFile, encode } from '../picture.ts';

/** What the guides of strength and redraw show: the backend's own looks, made of drawn photos. */

const neonRain = 102;
const comicHero = 124;

/**
 * The strip below is cut from this square: 264 + 510 / 2 = 519, exactly its middle. Changing one
 * size means changing the other.
 */
const whole: Size = { width: 1038, height: 1038 };
/** Once a sample stands beside the photo, each has half of the square. */
const half = { left: 264, top: 0, width: 510, height: 1038 };

const leo: Person = { look: cast.leo, outfit: 'hoodie', colors: ['#5b7fb5', '#46669a', '#f4efe6'] };
const photoOfLeo: Draw = (size) => snapshot(size, leo, { x: 0.5, y: 0.48, head: 0.34 }, 'garden');

const tall: Size = { width: 860, height: 1075 };
/**
 * The spread copies the look before the mouth is replaced, so the shared cast entry keeps its own.
 */
const rosa: Person = {
  look: { ...cast.rosa, mouth: 'happy05' },
  outfit: 'dress',
  colors: ['#5f8f7a'],
  build: 0.84,
};
const photoOfRosa: Draw = (size) => snapshot(size, rosa, { x: 0.5, y: 0.46, head: 0.36 }, 'garden');

/**
 * Stores the strip as PNG, which is lossless, so quality is lost only once, in the final encoding.
 */
const halfOf = async (picture: Picture) => sharp(await picture.toSharp().removeAlpha().extract(half).png().toBuffer());

export const guideSampleFiles: AssetFile[] = [
  {
    path: 'images/img_guide_ir_sample.webp',
    // Only the ending of the name counts for `encode`; it has to agree with the ending of `path`.
    make: async () => encode('a.webp', (await photoOfLeo(whole)).toSharp().removeAlpha(), 82),
  },
  {
    path: 'images/img_guide_ir_sample_s.webp',
    make: async () => encode('a.webp', await halfOf(await photoOfLeo(whole)), 82),
  },
  ...Array.from({ length: 10 }, (_, at) => (at + 1) * 10).map((percent) => ({
    path: `images/img_guide_ir_sample_${percent}.webp`,
    // Percent 10 to 100 becomes strength 0.1 to 1. The look is applied to the whole square and cut
    // afterwards, so all strips show the same part of the photo.
    make: async () => {
      const drawn = await made({ template: neonRain, strength: percent / 100 }, photoOfLeo)(whole);
      return encode('a.webp', await halfOf(drawn), 66);
    },
  })),
  ...[0, 1, 2, 3].map((variant) => ({
    path: `images/img_guide_redraw_sample_${variant + 1}.jpg`,
    // Variants 0 to 3 get seeds 1 to 4, fixed numbers that also match the file names, so a picture
    // keeps its recipe from run to run.
    make: async () => {
      const drawn = await made({ template: comicHero, variant, seed: variant + 1 }, photoOfRosa)(tall);
      return encode('a.jpg', drawn.toSharp().removeAlpha(), 62);
    },
  })),
];
