/*
 * Holds the sample films and the helpers they share for sky, water and glowing light. Where a film
 * has parts that stand still, its scene draws them once for a size, and the inner function copies
 * or combines them for each second; the city and the cloud film draw everything anew. Light that
 * water should reflect must be in the picture before mirrored runs, while things in front of the
 * water come after it. Each film ends with finish. Many swings use 1.57, close to a quarter turn
 * per second, so they close after four seconds.
 */
import { blur } from '../../../server/art/kit/blur.ts';
import { type Color, color, mix, plus, scale, smooth } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise, seeded } from '../../../server/art/kit/random.ts';
import { relief } from '../../../server/art/kit/relief.ts';
import { paintCity } from '../../../server/art/scenes/city.ts';
import { mirrored } from '../../../server/art/scenes/land.ts';
import { cloudSea, desert } from '../../../server/art/scenes/places.ts';
import { aurora, makeSky, type Sky } from '../../../server/art/scenes/sky.ts';
import { drifting, forest } from '../../../server/art/scenes/things.ts';
import { whale } from '../../../server/art/scenes/whale.ts';
import type { Film } from './film.ts';
import { moonHarbor } from './moon-harbor.ts';
import { teaGarden } from './tea-garden.ts';

const quiet = { grain: 0.007 };

/**
 * Both sky coordinates are in picture heights, so the sky keeps its proportions at any width.
 * Below the horizon the height is held at 0.
 */
const paintSky = (size: Size, sky: Sky, horizon: number) =>
  Picture.paint(size, (x, y) => sky((x - size.width / 2) / size.height, Math.max(0, horizon - y / size.height)));

/** All below the horizon is water. */
function sea(size: Size, horizon: number): Float32Array {
  // One value per pixel, 0 for dry and 1 for water. With a horizon of 0.68 and a height of 960,
  // the water begins at row 653, and fill runs from there to the end.
  const wet = new Float32Array(size.width * size.height);
  return wet.fill(1, Math.ceil(horizon * size.height) * size.width);
}

/** Round light in the air, added to the picture. */
function shine(picture: Picture, x: number, y: number, radius: number, tint: Color): void {
  const { width, height, data } = picture;
  // The radius is a share of the width, and the light reaches three radii: 0.05 at a width of 640
  // means 32 pixels, drawn out to 96. The loops are cut to the picture, so a light may lie partly
  // outside it.
  const r = radius * width * 3;
  const [cx, cy] = [x * width, y * height];
  for (let row = Math.max(0, Math.floor(cy - r)); row < Math.min(height, cy + r); row++) {
    for (let column = Math.max(0, Math.floor(cx - r)); column < Math.min(width, cx + r); column++) {
      const far = Math.hypot(column - cx, row - cy) / (radius * width);
      // One radius out, about 0.11 of the light is left. The second factor brings it to nothing
      // between two and three radii, or the square that the loops cover would show as an edge.
      const light = Math.exp(-far * 2.2) * smooth(3, 2, far);
      const at = (row * width + column) * 4;
      // Adds to the three colours and leaves the fourth value alone. Sums aren't limited, so
      // overlapping lights can go beyond 1.
      for (let part = 0; part < 3; part++)
        data[at + part] = (data[at + part] as number) + (tint[part] as number) * light;
    }
  }
}

