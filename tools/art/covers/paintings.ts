import { blur, blurPlane } from '../../../server/art/kit/blur.ts';
import { type Color, clamp, color, mix, scale, smooth } from '../../../server/art/kit/color.ts';
import { brushed, colorAt, lightness } from '../../../server/art/kit/effects.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise, seeded } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { drawFigure, type Person } from '../../../server/art/people/figure.ts';
import { type Lighting, lightFigure, paintPerson } from '../../../server/art/people/person.ts';
import { type Draw, placeIn, snapshot } from './compose.ts';

const ottoPose = { x: 0.48, y: 0.45, head: 0.36 };

/** Warm light from one side, the rest in brown shadow, as in a museum. */
async function oldMaster(size: Size): Promise<Picture> {
  const { width, height } = size;
  const picture = Picture.paint(size, (x, y) => {
    const cloud = clouds(x / 150, y / 190, 4, 4);
    const spot = Math.exp(-(((x / width - 0.3) / 0.5) ** 2 + ((y / height - 0.36) / 0.45) ** 2));
    return scale(mix(color('#2a1a10'), color('#7a5a30'), cloud * 0.7), 0.25 + 1.0 * spot);
  });
  const person: Person = {
    look: cast.otto,
    outfit: 'coat',
    colors: ['#4a2420', '#e9dcc0'],
    lean: -3,
    line: '#22120c',
  };
  picture.over(
    await paintPerson(person, size, placeIn(size, ottoPose), {
      key: { color: [1.55, 1.2, 0.76], from: [-0.82, -0.42, 0.42] },
      sky: [0.16, 0.11, 0.07],
      ground: [0.12, 0.07, 0.04],
    }),
  );
  const painted = brushed(brushed(picture, 7), 4);
  const strokes = painted.copy();
  painted.map((_at, x, y) => {
    // Thick paint: each stroke's ridge catches the light.
    const turn = clouds(x / 90, y / 90, 7, 2) * 7;
    const along = Math.cos(turn) * x + Math.sin(turn) * y;
    const across = -Math.sin(turn) * x + Math.cos(turn) * y;
    const ridge = noise(along / 26, across / 2.6, 3) - 0.5;
    const weave = 0.03 * (Math.sin(x * 1.9) + Math.sin(y * 1.9));
    const at = colorAt(strokes, x + ridge * 5, y + ridge * 3);
    const crack = smooth(0.012, 0, Math.abs(noise(x / 42 + 0.4 * noise(x / 9, y / 9), y / 36, 12) - 0.5)) * 0.28;
    return scale(at, (1 + 0.32 * ridge + weave) * (1 - crack));
  });
  return finish(painted, {
    bloom: 0.12,
    exposure: 1.5,
    vignette: 0.45,
    saturation: 1.05,
    lights: [1, 0.95, 0.82],
    grain: 0.015,
  });
}

/** Washes on rough paper: color gathers at the edges of each wash, and the paper stays white around. */
async function watercolor(size: Size): Promise<Picture> {
  const { width, height } = size;
  const random = seeded(23);
  let blooms = '';
  for (let bloom = 0; bloom < 34; bloom++) {
    const tint = ['#f29ab2', '#7fb8d8', '#f6c667', '#9fd0a8', '#c79ae0'][bloom % 5];
    const [x, y, r] = [random() * 640, random() * 700 + 60, 40 + random() * 90];
    blooms += `<circle cx="${x}" cy="${y}" r="${r}" fill="${tint}" fill-opacity="${0.3 + 0.4 * random()}"/>`;
  }
  for (let leaf = 0; leaf < 40; leaf++) {
    const [x, y] = [random() * 640, 560 + random() * 400];
    blooms += `<path d="M0 0C20 -30 20 -70 0 -100C-20 -70 -20 -30 0 0Z" transform="translate(${x} ${y}) rotate(${random() * 160 - 80}) scale(${0.6 + random()})" fill="${['#5f9e7a', '#8cbf7f', '#3f7f7a'][leaf % 3]}" fill-opacity=".62"/>`;
  }
  const picture = Picture.paint(size, () => color('#fdfaf2')).over(await Picture.fromSvg(blooms, size, '0 0 640 960'));
  const person: Person = {
    look: { ...cast.mia, hair: 43, hairColor: '#9a4a2a', skin: '#f8cdb0', flowers: true, blush: 0.8 },
    outfit: 'sweater',
    colors: ['#6fa8c9'],
    lean: 4,
    build: 0.86,
    line: '#5a3a44',
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.47, y: 0.47, head: 0.38 }));
  picture.over(
    lightFigure(figure, {
      key: { color: [0.6, 0.56, 0.52], from: [-0.5, -0.6, 0.62] },
      sky: [0.56, 0.58, 0.64],
      ground: [0.44, 0.4, 0.46],
    }),
  );
  const wash = brushed(picture, 5);
  const edges = blur(wash, 3);
  const paper = color('#fdfaf2');
  const out = Picture.paint(size, (x, y) => {
    const [dx, dy] = [(clouds(x / 26, y / 26, 2, 3) - 0.5) * 12, (clouds(x / 26, y / 26, 9, 3) - 0.5) * 12];
    const at = colorAt(wash, x + dx, y + dy);
    const around = colorAt(edges, x + dx, y + dy);
    const gathered = clamp(1 - 2.4 * Math.abs(lightness(at) - lightness(around)), 0.6, 1);
    const pool = 0.78 + 0.5 * clouds(x / 90, y / 90, 5, 5);
    const tooth = 0.93 + 0.11 * noise(x / 1.8, y / 1.8);
    const fromEdge = Math.min(x / width, 1 - x / width, (y / height) * 1.2, (1 - y / height) * 1.2);
    const painted = smooth(0.015, 0.06, fromEdge + (clouds(x / 45, y / 45, 6, 4) - 0.5) * 0.12);
    const rim = painted * (1 - painted) * 0.9;
    const ink = mix(paper, at, clamp(pool * 1.02));
    return scale(mix(paper, scale(ink, gathered), painted * 0.97), tooth * (1 - rim * 0.35));
  });
  return finish(out, { bloom: 0, exposure: 1.75, vignette: 0, saturation: 1.25, grain: 0.012 });
}

