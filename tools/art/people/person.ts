/*
 * Paints a person as a flat SVG drawing and then lights it pixel by pixel. The figure is drawn
 * twice with the same geometry: once in its real colors and once in pure red, green and blue,
 * whose channels serve as masks for skin, hair and cloth. The masks are inflated into rounded
 * surfaces and, moved and blurred, become cast shadows. The loop in paintPerson blends the three
 * materials at each pixel and writes the result back into the flat picture, which it returns.
 */
import { blurPlane } from '../kit/blur.ts';
import { type Color, clamp, color, mix, plus, scale, smooth, times } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { noise } from '../kit/random.ts';
import { inflate, type Surface } from '../kit/volume.ts';
import { headSvg, type Look } from './head.ts';
import { type Drawn, type OutfitName, outfits } from './outfits.ts';

/**
 * The direction is used as given, without being brought to length 1, so a longer one also lights
 * more strongly.
 */
export interface Lamp {
  color: Color;
  /** Where it shines from: right, down, towards the viewer. */
  from: readonly [x: number, y: number, z: number];
}

/** How a person is lit. */
export interface Lighting {
  key: Lamp;
  /** Light from the sky above and from the ground below. */
  sky: Color;
  ground: Color;
  /** A light from behind that draws a bright edge. */
  rim?: Lamp & { width?: number };
  /** A second light, from the other side. */
  fill?: Lamp;
}

export interface Person {
  look: Look;
  outfit: OutfitName;
  /** Main color, second color, accent. */
  colors: readonly [string, string?, string?];
  /** Degrees by which the head leans. */
  lean?: number;
  /** Looks to the left. */
  mirrored?: boolean;
  /** Width of the body; 1 is broad. */
  build?: number;
  line?: string;
  /** Leaves out the drawn outlines' darkness, as on clay. */
  soft?: boolean;
}

export interface Place {
  /** The middle of the face, in pixels. */
  x: number;
  y: number;
  /** From chin to crown, in pixels. */
  head: number;
}

export const daylight: Lighting = {
  key: { color: [1.02, 0.94, 0.82], from: [-0.5, -0.6, 0.62] },
  sky: [0.36, 0.4, 0.48],
  ground: [0.24, 0.2, 0.19],
};

/** Face and neck cast a shadow that the flat parts don't have. */
const underChin = 'M352 640 C385 690 450 722 545 735 L592 738 L592 772 C560 850 430 842 360 742 Z';

interface Paint {
  skin: string;
  hair: string;
  line: string;
  lips: string;
  flowers: string;
  teeth: string;
  main: string;
  second: string;
  accent: string;
}

/**
 * Returns head and body unwrapped, so that the caller can lay clothes behind and before the head.
 */
function figureSvg(
  person: Person,
  paint: Paint,
  place: Place,
): { head: string; body: Drawn; wrap: (inner: string) => string } {
  // A head is 570 units high in the drawing, so a head of 285 pixels gives a scale of 0.5.
  const unit = place.head / 570;
  const flip = person.mirrored ? -1 : 1;
  // Read from right to left: the point 490, 470 of the drawing moves to the origin, is scaled and
  // perhaps mirrored, and lands on the place.
  const wrap = (inner: string) =>
    `<g transform="translate(${place.x} ${place.y}) scale(${unit * flip} ${unit}) translate(-490 -470)">${inner}</g>`;
  const head = `<g transform="rotate(${person.lean ?? 0} 485 800)">${headSvg(person.look, paint)}</g>`;
  const drawn = outfits[person.outfit](paint) as Drawn;
  const build = person.build ?? 0.94;
  // The body turns against the head: a lean of 10 degrees turns it by -7.
  const turn = -0.7 * (person.lean ?? 0);
  const broad = (inner: string) =>
    `<g transform="rotate(${turn} 488 880) translate(488 0) scale(${build} 1) translate(-488 0)">${inner}</g>`;
  return { head, body: { back: drawn.back && broad(drawn.back), front: broad(drawn.front) }, wrap };
}

const channel = (picture: Picture, part: number) =>
  Float32Array.from({ length: picture.width * picture.height }, (_, at) => picture.data[at * 4 + part] as number);

/** Moves a mask; what comes in from outside is empty. */
function shifted(mask: Float32Array, width: number, byX: number, byY: number): Float32Array {
  const [dx, dy] = [Math.round(byX), Math.round(byY)];
  const height = mask.length / width;
  const out = new Float32Array(mask.length);
  for (let y = Math.max(0, dy); y < Math.min(height, height + dy); y++) {
    for (let x = Math.max(0, dx); x < Math.min(width, width + dx); x++) {
      out[y * width + x] = mask[(y - dy) * width + x - dx] as number;
    }
  }
  return out;
}