const lighthouse: Film = {
  seconds: 4,
  mood: { chord: [110, 164.8, 220, 277.2], air: 0.12 },
  still: 1.35,
  scene: async (size) => {
    const horizon = 0.68;
    const sky = makeSky({
      colors: [
        [0, color('#f09a5a', 0.85)],
        [0.12, color('#a8627a', 0.6)],
        [0.34, color('#34447c', 0.5)],
        [0.7, color('#0e1636', 0.5)],
      ],
      stars: 0.5,
      clouds: [{ amount: 0.42, lit: color('#e89a7a', 0.7), shade: color('#2e3560', 0.5), seed: 2, streaks: true }],
    });
    const base = paintSky(size, sky, horizon);
    // The rock ends at 654 of 960, just under the horizon at 0.68 · 960 = 652.8, so no gap shows
    // between it and the water.
    const rock = `<path d="M300 700C320 640 340 610 380 590C400 540 440 520 480 500L560 470L660 480V654H296Z" fill="#1a2038"/><path d="M380 590L430 640L480 600L520 660L580 590L660 620V654H296Z" fill="#11162a"/>`;
    const tower = `<path d="M462 500L478 268H528L546 492Z" fill="#e9e2d8"/><path d="M471 372L474 318H532L537 372ZM466 452L469 412H540L543 452Z" fill="#b8392f"/><path d="M468 270H538V254H468Z" fill="#2a2a3a"/><path d="M484 254H522V214H484Z" fill="#ffe9a8"/><path d="M476 216L503 184L530 216Z" fill="#b8392f"/>`;
    const things = await relief(
      rock + tower,
      size,
      { key: [0.5, 0.42, 0.46], from: [-0.75, -0.3, 0.5], ambient: [0.2, 0.2, 0.34], rim: [0.9, 0.5, 0.35] },
      { viewBox: '0 0 640 960', depth: 0.9 },
    );
    base.over(things);
    const wet = sea(size, horizon);
    const { width, height } = size;
    // The middle of the lamp window in the tower's drawing, which spans 484 to 522 and 214 to 254.
    // If the tower moves, this must move with it.
    const [lx, ly] = [503 / 640, 234 / 960];
    return async (second) => {
      const turn = (second / 4) * 2 * Math.PI;
      const dry = base.copy();
      // Near 1 just while the beam points at the viewer: at second 0 it is 1, at second 0.5 only
      // about 0.06. It widens and brightens the glare of the lamp.
      const towards = Math.max(0, Math.cos(turn)) ** 8;
      // The beam is a cone that swings round; seen from the side it grows shorter as it turns to the viewer.
      const reach = Math.sin(turn);
      // Across is scaled by the frame's shape, so that both distances from the lamp are in picture
      // heights and the cone isn't distorted.
      dry.map((at, x, y) => {
        const [u, v] = [(x / width - lx) * (width / height), y / height - ly];
        let light = 0;
        // Two beams point in opposite directions, and a pixel beside the lamp lies along just one
        // of them.
        for (const side of [1, -1]) {
          // At second 0 the reach is exactly 0, and its sign would make the distance along both
          // beams 0, so the light would drop out for that picture. The 1 prevents this.
          const along = u * side * Math.sign(reach || 1);
          // Seen from the side the cone opens by 0.13 per unit of distance, pointing at the viewer
          // by 0.43, while the falloff below shortens from 0.67 to 0.12.
          const wide = 0.006 + along * (0.13 + 0.3 * (1 - Math.abs(reach)));
          if (along > 0)
            light +=
              smooth(wide, 0, Math.abs(v + 0.04 * along)) *
              Math.exp(-along / (0.12 + 0.55 * Math.abs(reach))) *
              (0.55 + 0.45 * noise(x / 90 - second, y / 50, 4));
        }
        return plus(at, scale([1.1, 0.92, 0.62], light * 0.85));
      });
      // The beam and the glare are drawn before mirrored, so the water shows them as well.
      shine(dry, lx, ly, 0.05 + 0.2 * towards, [2.4 + 3 * towards, 1.9 + 2.4 * towards, 1.1 + 1.4 * towards]);
      return finish(mirrored(dry, wet, horizon * height, { time: second * 0.5, ripples: 1.1 }), {
        bloom: 0.5,
        ...quiet,
      });
    };
  },
};