/** Strokes of charcoal, denser where it is darker. */
async function charcoal(size: Size): Promise<Picture> {
  const { width, height } = size;
  const person: Person = {
    look: { ...cast.ada, hair: 35, hairColor: '#2a2626', skin: '#b98a6a', mouth: 'happy03', lips: '#5a2a2a', eyes: 20 },
    outfit: 'shirt',
    colors: ['#8f8f8f'],
    mirrored: true,
    lean: -5,
    build: 0.88,
    line: '#0a0a0a',
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.47, y: 0.45, head: 0.4 }));
  const lit = lightFigure(figure, {
    key: { color: [1.5, 1.5, 1.5], from: [-0.72, -0.5, 0.5] },
    sky: [0.2, 0.2, 0.2],
    ground: [0.1, 0.1, 0.1],
  });
  const drawn = Picture.paint(size, () => [0.9, 0.9, 0.9]).over(lit);
  const soft = blur(drawn, 2);
  const out = Picture.paint(size, (x, y) => {
    const wobble = (noise(x / 14, y / 14, 4) - 0.5) * 4;
    const light = Math.sqrt(clamp(lightness(colorAt(drawn, x + wobble, y + wobble))));
    const wide = Math.sqrt(clamp(lightness(colorAt(soft, x, y))));
    const hatch = (turn: number, gap: number, seed: number) => {
      const across = x * Math.cos(turn) + y * Math.sin(turn);
      const along = -x * Math.sin(turn) + y * Math.cos(turn);
      return noise(across / gap + noise(along / 70, across / 40, seed) * 1.5, along / 90, seed);
    };
    const dark = 1 - wide;
    const tooth = noise(x / 1.5, y / 1.5, 8);
    let ink = smooth(0.62, 0.2, light) * 0.85;
    ink = Math.max(ink, smooth(1 - dark * 0.95, 1.12 - dark * 0.6, hatch(0.8, 2.6, 1)) * dark * 1.25);
    ink = Math.max(ink, smooth(1.1 - dark * 0.9, 1.25 - dark * 0.6, hatch(2.2, 3, 2)) * dark);
    const smudge =
      0.16 *
      smooth(0.4, 0.75, clouds(x / 110, y / 110, 3, 4)) *
      smooth(1, 0.4, Math.hypot(x / width - 0.5, y / height - 0.5) * 1.4);
    const cover = clamp(ink * (0.62 + 0.55 * tooth) + smudge * tooth);
    // The drawing fades out towards the lower edge, as sketches do.
    const fade = smooth(1, 0.74, y / height + 0.08 * hatch(0.8, 16, 5));
    return mix(color('#efe6d6'), color('#1d1a1a'), cover * (0.1 + 0.9 * fade));
  });
  return finish(out, { bloom: 0, exposure: 1.55, vignette: 0.15, grain: 0.02 });
}

/** Distance to the middle of the nearest dot of a turned screen, in shares of its gap. */
function screen(x: number, y: number, gap: number, turn: number): number {
  const u = (x * Math.cos(turn) + y * Math.sin(turn)) / gap;
  const v = (-x * Math.sin(turn) + y * Math.cos(turn)) / gap;
  return Math.hypot(u - Math.floor(u) - 0.5, v - Math.floor(v) - 0.5);
}

const poster: Lighting = {
  key: { color: [1, 1, 1], from: [-0.6, -0.5, 0.6] },
  sky: [0.32, 0.32, 0.32],
  ground: [0.2, 0.2, 0.2],
};

