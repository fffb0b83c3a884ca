import { Picture, type Size } from '../kit/picture.ts';
import type { Cloth, Drawn } from './drawn.ts';
import { type HatName, hats } from './hats.ts';
import { clear, headSvg, type Look } from './head.ts';
import { type OutfitName, outfits } from './outfits.ts';

export interface Person {
  look: Look;
  outfit: OutfitName;
  /** Main color, second color, accent. */
  colors: readonly [string, string?, string?];
  hat?: HatName;
  hatColors?: readonly [string, string?, string?];
  /** Degrees by which the head leans. */
  lean?: number;
  /** Looks to the left. */
  mirrored?: boolean;
  /** Width of the body; 1 is broad. */
  build?: number;
  line?: string;
  /** Without the drawn outline of the head. */
  soft?: boolean;
}

export interface Place {
  /** The middle of the face, in pixels. */
  x: number;
  y: number;
  /** From chin to crown, in pixels. */
  head: number;
}

/** A person drawn flat, with masks of what is what. */
export interface Figure {
  person: Person;
  place: Place;
  flat: Picture;
  skin: Float32Array;
  hair: Float32Array;
  cloth: Float32Array;
  whole: Float32Array;
  /** Where the chin darkens the neck. */
  chin: Float32Array;
}

const underChin = 'M352 640 C385 690 450 722 545 735 L592 738 L592 772 C560 850 430 842 360 742 Z';

const neck = 'M-400 -400H1400V790H614L630 850V1100H344V850L360 790H-400Z';
const besideNeck = 'M-400 790H360L344 850V1100H-400ZM1400 790H614L630 850V1100H1400Z';

interface Paint extends Cloth {
  hair: string;
  lips: string;
  flowers: string;
  teeth: string;
  outline: string;
  features: string;
  hat: Cloth;
}

function svgOf(person: Person, paint: Paint): { back: string; head: string; front: string } {
  const drawn = outfits[person.outfit](paint) as Drawn;
  const { lean = 0, build = 0.94 } = person;
  const body = (inner = '') =>
    `<g transform="rotate(${-0.7 * lean} 488 880) translate(488 0) scale(${build} 1) translate(-488 0)">${inner}</g>`;
  const hat = person.hat ? hats[person.hat](paint.hat) : '';
  const colors = { ...paint, line: paint.features };
  let drawnHead = headSvg(person.look, colors);
  if (person.outfit !== 'dress' && person.outfit !== 'tank') {
    // Clothes cover the shoulders that the set draws below the neck; hair still falls over them.
    const hairOnly = {
      skin: clear,
      hair: colors.hair,
      line: clear,
      lips: clear,
      flowers: clear,
      teeth: clear,
      outline: clear,
    };
    drawnHead = `<clipPath id="neck"><path d="${neck}"/></clipPath><clipPath id="beside"><path d="${besideNeck}"/></clipPath>
      <g clip-path="url(#beside)">${headSvg(person.look, hairOnly)}</g><g clip-path="url(#neck)">${drawnHead}</g>`;
  }
  const head = `<g transform="rotate(${lean} 485 800)">${drawnHead}${hat}</g>`;
  return { back: body(drawn.back), head, front: body(drawn.front) };
}

const channel = (picture: Picture, part: number) =>
  new Float32Array(picture.width * picture.height).map((_, at) => picture.data[at * 4 + part] as number);

export async function drawFigure(person: Person, size: Size, place: Place): Promise<Figure> {
  const { look, colors, hatColors = colors, line = '#2b1a20' } = person;
  const cloth = ([main, second = main, accent = '#f2c14e']: Person['colors']): Cloth => ({
    main,
    second,
    accent,
    skin: look.skin,
    line: person.soft ? second : line,
  });
  const paint: Paint = {
    ...cloth(colors),
    hair: look.hairColor,
    lips: look.lips ?? line,
    flowers: '#fff4ec',
    teeth: '#fffaf4',
    outline: person.soft ? look.skin : line,
    features: line,
    hat: cloth(hatColors),
  };
  // The same drawing in three pure colors tells skin, hair and clothes apart.
  const [red, green, blue] = ['#ff0000', '#00ff00', '#0000ff'];
  const worn: Cloth = { main: blue, second: blue, accent: blue, line: blue, skin: red };
  const keys: Paint = {
    ...worn,
    hair: green,
    lips: red,
    flowers: red,
    teeth: red,
    outline: red,
    features: red,
    hat: worn,
  };

  const unit = place.head / 570;
  const put = (inner: string) =>
    `<g transform="translate(${place.x} ${place.y}) scale(${person.mirrored ? -unit : unit} ${unit}) translate(-490 -470)">${inner}</g>`;
  const drawn = svgOf(person, paint);
  const keyed = svgOf(person, keys);
  const shade = `<g transform="rotate(${(person.lean ?? 0) * 0.8} 485 800)"><path d="${underChin}" fill="#fff"/></g>`;
  const [flat, parts, chin] = await Promise.all([
    Picture.fromSvg(put(drawn.back + drawn.head + drawn.front), size),
    Picture.fromSvg(put(keyed.back + keyed.head + keyed.front), size),
    Picture.fromSvg(put(shade), size),
  ]);
  return {
    person,
    place,
    flat,
    skin: channel(parts, 0),
    hair: channel(parts, 1),
    cloth: channel(parts, 2),
    whole: parts.coverage(),
    chin: chin.coverage(),
  };
}