const paperBoat: Film = {
  seconds: 4,
  mood: { chord: [146.8, 220, 293.7, 370], air: 0.05, bells: 2 },
  scene: async (size) => {
    const horizon = 0.42;
    const { width, height } = size;
    const sky = makeSky({
      colors: [
        [0, color('#3a4a7e', 0.6)],
        [0.4, color('#0a1030', 0.5)],
      ],
      stars: 0.45,
    });
    const base = paintSky(size, sky, horizon);
    base.over(
      await Picture.fromSvg(forest(size, { seed: 5, foot: 0.42, tall: 0.16, count: 30, color: '#16234a' }), size),
    );
    // The banks end at 404 of 960, level with the horizon at 0.42, and cover the foot of the
    // forest at both sides.
    const banks = `<path d="M0 300C90 330 170 380 236 404H0ZM640 280C560 330 470 380 404 404H640Z" fill="#0b132c"/>`;
    base.over(await Picture.fromSvg(banks, size, '0 0 640 960'));
    const random = seeded(4);
    // Lanterns alternate between left and right and keep at least 0.13 of the width from the
    // middle, which leaves room for the boat. The farther out one hangs, the larger it is and the
    // higher it may be. The numbers are drawn once, so only flicker and sway change with the
    // second.
    const lanterns = Array.from({ length: 22 }, (_, at) => {
      const far = random();
      const side = at % 2 === 0 ? -1 : 1;
      return [
        0.5 + side * (0.13 + 0.36 * far),
        0.405 - 0.12 * far * random(),
        0.008 + 0.022 * far,
        random() * 6,
      ] as const;
    });
    const flies = Array.from(
      { length: 26 },
      () => [random(), 0.3 + 0.55 * random(), random() * 6, 0.4 + random()] as const,
    );
    const wet = sea(size, horizon);
    return async (second) => {
      const dry = base.copy();
      // Lanterns hang above the horizon and go into the dry picture, so that mirrored repeats them
      // in the water.
      for (const [x, y, r, phase] of lanterns) {
        const flicker = 1.25 + 0.25 * Math.sin(second * 7 + phase);
        shine(dry, x, y + 0.004 * Math.sin(second + phase), r, [2.2 * flicker, 1.15 * flicker, 0.36 * flicker]);
      }
      const picture = mirrored(dry, wet, horizon * height, { time: second * 0.55, ripples: 0.75 });
      const rock = 3 * Math.sin(second * 1.57);
      const lift = 6 * Math.sin(second * 3.14);
      const hull = (fill: string, shade: string) =>
        `<path d="M-150 0L150 0L96 72H-96Z" fill="${fill}"/><path d="M-150 0L0 -8L-40 72H-96Z" fill="${shade}"/><path d="M0 -126L74 2H-74Z" fill="${fill}"/><path d="M0 -126L0 2H-74Z" fill="${shade}"/>`;
      // The boat rocks before it is flipped, so its reflection leans the other way. The default
      // height follows the lift of the current second.
      const put = (inner: string, y = 660 + lift, flip = 1) =>
        `<g transform="translate(318 ${y}) scale(1 ${flip}) rotate(${rock})">${inner}</g>`;
      // Flipped and shortened to 0.8, the hull's lower edge at 72 lands at 792 − 57.6 = 734.4,
      // close to the boat's own 660 + 72 = 732. Both move with the same lift, so they stay joined.
      const reflection = blur(
        await Picture.fromSvg(put(hull('#c98a4a', '#7a4a2c'), 792 + lift, -0.8), size, '0 0 640 960'),
        width * 0.012,
      );
      picture.over(reflection, 0.42);
      // This wide glow goes behind the boat and the small bright one further down goes over it,
      // which makes the paper look lit from within. Both sit at 0.497 of the width, the boat's 318
      // of 640.
      shine(picture, 0.497, (618 + lift) / 960, 0.15, [1.5, 0.72, 0.22]);
      picture.over(
        await relief(
          put(hull('#fff4dc', '#f0cf9c')),
          size,
          { key: [1.1, 0.8, 0.45], from: [0.2, 0.3, 0.85], ambient: [0.34, 0.26, 0.3] },
          { viewBox: '0 0 640 960', depth: 0.5 },
        ),
      );
      shine(picture, 0.497, (640 + lift) / 960, 0.028, [3.6, 2.5, 1.1]);
      for (const [x, y, phase, speed] of flies) {
        // Rounding gives 1, 2 or 3 swings in four seconds, so each fly is back at its starting
        // brightness when the film ends. The negative half of a swing is cut to 0, which leaves
        // the fly dark for that time.
        const on = Math.max(0, Math.sin(second * 1.57 * Math.round(speed * 2) + phase)) ** 2;
        shine(picture, x + 0.03 * Math.sin(second * 1.57 + phase), y + 0.02 * Math.cos(second * 1.57 + phase), 0.007, [
          2.2 * on,
          2.4 * on,
          0.7 * on,
        ]);
      }
      return finish(picture, { bloom: 0.6, exposure: 1.1, ...quiet });
    };
  },
};