const toward = (surface: Surface, at: number, [x, y, z]: Lamp['from']) =>
  (surface.x[at] as number) * x + (surface.y[at] as number) * y + (surface.z[at] as number) * z;

/** Draws a person on an empty picture: flat parts from the set, then volume, cast shadows, hair and light. */
export async function paintPerson(
  person: Person,
  size: Size,
  place: Place,
  light: Lighting = daylight,
): Promise<Picture> {
  const { look } = person;
  const line = person.line ?? '#2b1a20';
  const paint: Paint = {
    skin: look.skin,
    hair: look.hairColor,
    line,
    lips: look.lips ?? line,
    flowers: '#fff4ec',
    teeth: '#fffaf4',
    main: person.colors[0],
    second: person.colors[1] ?? person.colors[0],
    accent: person.colors[2] ?? '#f2c14e',
  };
  // One pure channel per material. Lines, lips, teeth and flowers count as skin.
  const [red, green, blue] = ['#ff0000', '#00ff00', '#0000ff'];
  const keys: Paint = {
    skin: red,
    hair: green,
    line: red,
    lips: red,
    flowers: red,
    teeth: red,
    main: blue,
    second: blue,
    accent: blue,
  };

  const drawn = figureSvg(person, paint, place);
  const keyed = figureSvg(person, keys, place);
  // In the key drawing, outlines of clothes turn from red to blue, or they would be lit as skin.
  const clothes = (svg: typeof drawn, body: Paint) => ({
    behind: svg.wrap(svg.body.back ?? ''),
    front: svg.wrap(svg.body.front).replaceAll(`stroke="${body.line}"`, `stroke="${body === keys ? blue : line}"`),
  });
  const flatClothes = clothes(drawn, paint);
  const keyClothes = clothes(keyed, keys);
  // The layers of the first two pictures must be stacked alike so that the masks fit the colors.
  // Red in the clothes behind is made to count as cloth, while red in those in front remains skin.
  const [flat, parts, chin] = await Promise.all([
    Picture.fromSvg(flatClothes.behind + drawn.wrap(drawn.head) + flatClothes.front, size),
    Picture.fromSvg(keyClothes.behind.replaceAll(red, blue) + keyed.wrap(keyed.head) + keyClothes.front, size),
    Picture.fromSvg(
      drawn.wrap(`<g transform="rotate(${(person.lean ?? 0) * 0.8} 485 800)"><path d="${underChin}" fill="#fff"/></g>`),
      size,
    ),
  ]);

  const { width, height } = size;
  const unit = place.head / 570;
  const [skin, hair, cloth] = [channel(parts, 0), channel(parts, 1), channel(parts, 2)];
  const whole = parts.coverage();
  const surfaces = [
    inflate(skin, width, height, 0.95),
    inflate(hair, width, height, 1.5),
    inflate(cloth, width, height, 1),
  ];

  // Shadows fall away from the key light; a light from straight ahead counts as coming from the
  // right.
  const away = Math.sign(light.key.from[0] || 1) * -1;
  const headMask = skin.map((value, at) => Math.max(value, hair[at] as number));
  const fromHair = blurPlane(shifted(hair, width, away * 10 * unit, 24 * unit), width, height, 9 * unit);
  const fromHead = blurPlane(shifted(headMask, width, away * 26 * unit, 70 * unit), width, height, 26 * unit);
  const chinShade = blurPlane(chin.coverage(), width, height, 7 * unit);
  const softEdge = blurPlane(whole, width, height, 20 * unit);
  const rimWidth = (light.rim?.width ?? 9) * unit;
  // The silhouette, moved away from the rim light. Where the person is not covered by this copy,
  // an edge faces that light.
  const behind =
    light.rim &&
    blurPlane(
      shifted(whole, width, -light.rim.from[0] * rimWidth, -light.rim.from[1] * rimWidth),
      width,
      height,
      2.2 * unit,
    );

  const flip = person.mirrored ? -1 : 1;
  const tint = color('#ff5a4a');
  const shadowTint: Color = [0.62, 0.42, 0.52];

  for (let pixel = 0, at = 0; pixel < whole.length; pixel++, at += 4) {
    const cover = flat.data[at + 3] as number;
    if (cover < 0.002) continue;
    const x = (pixel % width) - place.x;
    const y = Math.floor(pixel / width) - place.y;
    // Undoes the wrapping of figureSvg, so that the spots below can be given in units of the
    // drawing for any size or mirroring.
    const [u, v] = [(x * flip) / unit + 490, y / unit + 470];
    const shares = [skin[pixel] as number, hair[pixel] as number, cloth[pixel] as number];
    const total = Math.max(0.001, (shares[0] as number) + (shares[1] as number) + (shares[2] as number));
    // The picture holds colors multiplied by their coverage; this undoes it, and the end of the
    // loop restores it.
    let base: Color = [
      (flat.data[at] as number) / cover,
      (flat.data[at + 1] as number) / cover,
      (flat.data[at + 2] as number) / cover,
    ];

    // Warm cheeks, nose and ears.
    const onSkin = (shares[0] as number) / total;
    if (onSkin > 0.1 && v < 760) {
      // A soft spot: 1 in the middle, about 0.37 at r sideways, and flatter than wide.
      const near = (cx: number, cy: number, r: number) =>
        Math.exp(-(((u - cx) / r) ** 2 + ((v - cy) / (r * 0.72)) ** 2));
      const warm = near(430, 585, 80) + 0.8 * near(668, 575, 55) + 0.5 * near(592, 545, 40) + 0.6 * near(255, 545, 60);
      base = mix(base, times(base, tint), onSkin * clamp(warm) * (look.blush ?? 0.42));
    }

    let sum: Color = [0, 0, 0];
    for (let index = 0; index < 3; index++) {
      const share = (shares[index] as number) / total;
      if (share < 0.01) continue;
      const surface = surfaces[index] as Surface;
      const facing = toward(surface, pixel, light.key.from);
      let lit = smooth(index === 0 ? -0.1 : -0.15, 0.9, facing);
      let albedo = base;
      let shine = 0;
      if (index === 0) lit *= 1 - 0.75 * clamp((fromHair[pixel] as number) * 1.1);
      if (index === 2) lit *= 1 - 0.7 * (fromHead[pixel] as number);
      // Limited to below 620 so that the chin's shade spares the face.
      if (index === 0 && v > 620) lit *= 1 - 0.85 * (chinShade[pixel] as number);
      if (index === 1) {
        // Strands run from the crown; a band of shine lies across them.
        const [a, r] = [Math.atan2(v + 60, u - 470), Math.hypot(u - 470, v + 60)];
        // Fine steps in angle and slow ones in radius stretch the noise into strands.
        const strand = noise(a * 38 + Math.sin(r / 90) * 0.8, r / 260) * 0.6 + noise(a * 100, r / 180, 5) * 0.4;
        albedo = scale(albedo, 0.62 + 0.72 * strand);
        // The band sits at a facing of 0.82 for a strand value of 0 and at 0.66 for 1, which makes
        // its edge ragged.
        const band = Math.exp(-(((facing - 0.82 + 0.16 * strand) / 0.085) ** 2));
        shine = band * (0.25 + 0.75 * strand) * 0.34;
      } else if (index === 0) {
        shine = 0.07 * smooth(0.8, 1, facing) * smooth(0.03, 0.12, base[0]);
      } else {
        albedo = scale(albedo, 0.93 + 0.14 * noise(u / 9, v / 9));
      }
      // Y points down, so a surface facing straight up gets 1, all sky, and one facing down gets
      // 0.
      const up = -(surface.y[pixel] as number) * 0.5 + 0.5;
      // Dark skin and hair keep their form in the shade.
      const lift = index === 2 ? 1 : 1.25 - 0.25 * base[0];
      const around = scale(mix(light.ground, light.sky, up), lift);
      // Blurred coverage drops towards the outline, so light from around fades there to 0.72.
      const edge = 0.72 + 0.28 * smooth(0.5, 1, softEdge[pixel] as number);
      let glow = plus(scale(light.key.color, lit), scale(around, edge));
      if (light.fill)
        glow = plus(glow, scale(light.fill.color, smooth(0, 0.9, toward(surface, pixel, light.fill.from))));
      // Skin lets a little red through where light turns to shadow.
      if (index === 0) glow = plus(glow, scale([0.2, 0.045, 0.02], 4 * lit * (1 - lit) * 0.8 * light.key.color[0]));
      // Full light keeps its color; at lit 0 green drops to 0.855 and red only to 0.905, which
      // tints the shade.
      const shaded = times(albedo, mix(times(glow, mix([1, 1, 1], shadowTint, 0.25 * (1 - lit))), glow, lit));
      // Shine is added after the albedo, so it takes the lamp's color and not that of the surface.
      sum = plus(sum, scale(plus(shaded, scale(light.key.color, shine * lit)), share));
    }

    if (light.rim && behind) {
      const edge = clamp(1 - (behind[pixel] as number)) * (0.35 + 0.65 * clamp(1.4 - base[1]));
      sum = plus(sum, times(plus(scale(base, 0.75), [0.25, 0.25, 0.25]), scale(light.rim.color, edge)));
    }
    for (let part = 0; part < 3; part++) flat.data[at + part] = (sum[part] as number) * cover;
  }
  return flat;
}