/** Four strong colors, shade as dots. */
async function popDots(size: Size): Promise<Picture> {
  const { width, height } = size;
  const person: Person = {
    look: {
      ...cast.yuki,
      hair: 45,
      hairColor: '#ffd400',
      skin: '#ffb59a',
      lips: '#e0002a',
      eyes: 2,
      mouth: 'happy03',
      blush: 0,
      earrings: 3,
    },
    outfit: 'tee',
    colors: ['#00a6d6'],
    lean: 6,
    build: 0.88,
    line: '#14101c',
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.47, y: 0.47, head: 0.42 }));
  const lit = lightFigure(figure, poster);
  const fields = ['#ff2f7d', '#ff2f7d', '#ffd400', '#ffd400'].map((hex) => color(hex));
  const out = Picture.paint(size, (x, y) => {
    const at = y * width + x;
    const turn = Math.atan2(y - height * 0.42, x - width * 0.5);
    const ray = Math.floor(((turn + Math.PI) / (2 * Math.PI)) * 28) % 2;
    let found = ray === 0 ? (fields[0] as Color) : color('#ff5c9a');
    const rim = Math.hypot(x - width / 2, y - height * 0.42) / height;
    if (screen(x, y, 15, 0.4) < 0.52 * smooth(0.25, 0.68, rim)) found = fields[2] as Color;
    const cover = figure.whole[at] as number;
    if (cover > 0.01) {
      const own: Color = [0, 1, 2].map(
        (part) => (figure.flat.data[at * 4 + part] as number) / cover,
      ) as unknown as Color;
      const light =
        lightness([lit.data[at * 4] as number, lit.data[at * 4 + 1] as number, lit.data[at * 4 + 2] as number]) /
        Math.max(0.02, lightness(own));
      const isLine = lightness(own) < 0.03;
      const dark = smooth(1.05, 0.25, light);
      const dot = !isLine && screen(x, y, 9, 0.78) < 0.66 * dark;
      const shade =
        (figure.hair[at] as number) > 0.5
          ? color('#ff8a00')
          : (figure.cloth[at] as number) > 0.5
            ? color('#00487a')
            : color('#f0446a');
      found = mix(found, dot ? shade : own, cover);
    }
    return found;
  });
  // A white cut-out edge sets the figure off.
  const halo = blurPlane(figure.whole, width, height, 9);
  out.map((at, x, y) => {
    const pixel = y * width + x;
    return mix(at, [1, 1, 1], smooth(0.04, 0.08, halo[pixel] as number) * (1 - (figure.whole[pixel] as number)));
  });
  return finish(out, { bloom: 0, exposure: 1.6, vignette: 0, saturation: 1.1, grain: 0.012 });
}

/** The last page of an issue: hard light, ink, a cape in the wind and a burst behind. */
async function comicHero(size: Size): Promise<Picture> {
  const { width, height } = size;
  const person: Person = {
    look: { ...cast.nia, mouth: 'happy05' },
    outfit: 'hero',
    colors: ['#1f4fd0', '#d8202f', '#ffd23a'],
    lean: -5,
    mirrored: true,
    build: 0.78,
    line: '#0c0a18',
  };
  const figure = await drawFigure(person, size, placeIn(size, { x: 0.47, y: 0.44, head: 0.33 }));
  const lit = lightFigure(figure, {
    key: { color: [1.25, 1.12, 0.95], from: [-0.66, -0.5, 0.5] },
    sky: [0.3, 0.3, 0.46],
    ground: [0.2, 0.16, 0.34],
    rim: { color: [1.2, 2.2, 3.2], from: [0.85, -0.35, 0], width: 15 },
    hard: true,
  });
  const [cx, cy] = [width * 0.5, height * 0.46];
  const picture = Picture.paint(size, (x, y) => {
    const turn = Math.atan2(y - cy, x - cx);
    const far = Math.hypot(x - cx, y - cy) / height;
    const spikes = 0.42 + 0.09 * Math.abs((((turn / Math.PI) * 11 + 20) % 2) - 1) + 0.03 * Math.sin(turn * 5);
    const inside = far < spikes;
    const base = inside
      ? mix(color('#fff3a0'), color('#ffb020'), far / 0.45)
      : mix(color('#f0462a'), color('#7a1240'), (far - 0.4) * 1.8);
    const speed = noise((turn + 4) * 42, 1, 3);
    const line = !inside && speed > 0.72 && far > 0.52 + 0.12 * noise(turn * 80 + 300, 2, 5);
    const edge = Math.abs(far - spikes) < 0.006;
    if (edge || line) return color('#1a0a24');
    return screen(x, y, 11, 0.6) < (inside ? 0.42 * smooth(0.16, 0.44, far) : 0.3) ? scale(base, 0.72) : base;
  });
  picture.over(lit);
  picture.map((at, x, y) => {
    const pixel = y * width + x;
    if ((figure.whole[pixel] as number) < 0.9) return at;
    const light = lightness(at);
    const dark = light < 0.2 && light > 0.012 && screen(x, y, 7, 0.78) < 0.34;
    return dark ? scale(at, 0.45) : at;
  });
  return finish(picture, { bloom: 0.15, exposure: 1.35, vignette: 0.15, saturation: 1.12, grain: 0.015 });
}

export const paintedCovers: Record<string, Draw> = {
  'old-master': oldMaster,
  'old-master-before': (size) =>
    snapshot(size, { look: cast.otto, outfit: 'shirt', colors: ['#7f97a8'], lean: -3 }, ottoPose, 'room'),
  watercolor,
  charcoal,
  'pop-dots': popDots,
  'comic-hero': comicHero,
};