const desertTrain: Film = {
  seconds: 4,
  mood: { chord: [98, 146.8, 196, 246.9], air: 0.14 },
  scene: async (size) => {
    const { width, height } = size;
    // The dunes are painted once, three frames wide, because the view starts one width in and then
    // travels to the right.
    const long = { width: width * 3, height };
    const far = desert(long, { seed: 2, horizon: 0.46, sun: { across: 0.1, up: 0.13, size: 0.05 } });
    const cars = [0, 1, 2, 3]
      .map((at) => {
        // Cars are 164 long and start 172 apart, which leaves gaps of 8. The last one ends at 700,
        // and the engine follows at 708 with the same gap.
        const x = 20 + at * 172;
        const windows = [0, 1, 2, 3, 4]
          .map((pane) => `<rect x="${x + 16 + pane * 28}" y="606" width="19" height="20" rx="4" fill="#ffe0a0"/>`)
          .join('');
        return `<rect x="${x}" y="590" width="164" height="62" rx="9" fill="#cfd6de"/><rect x="${x}" y="634" width="164" height="8" fill="#d8502f"/>${windows}<circle cx="${x + 30}" cy="657" r="9" fill="#3a2a30"/><circle cx="${x + 54}" cy="657" r="9" fill="#3a2a30"/><circle cx="${x + 112}" cy="657" r="9" fill="#3a2a30"/><circle cx="${x + 136}" cy="657" r="9" fill="#3a2a30"/>`;
      })
      .join('');
    const engine = `<path d="M708 652V590H770C840 592 872 620 880 652Z" fill="#dfe5ea"/><path d="M708 634H872L878 642H708Z" fill="#d8502f"/><path d="M790 600C816 604 838 614 850 626H790Z" fill="#2f4356"/><circle cx="740" cy="657" r="9" fill="#3a2a30"/><circle cx="840" cy="657" r="9" fill="#3a2a30"/>`;
    // Moved left by 290, the nose of the engine at 880 comes to 590, where the shadow's upper edge
    // ends too, and the first car begins outside the frame.
    const train = await relief(
      `<g transform="translate(-290 0)">${cars}${engine}</g>`,
      size,
      { key: [1.3, 0.95, 0.66], from: [-0.2, -0.75, 0.5], ambient: [0.32, 0.27, 0.34], rim: [1.3, 0.9, 0.5] },
      { viewBox: '0 0 640 960', depth: 0.8 },
    );
    const shadow = blur(
      await Picture.fromSvg('<path d="M0 664H590L640 700H0Z" fill="#3a1a20"/>', size, '0 0 640 960'),
      5,
    );
    const track = await Picture.fromSvg('<rect y="662" width="640" height="7" fill="#6a3a2a"/>', size, '0 0 640 960');
    return async (second) => {
      const picture = new Picture(width, height);
      for (let y = 0; y < height; y++) {
        // Near ground passes faster than the far dunes.
        const depth = smooth(0.46, 1, y / height);
        // Each row has its own speed. Down to 0.46 of the height it is 0.02 widths a second, at
        // the bottom nearly 0.18, so in four seconds the dunes pass by 0.08 widths and the nearest
        // sand by about 0.72.
        const shift = width + second * width * (0.02 + 0.16 * depth);
        const first = Math.floor(shift);
        // The part of a pixel left over blends two neighbours, since slow rows would otherwise
        // move in visible jumps.
        const share = shift - first;
        for (let x = 0; x < width; x++) {
          // Stops at the last column but one, because the pixel to the right is read as well.
          // Beyond that the edge repeats.
          const from = (y * long.width + Math.min(long.width - 2, first + x)) * 4;
          const to = (y * width + x) * 4;
          for (let part = 0; part < 4; part++)
            picture.data[to + part] =
              (far.data[from + part] as number) * (1 - share) + (far.data[from + 4 + part] as number) * share;
        }
      }
      const bounce = new Picture(width, height);
      // Shifts the train by a whole row up or down, or not at all, about twice a second. The
      // source is shortened by the same row, since set throws when the values don't fit.
      const by = Math.round(Math.sin(second * 12.6) * 0.6) * width * 4;
      bounce.data.set(
        by >= 0 ? train.data.subarray(0, train.data.length - by) : train.data.subarray(-by),
        Math.max(0, by),
      );
      // Only the train bounces; its shadow and the track stay where they are.
      picture.over(shadow, 0.6).over(track).over(bounce);
      picture.map((at, x, y) => {
        const [u, v] = [x / width, y / height];
        // Dust lies in a band from 0.62 to 0.8 of the height, thick on the left behind the engine
        // and gone near the right edge. Its pattern runs left by 1.6 / 5 = 0.32 widths a second,
        // faster than the ground, and covers the train because it is mixed in afterwards.
        const dust =
          smooth(0.62, 0.7, v) *
          smooth(0.8, 0.7, v) *
          smooth(0.98, 0.3, u) *
          smooth(0.42, 0.8, clouds(u * 5 + second * 1.6, v * 16, 3, 4));
        return mix(at, [1.1, 0.72, 0.46], dust * 0.85);
      });
      return finish(picture, { bloom: 0.45, ...quiet });
    };
  },
};

const signs = ['#ff3d9a', '#3de0ff', '#ffb03d', '#8a5bff'];

/** A car seen from behind, its lights mirrored on the wet street; 1 is right before the viewer. */
function taxi(across: number, near: number): string {
  // Place and size both depend on near, so a car shrinks towards the point 320, 499 as it gets
  // farther away. With 0.17 near and 0.34 across it stands at about 357, 567 at a scale of 0.34.
  const [x, y, size] = [320 + across * near * 640, 499 + near * 400, near * 2];
  const lamp = (side: number) =>
    `<g fill="#ff3a2c"><rect x="${side * 52 - 15}" y="-64" width="30" height="13" rx="6"/><ellipse cx="${side * 52}" cy="70" rx="12" ry="90" opacity=".28"/></g>`;
  return `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-84 0V-58C-80 -78 -66 -82 -58 -84L-42 -124C-38 -132 38 -132 42 -124L58 -84C66 -82 80 -78 84 -58V0Z" fill="#141a30"/><path d="M-40 -118H40L52 -86H-52Z" fill="#37528c"/>${lamp(-1)}${lamp(1)}</g>`;
}

function rain(second: number): string {
  // The seed starts anew on each call, so the same 150 drops return and only the second moves
  // them.
  const random = seeded(12);
  return Array.from({ length: 150 }, () => {
    const near = random() ** 2;
    // The remainder sends a drop back to the top once it has fallen through. It jumps from 1000 to
    // -100, and as a drop is at most 96 long, both ends of the jump lie outside the view of 960.
    const [x, y] = [random() * 700 - 30, ((random() + second * (0.9 + near)) % 1) * 1100 - 100];
    const long = 26 + near * 70;
    return `<path d="M${x} ${y}l${-long * 0.05} ${long}" stroke="#cfe4ff" stroke-width="${0.8 + near * 1.6}" opacity="${0.42 - near * 0.2}"/>`;
  }).join('');
}

const glassCity: Film = {
  seconds: 3.5,
  mood: { chord: [82.4, 123.5, 164.8, 246.9], air: 0.16 },
  // Nothing is prepared here, because the walk changes the whole view. The walk doesn't come back
  // to its start; the overlapping pictures in film.ts fade the end into the beginning.
  scene: async (size) => async (second) => {
    const picture = paintCity(size, {
      seed: 9,
      signs,
      haze: color('#1f3a6a', 0.8),
      sky: [
        [0, color('#2a4a7a', 0.8)],
        [0.8, color('#070b1c')],
      ],
      walked: 0.4 + second * 0.55,
      time: second,
    });
    // The second car drives away: dividing by a growing distance takes it from about 0.56 near to
    // 0.2 in 3.5 seconds. It is still the nearer one, so it is drawn last.
    const cars = taxi(0.34, 0.17 - second * 0.012) + taxi(-0.2, 0.62 / (1.1 + second * 0.55));
    picture.over(await Picture.fromSvg(cars + rain(second), size, '0 0 640 960'));
    return finish(picture, { bloom: 0.6, ...quiet });
  },
};

const cloudWhale: Film = {
  seconds: 4,
  mood: { chord: [130.8, 196, 261.6, 329.6], air: 0.07, bells: 1 },
  scene: async (size) => async (second) => {
    const picture = cloudSea(size, {
      seed: 4,
      horizon: 0.56,
      aside: 0.5 + second * 0.012,
      sun: { across: 0.2, up: 0.3, size: 0.06 },
    });
    // The birds circle once in four seconds while their wings beat six times, 9.42 being about 1.5
    // turns a second, so both close together. The index shifts each bird's phase, which keeps the
    // flock from moving as one.
    const birds = Array.from({ length: 7 }, (_, at) => {
      const [x, y, s] = [
        90 + at * 58 + 14 * Math.sin(second * 1.57 + at),
        190 + 34 * Math.sin(at * 2.3) + 8 * Math.cos(second * 1.57 + at),
        8 + (at % 3) * 2.4,
      ];
      const flap = s * (0.2 + 0.9 * Math.sin(second * 9.42 + at * 1.3));
      return `<path d="M${x - 2 * s} ${y - flap}Q${x - s} ${y - flap * 1.4} ${x} ${y}Q${x + s} ${y - flap * 1.4} ${x + 2 * s} ${y - flap}" stroke="#5a4a7a" stroke-width="3" fill="none" stroke-linecap="round"/>`;
    }).join('');
    const animal = await whale(
      size,
      { x: 0.47, y: 0.44, long: 0.82, second: second * 1.428, lean: -9, colors: ['#7f8fd0', '#ffe6dc', '#35386e'] },
      { key: [1.0, 0.72, 0.62], from: [0.55, -0.65, 0.45], ambient: [0.4, 0.34, 0.5], rim: [1.4, 0.8, 0.5] },
    );
    picture.over(animal).over(await Picture.fromSvg(birds, size, '0 0 640 960'));
    return finish(picture, { bloom: 0.45, ...quiet });
  },
};

const winterCabin: Film = {
  seconds: 4,
  mood: { chord: [123.5, 185, 246.9, 311.1], air: 0.09, bells: 2 },
  scene: async (size) => {
    const { width, height } = size;
    const trees = [
      forest(size, { seed: 3, foot: 0.62, tall: 0.22, count: 24, color: '#17384a' }),
      forest(size, { seed: 7, foot: 0.67, tall: 0.34, count: 13, color: '#0d2432' }),
    ];
    // The far trees are drawn first, and the taller ones, whose foot is lower, cover them.
    const woods = (await Picture.fromSvg(trees[0] as string, size)).over(
      await Picture.fromSvg(trees[1] as string, size),
    );
    const ground = `<path d="M0 640C120 610 230 640 330 650S560 610 640 650V960H0Z" fill="#c8dcec"/><path d="M0 760C160 720 330 790 640 730V960H0Z" fill="#e6f0f8"/>`;
    const hut = `<path d="M210 690V560H440V690Z" fill="#6a4030"/>${[575, 595, 615, 635, 655, 675].map((y) => `<path d="M210 ${y}H440" stroke="#3f241c" stroke-width="4"/>`).join('')}
      <path d="M180 572L325 452L470 572L452 588L325 486L198 588Z" fill="#eef6fc"/><path d="M232 562L325 486L418 562Z" fill="#5a3426"/><path d="M388 505V452H418V528Z" fill="#7a5a50"/><path d="M382 456H424V444H382Z" fill="#eef6fc"/>
      <rect x="292" y="616" width="52" height="76" fill="#40241c"/>`;
    // Windows are kept apart from the hut so that they can be added as light, 2.4 times as strong,
    // instead of being shaded with the walls.
    const panes =
      '<rect x="232" y="600" width="42" height="42" fill="#ffcf7a"/><rect x="366" y="600" width="42" height="42" fill="#ffcf7a"/><circle cx="325" cy="534" r="13" fill="#ffcf7a"/>';
    const snow = await relief(
      ground,
      size,
      { key: [0.34, 0.62, 0.6], from: [-0.3, -0.8, 0.4], ambient: [0.13, 0.2, 0.33] },
      { viewBox: '0 0 640 960', depth: 0.4 },
    );
    const house = await relief(
      hut,
      size,
      { key: [0.3, 0.5, 0.5], from: [-0.4, -0.7, 0.5], ambient: [0.26, 0.3, 0.42] },
      { viewBox: '0 0 640 960', depth: 0.5 },
    );
    const windows = await Picture.fromSvg(panes, size, '0 0 640 960');
    return async (second) => {
      // The phase swings between -0.5 and 0.5 and is back at 0 after four seconds. A phase that
      // just grew would leave the aurora different at the end.
      const phase = Math.sin((second / 4) * 2 * Math.PI) * 0.5;
      const sky = makeSky({
        colors: [
          [0, color('#1c4a5a', 0.6)],
          [0.3, color('#0c1d3c', 0.5)],
          [0.8, color('#050916', 0.5)],
        ],
        stars: 0.8,
        extra: aurora(phase, 0.85, '#3dffb0', '#a04bff', (hex) => color(hex, 0.85)),
      });
      // The sky changes with the aurora and is painted for each second, which also gives a new
      // picture to draw on. Woods, snow and house are ready-made and just laid over it.
      const picture = paintSky(size, sky, 0.66).over(woods).over(snow).over(house);
      picture.add(windows, 2.4);
      // These are the middles of the two square windows, 232 + 21 and 366 + 21.
      for (const x of [253, 387]) shine(picture, x / 640, 0.655, 0.09, [0.85, 0.45, 0.14]);
      shine(picture, 0.5, 0.75, 0.2, [0.42, 0.22, 0.07]);
      picture.map((at, x, y) => {
        // Measures from the chimney's mouth, 0.63 · 640 ≈ 403 across and 0.462 · 960 ≈ 444 down,
        // with v growing upwards. Rows below it or more than 0.3 above it are returned unchanged.
        const [u, v] = [x / width - 0.63, 0.462 - y / height];
        if (v < 0 || v > 0.3) return at;
        // The drift is multiplied by the height, so the smoke stays attached to the chimney and
        // sways more the higher it gets. The second is subtracted to make the pattern rise.
        const drift = 0.05 * v + 0.25 * v * (clouds(v * 6 - second * 0.8, 2, 3, 3) - 0.35);
        const smoke =
          smooth(0.012 + v * 0.16, 0, Math.abs(u - drift)) *
          smooth(0.3, 0.02, v) *
          smooth(0.25, 0.7, clouds(u * 16, v * 12 - second * 1.4, 5, 4));
        return mix(at, [0.42, 0.5, 0.56], smoke * 0.75);
      });
      // Snow comes after the smoke and the house, so the flakes fall in front of both.
      picture.over(
        await drifting(size, {
          seed: 6,
          count: 170,
          colors: ['#ffffff'],
          size: 0.026,
          shape: 'snow',
          time: second,
          wind: [0.035, 0.125],
        }),
      );
      return finish(picture, { bloom: 0.5, exposure: 1.12, ...quiet });
    };
  },
};

/**
 * A film added here also joins promisedFilms, which spreads this record.
 */
export const sampleFilms: Record<string, Film> = {
  lighthouse,
  'paper-boat': paperBoat,
  'desert-train': desertTrain,
  'glass-city': glassCity,
  'cloud-whale': cloudWhale,
  'winter-cabin': winterCabin,
};

/** All that the app's own sentences promise, for the clips that users order with them. */
export const promisedFilms: Record<string, Film> = {
  ...sampleFilms,
  'tea-garden': teaGarden,
  'moon-harbor': moonHarbor,
};
